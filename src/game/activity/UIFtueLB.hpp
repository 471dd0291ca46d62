#pragma once

#include "game/scenes/Screen.hpp"

namespace define {
struct UseSetting;
}

// A present that lies in the bag: what is in it, and a button that takes it out.
class UIFtueLB : public Screen
{
public:
    explicit UIFtueLB(int pack);

private:
    void setItemList();
    void claim();
    void getArmatureReward();

    const int pack_;
    const std::vector<define::UseSetting>& gifts_;
};
