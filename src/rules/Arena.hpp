#pragma once

// The numbers of the arena that client and server share.
namespace arena {

constexpr int section = 40801; // where its fights take place
constexpr int secondsBetweenFights = 180;

} // namespace arena
