// What the client asks the server about the bag, and about the equipment that heroes wear.

#include "game/bag/BagRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Bags.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "rules/Bulletins.hpp"

static GameSession& session()
{
    return *app.GameSession;
}
// --- What there is

void PublicApi::Send_Bag_Item(Then<bool> then)
{
    const auto change = [](const pb::BagItemListResponse& reply) {
        session().getItemBag().itemNum = reply.cellnum();
        app.player().setItemList(reply.itemlist());
    };
    ask(api::ItemRequest, nothing, change, then);
}

void PublicApi::Send_Bag_Equip(Then<bool> then)
{
    // Unlike the other lists, this one handles the reply itself: the status is stored for a
    // refusal too, while the count and the list are replaced only if the server agreed. Because of
    // that it also has to call tell, or the caller would hear nothing.
    ask(api::EqpRequest, nothing, [then](const pb::BagEquipListResponse& reply) {
        EquipBag& bag = session().getEquipBag();
        bag.status = reply.response().result();
        if (agreed(reply)) {
            bag.equipNum = reply.cellnum();
            bag.setList(reply.equiplist());
        }
        tell(then, reply);
    });
}

void PublicApi::Send_skill_Bag(Then<bool> then)
{
    const auto change = [](const pb::BagSkillbookListResponse& reply) {
        session().getSkillBag().itemNum = reply.cellnum();
        session().getSkillBag().setList(reply.itemlist());
    };
    ask(api::SkillRequest, nothing, change, then);
}

void PublicApi::Send_Bag_Card(Then<bool> then)
{
    // The main card, the heroes owned and those not owned come in one reply and are replaced
    // together, so the bag's count and its lists stem from the same answer.
    const auto change = [](const pb::BagCardListResponse& reply) {
        cardBag& bag = session().getcardBag();
        bag.cardNum = reply.cellnum();
        bag.mainCard = reply.maincard().cardinfo();
        bag.setListOwn(reply.ownnpccardlist());
        bag.setListNul(reply.nullnpccardlist());
    };
    ask(api::CardRequest, nothing, change, then);
}

void PublicApi::Send_Strength_Card(Then<bool> then)
{
    const auto change = [](const pb::CardEquipListResponse& reply) {
        session().getcardBag().setCardInfo(reply.card_info());
    };
    ask(api::EqpIntensify, nothing, change, then);
}

// --- Selling and using

void PublicApi::sellItem(int item, int num, Then<const pb::SellBagItemResponse&> then)
{
    // Looked up only for the item's type. An item without a row is still sent, with the type left
    // unset.
    const define::Item* const row = app.GameData->items.find(item);
    const auto fill = [=](pb::SellBagItemRequest& request) {
        request.set_item_id(item);
        request.set_num(num);
        if (row) request.set_bag_item_type(row->type);
    };
    const auto change = [=](const pb::SellBagItemResponse& reply) {
        // What was sold is known from the arguments, which are copied into this function; what it
        // earned is taken from the reply. The items are thus counted down here without asking for
        // the whole list again.
        spendItem(item, num);
        PublicApi::addRewardData(Consts::RewardType::COIN, 0, reply.coin_num());
    };
    ask(api::SellItemRequest, fill, change, then);
}

// Recounts the pieces instead of adding or taking one, so it has to run after the player's list
// was changed. Run before, it would store the old number.
static void countPieces()
{
    session().getEquipBag().equipNum = app.player().getEquipListNum();
}

void PublicApi::sellEquip(const std::string& sid, Then<const pb::SellBagItemResponse&> then)
{
    const EquipInfo* const piece = app.player().getEquip(sid);
    // Captures by reference, which relies on the request being filled before this method returns.
    // The change below runs when the answer is here, so it keeps its own copy of the sid.
    const auto fill = [&](pb::SellBagItemRequest& request) {
        if (piece) request.set_equip_id(piece->equip_id);
        request.set_equip_sid(sid);
        request.set_num(1);
        // Items and equipment share one request. For a piece the sid says which one is meant, the
        // number is always 1, and the type tells the server not to read it as an item.
        request.set_bag_item_type(Consts::FastGoodsTypeDefine::TYPE_EQUIP);
    };
    const auto change = [sid](const pb::SellBagItemResponse& reply) {
        app.player().removeEquip(sid);
        countPieces();
        PublicApi::addRewardData(Consts::RewardType::COIN, 0, reply.coin_num());
    };
    ask(api::SellItemRequest, fill, change, then);
}

void PublicApi::useExperience(int item, int num, int card_type, Then<bool> then)
{
    const auto fill = [=](pb::ExperienceUseRequest& request) {
        request.set_item_id(item);
        request.set_num(num);
        request.set_card_type(card_type);
    };
    const auto change = [=](const pb::CommonResponse&) {
        // The items are taken away first, whatever follows: without a row or a use setting there
        // is just no experience to add.
        spendItem(item, num);
        const define::Item* const row = app.GameData->items.find(item);
        if (!row || row->use_setting.empty()) return;
        // Only the first setting counts. An effect of 100 and 3 pieces used give 300.
        const int experience = row->use_setting.front().effect_value * num;
        // The main hero's experience is kept apart from that of the other heroes, so the card type
        // decides which of the two calls gets the sum.
        if (card_type == app.player().getMainCard().card_type)
            app.player().addMainCardEXP(experience);
        else
            app.player().addSlaveCardEXP(card_type, experience);
    };
    ask(api::ExperienceUse, fill, change, then);
}

