#pragma once

// Goods that client and server know by their number.
namespace item {

inline constexpr int lotteryTicket = 20001;
inline constexpr int coinTicket = 20002; // pays a draw from the pool for coins
inline constexpr int strengtheningStone = 50001;
inline constexpr int sweepTicket = 150001;
inline constexpr int activationGift = 70018; // with which the tutorial begins

} // namespace item

// Levels of the packs that are sold for money, where they aren't just diamonds.
namespace pack {

inline constexpr int small = 0; // goods for one yuan, for everybody once
inline constexpr int monthCard = 8;

} // namespace pack
