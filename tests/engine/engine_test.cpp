/*
 * Drives a loop by hand and checks when and in what order the engine calls back: timers, actions,
 * scene changes, touches, keys, failures and the search for nodes. The fixture's scene is the
 * running one, and time moves when a test says so: frames(n) runs n frames of a sixtieth of a
 * second, pass(s) runs one frame of s seconds. The callbacks write into local strings and
 * counters, which are compared after a known number of frames. Pushing, popping and replacing
 * scenes takes effect at the end of a frame, so the tests run one before they look at the result.
 */
#include "tests/EngineTest.hpp"
#include "engine/Label.hpp"
#include "engine/Shake.hpp"

#include <fmt/format.h>

using Engine = EngineTest;

// --- Time

TEST_F(Engine, TimersTickAfterWholeIntervals)
{
    auto& node = scene->add(make<Node>());
    std::string ticks;
    // The callback is told the interval, 0.1, not the length of the frame it runs in; the slow
    // frame below would otherwise print 0.3.
    node.every(0.1, [&](double elapsed) { ticks += fmt::format("{:.1f} ", elapsed); });
    int frames = 0;
    node.everyFrame([&] { ++frames; });
    pass(0.09);
    EXPECT_EQ(ticks, "");
    pass(0.02);
    EXPECT_EQ(ticks, "0.1 ");
    EXPECT_EQ(frames, 2);
    // The three passes make 0.09 + 0.02 + 0.3 = 0.41 seconds, which hold four whole intervals. One
    // was told already, so this single frame owes three, while the per-frame timer gets one call
    // however long the frame is.
    pass(0.3);
    EXPECT_EQ(ticks, "0.1 0.1 0.1 0.1 ") << "after a slow frame it catches up";
    EXPECT_EQ(frames, 3);
}

// A callback that runs early in a frame must not have its new timers counted in that same frame,
// or the result would depend on whether it came from a post, a timer or an action.
TEST_F(Engine, WhatIsStartedInAFrameBeginsWithTheNext)
{
    std::string order;
    const auto ask = [&](const char* who) {
        // The name is captured by value because the parameter is gone when the timer runs; the
        // string it adds to outlives the frames.
        scene->afterFrames(1, [&order, who] { order += who; });
        scene->afterFrames(2, [&order, who] { order += std::string("2") + who; });
    };
    loop.post([&] { ask("reply "); });
    scene->after(0, [&] { ask("timer "); });
    scene->run(sequence(call([&] { ask("action "); }), delay(0)));
    // All three callbacks run in this frame and start their timers, so none of those has counted a
    // frame yet.
    frames(1);
    EXPECT_EQ(order, "");
    frames(1);
    // One frame after the start, in the order the three were asked: posted calls first, then
    // timers, then actions.
    EXPECT_EQ(order, "reply timer action ");
    order.clear();
    frames(1);
    EXPECT_EQ(order, "2reply 2timer 2action ");
}

TEST_F(Engine, TimersMayCancelAndStartOthersAndRemoveTheirNode)
{
    auto& node = scene->add(make<Node>());
    int later = 0;
    int own = 0;
    int started = 0;
    // The handles are declared before the callbacks because the first one captures them by
    // reference and uses them after both have been assigned.
    TimerHandle self;
    TimerHandle next;
    self = node.everyFrame([&] {
        ++own;
        self.cancel();
        // Cancelling a timer twice, here from inside its own call, must do nothing more.
        self.cancel();
        // The other timer is due later in this same frame; cancelling it must still keep it from
        // running, which is why its count stays 0.
        next.cancel();
        // Adds a timer to the node while the node's timers are being run. It begins with the next
        // frame and removes the node on its third call, so of the ten frames the first goes to the
        // outer timer and the next three to this one.
        node.everyFrame([&] {
            if (++started == 3) node.remove();
        });
    });
    next = node.everyFrame([&] { ++later; });
    frames(10);
    EXPECT_EQ(own, 1);
    EXPECT_EQ(later, 0);
    EXPECT_EQ(started, 3);
    EXPECT_TRUE(scene->children().empty());
}

