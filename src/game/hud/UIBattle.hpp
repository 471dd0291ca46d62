#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/hud/BossBars.hpp"
#include "game/hud/ComboCounter.hpp"
#include "game/hud/GoddessCalls.hpp"
#include "game/hud/SkillButtons.hpp"
#include "game/hud/TroupePanel.hpp"
#include "game/hud/UIBattleSkillLayer.hpp"

#include <memory>
#include <vector>

class UIBonusShowLayer;

// What lies over a fight against waves: the skills below the player's thumb, and above the field
// how it stands.
class UIBattle : public BattleHud
{
public:
    UIBattle();

    void enter(BattleScene& fight) override;
    void speak(const define::Dialog& lines, Then<> then) override;
    void countDown(Then<> then) override;
    void update(double timeLeft) override;
    void setHeroEntryHp(int hp, int max) override;
    void setMonsterEntryHp(int hp, int max) override;
    void setComboNum(int count, RoleSprite& hero) override;
    void showStars(int stars) override;
    void showRevival(int place, int seconds) override;
    void onSpawn(RoleSprite& monster) override;
    void onNearEntry() override { _goddess->onNearEntry(); }
    void onAutoSkill(RoleSprite& caster) override;
    void addShowBonusItem(int model, int count) override;
    void useSkillByIndex(int slot) override { _skills->useSkillByIndex(slot); }
    void showResult(const FightResult& result) override;
    void showMoonResult(int waves, int rank) override;

private:
    void setBatleSceneMask();
    void setchapterInfo();
    void setTowers();
    void setPause();
    void setMoonBattleUI();
    void showBonusItem();
    void setBattleType();
    void showBattleType();
    void showTime(double timeLeft);
    void pointAhead();

    std::unique_ptr<SkillButtons> _skills;
    std::unique_ptr<BossBars> _bosses;
    std::unique_ptr<GoddessCalls> _goddess;
    Node* _ahead = nullptr; // points to what has to be stormed, where that is the task
    std::unique_ptr<TroupePanel> _troupe; // in the endless challenge
    UIBattleSkillLayer& _calls;
    std::vector<UIBonusShowLayer*> _bonus; // a counter for each kind, where there are any
    ComboCounter _combo{*this};
    bool _called = false; // the heroes, and what they have to do is told
};
