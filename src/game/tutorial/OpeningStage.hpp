#pragma once

#include "game/battle/FightResult.hpp"
#include "game/battle/Stage.hpp"

// The battle that opens the game. It halts for its guide, no server hears of it, and it leads to
// the log-in.
class OpeningStage : public Stage
{
public:
    static constexpr int section_id = 99999;
    OpeningStage() : Stage(section_id) {}

    void enter(BattleScene& scene) override;
    void onReady() override;
    void update(double seconds) override;
    bool hitBuilding(RoleSprite& target, RoleSprite& attacker, int damage) override;
    void onMonsterDied(RoleSprite& monster) override;
    bool followsHero() const override;
    std::optional<engine::Vec2> laneGoal() const override;
    void report(const Outcome& outcome) override;
    void leadOut() const override;
    void leftAlone() override {} // nobody has logged in who could go to the city
    std::string title() const override { return "<battlegreen>展示关卡</>"; }
    std::string playerName() const override { return "奋斗的骚年"; }
    bool mayPause() const override { return false; }
    bool showsStars() const override { return false; } // the result has all three, whatever happens
    bool lendsHeroes() const override { return true; }

    // The story after the victory, and then its result.
    void startCreateDialog();

private:
    void showResult();

    FightResult _result;
};
