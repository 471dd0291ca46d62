#pragma once

#include "Workshop.hpp"

// The grounds that fights take place on: tile maps, and their scenery in cells. What a field looks
// like comes from its theme and its roads; `recipe` has what all have in common.
void addBattlefields(Workshop&, const json& recipe, const json& fields);
void addChapterMaps(Workshop&, const json& recipe, const json& themes, const json& places);
