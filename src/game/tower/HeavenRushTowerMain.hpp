#pragma once

#include "game/pieces/CellGrid.hpp"
#include "game/pieces/NewDay.hpp"
#include "game/pieces/Tabs.hpp"
#include "game/scenes/Screen.hpp"

namespace pb {
class HeavenRushTowerGetOpponentListResponse;
class HeavenRushTowerPlayerPB;
class HeavenRushTowerRankListResponse;
} // namespace pb
class TroupeDetail;

// The foot of the tower: how the player stands on its ladder and who leads it, whom he has fought
// last, and the ways into the next fight and to the honour shop.
class HeavenRushTowerMain : public Screen
{
public:
    HeavenRushTowerMain();

    // Asks for the ladder, and then for the last fights. It can be shown without the latter.
    void load(Then<bool> answered);
    // Fights, purchases and the shop have changed the player's record.
    void show() override;

private:
    void updateRankingList(const pb::HeavenRushTowerRankListResponse& reply,
                           std::function<void()> built);
    void updateBattleHistory(const pb::HeavenRushTowerGetOpponentListResponse& reply,
                             std::function<void()> built);
    void showFight(Widget& row, const pb::HeavenRushTowerPlayerPB& opponent);
    void showPlayer();
    void updateCountdown(int left);
    void collectReward();
    void startFight();

    CellGrid ranking_;
    CellGrid history_;
    Tabs tabs_;
    Countdown countdown_;
    NewDay newDay_; // which has new challenges
    TroupeDetail& troupe_;
};

void openRushTower(Screen& opener);
