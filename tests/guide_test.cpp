#include "EngineTest.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/UIGuide.hpp"

#include <gmock/gmock.h>

#include <ostream>
#include <string>

using namespace testing;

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

struct Tap
{
    const char* name;
    std::optional<int> touches;
    Vec2 at;
    bool reaches;
    bool stays;
};
void PrintTo(const Tap& tap, std::ostream* out)
{
    *out << tap.name;
}

constexpr Rect target{500, 300, 100, 60};
constexpr Vec2 onTarget{550, 330}, onItsEdge{500, 330}, beside{300, 330};

class GuideTouches : public GuideOverlay, public WithParamInterface<Tap>
{};

} // namespace

TEST_P(GuideTouches, ReachWhatTheStepAllows)
{
    const Tap& one = GetParam();
    show({.pos = target, .isSwallowTouches = one.touches});
    tap(one.at);
    EXPECT_EQ(taps, one.reaches ? 1 : 0);
    EXPECT_EQ(there(), one.stays);
}

INSTANTIATE_TEST_SUITE_P(All, GuideTouches,
                         Values(Tap{"all", GuideStep::all, beside, true, false},
                                Tap{"none", GuideStep::none, onTarget, false, false},
                                Tap{"unsaid", {}, onTarget, false, false},
                                Tap{"inside", GuideStep::inside, onTarget, true, false},
                                Tap{"edge", GuideStep::inside, onItsEdge, false, true},
                                Tap{"outside", GuideStep::inside, beside, false, true}),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(GuideOverlay, WhereATouchBeganDecides)
{
    show({.pos = target, .isSwallowTouches = GuideStep::inside});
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
    guide.setTagToExit(0);
    tap(beside);
    tap(onTarget);
    EXPECT_EQ(taps, 2);
    EXPECT_TRUE(there());
    guide.setTagToExit(1);
    EXPECT_FALSE(there());
    guide.exit(); // again, from somebody who held on to it
}

// A chain that breaks must not leave the player before a screen that takes no touch.
TEST_F(GuideOverlay, ATapGoesOnToTheNextStepOrClosesTheLast)
{
    int asked = 0;
    bool hasNext = true;
    const GuideStep step{.pos = target, .isSwallowTouches = GuideStep::none, .toNextGuide = true};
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
    const GuideStep point{
        .pos = {500, 100, 80, 0}, .isSwallowTouches = GuideStep::inside, .des = {"点这里"}};
    show(point);
    tap({540, 150});
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(there());
}
