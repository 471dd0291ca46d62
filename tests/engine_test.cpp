/*
 * Feeds touches straight into a hand-built loop and checks that a button counts a tap only when
 * the finger also lifts on it.
 */
#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "engine/Scene.hpp"

#include <gtest/gtest.h>

using namespace engine;

TEST(Touch, ATapPressesTheButtonUnderIt)
{
    auto clock = std::make_unique<ManualClock>();
    Loop loop(std::move(clock));
    loop.files.searchGame();
    auto scene = make<Scene>("Start");
    auto& button = scene->add(make<Button>(Picture{nullptr, {0, 0, 100, 60}, {}}));
    button.setPosition(200, 100);
    int taps = 0;
    button.onTap([&] { ++taps; });
    loop.scenes.replace(scene);
    loop.frame();

    loop.touches.began(0, {230, 110});
    loop.touches.ended(0, {230, 110});
    EXPECT_EQ(taps, 1);

    loop.touches.began(0, {230, 110});
    // The lift is 200 to the right of the button's position, but the button is only 100 wide.
    loop.touches.ended(0, {400, 110});
    EXPECT_EQ(taps, 1) << "lifted elsewhere";
}
