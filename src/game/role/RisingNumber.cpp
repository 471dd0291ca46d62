/*
 * Turns a change of hit points into a label that pops up over a figure, rises and removes itself.
 * showNumber picks text and style, placeAbove finds a spot that stays on the screen, and
 * standAbove pushes the label over the numbers that are already there. The labels are children of
 * the battlefield, not of the figure, so they stay where the blow fell.
 */
#include "game/role/RisingNumber.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/role/RoleSprite.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr int inFront = 1 << 20;
static constexpr float overTheHead = 16;
static constexpr float riseSpeed = 85; // points a second, the same for all, so that none meet

namespace {

class RisingNumber : public Label
{
public:
    using Label::Label;

    // Where it ends up standing free, since blows that fall together would hide each other's.
    void standAbove(Vec2 place, const Node& field)
    {
        // Each move may put it onto a number that was already checked, so the search is repeated,
        // but it ends after six rounds even in a crowd.
        constexpr int tries = 6;
        setPosition(place);
        for (int i = 0; i < tries; ++i)
            for (const auto& child : field.children())
                if (const auto* const other = dynamic_cast<RisingNumber*>(child.get()))
                    if (other != this && covers(*other))
                        setPosition(x(), other->y() + other->size().height);
    }

private:
    bool covers(const RisingNumber& other) const
    {
        // Labels stand on the middle of their lower edge: half of both widths decides sideways,
        // while upwards the spans from y to y plus height must overlap.
        return std::abs(x() - other.x()) < (size().width + other.size().width) / 2 &&
               y() < other.y() + other.size().height && other.y() < y() + size().height;
    }
};

} // namespace

Vec2 placeAbove(const RoleSprite& role, Vec2 above)
{
    constexpr float highest = 590; // on the screen, below clock and bars
    constexpr float overTheFeet = 60;
    const Node& field = role.getGameLayer().field();
    const Vec2 place = field.toScreen(role.position() + above);
    const float feet = field.toScreen(role.position()).y;
    // The limit is 590 or 60 over the feet, whichever is higher. With the feet at 200 and a head
    // at 700 the place is 590; with the feet at 560 it may go up to 620.
    return field.fromScreen({place.x, std::min(place.y, std::max(highest, feet + overTheFeet))});
}

void showNumber(const RoleSprite& role, int amount, bool critical)
{
    if (!loop().display || amount == 0) return; // nobody looks
    TextStyle style = loop().layouts.style("white");
    style.size = critical ? 44 : 30;
    if (critical) style.color = {255, 211, 58};
    // Comes after the critical colour and so overrides it: healing is green in either case.
    if (amount < 0) style.color = {140, 240, 90};
    // Damage of 25 reads -25 and healing, which arrives as -40, reads +40. A critical hit shows
    // its amount without a sign.
    const std::string text =
        critical ? fmt::format("暴击 {}", amount) : fmt::format("{:+}", -amount);
    Node& field = role.getGameLayer().field();
    auto& number = field.add(make<RisingNumber>(text, style), inFront);
    // Must come before standAbove, which measures from this anchor.
    number.setAnchor({0.5f, 0});
    const Armature& body = role.armature();
    number.standAbove(placeAbove(role, {0, body.y() + body.bounds().height + overTheHead}), field);
    number.setScale(0.5f);
    const double stays = critical ? 0.6 : 0.4;
    const double fades = 0.25;
    const double appears = 0.16;
    // A critical number lasts 1.01 seconds and climbs about 86 points, another one 0.81 seconds
    // and about 69.
    const double lasts = appears + stays + fades;
    number.run(
        sequence(easeBackOut(scaleTo(appears, 1)), delay(stays), fadeOut(fades), removeSelf()));
    // Runs beside the sequence and for just as long, so the number is still rising when it is
    // removed.
    number.run(moveBy(lasts, {0, static_cast<float>(lasts) * riseSpeed}));
}
