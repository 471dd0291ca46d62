#pragma once

#include "engine/Armature.hpp"
#include "game/role/RoleRef.hpp"

#include <deque>

namespace define {
struct Pet;
}

// A pet that walks behind its master: it goes where he went, a few steps later, and leaves with
// him. It lives on the same field.
class PetSprite : public engine::Node
{
public:
    PetSprite(const define::Pet& pet, RoleSprite& master);

private:
    void update();
    void followMaster(engine::Vec2 place);
    void look(bool left);
    void show(const char* movement);

    engine::Armature& _armature;
    RoleRef _master;
    std::deque<engine::Vec2> steps; // where he has been, the newest first
};
