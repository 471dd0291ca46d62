#pragma once

// How far heroes, skills and stores go, and from which level on the player may do what.
namespace limit {

inline constexpr int mainLevel = 50;
inline constexpr int heroLevel = 100; // as far as the table of experience goes
inline constexpr int heroStar = 6;
inline constexpr int skillLevel = 10; // of heroes and pets

inline constexpr int stack = 999; // of one item
inline constexpr int gifts = 5;   // that a letter shows
inline constexpr int energy = 200;
inline constexpr int secondsPerEnergy = 300;
inline constexpr int draws = 10; // at once, in the lottery

inline constexpr int secondsToRise = 60 * 60; // after a mercenary has fallen in hell

} // namespace limit

// The main hero's level from which a feature is open.
namespace LevelToOpenSystem {

inline constexpr int equip_basic = 1;
inline constexpr int lottery = 1;
inline constexpr int main_quest = 1;
inline constexpr int normal_dungeon = 1;
inline constexpr int normal_quest = 1;
inline constexpr int card_skill_unlock = 5;
inline constexpr int shop = 5;
inline constexpr int PVE_sweep = 10;
inline constexpr int card_skill_upgrade = 10;
inline constexpr int daily_quest = 10;
inline constexpr int equip_strengthen = 10;
inline constexpr int pet_basic = 10;
inline constexpr int pet_skill_unlock = 10;
inline constexpr int arena = 15;
inline constexpr int elite_dungeon = 15;
inline constexpr int pet_skill_upgrade = 15;
inline constexpr int card_star_upgrade = 25;
inline constexpr int world_boss = 35;
inline constexpr int pet_star_upgrade = 45;

} // namespace LevelToOpenSystem
