#pragma once

namespace define {
struct Card;
}

// The rules that decide a battle.
namespace Formula {

// What a role can take in the arena's own reckoning, which knows neither equipment nor pets. A
// range is drawn anew each time.
double getRoleBaseHP(const define::Card& role, int level);

} // namespace Formula
