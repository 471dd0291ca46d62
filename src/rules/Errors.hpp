#pragma once

// The refusals that the client acts on. What all others mean stands in overlay/ErrorMessage.cpp.
namespace error {

inline constexpr int underMaintenance = 1009;
inline constexpr int noToken = 1013;
inline constexpr int onOtherDevice = 1014;
inline constexpr int wrongPassword = 2023;
inline constexpr int nameTaken = 3006; // that a guest would like to have
// Those below it are about the server and the session. From here on a refusal is the last word on a
// fight's report, which waits on the device until then.
inline constexpr int firstAboutFights = 4000;
inline constexpr int invalidReceipt = 5024;
inline constexpr int lacksStones = 7224; // to strengthen a piece
inline constexpr int allPetsHere = 8005; // of the element that was called for; it costs nothing
inline constexpr int noRecharge = 9006;  // so no reward for the first one

} // namespace error