// --- What heroes wear

// The views of a hero show what its equipment makes of it.
static void changeWorn(int card_type, const std::function<void(CardInfo&)>& change)
{
    // Shared by every change to worn equipment. The order matters: the hero is changed first, then
    // handed to SlaveManager and the bag recounted, since both read what the change has left
    // behind. For an unknown card type nothing happens at all, and change isn't called.
    CardInfo* const hero = app.player().cardOf(card_type);
    if (!hero) return;
    change(*hero);
    app.SlaveManager->setSlaveCardInfo(*hero);
    countPieces();
}

void PublicApi::Send_Quest_eqpDetile(int card_type, Then<bool> then)
{
    const auto fill = [card_type](pb::CardEquipDetailRequest& request) {
        request.set_card_type(card_type);
    };
    const auto change = [card_type](const pb::CardEquipDetailResponse& reply) {
        // changeWorn calls the inner function before it returns, so a reference to the reply is
        // enough here.
        changeWorn(card_type, [&reply](CardInfo& hero) { hero.setWornEquips(reply.wear_equip()); });
    };
    ask(api::EqpDetaile, fill, change, then);
}

void PublicApi::wearEquip(int card_type, const std::string& sid, Then<bool> then)
{
    const auto fill = [&](pb::EquipWearRequest& request) {
        request.set_card_type(card_type);
        request.add_equip_sid_on(sid);
    };
    const auto change = [card_type, sid](const pb::EquipWearResponse&) {
        changeWorn(card_type, [&sid](CardInfo& hero) {
            const EquipInfo* const piece = app.player().getEquip(sid);
            // The piece is looked up when the answer arrives, not when the request is sent. If the
            // bag no longer has it, the hero keeps what it wears.
            if (!piece) return;
            // Whatever was in its place goes back into the bag.
            for (const EquipInfo& old : hero.getWornByType())
                if (old.type == piece->type) {
                    app.player().addEquip(old);
                    hero.removeEquip(old.sid);
                }
            // Put on first and taken from the bag second, because piece points to what the bag
            // holds and must not be read after the removal.
            hero.wearAnEquip(*piece);
            app.player().removeEquip(sid);
        });
    };
    ask(api::EquipWear, fill, change, then);
}

void PublicApi::takeOffEquip(int card_type, const std::string& sid, Then<bool> then)
{
    // The same request as in wearEquip, which fills the list of sids to put on. Here only the list
    // of those to take off is filled.
    const auto fill = [&](pb::EquipWearRequest& request) {
        request.set_card_type(card_type);
        request.add_equip_sid_off(sid);
    };
    const auto change = [card_type, sid](const pb::EquipWearResponse&) {
        changeWorn(card_type, [&sid](CardInfo& hero) {
            const auto piece = hero.getWearEquips().find(sid);
            if (piece == hero.getWearEquips().end()) return;
            // Goes into the bag before it leaves the hero: the iterator points into the hero's own
            // map and is no longer valid once its entry is erased.
            app.player().addEquip(piece->second);
            hero.removeEquip(sid);
        });
    };
    ask(api::EquipWear, fill, change, then);
}

// Tells everybody of a piece that is worth it, once for each level that counts.
static void announceStrength(const EquipInfo& piece, int from, int to)
{
    const define::Equip* const row = piece.getDefineByID();
    if (!row || row->system_broadcast != bulletin::announced) return;
    pb::ParametersPB parameters;
    parameters.set_nickname(app.player().nickname);
    parameters.set_equip_name(row->name);
    // Begins one above the old level: from 3 to 6 it reports 4, 5 and 6. If the level stayed the
    // same or fell, the loop doesn't run and nothing is reported.
    for (int level = from + 1; level <= to; ++level) {
        parameters.set_level(level);
        app.BulletinManager->addIfReached(bulletin::equipStrengthened, level, parameters);
    }
}

void PublicApi::strengthenEquip(int card_type, const std::string& sid, bool onAndOn,
                                Then<const pb::EquipStrengthenResponse&> then)
{
    const CardInfo* const hero = app.player().cardOf(card_type);
    const EquipInfo* const worn = hero ? findIn(hero->getWearEquips(), sid) : nullptr;
    // A copy, so the change can still use the piece as it was before the answer. If the hero or
    // the worn piece isn't found, an empty EquipInfo takes its place, and the request still
    // carries the sid that was passed in.
    const EquipInfo piece = worn ? *worn : EquipInfo();
    const define::EquipStrengthen* const step = piece.getDefineStrenthenByID();
    const auto fill = [&](pb::EquipStrengthenRequest& request) {
        request.set_card_type(card_type);
        request.set_sid(sid);
        request.set_level(piece.level);
        // The price is sent only for a single try. For a run of tries the field stays unset, as
        // the price of one step doesn't tell what the run will cost.
        if (!onAndOn && step) request.set_spend_coin(step->coin_cost);
    };
    const auto change = [card_type, piece](const pb::EquipStrengthenResponse& reply) {
        // Coins and items are taken as the reply counts them, not from the step's row, because a
        // run may have paid for several tries.
        app.player().delPlayerCoin(reply.spend_coin());
        spendItems(reply.delta_items());
        changeWorn(card_type, [&](CardInfo& wearer) {
            wearer.updateAnEquipLevel(piece.sid, reply.new_level());
        });
        announceStrength(piece, reply.old_level(), reply.new_level());
    };
    ask(onAndOn ? api::EqpAutoStren : api::EqpStren, fill, change, then);
}
