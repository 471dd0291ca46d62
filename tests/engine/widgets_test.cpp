/*
 * Puts widgets on a running scene, feeds them touches, wheel turns and keys, and checks positions
 * and callbacks after a counted number of frames. Scrolling rests on one convention: y grows
 * upwards and the offset is the position of the content, so a list of 500 in a view of 200 shows
 * its top at -300 and its end at 0. Lists, pages and tables build on that. Some effects come at
 * once and others with the next frame or the end of a movement, and the frames between the steps
 * mark the difference. The last tests build widgets from JSON layouts.
 */
#include "tests/EngineTest.hpp"
#include "engine/CheckBox.hpp"
#include "engine/PageView.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Slider.hpp"
#include "engine/TableView.hpp"
#include "engine/TextField.hpp"

#include <nlohmann/json.hpp>

#include <limits>

using Widgets = EngineTest;

TEST_F(Widgets, AScrollViewsOffsetRunsFromTheTopToZeroAndFromZeroToTheRightEnd)
{
    auto& view = scene->add(make<ScrollView>(ScrollView::Direction::both, Size{300, 200}));
    int events = 0;
    view.onScroll([&] { ++events; });
    EXPECT_EQ(view.offset(), (Vec2{0, 0}));

    view.setInnerSize({1000, 700});
    // The view is 200 high and the content 700, so its top is in sight at 200 - 700 = -500.
    EXPECT_EQ(view.offset(), (Vec2{0, -500})) << "shows the top";
    EXPECT_EQ(events, 1);

    view.setOffset({-100, -200});
    EXPECT_EQ(view.content().position(), (Vec2{-100, -200}));
    EXPECT_EQ(events, 2) << "also by code";
    view.setInnerSize({1000, 800});
    // Both before and after, the view is 300 below the top of the content: -200 + 500 and -300 +
    // 600.
    EXPECT_EQ(view.offset(), (Vec2{-100, -300}))
        << "what was seen stays in place when the end grows";

    view.setOffset({-9999, 9999});
    EXPECT_EQ(view.offset(), (Vec2{-700, 0})) << "never beyond the content";
    view.setInnerSize({10, 10});
    // Content smaller than the view is taken to be as large as the view, so there is nothing left
    // to scroll.
    EXPECT_EQ(view.innerSize(), (Size{300, 200}));
    EXPECT_EQ(view.offset(), (Vec2{0, 0}));
}

TEST_F(Widgets, ADragInAListScrollsAndPressesNothing)
{
    auto& list = scene->add(make<ListView>(ListView::Direction::vertical, Size{300, 200}));
    std::vector<std::string> heard;
    for (int i = 0; i < 10; ++i)
        list.push(button(300, 50)).onPress([&heard, i](Press press, const Touch&) {
            // Indexed by the number of the enumerator, so the order has to match that of Press.
            static const char* const names[] = {"began", "moved", "ended", "cancelled"};
            heard.push_back(std::to_string(i) + " " + names[static_cast<int>(press)]);
        });
    EXPECT_EQ(list.offset().y, -300);

    drag({100, 20}, {100, 25});
    // Height 20 in the view is 320 in the content, 180 below its top of 500, and with 50 for a row
    // that is number 3.
    EXPECT_EQ(heard.front(), "3 began");
    EXPECT_EQ(heard.back(), "3 ended") << "a trembling finger still presses";
    EXPECT_EQ(list.offset().y, -300);

    heard.clear();
    drag({100, 20}, {100, 140});
    EXPECT_EQ(heard.front(), "3 began");
    // The press begins before anyone knows that the finger will scroll; when it does, the button
    // is told that its press is off.
    EXPECT_EQ(heard.back(), "3 cancelled");
    // The finger moves 120 and -300 + 120 = -180. The tolerance leaves room for the part that goes
    // by before a drag is recognised.
    EXPECT_NEAR(list.offset().y, -180, 25);

    const float rested = list.offset().y;
    frames(60);
    EXPECT_EQ(list.offset().y, rested) << "a finger that rested throws nothing";
    // The last argument lets go while the finger is still moving, which throws the list.
    drag({100, 20}, {100, 80}, true);
    frames(1);
    const float thrown = list.offset().y;
    frames(10);
    EXPECT_GT(list.offset().y, thrown + 5);
    frames(300);
    EXPECT_FALSE(list.moving());

    // From where the throw ended, 170 more lead past the end at 0.
    drag({100, 20}, {100, 190});
    EXPECT_GT(list.offset().y, 0) << "gives way beyond its end";
    frames(120);
    EXPECT_EQ(list.offset().y, 0) << "and comes back";

    list.setTouchEnabled(false);
    drag({100, 190}, {100, 20});
    EXPECT_EQ(list.offset().y, 0);
}

