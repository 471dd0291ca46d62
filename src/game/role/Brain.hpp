#pragma once

#include "game/role/Events.hpp"

#include <memory>

// A way to think. It looks at the field, at most twice a second and only while its figure does
// nothing that matters, and gives orders: attack, go there, follow.
class Brain
{
public:
    explicit Brain(RoleSprite& role) : _role(role) {}
    virtual ~Brain() = default;
    Brain(const Brain&) = delete;

    virtual void update() = 0;
    // Whatever is offered to the figure, taken or not.
    virtual void handleEvent(const Event&) {}

protected:
    RoleSprite& _role;
};

// The one for a figure's AI type; none for headquarters, which never think.
std::unique_ptr<Brain> createBrain(RoleSprite& role);
