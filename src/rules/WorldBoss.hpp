#pragma once

// The numbers of the hunt for the world's boss that client and server share.
namespace worldboss {

constexpr int section = 50901; // the valley where he hides among his doubles
constexpr int exploitForBoss = 50;
constexpr int exploitForDouble = 1;
constexpr int rankedPlayers = 3; // who are rewarded

} // namespace worldboss