TEST_F(Widgets, TheWheelScrollsWhatLiesUnderTheMouse)
{
    auto& pages = scene->add(make<PageView>(Size{300, 200}));
    auto& list = pages.push(make<ListView>(ListView::Direction::vertical, Size{300, 200}));
    for (int i = 0; i < 8; ++i) list.push(button(300, 50));
    pages.push(button(300, 200));
    loop.touches.rolled({100, 100}, {0, 90});
    // Comes before the first turn has moved the list, so it has to add to the goal and not to
    // where the list is now: -200 + 90 + 90 = -20.
    loop.touches.rolled({100, 100}, {0, 90});
    frames(30);
    EXPECT_EQ(list.offset().y, -20) << "two notches add up";
    loop.touches.rolled({100, 100}, {0, 90});
    frames(30);
    // The list had 20 left and stops at its end. It still made use of this turn, so the page
    // stays.
    EXPECT_EQ(list.offset().y, 0);
    EXPECT_EQ(pages.currentPage(), 0);
    loop.touches.rolled({100, 100}, {0, 90});
    EXPECT_EQ(pages.currentPage(), 1)
        << "what the inner one has no use for goes on to the outer one";
    // Nothing lies under this point, and the turn must simply have no effect.
    loop.touches.rolled({900, 100}, {0, 90});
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
    EXPECT_EQ(list.item(0).bounds(), (Rect{0, 120, 100, 40}));

    std::string selected;
    list.onSelect([&](int index) { selected += list.item(index).name(); });
    // Removes the button from inside its own callback, while the list still has the selection to
    // deal with.
    static_cast<Button&>(list.item(1)).onTap([&] { list.item(1).remove(); });
    // The content is 160 high and stands at -60, so 50 in the view is 110 in it, inside the second
    // item from 80 to 120.
    tap({50, 50});
    // The handler looks the item up by its index, which therefore still has to mean the tapped one
    // when the handler is called.
    EXPECT_EQ(selected, "a");
    EXPECT_EQ(list.selected(), -1) << "the selected item has gone";
    frames(1);
    EXPECT_EQ(names(), "_bc");
    EXPECT_EQ(list.item(1).bounds(), (Rect{0, 40, 100, 40})) << "the rest moves up";

    list.item(0).setSize({100, 90});
    // A changed size is taken up with the next frame: 90 + 40 + 40 = 170.
    frames(1);
    EXPECT_EQ(list.innerSize().height, 170);
    EXPECT_EQ(list.item(2).bounds(), (Rect{0, 0, 100, 40}));

    list.item(0).setSize({100, 40});
    // The sum stays 170, so the items must be placed anew even though the height of the content
    // does not change.
    list.item(2).setSize({100, 90});
    frames(1);
    EXPECT_EQ(list.item(2).bounds(), (Rect{0, 0, 100, 90})) << "one folds as another unfolds";
    EXPECT_EQ(list.item(0).bounds(), (Rect{0, 130, 100, 40}));

    const auto copied = copy(list);
    EXPECT_EQ(copied->count(), 3);
    EXPECT_EQ(copied->offset(), list.offset());
    list.clear();
    // The copy has items of its own and must not lose them with the original's.
    EXPECT_TRUE(list.empty());
    EXPECT_EQ(copied->count(), 3);
}

