#pragma once

#include "rehearsal/Client.hpp"

#include <string_view>

// Plays the battle that opens the game as somebody who has never seen it: reads what is said, and
// taps where the hand points or anywhere. As far as a step of its guide, or to the log-in.
void playOpening(Client& client, std::string_view until = {});
