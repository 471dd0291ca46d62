/*
 * Keeps all timers as shared entries in one list and runs those that are due whenever `advance` is
 * called. Starting one appends an entry and hands out a weak handle, so a handle never keeps a
 * timer alive. Cancelling, running out of ticks and losing the owner merely make an entry `over`;
 * the sweep at the end of `advance` is what removes it.
 */
#include "engine/Timers.hpp"

#include "engine/Loop.hpp"
#include "engine/Still.hpp"
#include "engine/TakeOut.hpp"

namespace engine {

struct TimerEntry
{
    const Node* owner;
    std::weak_ptr<const void> life;
    double interval;
    Tick tick;
    int timesLeft;
    int frame; // in which it was started
    int framesLeft = 0;
    double waited = 0;
    bool cancelled = false;

    // The owner must be tested as well: without one, `life` is an empty weak pointer, which counts
    // as expired.
    bool over() const { return cancelled || (owner && life.expired()); }
    // Dereferences the owner, so ask `over()` first: it tells whether the owner still lives.
    bool paused() const { return owner && (!owner->running() || isStill(*owner)); }
};

void TimerHandle::cancel()
{
    if (const auto entry = entry_.lock()) entry->cancelled = true;
}

bool TimerHandle::active() const
{
    const auto entry = entry_.lock();
    return entry && !entry->over();
}

static std::shared_ptr<TimerEntry> makeEntry(const Node* owner, double interval, Tick tick,
                                             int times)
{
    return std::make_shared<TimerEntry>(
        TimerEntry{owner, owner ? owner->life() : std::weak_ptr<const void>{}, interval,
                   std::move(tick), times, loop().frameNumber()});
}

TimerHandle Timers::start(const Node* owner, double interval, Tick tick, int times)
{
    entries_.push_back(makeEntry(owner, interval, std::move(tick), times));
    return TimerHandle(entries_.back());
}

TimerHandle Timers::afterFrames(const Node* owner, int frames, Tick tick)
{
    entries_.push_back(makeEntry(owner, 0, std::move(tick), 1));
    // The frame of the start is skipped in any case, hence one less. With 3 frames, started in
    // frame 10, this is 2: frames 11 and 12 count it down and frame 13 ticks.
    entries_.back()->framesLeft = frames - 1;
    return TimerHandle(entries_.back());
}

void Timers::advance(double seconds)
{
    const auto once = [](TimerEntry& entry, double elapsed) {
        // Counted before the tick, so during its last tick a timer is already inactive. An endless
        // one stays at 0 and is never counted.
        if (entry.timesLeft > 0 && --entry.timesLeft == 0) entry.cancelled = true;
        guard([&] { entry.tick(elapsed); });
    };
    // Ticks may start timers: those wait for the next frame.
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
        // A copy of the pointer, not a reference into the list: a tick that starts a timer may
        // make the vector move its elements.
        const std::shared_ptr<TimerEntry> entry = entries_[i];
        if (entry->over() || entry->paused() || entry->frame == loop().frameNumber()) continue;
        if (entry->framesLeft > 0) {
            --entry->framesLeft;
            continue;
        }
        if (entry->interval <= 0) {
            once(*entry, seconds);
            continue;
        }
        // A sum of many frames falls short of a whole interval: today's seconds since 1970 leave no
        // more than six digits behind the point.
        constexpr double hair = 1e-6;
        entry->waited += seconds;
        // With an interval of 0.5 and 0.2 already waited, a frame of 1.0 gives 1.2: two ticks, and
        // 0.2 is kept. Both conditions are asked again each round because a tick may cancel its
        // timer, end its owner or take it off the scene.
        while (entry->waited + hair >= entry->interval && !entry->over() && !entry->paused()) {
            entry->waited -= entry->interval;
            once(*entry, entry->interval);
        }
    }
    // Removal waits until here because the loop above goes by index up to a count taken
    // beforehand.
    const auto finished = takeOut(entries_, [](const auto& entry) { return entry->over(); });
}

} // namespace engine