TEST_F(Widgets, AHeldButtonRepeatsItsStep)
{
    auto& plus = scene->add(button(100, 100));
    plus.setPosition(100, 100);
    int count = 0;
    int remembered = 0;
    // The callback keeps its own counter, so the button has to go on calling one and the same
    // object; a fresh copy for each press would start at 1 again. It returns false when no further
    // step is wanted.
    plus.onHold(0.1, [&, steps = 0]() mutable {
        remembered = ++steps;
        return ++count < 8;
    });

    tap({100, 100});
    EXPECT_EQ(count, 1) << "a tap is one step, on release";

    count = 0;
    loop.touches.began(0, {100, 100});
    frames(5);
    EXPECT_EQ(count, 0);
    frames(8);
    // Thirteen frames are 0.217 seconds and hold two intervals of 0.1.
    EXPECT_EQ(count, 2);
    loop.touches.ended(0, {100, 100});
    // Letting go adds a step of its own to the two from holding.
    EXPECT_EQ(count, 3);
    frames(30);
    EXPECT_EQ(count, 3);

    loop.touches.began(0, {100, 100});
    loop.touches.moved(0, {400, 100});
    frames(30);
    loop.touches.ended(0, {400, 100});
    // Neither the time off the button nor the release there counts.
    EXPECT_EQ(count, 3) << "slid off";

    count = 0;
    loop.touches.began(0, {100, 100});
    frames(120);
    loop.touches.ended(0, {100, 100});
    // Two seconds would hold twenty intervals, but the eighth call returns false, and the release
    // adds nothing after a refusal.
    EXPECT_EQ(count, 8) << "a refused step is the last";
    // One step from the tap, three from the first hold and eight from this one.
    EXPECT_EQ(remembered, 12) << "and knows the ones before";

    count = 0;
    loop.touches.began(0, {100, 100});
    plus.setVisible(false);
    frames(30);
    EXPECT_EQ(count, 0);
    plus.setVisible(true);
    frames(30);
    // Hiding the button ended the hold for good; the finger was not lifted, yet showing it again
    // does not go on.
    EXPECT_EQ(count, 0);
}

TEST_F(Widgets, APageViewTurnsOnePageASwipeAndTellsOfEveryArrival)
{
    auto& pages = scene->add(make<PageView>(Size{400, 300}));
    const auto page = [](const char* name) {
        auto one = make<Widget>();
        one->setSize({400, 300});
        one->setName(name);
        return one;
    };
    const auto current = [&] { return pages.item(pages.currentPage()).name(); };
    pages.push(page("a"));
    pages.push(page("b"));
    pages.push(page("c"));
    std::string turned;
    pages.onTurn([&] { turned += current(); });
    EXPECT_EQ(pages.item(0).x(), 0);

    drag({300, 100}, {170, 100});
    // The page is chosen on release but still has a way to go, and the turn is told on arrival.
    EXPECT_NE(pages.item(1).x(), 0) << "still moving";
    EXPECT_EQ(turned, "");
    frames(60);
    EXPECT_EQ(turned, "b");
    EXPECT_EQ(pages.item(1).x(), 0);
    // Places are measured from the view, so the page before the current one lies one width to the
    // left.
    EXPECT_EQ(pages.item(0).x(), -400);

    drag({300, 100}, {250, 100});
    frames(60);
    EXPECT_EQ(turned, "bb") << "too short a swipe comes back, and is told of";
    pages.scrollToPage(1);
    // A caller may therefore still be in the middle of its own work when it asks for a page.
    EXPECT_EQ(turned, "bb") << "never inside the call";
    frames(2);
    EXPECT_EQ(turned, "bbb") << "also onto the current page";

    // A page that comes or goes before the current one does not move it.
    pages.insert(page("0"), 0);
    // The index moves from 1 to 2 with the new page in front, while the page on show and its place
    // stay.
    EXPECT_EQ(current(), "b");
    EXPECT_EQ(pages.currentPage(), 2);
    EXPECT_EQ(pages.item(2).x(), 0);
    const auto taken = pages.removeItem(0);
    EXPECT_EQ(pages.currentPage(), 1);
    EXPECT_EQ(pages.item(1).x(), 0);

    // The handler may add pages and scroll on.
    turned.clear();
    pages.onTurn([&] {
        turned += current();
        // Adds the page taken out above while the turn is being told. The count is 4 afterwards,
        // so it happens once.
        if (pages.count() == 3) pages.push(taken);
        if (pages.currentPage() < 3) pages.scrollToPage(pages.currentPage() + 1);
    });
    pages.scrollToPage(2);
    frames(120);
    // Arriving at c adds the page and scrolls on to index 3; arriving there asks for nothing more.
    EXPECT_EQ(turned, "c0");

    pages.clear();
    // With no pages left, any index has to be harmless.
    pages.scrollToPage(3);
    frames(2);
    EXPECT_EQ(pages.currentPage(), 0);
}

