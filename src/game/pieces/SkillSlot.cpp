/*
 * Runs a cool-down as a single number: passed_ climbs from 0 to coolDown_, and once there the
 * skill has rested. Casting, update() and showWait() change that number, and show() draws the slot
 * from it. Being unlocked and having a caster are kept apart from it, so time goes on for a slot
 * that can't be cast.
 */
#include "game/pieces/SkillSlot.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

using namespace engine;

// Frames don't add up to whole seconds exactly.
static constexpr double rounding = 1e-6;

SkillSlot::SkillSlot(Widget& slot) : slot_(slot)
{
    slot.get<Widget>("skill_icon").onPress([this](Press press, const Touch&) {
        this->press(press);
    });
    show();
}

void SkillSlot::setSkill(const std::string& icon, double coolDown, bool unlocked)
{
    const Picture round = loop().pictures.frame("yuan_" + icon);
    slot_.get<Image>("skill_icon").setPicture(round);
    slot_.get<ProgressBar>("skill_cover").setPicture(round);
    coolDown_ = coolDown;
    // A skill that was just set has nothing to wait for.
    passed_ = coolDown;
    unlocked_ = unlocked;
    show();
}

void SkillSlot::press(Press press)
{
    slot_.get("skill_bright")
        .setVisible(ready() && (press == Press::began || press == Press::moved));
    // The tests go from left to right: cast_ is asked only when the slot is ready, and only its
    // yes starts the wait.
    if (press == Press::ended && ready() && cast_ && cast_()) startCoolDown();
}

void SkillSlot::startCoolDown()
{
    passed_ = 0;
    show();
}

void SkillSlot::update(double seconds)
{
    if (passed_ >= coolDown_) return;
    passed_ += seconds;
    // Snaps to the full value, so that ready() and show() can compare without a tolerance.
    if (passed_ + rounding >= coolDown_) passed_ = coolDown_;
    show();
}

void SkillSlot::showWait(double left)
{
    // With a cool-down of 8 and 3 left, passed_ is 5. More left than the whole cool-down counts as
    // just cast.
    passed_ = coolDown_ - std::clamp(left, 0., coolDown_);
    show();
}

void SkillSlot::setCaster(bool stands)
{
    if (stands != stands_) {
        stands_ = stands;
        show();
    }
}

void SkillSlot::show()
{
    const bool resting = passed_ >= coolDown_;
    // Resting is tested first, which also keeps a cool-down of 0 out of the division.
    const float part = resting ? 1 : static_cast<float>(passed_ / coolDown_);
    auto& cover = slot_.get<ProgressBar>("skill_cover");
    cover.setVisible(unlocked_ && stands_);
    cover.setPercent(100 * part);

    auto& line = slot_.get("skill_line");
    line.setVisible(!resting);
    line.setPosition(line.x(), cover.bounds().y + cover.size().height * (1 - part));

    // The first second counts before a number shows.
    const double seconds = std::floor(passed_ + rounding);
    auto& time = slot_.get<Label>("skill_time");
    time.setVisible(!resting && seconds >= 1);
    // Of 8 seconds with 2.5 passed, 2 count and the label reads 6秒; a cool-down of 7.5 would give
    // 5.5秒.
    time.setText(fmt::format("{:.14g}秒", coolDown_ - seconds));
}
