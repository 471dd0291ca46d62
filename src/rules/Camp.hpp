#pragma once

// The number of the battle of the camps that client and server share.
namespace camp {

inline constexpr int section = 60101; // where its fights take place

} // namespace camp
