#pragma once

#include "Waves.hpp"

// What a stage is before its own words come in: where it stands and how hard it is.
struct StagePlan
{
    int id = 0;
    int chapter = 0;
    int chapterType = 1;
    int floor = 0;
    int level = 1;
    double crowd = 1;
    int tries = 0;   // a day; 0 for as many as one likes
    int goddess = 0; // who stands in the headquarters when these are defended
};

// The row of a stage, from its entry in one of the chapters' sources.
Json stageRow(Content&, const StagePlan&, const Json& stage);

// What a place at a level gives beside coins and experience, as rows with their chance in percent;
// its own goods come first.
Json lootOf(Content&, int level, int number, const Json& own, bool great);

void addChapter(Content&, int id, int type, const Json& chapter);

// One of the steps between two levels, which are evenly spaced.
int levelAt(const Json& levels, std::size_t step, std::size_t steps);