// Timers and actions advance together, one tick and one unit of x for a frame, so both can be
// checked against the number of frames the node spent on the running scene.
TEST_F(Engine, ANodesTimeStandsStillWhileItIsOffTheRunningScene)
{
    auto node = make<Node>();
    int ticks = 0;
    node->everyFrame([&] { ++ticks; });
    node->run(moveTo(1, {60, 0}));
    frames(5);
    EXPECT_EQ(ticks, 0) << "not on a scene yet";

    scene->add(node);
    node->setVisible(false);
    frames(15);
    EXPECT_EQ(ticks, 15) << "hidden nodes go on";
    // The node is kept by the local pointer, so it survives being taken out and goes on later with
    // the count and the move it had.
    node->remove();
    frames(5);
    scene->add(node);
    loop.scenes.push(make<Scene>("Above"));
    // The push takes effect at the end of this frame, so the node below still gets it: tick 16.
    // The twenty frames after that are not counted.
    frames(1);
    frames(20);
    loop.scenes.pop();
    // The pop also waits for the end of its frame, so the node gets nothing from this one and the
    // count is still 16.
    frames(1);
    EXPECT_EQ(ticks, 16);
    frames(14);
    EXPECT_EQ(ticks, 30);
    // Thirty frames on the running scene are half of the one-second move to 60.
    EXPECT_NEAR(node->x(), 30, 0.1);

    loop.enterBackground();
    // The clock jumps by eight hours between the two calls. The next frame must be an ordinary
    // one, or the move would finish at once.
    clock->advance(8 * 60 * 60);
    loop.enterForeground();
    frames(1);
    EXPECT_EQ(ticks, 31);
    EXPECT_NEAR(node->x(), 31, 0.1) << "the hours the player was away are no frame";

    node->remove();
    // Drops the last pointer to the node, and its timers must go with it.
    node.reset();
    frames(5);
    EXPECT_EQ(ticks, 31) << "and end with it";
}

// A node that removes itself in onEnter must not leave its children behind as running, or their
// timers would tick on a screen nobody sees.
TEST_F(Engine, AScreenMayLeaveWhileItEnters)
{
    struct Refusing : Node
    {
        void onEnter() override { remove(); }
    };
    const auto screen = make<Refusing>();
    auto& child = screen->add(make<Node>());
    int ticks = 0;
    child.everyFrame([&] { ++ticks; });
    scene->add(screen);
    frames(3);
    EXPECT_FALSE(child.running());
    EXPECT_EQ(ticks, 0);
}

TEST_F(Engine, ActionsEndExactlyAndCanBeStoppedFromWithin)
{
    auto& node = scene->add(make<Node>());
    std::string done;
    node.run(moveTo(0, {7, 0}));
    // An action without duration is finished inside run; no frame has passed here.
    EXPECT_EQ(node.x(), 7) << "no duration: at once";
    node.run(sequence(moveTo(0.5, {100, 0}), call([&] { done += "a"; }), moveBy(0.5, {0, 50}),
                      call([&] { done += "b"; })));
    // 0.5 of the 0.7 seconds finish the first move, the call takes none, and the remaining 0.2 go
    // into the second: 50 * 0.2 / 0.5 = 20.
    pass(0.7);
    EXPECT_EQ(done, "a");
    EXPECT_EQ(node.x(), 100);
    EXPECT_NEAR(node.y(), 20, 0.1) << "what one step leaves of a frame is the next one's";
    pass(0.7);
    EXPECT_EQ(done, "ab");
    // Compared exactly: the last step of a move sets the end itself, so no rounding from the
    // frames remains although the 1.4 seconds overshoot the end.
    EXPECT_EQ(node.position(), (Vec2{100, 50}));

    done.clear();
    // The stop comes from an action that is itself being run. The rest of its sequence must be
    // dropped, not just what would start in a later frame.
    node.run(sequence(call([&] { node.stopActions(); }), call([&] { done += "after the stop"; })));
    frames(5);
    EXPECT_EQ(done, "");
    // Without this second pointer the node would be destroyed when it removes itself, and the
    // reference used below would dangle.
    const auto kept = scene->children().front();
    node.run(sequence(removeSelf(), call([&] { done += "back"; })));
    frames(5);
    EXPECT_EQ(node.parent(), nullptr);
    EXPECT_EQ(done, "") << "a node that was taken out waits";
    scene->add(kept);
    // The sequence stood still right behind removeSelf and goes on in the first frame after the
    // node is back.
    frames(1);
    EXPECT_EQ(done, "back");
    done.clear();
    // Side by side, the stop comes from one branch while the other has yet to run in the same
    // frame; that one must not run either.
    node.run(spawn(call([&] { node.stopActions(); }), call([&] { done += "beside the stop"; })));
    frames(5);
    EXPECT_EQ(done, "");
}

