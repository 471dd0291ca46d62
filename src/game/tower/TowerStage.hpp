#pragma once

#include "HeavenRushTower.pb.h"
#include "game/battle/PvpStage.hpp"
#include "rules/Tower.hpp"

namespace HeavenRushTowerCommon {
inline constexpr int section_id = tower::section; // where every fight of the ladder takes place
}

// A fight for a place on the tower's ladder: each side storms the other's headquarters, and the
// first that falls decides.
class TowerStage : public PvpStage
{
public:
    // As the ladder has them. The player is the attacker.
    TowerStage(pb::HeavenRushTowerPlayerPB attacker, pb::HeavenRushTowerPlayerPB defender);

    void ask(engine::Then<bool> then) override;
    const char* hud() const override { return "HeavenRushTowerBattle"; }
    std::optional<Consts::BackToMainScene::Value> leadsTo() const override
    {
        return Consts::BackToMainScene::NextSection;
    }
    void enter(BattleScene& scene) override;
    // Opponents who have beaten the player's heroes go on to his headquarters.
    std::optional<engine::Vec2> laneGoal() const override
    {
        return heroEntry().sprite()->position();
    }
    std::vector<const RoleSprite*> landmarks() const override
    {
        return {heroEntry().sprite().get(), monsterEntry().sprite().get()};
    }
    std::optional<Outcome> judge() const override;
    void report(const Outcome& outcome) override;
    void keepReport() override;
    bool showsStars() const override { return false; }

    const pb::HeavenRushTowerPlayerPB& attacker() const { return _attacker; }
    const pb::HeavenRushTowerPlayerPB& defender() const { return _defender; }

protected:
    double limit() const override { return _start.limit_time(); }
    std::string opponentName() const override { return _defender.nickname(); }
    Headquarters* stronghold(const RoleSprite& building) const override;

private:
    pb::HeavenRushTowerEndFightRequest makeReport(const Outcome& outcome) const;

    const pb::HeavenRushTowerPlayerPB _attacker;
    const pb::HeavenRushTowerPlayerPB _defender;
    pb::HeavenRushTowerStartFightResponse _start;
};
