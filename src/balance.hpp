#pragma once

#include <string>
#include <vector>

// For tuning. A plain driver plays with players of the right level, and a table tells how it went:
//     --balance                  each stage of the campaign
//     --balance 10101 10115      those that are named
//     --balance hell             every road of hell
//     --balance night            the endless night
//     --balance boss             the hunt for the world's boss
//     --balance camp             the battle of the camps
//     --balance tower            the three opponents that the tower offers
//     --balance arena            players of some levels against those of the house on the ladder
//     --balance heroes [1500]    who stands in the best of so many line-ups of his occupation
void playBalance(const std::vector<std::string>& asked);