TEST_F(Engine, WhatIsPausedWaitsWithAllBelowIt)
{
    std::string done;
    auto& battle = scene->add(make<Node>());
    // Two levels below the node that is paused, so the pause has to reach further than its direct
    // children.
    auto& figure = battle.add(make<Node>()).add(make<Node>());
    auto& beside = scene->add(make<Node>());
    figure.after(0.5, [&] { done += "timer "; });
    figure.run(sequence(delay(0.5), call([&] { done += "action "; })));
    // Twenty frames use up 0.33 of the 0.5 seconds and leave ten frames to go after the pause.
    frames(20);
    battle.setStill(true);
    // Started during the pause, this timer waits for its end too, although it asks for a single
    // frame.
    figure.afterFrames(1, [&] { done += "begun meanwhile "; });
    beside.run(call([&] { done += "beside "; }));
    frames(60);
    EXPECT_EQ(done, "beside ");
    battle.setStill(false);
    // That makes 25 counted frames, too few for the half second; the ten that follow bring the
    // timer and the action to their end.
    frames(5);
    EXPECT_EQ(done, "beside begun meanwhile ") << "the pause does not count";
    frames(10);
    EXPECT_EQ(done, "beside begun meanwhile timer action ");

    done.clear();
    // The step behind the pause would be due in the same frame, so the pause has to be looked at
    // between the steps of a sequence.
    figure.run(sequence(call([&] { battle.setStill(true); }), call([&] { done += "next"; })));
    frames(5);
    EXPECT_EQ(done, "") << "at once, also from inside";
}

TEST_F(Engine, AShakeAddsUpWithOtherMovesAndEndsWhereItBegan)
{
    auto& field = scene->add(make<Node>());
    // This move changes x alone, so what is measured in y comes from the shake.
    field.run(moveBy(1, {100, 0}));
    field.run(shake(0.5, {20, 30}));
    float widest = 0;
    // Thirty frames cover the half second of the shake. The largest swing must stay within the 30
    // asked for and pass 15, so that a shake that hardly moves does not go through.
    for (int i = 0; i < 30; ++i) {
        frames(1);
        widest = std::max(widest, std::abs(field.y()));
    }
    EXPECT_GT(widest, 15);
    EXPECT_LE(widest, 30);
    frames(40);
    // After 70 frames both actions are over. The shake has to take back exactly what it added,
    // without undoing the move that ran beside it.
    EXPECT_NEAR(field.x(), 100, 0.01);
    EXPECT_NEAR(field.y(), 0, 0.01);
}

// --- Scenes

TEST_F(Engine, ScenesEnterAgainWhenTheOneAboveGoes)
{
    struct Told : Scene
    {
        Told(std::string name, std::string& log) : Scene(std::move(name)), log_(log) {}
        // The name belongs to the base class, which is still whole while this destructor runs.
        ~Told() override { log_ += "~" + name() + " "; }
        void onEnter() override { log_ += "+" + name() + " "; }
        void onExit() override { log_ += "-" + name() + " "; }
        std::string& log_;
    };
    std::string log;
    const auto expect = [&](const char* what) {
        // One frame makes the change asked for before the call happen; the log is then emptied so
        // that each expectation sees its own change alone.
        frames(1);
        EXPECT_EQ(log, what);
        log.clear();
    };
    loop.scenes.replace(make<Told>("a", log));
    EXPECT_EQ(log, "") << "only at the end of the frame";
    expect("+a ");
    loop.scenes.push(make<Told>("b", log));
    expect("-a +b ");
    loop.scenes.push(make<Told>("c", log));
    expect("-b +c ");
    loop.scenes.replace(make<Told>("d", log));
    // The new scene enters before the replaced one is destroyed.
    expect("-c +d ~c ");
    loop.scenes.popToRoot();
    // Scene b lies covered between a and d, so it is destroyed without leaving a second time; d is
    // the running one and has to leave before a enters again.
    expect("~b -d +a ~d ");
    loop.scenes.pop();
    expect("");
    EXPECT_EQ(loop.scenes.current()->name(), "a") << "the last one stays";
    // Acts at once, without a frame. It also ends the last scene that holds a reference to the
    // local log, which is gone after this test while the loop is not.
    loop.scenes.clear();
    EXPECT_EQ(log, "-a ~a ");
}

