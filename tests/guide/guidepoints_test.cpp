/*
 * Loads layouts by their file names into a rehearsal client and compares the places of named
 * controls with literal numbers in tables. The two tests for holes measure which share of a
 * control its rectangle leaves bright. The test for the hand checks a point instead: near the
 * middle from side to side, and in the lower part of the control from top to bottom. The numbers
 * are written out here and not read from the guides.
 */
#include "game/guide/Guides.hpp"
#include "game/scenes/Screen.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

#include <algorithm>

// Guides point at fixed places of the screen. Whoever moves one of these controls sends new players
// into the void.

namespace {

// The length that two spans have in common: 0 to 10 and 4 to 20 share min(10, 20) - max(0, 4) = 6.
// Spans that lie apart would give a negative length, and two of those multiplied in seen() would
// look like a bright area, hence the floor at 0.
float common(float from, float size, float otherFrom, float otherSize)
{
    return std::max(std::min(from + size, otherFrom + otherSize) - std::max(from, otherFrom), 0.f);
}

// How much of the control is bright while all else is dimmed.
float seen(const Rect& control, const Rect& hole)
{
    // The share is that of the control, not of the hole, so a hole that is larger than its control
    // still gives 1. A control without width or height would divide by zero.
    return common(control.x, control.width, hole.x, hole.width) *
           common(control.y, control.height, hole.y, hole.height) /
           (control.width * control.height);
}

// Turns a middle point into the corner that Rect starts from: around(1250, 602, 105, 100) is
// {1197.5, 552, 105, 100}.
Rect around(float x, float y, float width, float height)
{
    return {x - width / 2, y - height / 2, width, height};
}

} // namespace

TEST(GuidePoints, HolesShowTheControlsOfTheCity)
{
    const struct
    {
        const char* control;
        Rect hole;
    } rows[]{
        {"hero_header_vip", {160, 540, 57, 57}},
        {"btn_shoucong", {1176, 6, 136, 130}},
        {"btn_goddess", {1213, 295, 90, 110}},
        {"libao_btn", around(1250, 602, 105, 100)},
        {"hero_header_panel", around(179, 670, 344, 140)},
        {"coin", around(870, 716, 862, 55)},
        {"cash", around(870, 716, 862, 55)},
        {"energy", around(870, 716, 862, 55)},
        {"btn_stage", around(175, 98, 335, 180)},
        {"btn_quest", around(175, 98, 335, 180)},
    };
    Client client;
    auto& city = client.scene().add(make<Screen>("MainSceneUILayer.ExportJson"));
    for (const auto& row : rows)
        EXPECT_GT(seen(placeOn(client.scene(), city.get(row.control)), row.hole), 0.8f)
            << row.control;
}

TEST(GuidePoints, HolesShowTheControlsOfTheArena)
{
    const struct
    {
        const char* control;
        Rect hole;
    } rows[]{
        {"lineupBtn", {751, 129, 150, 72}},
        {"challengeBtn", {201, 250, 170, 68}},
        {"confirmBtn", {480, 234, 172, 68}},
    };
    Client client;
    auto& lobby = client.scene().add(make<Screen>("Arena_SelelctionUI.ExportJson"));
    for (const auto& row : rows)
        EXPECT_GT(seen(placeOn(client.scene(), lobby.get(row.control)), row.hole), 0.9f)
            << row.control;
}

TEST(GuidePoints, TheHandTouchesTheLowerEdge)
{
    const struct
    {
        const char* layout;
        const char* control;
        Vec2 hand;
    } rows[]{
        {"StageDetailUI.ExportJson", "btn_clean", {482, 126}},
        {"StageDetailUI.ExportJson", "exit", {1055, 622}},
        {"StageSweepUI.ExportJson", "btnStartSweep", {680, 270}},
        {"SweepResult.ExportJson", "btn_back", {507, 99}},
        {"StageSelectUI.ExportJson", "btn_back", {48, 689}},
        {"UITroupe.ExportJson", "card_1", {190, 288}},
        {"UITroupe.ExportJson", "returnBtn", {1276, 684}},
    };
    Client client;
    for (const auto& row : rows) {
        const auto screen = make<Screen>(row.layout);
        client.scene().add(screen);
        const Rect place = placeOn(client.scene(), screen->get(row.control));
        // For a control at y 100 that is 90 high, the hand may lie between 90 and 160, and at most
        // 15 to either side of the middle.
        EXPECT_NEAR(row.hand.x, place.x + place.width / 2, 15) << row.layout << row.control;
        EXPECT_GT(row.hand.y, place.y - 10) << row.layout << row.control;
        EXPECT_LT(row.hand.y, place.y + place.height * 2 / 3) << row.layout << row.control;
        // The rows share one client, so each layout is taken off before the next one is added.
        screen->remove();
    }
}
