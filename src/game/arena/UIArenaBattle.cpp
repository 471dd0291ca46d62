#include "game/arena/UIArenaBattle.hpp"

#include "Arena.pb.h"
#include "game/App.hpp"
#include "game/hud/pvpBattleresult.hpp"
#include "game/pieces/Effect.hpp"
#include "game/scenes/Opening.hpp"

void UIArenaBattle::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then));
}

void UIArenaBattle::showArenaResult(bool won, const pb::ArenaEndFightResponse& reply)
{
    constexpr int fighters = 2;
    if (reply.player_size() < fighters) return BattleHud::showArenaResult(won, reply); // leaves
    openOver(*this, make<pvpBattleresult>(fight(), won, reply));
}
