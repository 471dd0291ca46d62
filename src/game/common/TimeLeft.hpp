#pragma once

// What is left until something ends. Replies tell it in seconds; kept in this, it goes on by
// itself, also while no screen counts it down.
class TimeLeft
{
public:
    TimeLeft() = default;
    TimeLeft(int seconds);

    operator int() const; // in seconds, down to 0

private:
    double end_ = 0;
};
