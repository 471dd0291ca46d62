#pragma once

#include "game/common/PublicApi.hpp"
#include "game/player/FightCard.hpp"

#include <string>
#include <vector>

namespace pb {
class ExploitRankListResponse;
class WorldBossListResponse;
class WorldBossStartFightResponse;
} // namespace pb

namespace PublicApi {

// --- The world boss. An id is that of its appearance.
struct WorldBossReport
{
    std::vector<FightCard> cards;
    int play_second = 0;
    int exploit = 0;   // gained in this fight
    int timestamp = 0; // of its end
    std::string verify;
    int decrease_hp = 0;
};
void getWorldBossInfo(Then<const pb::WorldBossListResponse&> then);
void WorldBossStart(const std::vector<FightCard>& cards, int id,
                    Then<const pb::WorldBossStartFightResponse&> then);
// The fight is the one that the server agreed to.
void WorldBossEnd(const pb::WorldBossStartFightResponse& fight, const WorldBossReport& report,
                  Then<bool> then = {});
// The bravest come first.
void getWorldBossRank(int id, Then<const pb::ExploitRankListResponse&> then);

} // namespace PublicApi
