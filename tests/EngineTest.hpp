#pragma once

#include "engine/Button.hpp"
#include "engine/Loop.hpp"

#include <gtest/gtest.h>

using namespace engine;

// A running scene on a clock of its own, and a finger.
class EngineTest : public testing::Test
{
protected:
    EngineTest()
    {
        loop.files.searchGame();
        loop.scenes.replace(scene);
        frames(1);
    }

    void frames(int count)
    {
        for (; count > 0; --count) {
            clock->advance(1.0 / 60);
            loop.frame();
        }
    }

    // One frame, however long.
    void pass(double seconds)
    {
        clock->advance(seconds);
        loop.frame();
    }

    void tap(Vec2 at)
    {
        loop.touches.began(0, at);
        loop.touches.ended(0, at);
    }

    // A drag over several frames; the finger rests before it is lifted, or throws.
    void drag(Vec2 from, Vec2 to, bool throws = false)
    {
        constexpr int steps = 6;
        loop.touches.began(0, from);
        for (int i = 1; i <= steps; ++i) {
            frames(1);
            loop.touches.moved(0, from + (to - from) * (static_cast<float>(i) / steps));
        }
        if (!throws) frames(20);
        loop.touches.ended(0, to);
    }

    static std::shared_ptr<Button> button(float width, float height)
    {
        return make<Button>(Picture{nullptr, {0, 0, width, height}, {}});
    }

    ManualClock* clock = new ManualClock;
    Loop loop{std::unique_ptr<Clock>(clock)};
    std::shared_ptr<Scene> scene = make<Scene>("Test");
};
