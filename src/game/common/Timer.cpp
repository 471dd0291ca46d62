#include "game/common/Timer.hpp"

#include "game/App.hpp"

Timer::Timer(std::function<double()> interval) : interval_(std::move(interval)), start_(app.time())
{}

double Timer::overshoot() const
{
    return app.time() - start_ - interval_();
}

void Timer::update(const std::function<void()>& callback)
{
    const double late = overshoot();
    if (late <= 0) return;
    callback();
    start_ = app.time() - late;
}

void Timer::reset()
{
    start_ = app.time();
}
