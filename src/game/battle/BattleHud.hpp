#pragma once

#include "game/scenes/Screen.hpp"

class RoleSprite;

// What lies over a fight. The fight tells it whatever somebody may want to see; this one shows
// nothing and lets everything happen at once, as simulated fights like it.
class BattleHud : public Screen
{
public:
    BattleHud() : Screen("BattleHud.ExportJson") {}
    using Screen::Screen;

    // Before the fight.
    virtual void countDown(Then<> then) { then(); }

    // Once a frame, for clocks and cooldowns.
    virtual void update(double /*timeLeft*/) {}
    virtual void setHeroEntryHp(int /*hp*/, int /*max*/) {}
    virtual void setMonsterEntryHp(int /*hp*/, int /*max*/) {}
    virtual void setComboNum(int /*count*/, RoleSprite&) {}
    virtual void onSpawn(RoleSprite& /*monster*/) {}
    virtual void onDamage(RoleSprite& /*target*/, int /*amount*/) {}
    virtual void onAutoSkill(RoleSprite& /*caster*/) {}
};
