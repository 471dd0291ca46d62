/*
 * Checks the overlay that guides a player to a control: which touches it lets through, when it
 * closes, and where its hand and hint stand. The fixture lays a button under the whole screen and
 * show() puts a guide on top, so a higher count in taps proves that a touch went through. Tests
 * that loop over cases close a guide that is still there before they show the next. The last test
 * needs no overlay: it compares the steps in the guide tables with the controls in the layouts.
 */
#include "tests/EngineTest.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"

#include <nlohmann/json.hpp>

#include <optional>

namespace {

// A guide over a screen that counts the taps which reach it.
class GuideOverlay : public EngineTest
{
protected:
    GuideOverlay()
    {
        auto& below = scene->add(button(design.width, design.height));
        below.setPosition(design.width / 2, design.height / 2);
        below.onTap([this] { ++taps; });
    }

    // Runs one frame so that the guide is in place before the test touches it. Without next the
    // guide has nobody to ask for a further step.
    UIGuide& show(GuideStep step, std::function<bool()> next = {})
    {
        auto& guide = scene->add(make<UIGuide>(std::move(step), std::move(next)),
                                 UIGuide::guideOrder, UIGuide::guideTag);
        frames(1);
        return guide;
    }
    bool there() const { return UIGuide::on(*scene); }

    int taps = 0;
};

constexpr Rect target{500, 300, 100, 60};
// The target spans x from 500 to 600 and y from 300 to 360. onTarget is its middle, onItsEdge has
// exactly its smallest x, and beside lies 200 to the left of that.
constexpr Vec2 onTarget{550, 330}, onItsEdge{500, 330}, beside{300, 330};

} // namespace

TEST_F(GuideOverlay, TouchesReachWhatTheStepAllows)
{
    // reaches tells whether the button below gets the tap, stays whether the guide survives it. A
    // step that says nothing about touches acts like none: the tap is swallowed and closes the
    // guide. With inside, the edge itself counts as outside, so a tap at x = 500 neither passes
    // nor closes.
    struct
    {
        const char* name;
        std::optional<int> touches;
        Vec2 at;
        bool reaches, stays;
    } const cases[]{
        {"all", GuideStep::all, beside, true, false},
        {"none", GuideStep::none, onTarget, false, false},
        {"unsaid", {}, onTarget, false, false},
        {"on the target", GuideStep::inside, onTarget, true, false},
        {"on its edge", GuideStep::inside, onItsEdge, false, true},
        {"beside it", GuideStep::inside, beside, false, true},
    };
    for (const auto& one : cases) {
        taps = 0;
        UIGuide& guide = show({.pos = target, .isSwallowTouches = one.touches});
        tap(one.at);
        EXPECT_EQ(taps, one.reaches ? 1 : 0) << one.name;
        EXPECT_EQ(there(), one.stays) << one.name;
        if (there()) guide.exit();
    }
}

TEST_F(GuideOverlay, WhereATouchBeganDecides)
{
    show({.pos = target, .isSwallowTouches = GuideStep::inside});
    // A finger that slides onto the target does not count as a tap on it, while one that started
    // there closes the guide even when it lifts 250 away.
    loop.touches.began(0, beside);
    loop.touches.moved(0, onTarget);
    loop.touches.ended(0, onTarget);
    EXPECT_TRUE(there());
    loop.touches.began(0, onTarget);
    loop.touches.moved(0, beside);
    loop.touches.ended(0, beside);
    EXPECT_FALSE(there());
}

TEST_F(GuideOverlay, StaysUntilItIsTakenAwayIfItIsToldSo)
{
    UIGuide& guide = show({.pos = target, .isSwallowTouches = GuideStep::all});
    // Without this the first tap would already close the guide, as the case "all" above shows.
    guide.setStays(true);
    tap(beside);
    tap(onTarget);
    EXPECT_EQ(taps, 2);
    EXPECT_TRUE(there());
    guide.exit();
    EXPECT_FALSE(there());
    guide.exit(); // again, from somebody who held on to it
}

