#pragma once

#include "game/pieces/NumberChooser.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

class PlayerSectionInfo;

// Asks how many times a stage is to be swept: as often as there are tickets, tries, energy and a
// pet that is in the mood for it.
class UISweepNum : public Screen
{
public:
    // The tries that are left today, or -1. Once the box has gone, `sweep` hears the number, or
    // `changePet` that this pet isn't in the mood for more.
    UISweepNum(PlayerSectionInfo& stage, int remain, std::function<void(int num)> sweep,
               std::function<void()> changePet);

private:
    bool mayRaise(int next);
    void start();
    void changePet();

    PlayerSectionInfo& stage_;
    int remain_;
    std::function<void(int)> sweep_;
    std::function<void()> changePet_;
    NumberChooser count_;
};
