#pragma once

#include "HeavenGate.pb.h"
#include "game/battle/PvpStage.hpp"
#include "game/camp/HeavenGateCommon.hpp"

#include <memory>
#include <vector>

// The battle of the two camps for heaven's gate and the tower behind it. The player fights on one
// side, and one opponent after another comes with his mercenaries until time is up. What the
// attackers break, blows of the defenders repair.
class CampStage : public PvpStage
{
public:
    // As the camp's screen has it: the player, and what is left of gate and tower.
    explicit CampStage(const pb::HeavenGateFightPrepareResponse& camp);

    void ask(engine::Then<bool> then) override;
    std::set<int> models() const override;
    const char* hud() const override { return "HeavenGateBattle"; }
    std::optional<Consts::BackToMainScene::Value> leadsTo() const override
    {
        return Consts::BackToMainScene::NextSection;
    }
    void enter(BattleScene& scene) override;
    bool areEnemies(const RoleSprite& one, const RoleSprite& other) const override;
    bool hitBuilding(RoleSprite& building, RoleSprite& attacker, int damage) override;
    std::optional<engine::Vec2> laneGoal() const override;
    bool isOpen(engine::Vec2 place) const override;
    void onMonsterDied(RoleSprite& monster) override;
    std::vector<const RoleSprite*> landmarks() const override
    {
        return {_gate->sprite().get(), _tower->sprite().get()};
    }
    std::optional<Outcome> judge() const override;
    void report(const Outcome& outcome) override;
    void keepReport() override;
    bool showsStars() const override { return false; }

    const pb::HeavenGatePlayerPB& player() const { return _camp.player_info(); }
    const Headquarters& gate() const { return *_gate; }
    const Headquarters& tower() const { return *_tower; }
    bool defends() const { return !_start.is_attacker(); }
    int damage() const { return _damage; } // that the player's heroes have done

protected:
    double limit() const override { return _start.limit_time(); }

private:
    void meet();
    pb::HeavenGateEndFightRequest makeReport(bool won) const;
    std::unique_ptr<Headquarters> build(int role, define::Area where, int hp, int full);
    Headquarters* at(const RoleSprite& building) const;
    bool attacks(const RoleSprite& role) const;

    const pb::HeavenGateFightPrepareResponse _camp;
    pb::HeavenGateStartFightResponse _start;
    std::vector<Opponents> _groups; // in the order in which they come
    std::size_t _next = 1;
    std::unique_ptr<Headquarters> _gate;
    std::unique_ptr<Headquarters> _tower;
    int _damage = 0;
};
