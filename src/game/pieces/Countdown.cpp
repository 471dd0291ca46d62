/*
 * Shows the seconds up to a stored end time and then asks for a new one. tick leads to ask, and a
 * refusal leads through askLater back to ask.
 */
#include "game/pieces/Countdown.hpp"

#include "engine/Loop.hpp"

#include <algorithm>
#include <array>
#include <cmath>

static double now()
{
    return engine::loop().clock().now();
}

Countdown::Countdown(engine::Node& owner, Show show, Ask ask)
    : owner_(owner),
      show_(std::move(show)),
      ask_(std::move(ask))
{}

void Countdown::start(std::int64_t seconds)
{
    timer_.cancel();
    end_ = now() + static_cast<double>(std::max<std::int64_t>(seconds, 0));
    show_(left());
    // refusals_ is left alone here, so repeated empty answers lengthen the pauses too.
    if (seconds <= 0) return askLater();
    refusals_ = 0;
    timer_ = owner_.every(1, [this] { tick(); });
}

void Countdown::stop()
{
    timer_.cancel();
}

int Countdown::left() const
{
    constexpr double early = 0.001; // a tick may come, by the rounding of so large a time
    // If a tick comes 0.0005 early, 1.0005 seconds remain; without the allowance that would round
    // up to 2.
    return static_cast<int>(std::ceil(std::max(end_ - now() - early, 0.)));
}

void Countdown::tick()
{
    const int seconds = left();
    if (seconds == 0) {
        timer_.cancel();
        show_(0);
        ask();
    } else {
        show_(seconds);
    }
}

void Countdown::ask()
{
    if (!ask_ || asking_) return;
    asking_ = true;
    ask_({&owner_, [this](bool yes) {
              asking_ = false;
              if (!yes) askLater();
          }});
}

void Countdown::askLater()
{
    static constexpr std::array pauses{1, 2, 4, 5};
    if (!ask_) return;
    // The pauses are 1, 2 and 4 seconds, then 5 for every further refusal.
    const auto pause = std::min<std::size_t>(refusals_++, pauses.size() - 1);
    timer_.cancel();
    timer_ = owner_.after(pauses[pause], [this] { ask(); });
}
