#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/hud/SkillButtons.hpp"
#include "game/hud/UIBattleSkillLayer.hpp"

#include <memory>
#include <vector>

namespace pb {
class ExploitRankListResponse;
}
class WorldBossStage;

// What lies over the hunt for the world's boss: what is left of it, of the time, and what the
// player has earned beside the three bravest.
class UIWBBattle : public BattleHud
{
public:
    UIWBBattle();

    void enter(BattleScene& fight) override;
    void countDown(Then<> then) override;
    void update(double timeLeft) override;
    void setExploit(int exploit) override;
    void onAutoSkill(RoleSprite& caster) override;
    void onBossFound(RoleSprite& boss) override;
    void onDamage(RoleSprite& target, int amount) override;
    void showWorldBossResult(const Outcome& outcome) override;

private:
    struct Line
    {
        std::int64_t player = 0;
        std::string nickname;
        int exploit = 0;
    };

    const WorldBossStage& stage() const;
    void setButtons();
    void showBoss();
    void showLife(int hp);
    void askRank();
    void takeRank(const pb::ExploitRankListResponse& reply);
    void show_exploit_rank();
    void showTime(int seconds);
    void leaveSoon();

    UIBattleSkillLayer& _calls;
    std::unique_ptr<SkillButtons> _skills;
    std::vector<Line> player_rank_list;
    bool _over = false;
    int _refusals = 0;    // of the ranking, one after the other
    int _pause = 0;       // how often it isn't asked for after them
    int myyhonorshow = 0; // what the player has earned, in earlier fights too
};
