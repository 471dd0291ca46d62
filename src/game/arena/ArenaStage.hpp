#pragma once

#include "Arena.pb.h"
#include "game/arena/arenaPlayerPB.hpp"
#include "game/battle/PvpStage.hpp"

// A duel in the arena. Both sides fight on their own, and the player looks on.
class ArenaStage : public PvpStage
{
public:
    // As the lobby shows them.
    ArenaStage(arenaPlayerPB opponent, arenaPlayerPB player);

    void ask(engine::Then<bool> then) override;
    std::string music() const override { return "audio/battle_xiandai_zhanchang1.mp3"; }
    const char* hud() const override { return "UIArenaBattle"; }
    std::optional<Consts::BackToMainScene::Value> leadsTo() const override
    {
        return Consts::BackToMainScene::PVP;
    }
    void enter(BattleScene& scene) override;
    void startProduceMonster() override;
    void update(double seconds) override;
    std::optional<engine::Vec2> laneGoal() const override;
    bool takesTaps() const override { return false; }
    std::optional<Outcome> judge() const override;
    void report(const Outcome& outcome) override;
    void keepReport() override;
    bool showsStars() const override { return false; }

protected:
    double limit() const override { return _start.playsecond(); }
    std::string opponentName() const override { return _opponent.nickname; }
    // Whom the player meets, the main hero first.
    void face(const std::vector<CardInfo>& heroes);

private:
    void meet();
    pb::ArenaEndFightRequest makeReport(bool won);

    arenaPlayerPB _opponent;
    arenaPlayerPB _player;
    pb::ArenaStartFightResponse _start;
    double _nextCast = 0;
};
