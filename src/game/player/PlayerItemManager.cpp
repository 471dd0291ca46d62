#include "game/player/PlayerItemManager.hpp"

#include "ItemRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

static PlayerInfo& player()
{
    return app.GameSession->getPlayerInfo();
}

ItemInfo* PlayerItemManager::getItem(int item) const
{
    return player().getItem(item);
}
int PlayerItemManager::hasItem(int item) const
{
    return player().itemNum(item);
}

bool PlayerItemManager::deleteItem(int item, int num)
{
    const ItemInfo* const stack = getItem(item);
    if (!stack || num > stack->num) return false;
    player().decItem(item, num);
    return true;
}

void PlayerItemManager::addItem(int item, int num)
{
    namespace Type = Consts::FastGoodsTypeDefine;
    const define::Item* const row = app.GameData->items.find(item);
    if (!row) {
        fmt::print("there is no item {}\n", item);
        return;
    }
    const ItemInfo stack{item, row->type, num, row->can_sell};
    if (row->type == Type::TYPE_SKILLBOOK_FRAG || row->type == Type::TYPE_SKILLBOOK)
        player().addSkillBook(stack);
    else if (row->type != pb::DefineItemPB::TYPE_TOY) // goddesses' toys are no bag's business
        player().addItem(stack);
}
