#pragma once

#include "engine/Node.hpp"
#include "engine/Then.hpp"

#include <cstdint>
#include <functional>

// Counts down on a screen, once a second. It keeps the moment of the end, so that a pause, a fight
// or a night in the background makes no difference. A member of the node that it draws on.
class Countdown
{
public:
    // Draws what is left, in seconds: at once when it is started, and last of all a 0.
    using Show = std::function<void(int left)>;
    // What to ask the server when it is over. Whoever gets a new time from the answer starts anew
    // and then says yes. After a no it is asked again, after ever longer pauses.
    using Ask = std::function<void(engine::Then<bool> answered)>;

    Countdown(engine::Node& owner, Show show, Ask ask = {});
    ~Countdown() { stop(); }
    Countdown(const Countdown&) = delete;

    // Nothing left to count is asked about as after a refusal: not at once, or it would never end.
    void start(std::int64_t seconds);
    void stop();

    int left() const;

private:
    void tick();
    void ask();
    void askLater();

    engine::Node& owner_;
    Show show_;
    Ask ask_;
    double end_ = 0;
    int refusals_ = 0;
    bool asking_ = false;
    engine::TimerHandle timer_;
};
