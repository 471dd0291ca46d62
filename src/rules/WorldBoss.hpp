#pragma once

// The numbers of the hunt for the world's boss that client and server share.
namespace worldboss {

inline constexpr int section = 50901; // the valley where he hides among his doubles
inline constexpr int exploitForBoss = 50;
inline constexpr int exploitForDouble = 1;
inline constexpr int rankedPlayers = 3; // who are rewarded

} // namespace worldboss
