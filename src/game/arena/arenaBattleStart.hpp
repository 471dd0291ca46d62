#pragma once

#include "game/arena/arenaPlayerPB.hpp"
#include "game/player/CardInfo.hpp"
#include "rules/Arena.hpp"

namespace pb {
class ArenaStartFightResponse;
}

namespace ArenaCommon {
inline constexpr int section_id = arena::section; // where every fight of the arena takes place
}

// The fight against another player that is on, in the arena or elsewhere.
class arenaBattleStart
{
public:
    std::vector<arenaPlayerPB> players; // both sides, in any order
    int playSecond = 0;                 // how long it may last
    int timestamp = 0;                  // of its start

    void reviceBattleInfo(const pb::ArenaStartFightResponse& reply);
    // An opponent's hero with all that it wears, by its card type.
    const CardInfo* getSlaveCard(int card_type) const;

private:
    std::map<int, CardInfo> player_cardinfo;
};
