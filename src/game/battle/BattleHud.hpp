#pragma once

#include "game/battle/FightResult.hpp"
#include "game/battle/StagePlan.hpp"
#include "game/scenes/Screen.hpp"

namespace pb {
class ArenaEndFightResponse;
class HeavenRushTowerEndFightRequest;
class HeavenRushTowerEndFightResponse;
} // namespace pb
class BattleScene;
struct Outcome;
class RoleSprite;

// What lies over a fight. The fight tells it whatever somebody may want to see; this one shows
// nothing and lets everything happen at once, as simulated fights like it.
class BattleHud : public Screen
{
public:
    BattleHud() : Screen("BattleHud.ExportJson") {}
    using Screen::Screen;

    // The battlefield stands, with the player's heroes on it.
    virtual void enter(BattleScene& fight) { _fight = &fight; }
    BattleScene& fight() const { return *_fight; }

    // --- Before the fight, and after a victory
    virtual void speak(const define::Dialog& /*lines*/, Then<> then) { then(); }
    virtual void countDown(Then<> then) { then(); }

    // --- Once a frame, for clocks and cooldowns
    virtual void update(double /*timeLeft*/) {}

    // --- Whenever it changes
    virtual void setHeroEntryHp(int /*hp*/, int /*max*/) {}
    virtual void setMonsterEntryHp(int /*hp*/, int /*max*/) {}
    virtual void setComboNum(int /*count*/, RoleSprite&) {}
    virtual void showStars(int /*stars*/) {}
    // What the player has earned against the world boss, in earlier fights too.
    virtual void setExploit(int /*exploit*/) {}
    // Seconds until the hero (0) or a mercenary (1 to 4) stands up again.
    virtual void showRevival(int /*place*/, int /*seconds*/) {}
    virtual void onSpawn(RoleSprite& /*monster*/) {}
    virtual void onNearEntry() {} // a monster is close to what the player defends
    // The world's boss among his doubles.
    virtual void onBossFound(RoleSprite& /*boss*/) {}
    virtual void onDamage(RoleSprite& /*target*/, int /*amount*/) {}
    virtual void onAutoSkill(RoleSprite& /*caster*/) {}
    // Somebody of this model has fallen. Bonus stages count some of them.
    virtual void addShowBonusItem(int /*model*/, int /*count*/) {}

    // The tutorial presses skill buttons through this.
    virtual void useSkillByIndex(int /*slot*/) {}

    // --- The end, each for its kind of fight. Whoever shows it leads the player out of the fight
    // afterwards, see BattleScene::leave.
    virtual void showResult(const FightResult&) { leave(); }
    // Waves that the player has stood in the endless challenge, and the place that this gave.
    virtual void showMoonResult(int /*waves*/, int /*rank*/) { leave(); }
    virtual void showArenaResult(bool /*won*/, const pb::ArenaEndFightResponse&) { leave(); }
    virtual void showTowerResult(const pb::HeavenRushTowerEndFightRequest& /*report*/,
                                 const pb::HeavenRushTowerEndFightResponse&)
    {
        leave();
    }
    virtual void showWorldBossResult(const Outcome&) { leave(); }

private:
    void leave();

    BattleScene* _fight = nullptr;
};
