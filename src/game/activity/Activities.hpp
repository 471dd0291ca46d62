#pragma once

#include "engine/Widget.hpp"
#include "game/common/Consts.hpp"
#include "game/pieces/Goods.hpp"

#include <vector>

// What the pages of the activities have in common.

namespace define {
struct Activity;
}
struct ActivityProgress;

// The kinds that have to do with paying, which only these pages know.
namespace Consts::ActiveDefineType {
inline constexpr int FirstRecharge = 9;
inline constexpr int SmallPack = 10;
inline constexpr int Recharged = 11;
inline constexpr int Spent = 12;
inline constexpr int SingleRecharge = 13;
} // namespace Consts::ActiveDefineType

// How far the player is, if the server has said so.
const ActivityProgress* progressOf(int activity);
// Whether a step, counted from 0, can be taken as soon as it is reached.
bool isOffered(const ActivityProgress& progress, std::size_t step);
// An activity that ends for a player once he has had it.
bool isOver(int activity);

// What a step of an activity gives, or nothing.
const define::Activity* activityRow(int activity, int value);
std::vector<Goods> goodsOf(const define::Activity* row);

// Makes what can be taken catch the eye.
void setGlow(engine::Widget& cell, bool on);
