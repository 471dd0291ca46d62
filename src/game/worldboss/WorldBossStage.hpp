#pragma once

#include "WorldBoss.pb.h"
#include "game/battle/Stage.hpp"

// The boss hides among his doubles, and whoever finds him in time earns the most. Everything that
// falls counts as exploit.
class WorldBossStage : public Stage
{
public:
    // The event's number, as the lobby has it.
    explicit WorldBossStage(int event);

    void ask(engine::Then<bool> then) override;
    const char* hud() const override { return "UIWBBattle"; }
    std::string music() const override { return "audio/battle_worldboss.mp3"; }
    std::optional<Consts::BackToMainScene::Value> leadsTo() const override
    {
        return Consts::BackToMainScene::WorldBoss;
    }
    void enter(BattleScene& scene) override;
    void update(double seconds) override;
    std::shared_ptr<RoleSprite> makeMonster(const Wave& wave, int number) override;
    bool monstersHunt() const override { return false; }
    bool knocksAbout() const override { return false; }
    void onMonsterDied(RoleSprite& monster) override;
    std::optional<Outcome> judge() const override;
    void report(const Outcome& outcome) override;
    bool showsStars() const override { return false; }

    // What the server said of the event.
    const pb::WorldBossStartFightResponse& event() const { return _start; }
    int exploit() const { return _exploit; } // in this fight
    int realBoss() const { return _start.world_boss().boss_id(); }

protected:
    double limit() const override;

private:
    std::vector<FightCard> wellRested() const;
    void hide();

    const int _event;
    pb::WorldBossStartFightResponse _start;
    std::optional<std::int64_t> _closes; // the boss goes home, whoever still fights
    int _exploit = 0;
    bool _found = false;
    bool _beaten = false;
};
