#pragma once

#include "game/scenes/Screen.hpp"

namespace pb {
class HeavenRushTowerPlayerPB;
}

// How the players of the tower's ladder are shown.

// The main hero, in a copy of the fragment "hero".
void updateHeroDetail(Widget& cell, const pb::HeavenRushTowerPlayerPB& player);
// The companions of the main hero: four mercenaries and a pet, in cells called "slave_1" to
// "slave_4" and "pet". Those that stay empty are hidden.
void updateSlaveAndPetDetail(Widget& group, const pb::HeavenRushTowerPlayerPB& player);

// A look at somebody's troupe, which the next touch beside it takes away again.
class TroupeDetail : public Widget
{
public:
    TroupeDetail();

    // Beside a portrait, on the side where there is more room.
    void showBeside(const Node& portrait, const pb::HeavenRushTowerPlayerPB& player);
};