// A chain that breaks must not leave the player before a screen that takes no touch.
TEST_F(GuideOverlay, ATapGoesOnToTheNextStepOrClosesTheLast)
{
    int asked = 0;
    bool hasNext = true;
    const GuideStep step{.pos = target, .isSwallowTouches = GuideStep::none, .toNextGuide = true};
    // The comma counts the question and then gives hasNext as the answer. Both are captured by
    // reference, so the test changes the next answer by setting the variable.
    show(step, [&] { return ++asked, hasNext; });
    tap(beside);
    EXPECT_EQ(asked, 1);
    EXPECT_TRUE(there()); // until the next step takes its place
    hasNext = false;
    tap(beside);
    EXPECT_FALSE(there());
}

// The hint stands beside the target, on the screen, and the hand lies on the target's edge.
TEST_F(GuideOverlay, HandAndHintKeepOutOfEachOthersWay)
{
    // The hand takes the middle of the target's width, and the upper edge when it points from
    // above: for {851, 35, 227, 65} that is 851 + 227 / 2 = 964.5 and 35 + 65 = 100. With upOrDown
    // 1 it lies on the lower edge, 118 in the fourth case. The hint starts at the target's left,
    // but in these cases never further right than 634.
    struct
    {
        Rect pos;
        int upOrDown;
        Vec2 hand, hint;
    } const cases[]{
        {{700, 199}, 0, {700, 199}, {634, 299}}, // low: from above
        {{100, 200}, 0, {100, 200}, {100, 300}}, // and from here on from below
        {{851, 35, 227, 65}, 0, {964.5f, 100}, {634, 135}},
        {{508, 118, 348, 240}, 1, {682, 118}, {508, 358}},
        {{900, 684}, 0, {900, 684}, {634, 384}},
        {{72, 310}, 2, {72, 310}, {72, 110}},
        {{72, 301}, 1, {72, 301}, {72, 1}},
    };
    for (const auto& one : cases) {
        UIGuide& guide = show({.pos = one.pos, .upOrDown = one.upOrDown, .des = {"点这里"}});
        for (const auto& part : guide.children()) {
            if (dynamic_cast<GuideHint*>(part.get())) {
                EXPECT_EQ(part->position(), one.hint) << one.pos.x;
            }
            if (dynamic_cast<GuideHand*>(part.get())) {
                EXPECT_EQ(part->position(), one.hand) << one.pos.x;
            }
        }
        guide.exit();
    }
}

// A point that has a hint is as large as a finger: the hole, and what takes the tap.
TEST_F(GuideOverlay, APointWithAHintCanBeTouchedAbove)
{
    // With no height the area has no inside of its own. The tap at 150 is 50 above it, so it
    // passes only if the hint makes the area larger.
    const GuideStep point{
        .pos = {500, 100, 80, 0}, .isSwallowTouches = GuideStep::inside, .des = {"点这里"}};
    show(point);
    tap({540, 150});
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(there());
}

