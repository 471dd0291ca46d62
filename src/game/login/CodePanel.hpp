#pragma once

#include "engine/Widget.hpp"

#include <functional>
#include <string>

// The part of a screen that sends a code to a phone and counts down until it may send another.
class CodePanel
{
public:
    // Asked for the phone's number; an empty one sends nothing.
    using Phone = std::function<std::string()>;
    CodePanel(engine::Widget& panel, Phone phone);

private:
    void send(const std::string& phone);
    void showCountdown(bool running);

    engine::Widget& panel_;
    engine::TimerHandle countdown_;
    double left_ = 0;
};