TEST_F(Widgets, ADragBelongsToTheScrollWhoseWayItGoes)
{
    auto& pages = scene->add(make<PageView>(Size{400, 300}));
    std::vector<ListView*> lists;
    for (int i = 0; i < 2; ++i) {
        auto& list = pages.push(make<ListView>(ListView::Direction::vertical, Size{400, 300}));
        for (int row = 0; row < 10; ++row) list.push(button(400, 60));
        lists.push_back(&list);
    }
    drag({200, 50}, {190, 200});
    EXPECT_GT(lists[0]->offset().y, -300);
    // Lets the list come to rest, so its offset can be compared exactly later on.
    frames(60);
    EXPECT_EQ(pages.currentPage(), 0);

    const Vec2 before = lists[0]->offset();
    loop.touches.began(0, {300, 50});
    // 100 sideways against 10 upwards gives the drag to the pages. The next move goes mostly
    // upwards and must not hand it over to the list.
    loop.touches.moved(0, {200, 60});
    loop.touches.moved(0, {150, 250}); // once a page turns, it turns
    loop.touches.ended(0, {150, 250});
    EXPECT_EQ(lists[0]->offset(), before);
    EXPECT_EQ(pages.currentPage(), 1);
}

TEST_F(Widgets, ATableReusesItsCells)
{
    auto& table = scene->add(make<TableView>(TableView::Direction::vertical, Size{100, 200}));
    int made = 0;
    table.setCells(
        {100, 50},
        [&] {
            ++made;
            return button(100, 50);
        },
        [](Widget& cell, int index) { cell.setName(std::to_string(index)); });
    table.reload(1000);
    // Four cells of 50 fill the height of 200, however many the table has.
    EXPECT_EQ(made, 4);
    // Places are those of the full table: 1000 * 50 = 50000 high, and the first cell ends at its
    // top.
    EXPECT_EQ(table.cell(0)->bounds(), (Rect{0, 49950, 100, 50}));
    EXPECT_EQ(table.cell(4), nullptr);

    // Steps of 35 do not match the cells, so the view often cuts through one above and one below.
    // That takes a fifth cell, and no more.
    for (float y = table.offset().y; y < 0; y += 35) table.setOffset({0, y});
    EXPECT_LE(made, 5);
    // The last step stops at -30, where the view begins inside cell 999 and shows 998 in full.
    EXPECT_EQ(table.cell(998)->name(), "998");
    table.setOffset({0, 60});
    EXPECT_EQ(table.offset().y, 60) << "code may go beyond the ends";

    table.reload(2);
    EXPECT_EQ(table.cell(1)->name(), "1");
    EXPECT_EQ(table.cell(2), nullptr);
    const auto visible = [&] {
        return std::ranges::count_if(table.content().children(),
                                     [](auto& cell) { return cell->visible(); });
    };
    // Counts what can be seen, since cells that are not needed may stay as hidden children.
    EXPECT_EQ(visible(), 2);
    table.reload(0);
    EXPECT_EQ(visible(), 0);
}

