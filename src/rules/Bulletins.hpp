#pragma once

// The lines of the marquee, by their numbers in the table of bulletins.
namespace bulletin {

constexpr int closing = 1001;
constexpr int activityBegins = 1002;
constexpr int activityEnds = 1003;
constexpr int equipStrengthened = 1004;
constexpr int levelReached = 1005;
constexpr int starRisen = 1006;
constexpr int winsInARow = 1007;
constexpr int skillUpgraded = 1010;
constexpr int skillUnlocked = 1011;
constexpr int allStars = 1012;
constexpr int chapterDone = 1013;
constexpr int itemDrawn = 1014;
constexpr int equipDrawn = 1015;
constexpr int itemUsed = 1016;
constexpr int arenaRank = 1017;
constexpr int bossRank = 1019;
constexpr int bossFound = 1020;
constexpr int bossComes = 1021;
constexpr int bossLeaves = 1022;

// The `system_broadcast` of goods and skills that everybody hears about.
constexpr int announced = 2;

} // namespace bulletin
