#pragma once

#include "Workshop.hpp"

// Everyone who stands on a battlefield, from their looks (body, weapon, what they throw) and the
// rigs that say how such figures move: the armature with its sheet, and all portraits that screens
// show of them.
void addFigures(Workshop&, const json& recipe, const json& heroes, const json& goddesses);

// A rig as an armature of this name: "$" in its texts is the name, and all its distances are `size`
// times as far. "hidden" bones are seen only in movements that move them.
json armature(const json& rigs, const std::string& rig, const std::string& name, double size = 1);
