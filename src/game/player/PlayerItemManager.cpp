/*
 * Passes requests on to the player record and to the bag's own functions, and checks only a
 * removal first, against the count that is held.
 */
#include "game/player/PlayerItemManager.hpp"

#include "game/App.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/PlayerInfo.hpp"

ItemInfo* PlayerItemManager::getItem(int item) const
{
    return app.player().getItem(item);
}
int PlayerItemManager::hasItem(int item) const
{
    return held(item);
}

bool PlayerItemManager::deleteItem(int item, int num)
{
    if (num > held(item)) return false;
    spendItem(item, num);
    return true;
}

void PlayerItemManager::addItem(int item, int num)
{
    give(item, num);
}
