#pragma once

// Goods that client and server know by their number.
namespace item {

constexpr int lotteryTicket = 20001;
constexpr int coinTicket = 20002; // pays a draw from the pool for coins
constexpr int sweepTicket = 150001;
constexpr int activationGift = 70018; // with which the tutorial begins

} // namespace item

// Levels of the packs that are sold for money, where they aren't just diamonds.
namespace pack {

constexpr int small = 0; // goods for one yuan, for everybody once
constexpr int monthCard = 8;

} // namespace pack
