#pragma once

#include "game/pieces/Countdown.hpp"

// Asks anew for what counts by the day when the server's next day begins, for whoever stays that
// long. A member of the node that shows it.
class NewDay
{
public:
    NewDay(engine::Node& owner, Countdown::Ask ask);

private:
    void await();

    Countdown countdown_;
};
