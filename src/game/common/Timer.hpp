#pragma once

#include <functional>
#include <utility>

// An interval that is asked about, instead of one that rings: battles look at it every frame. It
// runs on the time it is given, which for a battle is the battle's own. A late frame does not shift
// its schedule.
class Timer
{
public:
    using Seconds = std::function<double()>;

    static Timer create(double interval, Seconds now)
    {
        return Timer([interval] { return interval; }, std::move(now));
    }
    // An interval that may change while the timer runs.
    static Timer create(Seconds interval, Seconds now)
    {
        return Timer(std::move(interval), std::move(now));
    }

    bool expires() const;
    // Calls at most once; several missed intervals are made up for one by one.
    void update(const std::function<void()>& callback);
    void reset();

private:
    Timer(Seconds interval, Seconds now);

    Seconds interval_;
    Seconds now_;
    double start_;
};
