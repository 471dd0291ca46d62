#pragma once

#include <string>

// Lets so many players at once ask a game server something every second, and tells how long the
// answers took. They reach it as the game does.
void crowd(const std::string& url, int players, int seconds);
