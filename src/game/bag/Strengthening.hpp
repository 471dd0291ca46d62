#pragma once

#include "game/player/EquipInfo.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

class CardInfo;
namespace pb {
class EquipStrengthenResponse;
}

// The smith's part of the equipment screen: what a worn piece is worth, what one more level brings
// and costs, and the buttons that try it, once or as often as the player can pay.
class Strengthening
{
public:
    // The screen outlives this, and hears when a piece has changed.
    Strengthening(Screen& screen, std::function<void()> changed);

    void show(const CardInfo& hero, const EquipInfo* piece);

private:
    void showValues();
    void showPrice();
    void allow(bool allowed);
    void press(bool onAndOn);
    void hear(const EquipInfo& piece, const pb::EquipStrengthenResponse& reply);
    void toBuyItemPanel(int count);

    Screen& screen_;
    std::function<void()> changed_;
    int card_type_ = 0;
    EquipInfo piece_; // without a sid if nothing is worn
    bool waiting_ = false;
};
