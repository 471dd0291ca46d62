#pragma once

#include "game/player/PlayerInfo.hpp"
#include "server/Server.hpp"

#include <string>

// Compares what the device believes the player to own (money, energy, goods, heroes, pets,
// goddesses), his line-ups and how far he is in the story, with what the server knows. Says what
// differs, or nothing.
std::string differenceOf(const PlayerInfo& device, const server::Server& server);
