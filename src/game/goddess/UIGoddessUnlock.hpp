#pragma once

#include "game/goddess/GoddessBox.hpp"

// Gives a goddess toys for another form.
class UIGoddessUnlock : public GoddessBox
{
public:
    explicit UIGoddessUnlock(int type);

    void updateToys();

private:
    const int type_;
};
