#pragma once

#include "engine/Label.hpp"

#include <functional>

// Chooses how many: a minus, the number and a plus, which go on while they are held. At either end
// its button is dimmed.
class NumberChooser
{
public:
    static constexpr double usualPace = 0.1; // seconds for each step

    // A copy of the fragment "count", which outlives this.
    explicit NumberChooser(engine::Widget& widget, double pace = usualPace);
    NumberChooser(const NumberChooser&) = delete;

    // A number beyond the new ends moves to the nearer one.
    void setRange(int least, int most);
    void set(int number);
    int number() const { return number_; }

    // Told of every other number, whoever chose it.
    void onChange(std::function<void(int number)> handler) { changed_ = std::move(handler); }
    // Asked before the player goes up one more. A no also ends the holding.
    void onRaise(std::function<bool(int next)> allowed) { allowed_ = std::move(allowed); }

private:
    bool step(int way);
    void write();

    engine::Widget& widget_;
    int least_ = 1;
    int most_ = 999;
    int number_ = 1;
    std::function<void(int)> changed_;
    std::function<bool(int)> allowed_;
};
