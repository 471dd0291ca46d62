/*
 * Shows a headquarters' hit points as a bar and as text, and jolts its picture when they are below
 * the maximum.
 */
#include "game/hud/Towers.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"

#include <fmt/format.h>

using namespace engine;

// Something of it has just been lost.
static void startle(Widget& tower)
{
    // A blow during the jolt is passed over, so that movements don't pile up.
    if (tower.acting()) return;
    constexpr Color sore{255, 120, 120};
    tower.setTint(sore);
    tower.run(sequence(scaleTo(0.1, 1.3f), scaleTo(0.1, 0.8f), scaleTo(0.1, 1), tintTo(0, white)));
    // Runs beside the scaling; both take 0.3 seconds and end where they began.
    tower.run(sequence(moveBy(0.15, {0, 6}), moveBy(0.15, {0, -6})));
}

void TowerBar::show(const Node& hud, int hp, int max) const
{
    hud.get<ProgressBar>(bar).setPercent(hp, max);
    hud.get<Label>(text).setText(fmt::format("{}/{}", hp, max));
    if (hp < max) startle(hud.get<Widget>(picture));
}
