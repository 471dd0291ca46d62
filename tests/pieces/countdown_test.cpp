/*
 * Checks a Countdown by the seconds it shows and the questions it asks when the time is up. The
 * tests keep each question and answer it by hand, so the pauses between them can be measured.
 */
#include "engine/Label.hpp"
#include "game/pieces/Countdown.hpp"
#include "rehearsal/Client.hpp"

#include <gmock/gmock.h>

using namespace testing;

namespace {

// The lists come before the countdown because its callbacks write to them.
struct Clock : engine::Node
{
    std::vector<int> shown;
    std::vector<engine::Then<bool>> questions;
    Countdown countdown{*this, [this](int left) { shown.push_back(left); },
                        [this](engine::Then<bool> answered) { questions.push_back(answered); }};
};

} // namespace

TEST(Countdown, KeepsTheEndWhateverHappensMeanwhile)
{
    Client client;
    auto clock = engine::make<Clock>();
    client.scene().add(clock);
    clock->countdown.start(3);
    client.pass(1.1);
    EXPECT_THAT(clock->shown, ElementsAre(3, 2));
    clock->remove(); // off the scene no timer runs, but time goes on
    client.pass(30);
    EXPECT_EQ(clock->questions.size(), 0u);
    // Back on the scene it jumps to 0 and asks once, although the end passed long before.
    client.scene().add(clock);
    client.pass(1.1);
    EXPECT_EQ(clock->shown.back(), 0);
    EXPECT_EQ(clock->questions.size(), 1u);
}

TEST(Countdown, AsksAgainAfterEverLongerPauses)
{
    Client client;
    auto& clock = client.scene().add(engine::make<Clock>());
    clock.countdown.start(1);
    client.pass(1.1);
    ASSERT_EQ(clock.questions.size(), 1u);
    // The pause doubles up to a limit of 5 seconds. Each is checked from 0.2 seconds before to 0.2
    // after.
    for (const int pause : {1, 2, 4, 5, 5}) {
        const auto asked = clock.questions.size();
        clock.questions.back()(false);
        client.pass(pause - 0.2);
        EXPECT_EQ(clock.questions.size(), asked) << pause;
        client.pass(0.4);
        ASSERT_EQ(clock.questions.size(), asked + 1) << pause;
    }
    // A yes that brings no time is no better than a refusal.
    clock.countdown.start(0);
    clock.questions.back()(true);
    client.pass(4.8);
    EXPECT_EQ(clock.questions.size(), 6u);
    client.pass(0.4);
    EXPECT_EQ(clock.questions.size(), 7u);
    // A new time is.
    clock.countdown.start(2);
    clock.questions.back()(true);
    client.pass(2.1);
    EXPECT_EQ(clock.questions.size(), 8u);
}
