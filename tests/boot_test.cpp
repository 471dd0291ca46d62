/*
 * Checks on a test client that a lost server and a long absence both lead to the log-in, and that
 * an idle player is noticed once. Time is leapt forward on the client's clock and then passed in
 * frames, so that hours take no real waiting.
 */
#include "game/App.hpp"
#include "game/boot/IdleWatch.hpp"
#include "game/common/GameScene.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(Start, AServerThatComesBackLeadsToTheLogIn)
{
    Client client;
    client.enterCity();
    client.server().trouble.unreachable = true;
    // The request is what meets the dead server; its failure brings up the box.
    app.PublicApi->Send_Player_Info();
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

TEST(IdleWatch, ActsAfterFiveMinutesWithoutATouchAndSendsToTheLogInAfterANight)
{
    Client client;
    auto scene = make<LonelyScene>();
    client.loop().scenes.replace(scene);
    client.pass(0.1);
    const auto skip = [&](double seconds) {
        client.clock().advance(seconds);
        client.pass(1.1);
    };
    skip(290);
    client.loop().touches.began(0, {5, 5});
    client.loop().touches.ended(0, {5, 5});
    // Counted from the touch this is 291.1 seconds, just short of five minutes; the next 21.1 go
    // beyond.
    skip(290);
    EXPECT_EQ(scene->times, 0) << "the player is here";
    skip(20);
    EXPECT_EQ(scene->times, 1);
    skip(20);
    EXPECT_EQ(scene->times, 1) << "only once in five minutes";

    // On a desktop two keys stand for leaving and returning.
    client.loop().device = Device::windows;
    // Replaced after the device has changed, so the new watch starts on a desktop.
    app.IdleWatch = std::make_unique<IdleWatch>();
    client.loop().keys.released(Key::equals);
    client.pass(0.1);
    EXPECT_EQ(client.scene().name(), "Lonely") << "it never was in the background";
    // Nine hours pass between leaving and returning, and the return is what leads to the log-in.
    client.loop().keys.released(Key::minus);
    client.clock().advance(9 * 3600);
    client.loop().keys.released(Key::equals);
    client.pass(0.1);
    EXPECT_EQ(client.scene().name(), "MenuLogin");
}
