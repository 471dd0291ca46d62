#pragma once

// The lines of the marquee, by their numbers in the table of bulletins.
namespace bulletin {

inline constexpr int closing = 1001;
inline constexpr int activityBegins = 1002;
inline constexpr int activityEnds = 1003;
inline constexpr int equipStrengthened = 1004;
inline constexpr int levelReached = 1005;
inline constexpr int starRisen = 1006;
inline constexpr int winsInARow = 1007;
inline constexpr int skillUpgraded = 1010;
inline constexpr int skillUnlocked = 1011;
inline constexpr int allStars = 1012;
inline constexpr int chapterDone = 1013;
inline constexpr int itemDrawn = 1014;
inline constexpr int equipDrawn = 1015;
inline constexpr int itemUsed = 1016;
inline constexpr int arenaRank = 1017;
inline constexpr int bossRank = 1019;
inline constexpr int bossFound = 1020;
inline constexpr int bossComes = 1021;
inline constexpr int bossLeaves = 1022;

// The `system_broadcast` of goods and skills that everybody hears about.
inline constexpr int announced = 2;

} // namespace bulletin
