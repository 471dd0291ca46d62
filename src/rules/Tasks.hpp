#pragma once

// What quests ask for, in the numbers of pb::TaskIdPB. The client asks about its quests again after
// the screens where such things are done, so the groups follow the screens.
namespace task {
// on the chapter map
inline constexpr int win = 3;    // a stage, or any
inline constexpr int sweep = 5;  // the same
inline constexpr int shine = 25; // win with all three stars
inline constexpr int winElite = 1001;
inline constexpr int winHell = 1002;
inline constexpr int dream = 2001; // a night in the moon palace

// told by the client
inline constexpr int talk = 4;   // to one of the city's folk
inline constexpr int visit = 44; // a screen, by the guide that leads there
inline constexpr int buy = 45;   // goods of the quick-buy strip

// with the heroes
inline constexpr int raiseStar = 12;
inline constexpr int recruit = 13;
inline constexpr int drink = 31; // experience
inline constexpr int learn = 16; // a skill
inline constexpr int train = 17; // a skill to its next level
inline constexpr int trainAny = 2005;

// about the city
inline constexpr int wear = 6;
inline constexpr int forge = 7;
inline constexpr int draw = 8;
inline constexpr int lineUp = 10;
inline constexpr int duel = 11;
inline constexpr int faceWorldBoss = 14;
inline constexpr int callPet = 2003;
inline constexpr int feed = 2004;
inline constexpr int callGoddess = 2006;
} // namespace task
