/*
 * Paints a bar from the last percentage it was told: first the rim, then the dark ground, then the
 * coloured part on top. The order matters, as each covers the one before.
 */
#include "game/role/LifeBar.hpp"

#include "engine/Painter.hpp"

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
    if (percent_ <= 0) return; // the dead have none
    // The bar is centred on the node's x, so it needs only to be placed over the middle of the
    // figure.
    const Rect whole{-bar.width / 2, 0, bar.width, bar.height};
    const auto within = [&whole](float by) {
        return Rect{whole.x + by, whole.y + by, whole.width - 2 * by, whole.height - 2 * by};
    };
    // Two rectangles that cross have round enough corners at this size.
    painter.fill({whole.x + rim, whole.y, whole.width - 2 * rim, whole.height}, rimColor);
    painter.fill({whole.x, whole.y + rim, whole.width, whole.height - 2 * rim}, rimColor);
    painter.fill(within(rim), empty);
    Rect full = within(rim);
    // Inside the rim 76 are left, so 50 percent fills 38. Nothing cuts the width here, so the
    // percentage has to stay at 100 or below.
    full.width *= percent_ / 100;
    const Color* const shades = ours_ ? ours : theirs;
    painter.fill(full, shades[0], shades[1]);
}
