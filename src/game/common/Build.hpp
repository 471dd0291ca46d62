#pragma once

#include "game/common/Consts.hpp"

// What one build of the game is made for. All of its settings stand here.
namespace build {

inline constexpr const char* title = "云端学院";
inline constexpr const char* folder = "cloud-academy"; // of what it keeps on a player's machine

// Where the game server is, unless the client was started with another address.
inline constexpr const char* serverUrl = "http://127.0.0.1:8080";
// What the server knows our own clients by, in requests about accounts.
inline constexpr const char* sessionId = "YUNDUAN2026A1";
inline constexpr const char* defaultServerName = "云端学院";

inline constexpr Consts::PlatformType::Value platformType = Consts::PlatformType::OWN;

// The guides: the new player's, which begins with a battle before any log-in, and those of
// features.
inline constexpr bool newPlayerGuide = true;
inline constexpr bool featureGuides = true;

// Whether diamonds can be bought.
inline constexpr bool canRecharge = false;

} // namespace build
