#pragma once

#include "engine/Label.hpp"
#include "game/scenes/Screen.hpp"

namespace pb {
class ExploitRankListResponse;
class PlayerExploitPB;
} // namespace pb

// The three who have earned most in the last hunt, what that is worth, and the reward of whoever is
// one of them.
class WBRank : public Screen
{
public:
    // Nobody is rewarded while the boss is at home.
    explicit WBRank(bool isWorldBossOn);

    void showOnlineData(const pb::ExploitRankListResponse& reply);

private:
    void showOnlineInfo(Widget& row, const pb::PlayerExploitPB& player);
    void setRewordShow(Widget& row, int rank);
    void showNobody(Widget& row);
    void claim();

    const bool isWorldBossOn_;
    std::shared_ptr<Label> haveNoneData_;
};

void openExploitRank(Screen& opener, int event, bool isWorldBossOn);
