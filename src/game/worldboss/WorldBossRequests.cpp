// What the client asks the server about the world boss.

#include "game/worldboss/WorldBossRequests.hpp"

#include "game/net/Ask.hpp"

#include <algorithm>

void PublicApi::getWorldBossInfo(Then<const pb::WorldBossListResponse&> then)
{
    ask(api::WorldBossList, nothing, nothing, then);
}

void PublicApi::getWorldBossRank(int id, Then<const pb::ExploitRankListResponse&> then)
{
    const auto fill = [id](pb::ExploitRankListRequest& request) { request.set_id(id); };
    // The reply is taken by value because it is sorted in place before it is passed on. Exploits
    // of 5, 50 and 20 become 50, 20 and 5, so that a place in the list can be read as a rank. The
    // order of equals isn't fixed, as this sort isn't stable.
    ask(api::WorldBossRankList, fill, [then](pb::ExploitRankListResponse reply) {
        std::ranges::sort(*reply.mutable_player_list(), std::ranges::greater(),
                          &pb::PlayerExploitPB::exploit);
        then(reply);
    });
}

void PublicApi::WorldBossStart(const std::vector<FightCard>& cards, int id,
                               Then<const pb::WorldBossStartFightResponse&> then)
{
    // Holds cards by reference, so it may only be run while this call lasts.
    const auto fill = [&](pb::WorldBossStartFightRequest& request) {
        request.set_id(id);
        for (const FightCard& card : cards) card.copyTo(*request.add_join_cards());
    };
    ask(api::WorldBossStartFight, fill, nothing, then);
}

// Sends the server's own data from the start of the fight back to it, together with what the
// report says about the fight.
void PublicApi::WorldBossEnd(const pb::WorldBossStartFightResponse& fight,
                             const WorldBossReport& report, Then<bool> then)
{
    const auto fill = [&](pb::WorldBossEndFightRequest& request) {
        request.set_id(fight.world_boss().id());
        for (const FightCard& card : report.cards) card.copyTo(*request.add_join_cards());
        // Of each wave only card_id and count are sent back.
        for (const pb::FightRoundRewardPB& wave : fight.rewards()) {
            pb::FightRoundRewardPB& fought = *request.add_rewards();
            fought.set_card_id(wave.card_id());
            fought.set_count(wave.count());
        }
        request.set_play_second(report.play_second);
        request.set_exploit(report.exploit);
        pb::WorldBossPB& boss = *request.mutable_world_boss();
        boss.set_server_id(fight.world_boss().server_id());
        boss.set_id(fight.world_boss().id());
        boss.set_boss_id(fight.world_boss().boss_id());
        // The name comes from bossitem, unlike the ids around it, which are those of world_boss.
        boss.set_boss_name(fight.bossitem().boss_name());
        request.set_timestamp(report.timestamp);
        request.set_verify(report.verify);
        request.set_decrease_hp(report.decrease_hp);
    };
    ask(api::WorldBossEndFight, fill, nothing, then);
}
