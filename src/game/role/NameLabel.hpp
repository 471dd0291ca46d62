#pragma once

#include "engine/Label.hpp"

class RoleSprite;

// The name over somebody in the city.
class NameLabel : public engine::Label
{
public:
    static constexpr engine::Color vip{241, 124, 142};

    // A long name goes on below.
    NameLabel(const std::string& name, engine::Color color);

    // Over the head of a figure, whose child it is.
    void standOver(const RoleSprite& role);
};
