#pragma once

#include "game/pieces/SkillSlot.hpp"

#include <array>
#include <memory>

class BattleScene;
class SkillData;

// The skills that a player casts in a fight: the four of the hero and, in the fifth slot, the
// pet's, where there is one.
class SkillButtons
{
public:
    static constexpr int petSlot = 5;

    // A panel with the fragments "skill_1" to "skill_4" and perhaps "skill_5", which outlives this.
    SkillButtons(engine::Widget& panel, BattleScene& fight);

    // Once a tick: skills cool down on the fight's own time.
    void update();
    // The tutorial presses the buttons through this. A skill cools down even if the hero was too
    // busy to cast it.
    void useSkillByIndex(int slot);

private:
    void set(int number, const SkillData& skill);
    bool cast(int number);

    engine::Widget& _panel;
    BattleScene& _fight;
    std::array<std::unique_ptr<SkillSlot>, petSlot> _slots;
    double _time = 0; // up to which they have cooled down
};
