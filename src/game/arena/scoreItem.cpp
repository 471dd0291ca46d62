/*
 * Rebuilds the score shop from the server's answer, so that nothing of an earlier one remains.
 */
#include "game/arena/scoreItem.hpp"

#include "Arena.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"

// Goods that this client doesn't know can't be shown, and so not be bought.
static void add(std::vector<ScoreGoods>& to, int type, int id, const auto& entry)
{
    // Items and equipment are different messages that name the id of their goods differently, so
    // it is passed apart from entry, whose own id is the shop's.
    if (const auto row = app.GameData->findRewardRow(type, id))
        to.push_back({entry.id(), *row, entry.num(), entry.score_cost()});
}

void scoreItem::reviceRsp(const pb::ArenaRedeemListResponse& reply)
{
    items.clear();
    equipments.clear();
    for (const pb::RedeemItemPB& entry : reply.item_list())
        add(items, Consts::RewardType::PROP, entry.item_id(), entry);
    for (const pb::RedeemEquipPB& entry : reply.equip_list())
        add(equipments, Consts::RewardType::EQPT, entry.equip_id(), entry);
}
