#pragma once

#include <string>
#include <vector>

// For tuning. Three players fight: one who never touches the screen, one who runs after enemies and
// casts whatever is ready, and one who knows what he does (rehearsal/Driver). A table tells how
// often each of them won:
//     --balance                  each stage of the campaign
//     --balance 10101 10115      those that are named
//     --balance elite hell       every elite stage, every road of hell
//     --balance x30 -2           30 fights for each number in place of 6, with players two levels
//                                below the monsters, as they are when a stage opens
//     --balance FOLDER           with the players that --month has left there
// And for players of several levels, how one who casts whatever is ready does in
//     --balance night            the endless night
//     --balance boss             the hunt for the world's boss
//     --balance camp             the battle of the camps
//     --balance tower            against the three opponents that the tower offers
//     --balance arena            against the players of the house on the ladder
//     --balance heroes [1500]    who stands in the fights that so many line-ups win
void playBalance(std::vector<std::string> asked);
