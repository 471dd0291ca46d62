#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/pieces/SkillSlot.hpp"
#include "game/role/RoleRef.hpp"

#include <memory>
#include <vector>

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
    // A hero's part of the screen.
    struct Part
    {
        RoleRef role;
        Widget* portrait;
        engine::ProgressBar* blood;
    };
    void showPlayers();
    void showMain(Widget& part, RoleSprite& hero);
    void showMercenary(Widget& part, RoleSprite& mercenary);
    void setSkills();

    std::vector<Part> parts_;
    int opponents_ = 0; // mercenaries that have come
    std::vector<std::unique_ptr<SkillSlot>> skills_;
};
