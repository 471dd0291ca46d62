#pragma once

#include "game/pieces/Goods.hpp"
#include "game/scenes/Screen.hpp"

#include <memory>
#include <vector>

// What is in a present that lies in the bag, or in the pool of rewards, and a button that takes it.
class UIFtueLB : public Screen
{
public:
    static std::shared_ptr<UIFtueLB> ofPack(int item);
    static std::shared_ptr<UIFtueLB> ofPool(int activity);

    UIFtueLB(const char* title, std::vector<Goods> goods, std::function<void(UIFtueLB&)> claim);

private:
    void setItemList();
    void claimPack(int item);
    void claimPool(int activity);
    void getArmatureReward();

    const std::vector<Goods> goods_;
};
