/*
 * Runs a countdown to the server's midnight, then asks, and starts again for the following day
 * once the answer is yes.
 */
#include "game/pieces/NewDay.hpp"

#include "game/App.hpp"

static void showNothing(int /*left*/) {}

NewDay::NewDay(engine::Node& owner, Countdown::Ask ask)
    : countdown_(owner, showNothing,
                 [this, &owner, ask = std::move(ask)](const engine::Then<bool>& answered) {
                     ask({&owner, [this, answered](bool yes) {
                              if (yes) await();
                              answered(yes);
                          }});
                 })
{
    await();
}

void NewDay::await()
{
    constexpr int day = 24 * 60 * 60;
    constexpr int late = 10; // seconds that the server's clock may be behind
    const engine::Date now = app.GameSession->serverDate();
    // At 23:59:30 this gives 86400 - 86340 - 30 + 10, or 40 seconds.
    countdown_.start(day - (now.hour * 60 + now.minute) * 60 - now.second + late);
}
