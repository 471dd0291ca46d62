#pragma once

#include <string>

class StateAttack;

// What the movement of an attack says on its way: "fly=100,200;hit".
void runSkillEvents(StateAttack& attack, const std::string& text);
