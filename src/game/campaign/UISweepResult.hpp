#pragma once

#include "engine/ListView.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

namespace pb {
class SectionSweepItem;
class SectionSweepResponse;
} // namespace pb

// What a sweep has won, round by round: who gained experience, the loot, and at the end the sum of
// it. The rounds pass by themselves before the player can scroll.
class UISweepResult : public Screen
{
public:
    // A sweep that can't be repeated says why.
    UISweepResult(const pb::SectionSweepResponse& reply, const std::string& whyNotAgain,
                  std::function<void()> again);

private:
    void addRound(const pb::SectionSweepItem& round);
    void setCoinAndExp(const pb::SectionSweepResponse& reply);
    void scrollIn(int rounds);

    ListView& list_;
    std::shared_ptr<Widget> round_;
};
