#pragma once

#include "engine/Geometry.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {
struct Section;
}

// Monsters of one kind that come together.
struct Wave
{
    enum class Type
    {
        Immediately = 1,            // with the start of the fight
        PrevEnemiesDied,            // when the wave before it is gone
        PrevEnemiesProduced,        // when all of that has come
        PrevEnemiesDiedAndProduced, // on whichever of the two is first
    };

    Type type = Type::Immediately;
    double delay = 0; // seconds after that
    int monster_id = 0;
    int amount = 0;
    double interval = 0;                  // seconds from one to the next; 0 for all at once
    std::optional<engine::Rect> location; // the enemy's headquarters, if there is none
    int enemyLineIndex = 1;               // the road they take, and the corner they begin at
    int enemyLinePos = 0;
};

struct HeadquartersPlan
{
    engine::Rect location;
    int hp = 0;
};

// A section's battlefield, out of the packed texts of its row.
struct StagePlan
{
    HeadquartersPlan hero;
    HeadquartersPlan enemy;
    engine::Rect heroBirth;
    std::vector<Wave> waves;

    // A flaw is an error that says where it is.
    static StagePlan read(const define::Section& section);
};
