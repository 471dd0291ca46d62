/*
 * Moves time by hand to check loading, the loss of a server and the watch for idle players.
 * Loading and the idle watch are driven by the loop's frames, so the tests advance a clock or pass
 * time and then read labels, counters or the name of the current scene. A small scene that counts
 * its calls shows when the watch has acted.
 */
#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/boot/Loader.hpp"
#include "game/boot/StartScene.hpp"
#include "game/scenes/GameScene.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(Start, LoadingShowsHowFarItIsAndEndsWithAStepThatFails)
{
    Client client;
    client.loop().scenes.replace(make<StartScene>([] {}));
    client.pass(0.1);
    const auto& label = client.get<Label>("MainLayerLoadingPercentage");
    const auto& bar = client.get<ProgressBar>("MainLayerLoadingBar");
    int steps = 0;
    int ends = 0;
    const App::Step step{"a step", [&] { ++steps; }};
    {
        const Loader loader({step, step, step}, [&] { ++ends; });
        // One step runs in each frame and the share is rounded up: 1 of 3 gives 34, 2 of 3 give
        // 67. The bar stays 2 behind the label.
        for (const int percent : {34, 67, 100}) {
            client.loop().frame();
            EXPECT_EQ(label.text(), std::to_string(percent) + "%");
            EXPECT_EQ(bar.percent(), static_cast<float>(percent - 2));
        }
        // The end is reported once, however many frames follow.
        client.pass(0.1);
        EXPECT_EQ(ends, 1);
    }
    const App::Step broken{"a broken step", [&] {
                               ++steps;
                               throw Error("broken");
                           }};
    int failures = 0;
    // The first loader is gone by now. Three steps came from it and the broken one makes four; the
    // step behind the broken one never runs.
    const Loader loader(
        {broken, step}, [&] { ++ends; }, [&] { ++failures; });
    client.pass(1);
    EXPECT_EQ(steps, 4) << "neither repeated nor passed over";
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(label.text(), "加载失败，请重新启动游戏");
}

TEST(Start, AServerThatComesBackLeadsToTheLogIn)
{
    Client client;
    client.enterCity();
    client.server().trouble.unreachable = true;
    PublicApi::Send_Player_Info();
    // Five seconds without an answer bring the box up over the city, which stays the current
    // scene.
    client.pass(5);
    constexpr int reconnectBox = 2;
    EXPECT_TRUE(client.scene().childByTag(reconnectBox));
    EXPECT_EQ(client.scene().name(), "MainScene");
    client.server().trouble.unreachable = false;
    client.pass(10);
    EXPECT_EQ(client.scene().name(), "MenuLogin");
}

namespace {

struct LonelyScene : GameScene
{
    LonelyScene() : GameScene("Lonely") {}
    void leftAlone() override { ++times; }
    int times = 0;
};

} // namespace

TEST(IdleWatch, KnowsNothingOfAClockThatIsSetRight)
{
    // A device whose wall clock is an hour behind, until somebody notices.
    struct DeviceClock : ManualClock
    {
        // Shifts only the wall clock; the steady one goes on as before.
        double corrected = 0;
        double now() const override { return ManualClock::now() + corrected; }
        double steady() const override { return ManualClock::now(); }
    };
    auto ownClock = std::make_unique<DeviceClock>();
    // Taken before the pointer moves into the loop, which owns the clock from then on.
    DeviceClock& clock = *ownClock;
    Loop loop(std::move(ownClock));
    const IdleWatch watch;
    // 21 rounds of one second, 20 of them after the first frame. Were the wall clock counted, the
    // jump at 10 would add 3600.
    for (int second = 0; second <= 20; ++second) {
        if (second == 10) clock.corrected = 3600;
        clock.advance(1);
        loop.frame();
    }
    EXPECT_EQ(watch.idleSeconds(), 20);
}

TEST(IdleWatch, ActsAfterFiveMinutesWithoutATouchAndSendsToTheLogInAfterANight)
{
    Client client;
    auto scene = make<LonelyScene>();
    client.loop().scenes.replace(scene);
    client.pass(0.1);
    // One leap of the clock, then 1.1 seconds of frames in which the watch can notice it.
    const auto skip = [&](double seconds) {
        client.clock().advance(seconds);
        client.pass(1.1);
    };
    skip(290);
    client.loop().touches.began(0, {5, 5});
    client.loop().touches.ended(0, {5, 5});
    // 291.1 seconds since the touch, still below 300, though about 582 since the start. The next
    // 21.1 go past the limit.
    skip(290);
    EXPECT_EQ(scene->times, 0) << "the player is here";
    skip(20);
    EXPECT_EQ(scene->times, 1);
    skip(20);
    EXPECT_EQ(scene->times, 1) << "only once in five minutes";

    // On a desktop two keys stand for leaving and returning.
    client.loop().device = Device::windows;
    // Made anew after the device has changed, so that this watch knows a desktop from its
    // beginning.
    app.IdleWatch = std::make_unique<IdleWatch>();
    client.loop().keys.released(Key::equals);
    client.pass(0.1);
    EXPECT_EQ(client.scene().name(), "Lonely") << "it never was in the background";
    // Minus leaves and equals returns; the nine hours between them lead to the log-in.
    client.loop().keys.released(Key::minus);
    client.clock().advance(9 * 3600);
    client.loop().keys.released(Key::equals);
    client.pass(0.1);
    EXPECT_EQ(client.scene().name(), "MenuLogin");
}
