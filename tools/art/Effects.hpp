#pragma once

#include "Workshop.hpp"

// What flashes, floats and flies about: armatures of one picture or a few, each in one of the
// common motions. An effect lists its parts, or its movements with the parts that each shows.
// "marks" hang over whoever has an effect on him; the definition tables' own pictures come before
// those of the recipe.
void addEffects(Workshop&, const json& recipe, const json& looks);
