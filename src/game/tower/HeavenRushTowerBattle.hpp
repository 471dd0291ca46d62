#pragma once

#include "game/hud/PvpHud.hpp"

#include <vector>

namespace pb {
class HeavenRushTowerPlayerPB;
}

// What lies over a fight for the tower's ladder: the player on the left and his opponent on the
// right, each with his mercenaries and what is left of his headquarters.
class HeavenRushTowerBattle : public PvpHud
{
public:
    HeavenRushTowerBattle() : PvpHud("HeavenRushTowerBattle.ExportJson") {}

    void enter(BattleScene& fight) override;
    void update(double timeLeft) override;
    void setHeroEntryHp(int hp, int max) override;
    void setMonsterEntryHp(int hp, int max) override;
    void showTowerResult(const pb::HeavenRushTowerEndFightRequest& report,
                         const pb::HeavenRushTowerEndFightResponse& reply) override;

private:
    // The main hero first, then the mercenaries. Each has a portrait and a bar.
    using Side = std::vector<Widget*>;
    Side fillSide(Widget& panel, const pb::HeavenRushTowerPlayerPB& player);

    Side attacker_info;
    Side defender_info;
};
