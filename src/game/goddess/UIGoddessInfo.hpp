#pragma once

#include "game/scenes/Screen.hpp"

// A goddess at home: who she is, and what one can do for her.
class UIGoddessInfo : public Screen
{
public:
    explicit UIGoddessInfo(int type);

    void show() override;

private:
    void openWake();
    void openRunes();
    void openGifts();

    const int type_;
};