TEST_F(Widgets, ATextFieldTakesWhatIsTyped)
{
    auto& field = scene->add(make<TextField>(Picture{nullptr, {0, 0, 300, 60}, {}}));
    field.setPosition(300, 300);
    field.setMaxLength(6);
    std::string changes;
    field.onChange([&](const std::string& text) { changes += text + ";"; });
    int done = 0;
    field.onDone([&] { ++done; });
    int heard = 0;
    loop.keys.listen(Then<Key>{forever, [&](Key) { ++heard; }});
    const auto press = [&](Key key) {
        loop.keys.pressed(key);
        loop.keys.released(key);
    };

    EXPECT_EQ(loop.keys.writing(), nullptr);
    tap({300, 300});
    // The lines below use this pointer, so the test cannot go on without it.
    ASSERT_NE(loop.keys.writing(), nullptr);
    loop.keys.writing()->type("邮a");
    // Letters an input method has not settled yet; they are not part of the text, and the
    // backspace that follows must not delete from it.
    loop.keys.writing()->compose("zh");
    press(Key::backspace); // belongs to the choice of letters
    EXPECT_EQ(field.text(), "邮a");
    loop.keys.writing()->type("中");
    press(Key::left);
    // The cursor stands between a and 中, so it is the a that goes.
    press(Key::backspace);
    EXPECT_EQ(changes, "邮a;邮a中;邮中;");
    // Split so that the digits are not read as part of the hex escape. Four letters are free: the
    // line break is dropped, the broken byte becomes one replacement letter, and 4 to 7 find no
    // room. Length counts letters, not bytes.
    loop.keys.writing()->type("1\n2\xff"
                              "34567");
    EXPECT_EQ(field.text(), "邮12\xEF\xBF\xBD"
                            "3中")
        << "one line, valid, no longer than allowed";

    press(Key::enter);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(heard, 0) << "keys that went into the text are nobody else's";
    // Enter has closed the field, so this key goes to the listener again.
    press(Key::back);
    EXPECT_EQ(heard, 0 + 1);

    tap({300, 300});
    tap({800, 300});
    EXPECT_FALSE(field.writing()) << "a touch elsewhere closes the keyboard";
    tap({300, 300});
    field.setVisible(false);
    // That the field is hidden is noticed in a frame, whereas removing it below works at once.
    frames(1);
    EXPECT_FALSE(field.writing());
    field.setVisible(true);
    tap({300, 300});
    field.remove();
    EXPECT_EQ(loop.keys.writing(), nullptr);
    // Enter, the touch elsewhere, hiding and removing have each ended the writing once.
    EXPECT_EQ(done, 4);
}

TEST_F(Widgets, PercentagesAreClamped)
{
    ProgressBar bar{Picture{nullptr, {0, 0, 100, 10}, {}}};
    const struct
    {
        float set;
        float shown;
    } cases[] = {{-5, 0}, {50, 50}, {250, 100}, {std::numeric_limits<float>::quiet_NaN(), 0}};
    for (const auto& [set, shown] : cases) {
        bar.setPercent(set);
        EXPECT_EQ(bar.percent(), shown);
    }
    // The second number is the whole that the first is a part of. A whole of 0 must not be divided
    // by and counts as full.
    bar.setPercent(3, 0);
    EXPECT_EQ(bar.percent(), 100);

    auto& driven = scene->add(make<ProgressBar>(Picture{nullptr, {0, 0, 100, 10}, {}}));
    driven.run(progressFromTo(0.5, 20, 80));
    // A quarter of a second is half the way from 20 to 80.
    frames(15);
    EXPECT_NEAR(driven.percent(), 50, 1);
    frames(30);
    EXPECT_EQ(driven.percent(), 80);
}

TEST_F(Widgets, AHandleAndItsListFollowEachOther)
{
    auto& list = scene->add(make<ListView>(ListView::Direction::vertical, Size{300, 200}));
    auto& handle = scene->add(button(30, 60));
    handle.setPosition(400, 0);
    joinHandle(list, handle, 50, 150);
    frames(1);
    EXPECT_FALSE(handle.visible()) << "nothing to scroll";
    for (int i = 0; i < 10; ++i) list.push(button(300, 60));
    frames(1);
    EXPECT_TRUE(handle.visible());
    // The list shows its top at first, and so does the handle at the upper end of its way.
    EXPECT_EQ(handle.y(), 150);

    // Taken 10 above its position, and it has to keep that distance to the finger instead of
    // jumping to it.
    loop.touches.began(0, {400, 160});
    loop.touches.moved(0, {400, 110});
    EXPECT_EQ(handle.y(), 100);
    // The list can scroll by 400 while the handle has a way of 100, so the 50 it was moved are
    // worth 200.
    EXPECT_EQ(list.offset().y, -200);
    loop.touches.moved(0, {400, -400});
    loop.touches.ended(0, {400, -400});
    // The handle stops at 50 however far the finger goes, and the list stops at its end with it.
    EXPECT_EQ(list.offset().y, 0);
    list.setOffset({0, -400});
    frames(1);
    EXPECT_EQ(handle.y(), 150);
}

