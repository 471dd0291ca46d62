#pragma once

#include "game/scenes/Screen.hpp"

// Counts how many bonus monsters of one kind the player has caught.
class UIBonusShowLayer : public Screen
{
public:
    explicit UIBonusShowLayer(int model);

    int model() const { return _model; }
    void addNum(int num);

private:
    const int _model;
    int countnum = 0;
};
