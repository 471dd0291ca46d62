#pragma once

#include "engine/Image.hpp"

#include <string_view>

// How heroes and pets are shown in lists: the portrait with stars, a badge and a level.

// Shows the first stars of a row and hides the others. "#" in the name stands for their numbers,
// which begin with 1.
void showStars(engine::Node& row, int stars, std::string_view name = "star_#");

// The badge of an occupation (Consts::Occupation) or of a pet's kind.
void showJob(engine::Image& badge, int role_type);
void showPetType(engine::Image& badge, int pet_type);

// Fills a copy of the fragment "hero". Level 0 shows none.
void showHero(engine::Widget& cell, int role, int level);
void showPet(engine::Widget& cell, int star, int pet, int level);
