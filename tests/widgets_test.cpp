/*
 * Tries the scrolling view, the list and the held button of the engine in a running scene. The
 * fixture owns a clock that moves only when frames() is called, so a test decides exactly how much
 * time lies between two touches. Touches go into the loop as a finger's would and reach the
 * widgets from there. The y axis points up: a list that shows its top therefore has a negative
 * offset, and 0 is its lower end.
 */
#include "engine/Button.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "engine/ScrollView.hpp"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

// A running scene on a clock of its own, and a finger.
class Widgets : public Test
{
protected:
    Widgets()
    {
        loop.files.searchLast(GAME_RESOURCES);
        loop.files.searchLast(GAME_SOURCES "/resource");
        loop.scenes.replace(scene);
        frames(1);
    }

    // Sixty frames make a second. The clock moves first, so that the frame sees the time it stands
    // for.
    void frames(int count)
    {
        for (; count > 0; --count) {
            clock->advance(1.0 / 60);
            loop.frame();
        }
    }

    // Press and release fall into the same frame, so no time passes for a hold.
    void tap(Vec2 at)
    {
        loop.touches.began(0, at);
        loop.touches.ended(0, at);
    }

    // A drag over several frames; the finger rests before it is lifted, or throws.
    void drag(Vec2 from, Vec2 to, bool throws = false)
    {
        // Six equal moves with a frame before each: from y 20 to y 140 the finger goes 20 per
        // frame. The last one lands exactly on the end, where it is lifted.
        constexpr int steps = 6;
        loop.touches.began(0, from);
        for (int i = 1; i <= steps; ++i) {
            frames(1);
            loop.touches.moved(0, from + (to - from) * (static_cast<float>(i) / steps));
        }
        // Twenty frames are a third of a second without movement, which takes the speed out of the
        // drag.
        if (!throws) frames(20);
        loop.touches.ended(0, to);
    }

    // Has no texture, just a size, which is enough to be laid out and touched.
    static std::shared_ptr<Button> button(float width, float height)
    {
        return make<Button>(Picture{nullptr, {0, 0, width, height}, {}});
    }

    // The loop owns the clock; this pointer is kept to move it. It has to stand before loop, since
    // members are made in the order of their declaration.
    ManualClock* clock = new ManualClock;
    Loop loop{std::unique_ptr<Clock>(clock)};
    std::shared_ptr<Scene> scene = make<Scene>("Test");
};

} // namespace

TEST_F(Widgets, AScrollViewsOffsetRunsFromTheTopToZeroAndFromZeroToTheRightEnd)
{
    auto& view = scene->add(make<ScrollView>(ScrollView::Direction::both, Size{300, 200}));
    int events = 0;
    view.onScroll([&] { ++events; });
    EXPECT_EQ(view.offset(), (Vec2{0, 0}));

    view.setInnerSize({1000, 700});
    // The view is 200 high and the content 700, so the top shows at 200 - 700 = -500.
    EXPECT_EQ(view.offset(), (Vec2{0, -500})) << "shows the top";
    EXPECT_EQ(events, 1);

    view.setOffset({-100, -200});
    EXPECT_EQ(view.content().position(), (Vec2{-100, -200}));
    EXPECT_EQ(events, 2) << "also by code";
    view.setInnerSize({1000, 800});
    // Growing from 700 to 800 moves the offset by the same 100. The visible lower edge was 500
    // below the top of the content and still is: 700 - 200 = 800 - 300.
    EXPECT_EQ(view.offset(), (Vec2{-100, -300}))
        << "what was seen stays in place when the end grows";

    view.setOffset({-9999, 9999});
    // The range is 300 - 1000 = -700 to 0 across, and 200 - 800 = -600 to 0 upwards.
    EXPECT_EQ(view.offset(), (Vec2{-700, 0})) << "never beyond the content";
    view.setInnerSize({10, 10});
    // The content is at least as large as the view, so there is nothing to scroll here.
    EXPECT_EQ(view.innerSize(), (Size{300, 200}));
    EXPECT_EQ(view.offset(), (Vec2{0, 0}));
}

