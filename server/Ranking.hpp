#pragma once

#include "server/Server.hpp"

#include <algorithm>
#include <functional>
#include <vector>

namespace server {

// Everybody on the player's game server who has scored, the best first.
template <class Score>
std::vector<const Player*> rankingBy(Score score, const Server& server, const Player& player)
{
    std::vector<const Player*> scorers;
    for (const auto& [id, other] : server.players.all())
        if (other.server_id() == player.server_id() && score(other) > 0) scorers.push_back(&other);
    std::ranges::stable_sort(scorers, std::ranges::greater(),
                             [&score](const Player* one) { return score(*one); });
    return scorers;
}

} // namespace server