TEST_F(Engine, AnAnswerForAScreenThatHasGoneIsForgotten)
{
    std::string answers;
    const auto ask = [&](const Node* whom, const char* name) {
        // Ties the answer to a node: once that node is gone, calling it does nothing. The name is
        // captured by value because the answer comes after this lambda has returned.
        Then<int> then{whom, [&answers, name](int) { answers += name; }};
        scene->run(sequence(delay(0.1), call([] {}))); // something else that runs meanwhile
        return then;
    };
    auto screen = make<Node>();
    const Then<int> early = ask(screen.get(), "built "); // a screen asks while it is built
    scene->add(screen);
    const Then<int> late = ask(scene.get(), "scene ");
    // Bound to no node, so it is answered whatever scene is running.
    const Then<int> service{forever, [&](int) { answers += "service "; }};
    // The screen was not on a scene when it asked, but it exists now, so this first answer counts.
    early(1);
    screen->remove();
    screen.reset();
    loop.scenes.replace(make<Scene>("Next"));
    // The test's own pointer has to go as well, or the old scene would live on and still take its
    // answer.
    scene.reset();
    frames(2);
    // The list holds copies, which must know as well as the originals that their node has gone.
    // The early one is called a second time here and stays silent.
    for (const auto& then : {early, late, service}) then(1);
    EXPECT_EQ(answers, "built service ");
}

TEST_F(Engine, AFailingCallbackStopsNobodyElse)
{
    // The count of failures may hold some from before, so the difference is checked.
    const int before = failures();
    int ticks = 0;
    testing::internal::CaptureStderr();
    // Timers that are due together run in the order they were started, so the throwing one comes
    // before the one that has to survive it.
    scene->after(0, [] { throw Error("the mailbox is on fire"); });
    scene->after(0, [&] { ++ticks; });
    frames(1);
    const std::string said = testing::internal::GetCapturedStderr();
    EXPECT_EQ(ticks, 1);
    EXPECT_EQ(failures(), before + 1);
    // Round brackets matter: with braces this would be a string of the two characters '(' and '-'.
    const std::string line(40, '-');
    EXPECT_TRUE(said.starts_with(line + "\n")) << said;
    EXPECT_TRUE(said.ends_with("\n" + line + "\n")) << said;
    EXPECT_NE(said.find("the mailbox is on fire"), std::string::npos);
}

// --- Touches

TEST_F(Engine, APressEndsInExactlyOneWay)
{
    // What happens between the beginning of a touch on a button and its end, and what the button
    // hears.
    auto& box = scene->add(make<Widget>());
    box.setSize({1334, 750});
    // Filled anew for each case; the callbacks in the table capture the variable itself and so act
    // on the button of their own case.
    Button* held = nullptr;
    const struct
    {
        const char* what;
        std::function<void()> meanwhile;
        Vec2 lifted;
        std::string heard;
    } cases[] = {
        {"lifted over it", [] {}, {110, 110}, "began ended tap "},
        {"lifted elsewhere", [] {}, {500, 500}, "began cancelled "},
        {"hidden", [&] { held->setVisible(false); }, {110, 110}, "began cancelled "},
        {"its screen hidden", [&] { box.setVisible(false); }, {110, 110}, "began cancelled "},
        {"removed", [&] { held->remove(); }, {110, 110}, "began cancelled "},
        {"switched off", [&] { held->setEnabled(false); }, {110, 110}, "began cancelled "},
        {"only dimmed", [&] { held->setBright(false); }, {110, 110}, "began ended tap "},
        {"covered",
         [&] { box.add(button(300, 300)).setPosition(100, 100); },
         {110, 110},
         "began cancelled "},
        {"under something that lets touches through",
         [&] { box.add(make<Label>("!")).setPosition(100, 100); },
         {110, 110},
         "began ended tap "},
        {"sent to the background", [&] { loop.enterBackground(); }, {110, 110}, "began cancelled "},
    };
    for (const auto& [what, meanwhile, lifted, expected] : cases) {
        std::string heard;
        box.removeAllChildren();
        // Undoes what the case before did to the box. The case that goes to the background is the
        // last one, since nothing here brings the loop back.
        box.setVisible(true);
        held = &box.add(button(100, 100));
        held->setPosition(100, 100);
        held->onTap([&] { heard += "tap "; });
        held->onPress([&](Press press, const Touch& touch) {
            // The start stays where the finger came down, also in the events that end the press
            // elsewhere.
            EXPECT_EQ(touch.start, (Vec2{100, 100}));
            if (press != Press::moved)
                heard += press == Press::began   ? "began "
                         : press == Press::ended ? "ended "
                                                 : "cancelled ";
        });
        loop.touches.began(0, {100, 100});
        meanwhile();
        // Gives the loop a frame to notice what has changed before the finger is lifted.
        frames(1);
        loop.touches.ended(0, lifted);
        EXPECT_EQ(heard, expected) << what;
    }
}

