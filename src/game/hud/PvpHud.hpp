#pragma once

#include "game/battle/BattleHud.hpp"
#include "game/hud/SkillButtons.hpp"

#include <memory>

// What the fights against other players have in common in which the player casts his skills
// himself: "Panel_skills" with his skills, "Panel_thumbnail" with the whole field, and
// "BitmapLabel_count_down_num" with the time that is left.
class PvpHud : public BattleHud
{
public:
    using BattleHud::BattleHud;

    void enter(BattleScene& fight) override;
    void countDown(Then<> then) override;
    void update(double timeLeft) override;
    void useSkillByIndex(int slot) override { _skills->useSkillByIndex(slot); }

private:
    std::unique_ptr<SkillButtons> _skills;
};