TEST_F(Widgets, ALayoutBuildsEveryKindAndItsCopyIsWhole)
{
    const auto layout = nlohmann::json::parse(R"({
        "panel": "root", "size": [1000, 700], "children": [
            {"scroll": "goods", "size": [300, 200], "inner": [900, 200], "direction": "horizontal", "children": [
                {"repeat": 3, "step": [300, 0], "label": "goods_#", "text": "#", "at": [10, 10]}]},
            {"list": "mails", "size": [300, 200], "gap": 10, "children": [
                {"repeat": 5, "panel": "mail_#", "size": [300, 90], "children": [{"label": "title_#"}]}]},
            {"pages": "chapters", "size": [300, 200], "children": [
                {"repeat": 2, "panel": "chapter_#", "size": [300, 200]}]},
            {"table": "heroes", "size": [300, 200]},
            {"check": "sound", "on": true},
            {"field": "name", "text": "云游", "maxLength": 8, "size": [200, 50]},
            {"slider": "volume", "percent": 40, "size": [200, 40]},
            {"bar": "energy", "percent": 70, "grow": "left", "visible": false}]})");
    const auto built = loop.layouts.build(layout, "test");
    // The same expectations for the copy show that it has parts of its own of every kind, set as
    // in the layout.
    for (const auto& root : {built, copy(*built)}) {
        auto& mails = root->get<ListView>("mails");
        // Five rows of 90 with four gaps of 10 between them.
        EXPECT_EQ(mails.innerSize().height, 490);
        EXPECT_EQ(mails.item(4).bounds().y, 0);
        // Numbers in names begin with 1 and items with 0. The parent is compared within the same
        // tree, so a copy pointing into the original would fail.
        EXPECT_EQ(root->get("title_4").parent(), &mails.item(3));
        EXPECT_EQ(root->get<ScrollView>("goods").innerSize().width, 900);
        // The third of the repeated labels: 10 + 2 * 300.
        EXPECT_EQ(root->get("goods_3").x(), 610);
        EXPECT_EQ(root->get<PageView>("chapters").item(1).x(), 300);
        EXPECT_TRUE(root->get<CheckBox>("sound").ticked());
        EXPECT_EQ(root->get<TextField>("name").text(), "云游");
        EXPECT_EQ(root->get<Slider>("volume").percent(), 40);
        EXPECT_EQ(root->get<ProgressBar>("energy").percent(), 70);
        EXPECT_FALSE(root->get("energy").visible());
        EXPECT_NO_THROW(root->get<TableView>("heroes"));
    }
}

TEST_F(Widgets, ASlipOfThePenInALayoutIsAnError)
{
    const std::pair<const char*, const char*> cases[] = {
        {R"({"label": "name", "fontsize": 20})", "UIMail: label 'name' has no setting 'fontsize'"},
        {R"({"panel": "back", "picture": "window.png"})",
         "UIMail: panel 'back' has no setting 'picture'"},
        {R"({"use": "window", "set": {"titel": {"text": "邮箱"}}})",
         "UIMail: fragment 'window' has no part 'titel'"},
        {R"({"use": "window", "names": {"exit": "close"}})",
         "UIMail: fragment 'window' has no part 'exit'"},
    };
    for (const auto& [layout, complaint] : cases) {
        try {
            loop.layouts.build(nlohmann::json::parse(layout), "UIMail");
            // Reached when the layout was accepted without an error; the message tells which case
            // it was.
            ADD_FAILURE() << complaint;
        } catch (const Error& error) {
            // Compared in full, because the message has to lead to the layout, the widget and the
            // misspelt word.
            EXPECT_STREQ(error.what(), complaint);
        }
    }
}

TEST_F(Widgets, ARepeatInARepeatCountsForItself)
{
    const auto layout = nlohmann::json::parse(R"({"panel": "heroes", "children": [
        {"repeat": 2, "panel": "hero_#", "children": [
            {"repeat": 3, "image": "star_#"}, {"label": "name_#"}]}]})");
    const auto heroes = loop.layouts.build(layout, "test");
    for (const char* const hero : {"hero_1", "hero_2"})
        EXPECT_TRUE(heroes->get(hero).child("star_3")) << hero;
    // This label stands behind the inner repeat in the same list and still takes the number of its
    // hero.
    EXPECT_TRUE(heroes->find("name_2"));
}
