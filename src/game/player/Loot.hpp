#pragma once

#include "game/account/Rewards.hpp"

// Gives the player what a fight has brought home. Money and energy come with the player's record
// after it, and are on the list only to be shown.
void takeLoot(const RewardList& loot);
