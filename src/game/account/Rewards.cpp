// What the player gets reaches its records here, whatever it is and wherever it comes from. The
// server has given it already.

#include "game/account/Rewards.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerEquipManage.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "rules/Bulletins.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

using namespace engine;
namespace Kind = Consts::RewardType;

// The client has its own names for what the server sends.
static_assert(int(Kind::RUNE) == int(pb::DefineRewardItem::RUNE));

// A soul that has to be fetched first is counted already.
static void addSoul(int id, int count)
{
    PublicApi::Send_CardStar_List({forever, [=](bool listed) {
                                       if (listed && held(id) == 0) give(id, count);
                                   }});
}

// A piece that came without its own id is brought by the bag, and so are all others of that reply.
static void fetchEquipment()
{
    if (std::exchange(app.GameSession->fetchesEquipment, true)) return;
    loop().post([] {
        app.GameSession->fetchesEquipment = false;
        PublicApi::Send_Player_Info_Bag();
    });
}

// How much of it a purse can take: one that is full stays full.
static int fitting(int purse, int num)
{
    return std::min(num, std::numeric_limits<int>::max() - purse);
}

void PublicApi::addRewardData(int kind, int id, int count, const std::string& sid)
{
    switch (kind) {
    case Kind::COIN: return app.player().addPlayerCoin(fitting(app.player().coin, count));
    case Kind::EXP: return app.player().addMainCardEXP(count);
    case Kind::CASH: return app.player().addPlayerCash(fitting(app.player().cash, count));
    case Kind::ENERGY: app.player().addPlayerEnergy(count); return;
    case Kind::EQPT:
        // Which pieces these are, only the bag can say.
        if (sid.empty() || count != 1) return fetchEquipment();
        return app.PlayerEquipManager->addEquipById(id, sid, count);
    case Kind::PROP:
        if (!give(id, count)) addSoul(id, count);
        return;
    default: return; // all else is the server's alone
    }
}

void PublicApi::setRewardMessageById(int kind, int id, int count)
{
    const std::string name = getRewardName(kind, id);
    if (!name.empty()) setRewardMessage({{name, count}});
}

std::vector<RewardLine> rewardLines(const RewardList& rewards)
{
    std::vector<RewardLine> lines;
    for (const pb::DefineRewardItem& reward : rewards)
        lines.push_back({PublicApi::getRewardName(reward.type(), std::atoi(reward.id().c_str())),
                         reward.num()});
    return lines;
}

void takeRewards(const RewardList& rewards)
{
    for (const pb::DefineRewardItem& reward : rewards)
        PublicApi::addRewardData(reward.type(), std::atoi(reward.id().c_str()), reward.num(),
                                 reward.sid());
}

void takeGoods(const ItemList& goods)
{
    bool someone = false;
    for (const pb::DeltaItemPB& one : goods) switch (one.type()) {
        case pb::DefineItemPB::TYPE_CARD:
        case pb::DefineItemPB::TYPE_PET: someone = true; break;
        case pb::DefineItemPB::TYPE_EQUIP:
            PublicApi::addRewardData(Kind::EQPT, one.item_id(), one.num(), one.sid());
            break;
        default: PublicApi::addRewardData(Kind::PROP, one.item_id(), one.num());
        }
    if (!someone) return;
    // Whoever joins stands in both lists.
    PublicApi::Send_Player_Info_Player();
    PublicApi::Send_CardStar_List({});
}

void spendItems(const ItemList& items)
{
    for (const pb::DeltaItemPB& item : items) spendItem(item.item_id(), item.num());
}

// Some items give more tries, in the arena or in hell.
static void addTries(const define::Item& item, int num, std::optional<int> scene)
{
    const auto gives = [](const define::UseSetting& gift) {
        return gift.effect_type == pb::DefineItemPB::CHALLENGE_TIMES_EFFECT;
    };
    if (std::ranges::none_of(item.use_setting, gives)) return;
    if (scene) app.GameSession->triesWon(*scene, num);
}

void PublicApi::fastUse(int item, int num, std::optional<int> scene,
                        Then<const pb::BagItemUseResponse&> then, bool showReward)
{
    const auto fill = [=](pb::BagItemUseRequest& request) {
        request.set_item_id(item);
        request.set_num(num);
        if (scene) request.set_scene(*scene);
    };
    const auto change = [=](const pb::BagItemUseResponse& reply) {
        spendItem(item, num);
        takeRewards(reply.reward_list());
        if (showReward) PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
        const define::Item* const row = app.GameData->items.find(item);
        if (row) addTries(*row, num, scene);
        if (row && row->system_broadcast == bulletin::announced) {
            pb::ParametersPB parameters;
            parameters.set_nickname(app.player().nickname);
            parameters.set_item_name(row->name);
            app.BulletinManager->addMessage(bulletin::itemUsed, parameters);
        }
    };
    ask(api::UseItemRequest, fill, change, then);
}

void PublicApi::getReward(int type, Then<const pb::RewardResponse&> then)
{
    const auto fill = [type](pb::RewardRequest& request) {
        request.set_type(static_cast<pb::RewardRequest::RewardType>(type));
    };
    const auto change = [](const pb::RewardResponse& reply) { takeRewards(reply.reward_list()); };
    ask(api::GetReward, fill, change, then);
}
