#pragma once

#include <functional>
#include <utility>

// An interval that is asked about, instead of one that rings: battles look at it every frame. A
// late frame does not shift its schedule.
class Timer
{
public:
    static Timer create(double interval)
    {
        return Timer([interval] { return interval; });
    }
    // An interval that may change while the timer runs.
    static Timer create(std::function<double()> interval) { return Timer(std::move(interval)); }

    bool expires() const;
    // Calls at most once; several missed intervals are made up for one by one.
    void update(const std::function<void()>& callback);
    void reset();

private:
    explicit Timer(std::function<double()> interval);

    std::function<double()> interval_;
    double start_;
};
