#pragma once

#include "game/pieces/Countdown.hpp"
#include "game/scenes/Screen.hpp"

#include <optional>

namespace pb {
class HeavenEndlessItemPB;
class HeavenEndlessResponse;
} // namespace pb

// The door to the endless challenge, which is open for an hour a day: how long still, how many
// waves the player has stood, and who stands the most.
class UIMoonPlace : public Screen
{
public:
    UIMoonPlace();

    void update(const pb::HeavenEndlessResponse& reply);
    // The line-up may have been changed.
    void show() override;

private:
    void updateTime(int left);
    void askAgain(const Then<bool>& answered);
    void setRemainNumber(const pb::HeavenEndlessItemPB& state);
    void loadRandList(const pb::HeavenEndlessResponse& reply);
    void start();
    void offerChallenge();
    void buyChallenge();
    void collectReward();

    std::shared_ptr<Widget> row_; // of the ranking
    std::optional<int> remain_number;
    int payed = 0;        // challenges bought today
    Countdown countdown_; // until it closes
};

void openMoonPlace(Screen& opener);
