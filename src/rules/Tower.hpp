#pragma once

// The numbers of the tower's ladder that client and server share.
namespace tower {

inline constexpr int section = 60102; // where its fights take place
inline constexpr int secondsAWeek = 7 * 24 * 60 * 60;

inline constexpr int opponents = 3;       // to choose from
inline constexpr int opponentsCash = 20;  // for new ones
inline constexpr int challenges = 5;      // a day
inline constexpr int challengesCash = 50; // for the day's challenges once more

inline constexpr int shownPlaces = 10; // of the ladder
inline constexpr int shownFights = 10; // of the player's last ones

} // namespace tower
