#pragma once

#include "engine/Widget.hpp"

#include <string>
#include <vector>

// What the player has just got: the lines of a reward rise into a small window. The box stays on
// its scene, unseen, for the next reward.
class RewardMessageBox : public engine::Node
{
public:
    RewardMessageBox();

    void updateRewardMessage(const std::vector<std::string>& lines);
    void hide() { setVisible(false); }

private:
    engine::Node& window_;
};
