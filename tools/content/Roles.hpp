#pragma once

#include "Content.hpp"

// How a monster behaves in battle, in the game's own numbers.
enum class Ai
{
    worldBoss = 0, // stands there and takes what a whole server has to give
    walks = 1,     // walks to the headquarters and turns on whoever hits it
    hunts = 2,     // goes for every hero it sees
    bossWalks = 4, // as the two above, with a boss bar
    bossHunts = 5,
    bigBoss = 6, // comes down the middle of the field to end a stage
    runs = 7,    // a bonus on legs: only runs, and bursts into rewards
};

// The role id of a monster of the roster at a level from 1 to 59. Its row is made when a stage
// first asks for it, so that the table holds only who is met. The id tells all three: the star is
// the level's tens plus 1, then come the behaviour plus 2, the monster and the level's ones. The
// guard (Ai::hunts) that is monster 27 at level 34 is 44274.
int monsterAt(Content& content, int monster, int level, Ai ai);

constexpr int skillLevels = 10;

// The row of a skill at a level, called "🍳 a picture and a name", with columns that do nothing yet.
Json& skillRow(Content& content, const std::string& id, int level, const std::string& labelled);

// A hero's skill at all its levels, by its entry in heroes.json; gives the skill's id back. Learned
// is the hero's level that opens it.
std::string addSkill(Content& content, const std::string& id, const Json& skill, int occupation,
                     int learned);

void makeSkills(Content&);     // attacks that roles share, effects and what skills cost
void makeCompanions(Content&); // pets, goddesses and runes
