#pragma once

#include "game/role/Events.hpp"

#include <optional>
#include <string>

class StateAttack;

// What the movement of an attack says on its way: "fly=100,200;hit".
void runSkillEvents(StateAttack& attack, const std::string& text);
// Whether a part of it says that the victims are thrown about: "fly=100,200", "down=80".
std::optional<Knock> readKnock(const std::string& part);
