#pragma once

// The numbers of the endless night that client and server share.
namespace moon {

inline constexpr int section = 60106; // where its fights take place
inline constexpr int nightCash = 20;  // for one more night on the same day

} // namespace moon
