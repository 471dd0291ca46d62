/*
 * Compares the given clock with a start plus an interval, both asked anew at each look.
 */
#include "game/common/Timer.hpp"

Timer::Timer(Seconds interval, Seconds now)
    : interval_(std::move(interval)),
      now_(std::move(now)),
      start_(now_())
{}

bool Timer::expires() const
{
    return now_() > start_ + interval_();
}

void Timer::update(const std::function<void()>& callback)
{
    const double end = start_ + interval_();
    if (now_() <= end) return;
    callback();
    // The planned end, not now: with start 0 and interval 2, a call at 5 leaves 2, so the next
    // call fires too.
    start_ = end;
}

void Timer::reset()
{
    start_ = now_();
}
