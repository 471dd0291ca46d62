#include "game/role/LifeBar.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "game/common/Consts.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr Size bar{80, 12};
static constexpr float rim = 2;

static constexpr Color rimColor{26, 10, 4};
static constexpr Color empty{52, 10, 8};
// From top to bottom.
static constexpr Color ours[]{{172, 240, 112}, {82, 170, 52}};
static constexpr Color theirs[]{{255, 150, 112}, {208, 62, 40}};

void LifeBar::draw(Painter& painter)
{
    const Rect whole{-bar.width / 2, 0, bar.width, bar.height};
    const auto within = [&whole](float by) {
        return Rect{whole.x + by, whole.y + by, whole.width - 2 * by, whole.height - 2 * by};
    };
    // Two rectangles that cross have round enough corners at this size.
    painter.fill({whole.x + rim, whole.y, whole.width - 2 * rim, whole.height}, rimColor);
    painter.fill({whole.x, whole.y + rim, whole.width, whole.height - 2 * rim}, rimColor);
    painter.fill(within(rim), empty);
    Rect full = within(rim);
    full.width *= percent_ / 100;
    const Color* const shades = ours_ ? ours : theirs;
    painter.fill(full, shades[0], shades[1]);
}

void LifeBar::rise(int amount, bool critical)
{
    if (!loop().display || amount == 0) return; // nobody looks
    TextStyle style = loop().layouts.style("white");
    style.size = critical ? 44 : 32;
    if (critical) style.color = {255, 211, 58};
    if (amount < 0) style.color = {140, 240, 90};
    auto& number = add(make<Label>(
        critical ? fmt::format("暴击 {}", amount) : fmt::format("{:+}", -amount), style));
    number.setAnchor({0.5f, 0});
    number.setPosition(0, bar.height);
    number.run(
        sequence(spawn(easeOut(moveBy(0.7, {0, 56}), 2), sequence(delay(0.45), fadeOut(0.25))),
                 removeSelf()));
}
