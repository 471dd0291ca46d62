#pragma once

// How far heroes, skills and stores go, and from which level on the player may do what.
namespace limit {

constexpr int mainLevel = 50;
constexpr int heroLevel = 100; // as far as the table of experience goes
constexpr int heroStar = 6;
constexpr int skillLevel = 10; // of heroes and pets

constexpr int stack = 999; // of one item
constexpr int energy = 200;
constexpr int secondsPerEnergy = 300;
constexpr int draws = 10; // at once, in the lottery

constexpr int secondsToRise = 60 * 60; // after a mercenary has fallen in hell

} // namespace limit

// The main hero's level from which a feature is open.
namespace LevelToOpenSystem {

constexpr int equip_basic = 1;
constexpr int lottery = 1;
constexpr int main_quest = 1;
constexpr int normal_dungeon = 1;
constexpr int normal_quest = 1;
constexpr int card_skill_unlock = 5;
constexpr int shop = 5;
constexpr int PVE_sweep = 10;
constexpr int card_skill_upgrade = 10;
constexpr int daily_quest = 10;
constexpr int equip_strengthen = 10;
constexpr int pet_basic = 10;
constexpr int pet_skill_unlock = 10;
constexpr int arena = 15;
constexpr int elite_dungeon = 15;
constexpr int pet_skill_upgrade = 15;
constexpr int card_star_upgrade = 25;
constexpr int world_boss = 35;
constexpr int pet_star_upgrade = 45;

} // namespace LevelToOpenSystem
