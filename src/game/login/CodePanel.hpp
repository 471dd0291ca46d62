#pragma once

#include "engine/Label.hpp"
#include "engine/Widget.hpp"

#include <functional>
#include <string>

// The part of a screen where a phone proves itself: it sends a code there by text message, counts
// down until it may send another, and has the code checked that the player has read.
class CodePanel
{
public:
    // `phone` gives the number. One that can't be right is said on the label, and sends nothing.
    CodePanel(engine::Widget& panel, engine::Label& error, std::function<std::string()> phone);

    // Only the last check is answered, and a wrong code is said to the player. `then` hears of
    // either.
    void check(const std::string& phone, const std::string& code, std::function<void(bool)> then);

private:
    void send(const std::string& phone);
    void countDown(double elapsed);
    void showCountdown(bool running);
    void askForOutcome(const std::function<void(bool)>& take);

    engine::Widget& panel_;
    engine::TimerHandle countdown_;
    engine::TimerHandle outcome_; // of a check, on Apple's devices
    double left_ = 0;
    int checks_ = 0;
};
