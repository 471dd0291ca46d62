/*
 * Fills a small window with the conditions and up to five rewards, and stands it beside the place
 * that was pressed. changeBackgroud reckons in the parent's coordinates, so the window has to be
 * added to its parent first.
 */
#include "game/campaign/UIStageLocked.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/pieces/Goods.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr int slots = 5;

UIStageLocked::UIStageLocked(const std::vector<std::string>& conditions,
                             const std::vector<RewardRow>& rewards)
    : Screen("StageLockedUI.ExportJson")
{
    std::string text;
    for (const std::string& condition : conditions) text += (text.empty() ? "" : "\n") + condition;
    get<Label>("label_unlock").setText(text);
    setTouchEnabled(true); // or the place below it would be pressed
    // The touch is not claimed, so it can go on to other listeners. Removal waits a frame, so that
    // the window does not go from within its own callback.
    loop().touches.listenFirst(this, 0, {.began = [this](const Touch&) {
                                   afterFrames(1, [this] { remove(); });
                                   return Claim::no;
                               }});
    for (int i = 0; i < slots; ++i) {
        auto& cell = get<Widget>(fmt::format("itembg{}", i + 1));
        const auto slot = static_cast<std::size_t>(i);
        cell.setVisible(slot < rewards.size());
        if (slot < rewards.size()) showGoods(cell, Goods::of(rewards[slot]));
    }
}

void UIStageLocked::changeBackgroud(const Node& place, float onTop)
{
    constexpr float away = 76;
    constexpr float edge = 10;
    const Vec2 middle{place.size().width / 2, place.size().height / 2};
    const Vec2 at = parent()->fromScreen(place.toScreen(middle));
    const bool below = at.y > design.height / 2;
    // Keeps 10 free at either side. For a place at x 30 and a window 400 wide, 30 - 200 = -170
    // becomes 10.
    setPosition(std::clamp(at.x - size().width / 2, edge, design.width - size().width - edge),
                below ? at.y - away - size().height : at.y + away + onTop);

    constexpr float corner = 50;
    auto& pointer = get("jiantou");
    pointer.setRotation(below ? 0 : 180);
    // Aims at the place even where the window was pushed aside, but stays 50 from the corners: in
    // that example 30 - 10 = 20 becomes 50.
    pointer.setPosition(std::clamp(at.x - x(), corner, size().width - corner),
                        below ? size().height : 0);
}
