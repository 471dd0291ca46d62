#include "game/common/Timer.hpp"

#include "game/App.hpp"

Timer::Timer(std::function<double()> interval) : interval_(std::move(interval)), start_(app.time())
{}

bool Timer::expires() const
{
    return app.time() > start_ + interval_();
}

void Timer::update(const std::function<void()>& callback)
{
    const double end = start_ + interval_();
    if (app.time() <= end) return;
    callback();
    start_ = end;
}

void Timer::reset()
{
    start_ = app.time();
}
