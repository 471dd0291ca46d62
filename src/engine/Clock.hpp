#pragma once

#include <cstdint>

namespace engine {

struct Date
{
    int year = 1970;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int weekday = 4; // 0 is Sunday

    friend constexpr bool operator==(const Date&, const Date&) = default;
};

// All the time the game knows of: the length of the frame, the wall clock and the local calendar.
// Players get the machine's; tests and simulations bring a ManualClock and decide how time passes.
class Clock
{
public:
    virtual ~Clock() = default;

    // Seconds since 1970, with fractions. Stands still within a frame only on a manual clock.
    virtual double now() const = 0;

    // Starts the next frame and measures how long the last one took.
    void nextFrame();
    // The time until now belongs to no frame: the game stood still.
    void skip() { last_ = steady(); }

    // The length of this frame as the game feels it, and as it was.
    double frame() const { return frame_ * scale_; }
    double realFrame() const { return frame_; }
    void setScale(double scale) { scale_ = scale; }
    double scale() const { return scale_; }

    // Seconds that were played so far. A wall clock that is set right changes nothing here.
    double played() const { return played_; }

    std::int64_t seconds() const { return static_cast<std::int64_t>(now()); }

    // The local calendar.
    static Date date(std::int64_t seconds);
    Date today() const { return date(seconds()); }
    static std::int64_t time(const Date& date); // midnight, if it says no more than the day
    // The calendar of another place, so many seconds ahead of universal time.
    static Date date(std::int64_t seconds, int zone);

protected:
    // Measures frames: a player may set the wall clock to next week.
    virtual double steady() const { return now(); }

private:
    double last_ = -1;
    double frame_ = 0;
    double scale_ = 1;
    double played_ = 0;
};

class SystemClock : public Clock
{
public:
    double now() const override;

protected:
    double steady() const override;
};

// Time that passes only when told to.
class ManualClock : public Clock
{
public:
    explicit ManualClock(double start = 1'600'000'000) : now_(start) {}

    double now() const override { return now_; }
    void advance(double seconds) { now_ += seconds; }

private:
    double now_;
};

} // namespace engine
