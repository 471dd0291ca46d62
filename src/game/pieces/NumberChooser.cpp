/*
 * Keeps a number within a range and its widget in step with it. Buttons go through step, which may
 * refuse; everything ends in set, which clamps, redraws and reports.
 */
#include "game/pieces/NumberChooser.hpp"

#include "engine/Button.hpp"

#include <algorithm>

using namespace engine;

NumberChooser::NumberChooser(Widget& widget, double pace) : widget_(widget)
{
    widget.get<Button>("minus").onHold(pace, [this] { return step(-1); });
    widget.get<Button>("plus").onHold(pace, [this] { return step(1); });
    write();
}

void NumberChooser::setRange(int least, int most)
{
    least_ = least;
    // std::clamp needs ends in order, so a most below least is raised to it.
    most_ = std::max(least, most);
    set(number_);
}

void NumberChooser::set(int number)
{
    const int before = std::exchange(number_, std::clamp(number, least_, most_));
    write();
    // The new number is already stored and drawn when the handler hears of it.
    if (number_ != before && changed_) changed_(number_);
}

bool NumberChooser::step(int way)
{
    const int next = number_ + way;
    if (next < least_ || next > most_) return false;
    if (way > 0 && allowed_ && !allowed_(next)) return false;
    set(next);
    return true;
}

void NumberChooser::write()
{
    widget_.get<Label>("count_label").setText(std::to_string(number_));
    widget_.get<Button>("minus").setBright(number_ > least_);
    widget_.get<Button>("plus").setBright(number_ < most_);
}
