#pragma once

#include "Roles.hpp"

// What roles are worth: the attribute columns of heroes, monsters and pets, and the experience that
// levels take. The balance of all fights is tuned here and nowhere else.
namespace growth {
constexpr int levels = 100;
constexpr int stars = 6;

// Columns of a hero's row; the build is one of those in heroes.json. Rare heroes are a little
// better.
Json heroColumns(int occupation, const std::string& build, int star, int rare, bool leads);

// Columns of a monster's row. They hold for its one level, so nothing in them grows.
Json monsterColumns(int occupation, int level, Ai ai);

// A pet's own columns, and what it adds to its master's attributes of these names.
Json petColumns(bool magic, const Json& gifts, int star);

// The percentage by which a role's rest between two blows has to shrink for its blows to come so
// much faster: the blows themselves always take their time.
double hurry(double percent);

// Experience that passes a level.
int experience(int level);

// One number of a skill that has the first value at level 1 and the second at level 10.
double ofSkill(const Json& range, int level);
} // namespace growth
