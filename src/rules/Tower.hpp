#pragma once

// The numbers of the tower's ladder that client and server share.
namespace tower {

constexpr int section = 60102; // where its fights take place
constexpr int secondsAWeek = 7 * 24 * 60 * 60;

constexpr int opponents = 3;       // to choose from
constexpr int opponentsCash = 20;  // for new ones
constexpr int challenges = 5;      // a day
constexpr int challengesCash = 50; // for the day's challenges once more

constexpr int shownPlaces = 10; // of the ladder
constexpr int shownFights = 10; // of the player's last ones

} // namespace tower
