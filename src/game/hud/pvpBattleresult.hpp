#pragma once

#include "game/scenes/Screen.hpp"

namespace pb {
class ArenaEndFightResponse;
}
class BattleScene;

// How a duel in the arena came out. Meanwhile the time runs down until the next one may begin.
class pvpBattleresult : public Screen
{
public:
    // The reply names both fighters, in any order.
    pvpBattleresult(BattleScene& fight, bool win, const pb::ArenaEndFightResponse& reply);
};
