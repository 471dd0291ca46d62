#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/pieces/SkillSlot.hpp"
#include "game/role/RoleRef.hpp"

#include <map>
#include <memory>
#include <vector>

class arenaPlayerPB;
namespace engine {
class ProgressBar;
}

// What lies over a duel in the arena: both sides with what is left of each hero, the time, and the
// skills that the player's hero casts on his own. The player only looks on.
class UIArenaBattle : public BattleHud
{
public:
    UIArenaBattle();

    void enter(BattleScene& fight) override;
    void countDown(Then<> then) override;
    void onSpawn(RoleSprite& opponent) override;
    void update(double timeLeft) override;
    void showArenaResult(bool won, const pb::ArenaEndFightResponse& reply) override;

private:
    // A hero's part of the screen. It is there before he comes.
    struct Place
    {
        Widget* portrait;
        engine::ProgressBar* blood;
        RoleRef hero = {};
    };
    using Side = std::map<int, Place>; // by role
    Side showSide(const arenaPlayerPB& player, const char* main, const char* mercenary);
    static void meet(Side& side, RoleSprite& hero);
    void setSkills();

    Side ours_;
    Side theirs_;
    std::vector<std::unique_ptr<SkillSlot>> skills_;
};
