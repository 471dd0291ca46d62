#pragma once

// What quests ask for, in the numbers of pb::TaskIdPB. The client asks about its quests again after
// the screens where such things are done, so the groups follow the screens.
namespace task {
// on the chapter map
constexpr int win = 3;    // a stage, or any
constexpr int sweep = 5;  // the same
constexpr int shine = 25; // win with all three stars
constexpr int winElite = 1001;
constexpr int winHell = 1002;
constexpr int dream = 2001; // a night in the moon palace

// told by the client
constexpr int talk = 4;   // to one of the city's folk
constexpr int visit = 44; // a screen, by the guide that leads there
constexpr int buy = 45;   // goods of the quick-buy strip

// with the heroes
constexpr int raiseStar = 12;
constexpr int recruit = 13;
constexpr int drink = 31; // experience
constexpr int learn = 16; // a skill
constexpr int train = 17; // a skill to its next level

// about the city
constexpr int wear = 6;
constexpr int forge = 7;
constexpr int draw = 8;
constexpr int lineUp = 10;
constexpr int duel = 11;
constexpr int faceWorldBoss = 14;
constexpr int callPet = 2003;
constexpr int feed = 2004;
constexpr int callGoddess = 2006;
} // namespace task