TEST_F(Widgets, ADragInAListScrollsAndPressesNothing)
{
    auto& list = scene->add(make<ListView>(ListView::Direction::vertical, Size{300, 200}));
    std::vector<std::string> heard;
    for (int i = 0; i < 10; ++i)
        list.push(button(300, 50)).onPress([&heard, i](Press press, const Touch&) {
            static const char* const names[] = {"began", "moved", "ended", "cancelled"};
            heard.push_back(std::to_string(i) + " " + names[static_cast<int>(press)]);
        });
    // Ten buttons of 50 are 500 high, in a view of 200.
    EXPECT_EQ(list.offset().y, -300);

    // At offset -300 the finger at y 20 touches the content at y 320, which is 180 below its top:
    // button 3, from 150 to 200. Moving by 5 isn't yet a scroll.
    drag({100, 20}, {100, 25});
    EXPECT_EQ(heard.front(), "3 began");
    EXPECT_EQ(heard.back(), "3 ended") << "a trembling finger still presses";
    EXPECT_EQ(list.offset().y, -300);

    heard.clear();
    drag({100, 20}, {100, 140});
    EXPECT_EQ(heard.front(), "3 began");
    EXPECT_EQ(heard.back(), "3 cancelled");
    // The finger went up 120, from -300 to -180. The tolerance leaves room for the part of the way
    // that passes before the drag counts as one.
    EXPECT_NEAR(list.offset().y, -180, 25);

    const float rested = list.offset().y;
    frames(60);
    EXPECT_EQ(list.offset().y, rested) << "a finger that rested throws nothing";
    drag({100, 20}, {100, 80}, true);
    frames(1);
    const float thrown = list.offset().y;
    frames(10);
    EXPECT_GT(list.offset().y, thrown + 5);
    frames(300);
    EXPECT_FALSE(list.moving());

    // More than is left to scroll, so the lower end is pulled above the edge of the view.
    drag({100, 20}, {100, 190});
    EXPECT_GT(list.offset().y, 0) << "gives way beyond its end";
    frames(120);
    EXPECT_EQ(list.offset().y, 0) << "and comes back";

    // The same finger as before, in the other direction, must now move nothing.
    list.setTouchEnabled(false);
    drag({100, 190}, {100, 20});
    EXPECT_EQ(list.offset().y, 0);
}

TEST_F(Widgets, AListKeepsItsItemsInOrderWhateverBecomesOfThem)
{
    auto& list = scene->add(make<ListView>(ListView::Direction::vertical, Size{100, 100}));
    const auto names = [&] {
        std::string all;
        for (int i = 0; i < list.count(); ++i) all += list.item(i).name();
        return all;
    };
    const auto item = [&](const char* name) {
        auto one = button(100, 40);
        one->setName(name);
        return one;
    };
    list.push(item("a"));
    list.push(item("c"));
    list.insert(item("b"), 1);
    list.insert(item("_"), 0);
    EXPECT_EQ(names(), "_abc");
    EXPECT_EQ(list.innerSize().height, 160);
    // Items are stacked from the top, so the first of four with 40 each lies at 160 - 40 = 120.
    EXPECT_EQ(list.item(0).bounds(), (Rect{0, 120, 100, 40}));

    std::string selected;
    list.onSelect([&](int index) { selected += list.item(index).name(); });
    // Removes the item from within its own tap, while the list is still dealing with that touch.
    static_cast<Button&>(list.item(1)).onTap([&] { list.item(1).remove(); });
    // The content is 160 high in a view of 100, so the offset is -60 and the tap meets the content
    // at y 110. Item 1 reaches from 80 to 120.
    tap({50, 50});
    EXPECT_EQ(selected, "a");
    EXPECT_EQ(list.selected(), -1) << "the selected item has gone";
    // The places of the remaining items are checked after a frame, which lays them out anew.
    frames(1);
    EXPECT_EQ(names(), "_bc");
    EXPECT_EQ(list.item(1).bounds(), (Rect{0, 40, 100, 40})) << "the rest moves up";

    list.item(0).setSize({100, 90});
    frames(1);
    // One item of 90 and two of 40.
    EXPECT_EQ(list.innerSize().height, 170);
    EXPECT_EQ(list.item(2).bounds(), (Rect{0, 0, 100, 40}));

    // The copy has items of its own: clearing the list must leave them alone.
    const auto copied = copy(list);
    EXPECT_EQ(copied->count(), 3);
    EXPECT_EQ(copied->offset(), list.offset());
    list.clear();
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(copied->count(), 3);
}

TEST_F(Widgets, AHeldButtonRepeatsItsStep)
{
    auto& plus = scene->add(button(100, 100));
    plus.setPosition(100, 100);
    int count = 0;
    // The step is refused by returning false, here at the eighth call.
    plus.onHold(0.1, [&] { return ++count < 8; });

    tap({100, 100});
    EXPECT_EQ(count, 1) << "a tap is one step, on release";

    count = 0;
    loop.touches.began(0, {100, 100});
    // Five frames are 0.083 seconds, short of the first step at 0.1.
    frames(5);
    EXPECT_EQ(count, 0);
    // Thirteen frames in all are 0.217 seconds: steps at 0.1 and 0.2. The release then adds a
    // third.
    frames(8);
    EXPECT_EQ(count, 2);
    loop.touches.ended(0, {100, 100});
    EXPECT_EQ(count, 3);
    frames(30);
    EXPECT_EQ(count, 3);

    loop.touches.began(0, {100, 100});
    loop.touches.moved(0, {400, 100});
    frames(30);
    loop.touches.ended(0, {400, 100});
    EXPECT_EQ(count, 3) << "slid off";

    count = 0;
    loop.touches.began(0, {100, 100});
    // Two seconds would be room for about twenty steps. After the refusal neither time nor the
    // release adds another.
    frames(120);
    loop.touches.ended(0, {100, 100});
    EXPECT_EQ(count, 8) << "a refused step is the last";

    count = 0;
    loop.touches.began(0, {100, 100});
    // Hiding the button ends the hold for good; showing it again under the same finger doesn't
    // resume it.
    plus.setVisible(false);
    frames(30);
    EXPECT_EQ(count, 0);
    plus.setVisible(true);
    frames(30);
    EXPECT_EQ(count, 0);
}
