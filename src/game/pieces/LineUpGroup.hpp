#pragma once

#include "engine/Widget.hpp"

#include <cstdint>
#include <functional>
#include <string>

struct LineUp;

// The group of those who fight beside the main hero: four mercenaries in their places and a pet in
// the fifth. These fill and serve copies of the fragment "line_up".

// Any portrait in a place, as of somebody else's hero.
void showMember(engine::Widget& group, int place, const std::string& portrait);

// The player's own line-up. Mercenaries that he no longer has leave an empty place.
void showLineUp(engine::Widget& group, const LineUp& lineUp);

// Places count from 1. With a sign on those that are taken, a tap takes their hero out.
void onPlaceTap(engine::Widget& group, std::function<void(int place)> tapped,
                bool takesOut = false);

// The place that the next mercenary takes, or 0 when all four are taken.
int freePlace(const LineUp& lineUp);
// Empties a place, that of the pet too.
void takeOut(LineUp& lineUp, int place);
// How strong the main hero and all of them are together.
std::int64_t lineUpPower(const LineUp& lineUp);