TEST_F(Engine, TheTopmostDeepestWidgetTakesTheTouch)
{
    std::string heard;
    // The return type is written out because a deduced one would drop the reference and return a
    // copy of the button.
    const auto place = [&](Node& parent, const char* name, float size, int order = 0) -> Button& {
        auto& one = parent.add(button(size, size), order);
        one.setName(name);
        // Puts the lower left corner at the position, so a button of size 100 reaches from 0 to
        // 100 and each point below tells which ones it lies in.
        one.setAnchor({});
        one.onTap([&heard, name] { heard += name; });
        return one;
    };
    const auto tapped = [&](Vec2 at) {
        heard.clear();
        tap(at);
        return heard;
    };
    auto& below = place(*scene, "below", 400);
    auto& parent = place(*scene, "parent", 200);
    auto& child = place(parent, "child", 100);
    // Drawn behind its parent but larger: at 150 the parent is in front of it, and at 250, outside
    // the parent, it can still be touched.
    place(parent, "behind", 300, -1);
    scene->add(make<Label>("letters are no obstacle")).setPosition(50, 50);
    EXPECT_EQ(tapped({50, 50}), "child");
    EXPECT_EQ(tapped({150, 150}), "parent");
    EXPECT_EQ(tapped({250, 250}), "behind");
    EXPECT_EQ(tapped({350, 350}), "below");

    child.setTouchEnabled(false);
    EXPECT_EQ(tapped({50, 50}), "parent") << "lets touches through";
    child.setTouchEnabled(true);
    child.setEnabled(false);
    EXPECT_EQ(tapped({50, 50}), "") << "does not act, but is in the way";
    parent.setVisible(false);
    EXPECT_EQ(tapped({50, 50}), "below") << "nothing below a hidden node is touched";
    // Raised above the parent, it wins although the parent is visible again; the switched-off
    // child would otherwise have swallowed the tap.
    below.setOrder(5);
    parent.setVisible(true);
    EXPECT_EQ(tapped({50, 50}), "below");

    auto& blocker = scene->add(make<Widget>(), 9);
    blocker.setSize({1334, 750});
    EXPECT_EQ(tapped({50, 50}), "below");
    blocker.setTouchEnabled(true);
    EXPECT_EQ(tapped({50, 50}), "") << "touchable without a handler";
}

TEST_F(Engine, ListenersDecidePerTouchWhoElseHearsOfIt)
{
    std::string heard;
    const auto listener = [&](std::string name, Claim& claim) {
        // The name is copied, since the parameter ends with this call. The claim is captured by
        // reference to the test's variable, so a change below counts without listening anew.
        return TouchListener{.began =
                                 [&, name](const Touch&) {
                                     heard += name + " ";
                                     return claim;
                                 },
                             .ended = [&, name](const Touch&) { heard += name + "' "; }};
    };
    Claim overlay = Claim::no;
    Claim upper = Claim::share;
    Claim lower = Claim::swallow;
    scene->add(make<Node>()).listen(listener("lower", lower));
    scene->add(make<Node>()).listen(listener("upper", upper));
    auto& veil = scene->add(make<Node>());
    veil.setVisible(false);
    // Listeners added this way come before those of the scene's nodes, whatever is drawn on top.
    loop.touches.listenFirst(&veil, -1, listener("overlay", overlay));
    int ends = 0;
    loop.touches.observeEnds([&] { ++ends; });
    const auto touched = [&] {
        heard.clear();
        tap({10, 10});
        return heard;
    };
    // The upper one shares and the lower one swallows, so both hear the end; the overlay said no
    // and hears no more of this touch.
    EXPECT_EQ(touched(), "overlay upper lower upper' lower' ");
    upper = Claim::swallow;
    EXPECT_EQ(touched(), "overlay upper upper' ");
    upper = Claim::no;
    EXPECT_EQ(touched(), "overlay upper lower lower' ");
    overlay = Claim::swallow;
    EXPECT_EQ(touched(), "overlay overlay' ") << "also while it cannot be seen";
    veil.remove();
    frames(1);
    EXPECT_EQ(touched(), "upper lower lower' ");
    // Five taps so far, also counted where a listener kept the touch to itself.
    EXPECT_EQ(ends, 5) << "nobody can swallow a touch's end";

    // An owner that is destroyed while its listener holds the touch.
    auto guard = scene->add(make<Node>()).remove();
    scene->add(guard);
    overlay = Claim::swallow;
    loop.touches.listenFirst(guard.get(), -1, listener("guard", overlay));
    heard.clear();
    loop.touches.began(0, {10, 10});
    guard->remove();
    guard.reset();
    // Swallowed by the guard, the touch was shown to no other listener, and its end must now reach
    // neither them nor the destroyed owner.
    frames(1);
    loop.touches.ended(0, {10, 10});
    EXPECT_EQ(heard, "guard ");
}

