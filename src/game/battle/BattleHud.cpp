/*
 * Leaves through the fight stored by enter, which must come first.
 */
#include "game/battle/BattleHud.hpp"

#include "game/battle/BattleScene.hpp"

void BattleHud::leave()
{
    _fight->leave();
}
