#pragma once

#include "engine/Widget.hpp"

#include <functional>
#include <string>

// A skill that the player casts in a fight. A press casts it; then its icon fills up again under a
// running line, with the seconds that are left, and until it is full no press counts. Time is what
// its owner says has passed, so that a fight that stands still stops its skills as well.
class SkillSlot
{
public:
    // A copy of the fragment "skill_slot", which outlives this.
    explicit SkillSlot(engine::Widget& slot);
    SkillSlot(const SkillSlot&) = delete;

    // The icon as in lists of skills. A locked skill stays grey and can't be cast.
    void setSkill(const std::string& icon, double coolDown, bool unlocked);
    // Casts the skill. It may be refused, and is ready still.
    void onCast(std::function<bool()> cast) { cast_ = std::move(cast); }

    // Dark and not to be cast, however long it has cooled down, while nobody is there to cast it.
    void setCaster(bool stands);

    bool ready() const { return unlocked_ && stands_ && passed_ >= coolDown_; }
    // For who casts it without a press.
    void startCoolDown();
    void update(double seconds);
    // For who knows by itself how many seconds are left.
    void showWait(double left);

private:
    void press(engine::Press press);
    void show();

    engine::Widget& slot_;
    std::function<bool()> cast_;
    double coolDown_ = 0;
    double passed_ = 0; // since the last cast
    bool unlocked_ = false;
    bool stands_ = true;
};