TEST_F(Engine, KeysAreHeardByWhoIsOnTheRunningScene)
{
    std::string heard;
    const auto city = make<Node>();
    // Bound to a node that is on no scene yet: the listener stays registered and is merely passed
    // over until the node runs.
    loop.keys.listen({city.get(), [&](Key) { heard += "city "; }});
    loop.keys.listen({forever, [&](Key) { heard += "service "; }});
    const auto expect = [&](const char* who) {
        heard.clear();
        loop.keys.pressed(Key::back);
        loop.keys.released(Key::back);
        EXPECT_EQ(heard, who);
    };
    expect("service ");
    scene->add(city);
    expect("city service ");
    loop.scenes.push(make<Scene>("Above"));
    frames(1);
    expect("service ");
    loop.scenes.pop();
    frames(1);
    expect("city service ");
}

TEST_F(Engine, AWidgetMayRemoveItselfAndItsScreenWhileItIsPressed)
{
    auto& screen = scene->add(make<Widget>());
    auto& close = screen.add(button(100, 100));
    int taps = 0;
    close.onPress([&](Press press, const Touch&) {
        // The screen goes in the middle of the release, yet the tap that belongs to it is still
        // delivered. The button must stay alive until its last callback returns.
        if (press == Press::ended) screen.remove();
    });
    close.onTap([&] {
        ++taps;
        screen.remove();
        close.remove();
    });
    tap({10, 10});
    // No frame has passed since the first tap, so the removed button has to be out of reach at
    // once.
    tap({10, 10});
    frames(1);
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(scene->children().empty());
}

// --- Looking around

TEST_F(Engine, NamesAndTagsAreLookedForWhereOneAsks)
{
    auto& row = scene->add(make<Widget>(), 0, 7);
    row.setName("row");
    auto& icon = row.add(make<Widget>(), 0, 7);
    icon.setName("icon");
    scene->add(make<Widget>()).setName("icon");
    // Looks at direct children alone; both nodes carry tag 7, and each parent finds its own.
    EXPECT_EQ(scene->childByTag(7), &row);
    EXPECT_EQ(row.childByTag(7), &icon);
    // The icon inside the row comes before the scene's own child of that name, because the row was
    // added first and is searched to the bottom.
    EXPECT_EQ(&scene->get("icon"), &icon) << "depth first";
    EXPECT_NE(scene->child("icon"), &icon);
    EXPECT_EQ(scene->find("Icon"), nullptr);
    auto& lowest = scene->add(make<Widget>(), -1);
    lowest.setName("icon");
    EXPECT_EQ(&scene->get("icon"), &lowest) << "in drawing order, drawn or not";
    lowest.remove();
    row.setSource("UIMail.ExportJson");
    const auto complaint = [](const Node& node) {
        try {
            node.get<Button>("title");
        } catch (const Error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    // The icon has no source itself and names that of the row above it; the scene has none above
    // and names the one it finds below.
    EXPECT_EQ(complaint(icon), "UIMail.ExportJson: no such widget: 'title'");
    EXPECT_EQ(complaint(*scene), "Test (UIMail.ExportJson): no such widget: 'title'");
}

TEST(Failures, AreReportedWithTheNamesOfWhatRan)
{
    testing::internal::CaptureStderr();
    guard([] { throw Error("broken"); });
    const std::string said = testing::internal::GetCapturedStderr();
    EXPECT_NE(said.find("ERROR: broken"), std::string::npos);
    // The name is built by the test macro from the suite and the test, so renaming either one
    // means changing this text too.
    EXPECT_NE(said.find("Failures_AreReportedWithTheNamesOfWhatRan_Test::TestBody()"),
              std::string::npos)
        << said;
}