// The tables say where controls stand in the layouts. Who moves one of them moves the hand as well.
TEST_F(EngineTest, GuidesPointAtTheirControls)
{
    struct
    {
        const char* table;
        const char* guide;
        int step;
        const char* layout;
        const char* control;
    } const points[]{
        {"questGuides", "112", 1, "MainSceneUILayer", "hero_header_vip"},
        {"questGuides", "116", 1, "MainSceneUILayer", "btn_shoucong"},
        {"questGuides", "117", 2, "StageSweepUI", "btnStartSweep"},
        {"questGuides", "117", 3, "SweepResult", "btn_back"},
        {"questGuides", "117", 4, "StageDetailUI", "exit"},
        {"questGuides", "117", 5, "StageSelectUI", "btn_back"},
        {"questGuides", "120", 1, "MainSceneUILayer", "hero_header_vip"},
        {"questGuides", "120", 2, "UIVip", "btn_next"},
        {"questGuides", "120", 3, "UIVip", "Button_back"},
        {"questGuides", "122", 1, "MainSceneUILayer", "btn_shoucong"},
        {"questGuides", "122", 2, "ShopMain", "itemPanel"},
        {"questGuides", "122", 4, "BuyWin", "buyBtn"},
        {"questGuides", "122", 5, "CategoryGoods", "exitBtn"},
        {"questGuides", "124", 2, "UITroupe", "card_1"},
        {"questGuides", "124", 3, "UITroupe", "close"},
        {"questGuides", "123", 2, "Uipet", "Button_2"},
        {"questGuides", "123", 3, "Uipet", "Button_summon"},
        {"questGuides", "125", 3, "Uipet_detaile", "Button_add20"},
        {"questGuides", "125", 4, "Uipet_detaile", "Button_close"},
        {"questGuides", "126", 3, "Uipet_detaile", "Image_skill_1"},
        {"questGuides", "126", 4, "Uipet_skill_up", "Button_level_up"},
        {"questGuides", "126", 5, "Uipet_skill_up", "Button_close"},
        {"questGuides", "127", 1, "MainSceneUILayer", "btn_goddess"},
        {"questGuides", "127", 3, "UIGoddessMsg", "button_summon"},
        {"questGuides", "127", 4, "UIGoddessMsg", "close_all"},
        {"questGuides", "128", 3, "UIGoddessInfo", "button_wake"},
        {"questGuides", "128", 4, "UIGoddessWake", "button_wake"},
        {"questGuides", "128", 5, "UIGoddessWake", "button_close"},
        {"questGuides", "128", 6, "StageSelectUI", "btn_back"},
        {"questGuides", "129", 3, "UIGoddessInfo", "button_rune"},
        {"questGuides", "129", 4, "UIGoddessRune", "button_slot"},
        {"questGuides", "129", 6, "UIBagRune", "button_instead"},
        {"questGuides", "129", 7, "UIGoddessRune", "button_close"},
        {"featureGuides", "Quest", 1, "UIQuest", "cash_btn_quest"},
        {"featureGuides", "Shop", 1, "ShopMain", "itemPanel"},
        {"featureGuides", "Shop", 3, "BuyWin", "buyBtn"},
        {"featureGuides", "Shop", 4, "ShopMain", "exitBtn"},
        {"featureGuides", "VIP", 1, "UIVip", "btn_next"},
        {"featureGuides", "VIP", 2, "UIVip", "Button_back"},
        {"featureGuides", "Arena", 3, "UITroupe", "close"},
        {"featureGuides", "Goddess", 2, "UIGoddessMsg", "button_summon"},
        {"featureGuides", "WearRune", 1, "UIGoddessRune", "button_slot"},
        {"featureGuides", "WearRune", 4, "UIBagRune", "button_instead"},
        {"featureGuides", "GoddessWake", 3, "UIGoddessWake", "button_wake"},
        {"featureGuides", "main_star_icon", 3, "UISlaveUpStar", "btn_slave_debri_add"},
        {"featureGuides", "main_equip_icon", 1, "EquipUI", "slot_2"},
    };
    // A distance in a straight line: 30 across and 20 up is about 36 and passes, 30 and 30 is
    // about 42 and fails.
    constexpr float near = 40;
    for (const auto& [table, guide, number, layout, control] : points) {
        SCOPED_TRACE(std::string(guide) + ", " + control);
        const auto& rows = loop.layouts.document(std::string(table) + ".json").at(guide);
        // A guide's entry is either the list of steps itself or an object that keeps the list
        // under "steps".
        const auto& steps = rows.is_array() ? rows : rows.at("steps");
        // The points number their steps from 1, the array counts from 0.
        const GuideStep step = readGuideStep(steps.at(static_cast<std::size_t>(number - 1)));
        // Compares the middle of the edge that the hand lies on, the upper one for side 2 and
        // otherwise the lower, so target and control may differ in size.
        const bool above = step.side() == 2;
        const auto edge = [above](const Rect& area) {
            return Vec2{area.x + area.width / 2, above ? area.y + area.height : area.y};
        };
        const auto screen = loop.layouts.load(std::string(layout) + ".ExportJson");
        const Vec2 at = edge(placeOn(*screen, screen->get(control)));
        EXPECT_LT(length(edge(step.pos) - at), near) << "it stands at " << at.x << ", " << at.y;
    }
}
