#pragma once

#include "engine/Geometry.hpp"

#include <map>
#include <string>

// What the player reads when the server refuses something, and where.
struct ErrorText
{
    std::string DESCRIPTION;
    bool rises = true; // to the middle of the screen; else it stays where it is
    engine::Vec2 POSITION{667, 50};
};

// The texts of all error codes that have one, by "Error_" and the code.
const std::map<std::string, ErrorText>& ErrorMessage();
