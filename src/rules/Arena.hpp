#pragma once

// The numbers of the arena that client and server share.
namespace arena {

inline constexpr int section = 40801; // where its fights take place
inline constexpr int secondsBetweenFights = 180;

} // namespace arena
