#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Node;

// Told how much time has passed since its last tick. A function that does not care takes nothing.
class Tick
{
public:
    template <std::invocable Function>
    Tick(Function function) : function_([function](double) mutable { function(); })
    {}
    template <std::invocable<double> Function>
    Tick(Function function) : function_(std::move(function))
    {}
    void operator()(double elapsed) const { function_(elapsed); }

private:
    std::function<void(double)> function_;
};

struct TimerEntry;

// A timer that was started. Dropping the handle changes nothing; cancelling twice is harmless.
class TimerHandle
{
public:
    TimerHandle() = default;
    void cancel();
    bool active() const;

private:
    friend class Timers;
    explicit TimerHandle(std::weak_ptr<TimerEntry> entry) : entry_(std::move(entry)) {}
    std::weak_ptr<TimerEntry> entry_;
};

// Runs every timer of the game, in the order in which they were started. A node's timers stand still
// while it is off the running scene and end with it; those without a node run until cancelled.
class Timers
{
public:
    static constexpr int endless = 0;

    // The first tick comes after one full interval, at the earliest in the next frame. Interval 0 is
    // every frame. After a slow frame a timer catches up, tick by tick.
    TimerHandle start(const Node* owner, double interval, Tick tick, int times = endless);

    // `frames` frames from now: 1 is the next one.
    TimerHandle afterFrames(const Node* owner, int frames, Tick tick);

    void advance(double seconds);

private:
    std::vector<std::shared_ptr<TimerEntry>> entries_;
};

} // namespace engine
