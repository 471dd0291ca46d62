#pragma once

#include "game/scenes/Screen.hpp"

class CardInfo;

// A hero has joined, or has risen by a star. Any touch goes on.
class UISlaveStarCongratulations : public Screen
{
public:
    enum class Feat
    {
        joined,
        risen
    };
    UISlaveStarCongratulations(const CardInfo& hero, Feat feat, Then<> closed);

    void show() override;
    void exit() override;

private:
    Then<> closed_;
};
