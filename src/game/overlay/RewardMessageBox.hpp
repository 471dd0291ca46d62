#pragma once

#include "engine/Then.hpp"
#include "engine/Widget.hpp"

#include <string>
#include <vector>

// What the player has just got: the lines of a reward rise into a small window. The box stays on
// its scene, unseen, for the next reward. A tap anywhere sends it away, and is none of its business
// beyond that.
class RewardMessageBox : public engine::Node
{
public:
    RewardMessageBox();

    void updateRewardMessage(const std::vector<std::string>& lines);
    void hide();
    // On the frame after it has gone.
    void whenGone(engine::Then<> then) { waiting_.push_back(std::move(then)); }

private:
    engine::Node& window_;
    std::vector<engine::Then<>> waiting_;
};
