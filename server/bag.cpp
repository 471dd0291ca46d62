/*
 * Answers a player's requests about his belongings: showing the bag, selling, using items, and
 * wearing and strengthening equipment. answerBag ties each API entry to a lambda, which fills the
 * reply itself or hands over to wear, strengthen, sell or use. A piece of equipment lies either in
 * the player's own list or in the worn list of a hero, and takeOut removes it from whichever list
 * it is given. Stones, coins and rewards go through Belongings, a short-lived object made from the
 * rules and the player. Broken conditions go to require or refuse with a number for the reason.
 */
#include "rules/Api.hpp"
#include "rules/Errors.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/heroes.hpp"
#include "server/quest.hpp"

#include <algorithm>

namespace server {

namespace {

constexpr int highestStrength = 50;
constexpr int strengthPerQuality = 20; // the plainest pieces stop here

// Takes the piece with this sid out of a list.
pb::PlayerEquipPB takeOut(google::protobuf::RepeatedPtrField<pb::PlayerEquipPB>& pieces,
                          const std::string& sid)
{
    const auto found = std::ranges::find(pieces, sid, &pb::PlayerEquipPB::sid);
    require(found != pieces.end(), 7201);
    const pb::PlayerEquipPB piece = *found;
    pieces.erase(found);
    return piece;
}

// Taking off comes first, so a worn piece named in both lists ends up worn again. In these
// assignments the right side runs first, so a sid that takeOut refuses adds no empty entry to the
// bag.
void wear(const Definitions& rules, Player& player, const pb::EquipWearRequest& request)
{
    auto& hero = heroOf(player, request.card_type());
    auto& worn = *hero.mutable_card_equip();
    for (const auto& sid : request.equip_sid_off()) *player.add_equipment() = takeOut(worn, sid);
    for (const auto& sid : request.equip_sid_on()) {
        // The loop further down walks over a copy of the worn list, because takeOut erases from
        // the list itself.
        const auto piece = takeOut(*player.mutable_equipment(), sid);
        const auto& equip = rules.equips.get(piece.equip_id());
        const auto& card = rules.cards.get(define::Card::id(hero.star(), hero.card_type()));
        require(hero.level() >= equip.card_level, 7210);
        require(equip.role_type == 0 || equip.role_type == card.role_type, 7211);
        // Whatever was in its place goes back into the bag.
        for (const auto& old : std::vector(worn.begin(), worn.end()))
            if (old.type() == piece.type()) *player.add_equipment() = takeOut(worn, old.sid());
        *worn.Add() = piece;
        countTask(rules, player, task::wear, piece.equip_id(), 1);
    }
}

int highestOf(const Definitions& rules, const pb::PlayerEquipPB& piece)
{
    // Quality 1 gives 20 and quality 2 gives 40; quality 3 would give 60 and is held at 50.
    return std::min(highestStrength,
                    strengthPerQuality * rules.equips.get(piece.equip_id()).quality);
}

// Strikes the anvil once: the price is gone, whether it works or not.
bool strengthenOnce(Server& server, Player& player, pb::PlayerEquipPB& piece,
                    pb::EquipStrengthenResponse& reply)
{
    // The row belongs to the level the piece has now and holds the price and the odds of the next
    // step. After a failed strike the same row applies again.
    const auto& row = server.rules.equipStrengthens.get(
        define::EquipStrengthen::key(piece.equip_id(), piece.level()));
    Belongings belongings(server.rules, player);
    for (const auto& cost : row.item_cost) {
        require(belongings.count(cost.item_id) >= cost.num, error::lacksStones);
        belongings.take(cost.item_id, cost.num);
        auto& spent = *reply.add_delta_items();
        spent.set_item_id(cost.item_id);
        spent.set_type(server.rules.items.get(cost.item_id).type);
        spent.set_num(cost.num);
    }
    require(player.info().coin() >= row.coin_cost, 7223);
    belongings.payCoin(row.coin_cost);
    reply.set_spend_coin(reply.spend_coin() + row.coin_cost);
    // A VIP level without a row adds nothing to the chance.
    const auto* vip = server.rules.vips.find(player.info().vip());
    if (!server.lucky(row.success_rate + (vip ? vip->equipment_strengthen_rate : 0))) return false;
    piece.set_level(piece.level() + 1);
    return true;
}

// One step, or as many as the purse, the stones and the hero's level allow.
void strengthen(Server& server, Player& player, const pb::EquipStrengthenRequest& request,
                bool onAndOn, pb::EquipStrengthenResponse& reply)
{
    require(player.info().level() >= LevelToOpenSystem::equip_strengthen, 7171);
    auto& hero = heroOf(player, request.card_type());
    auto& worn = *hero.mutable_card_equip();
    const auto piece = std::ranges::find(worn, request.sid(), &pb::PlayerEquipPB::sid);
    require(piece != worn.end(), 7201);
    // The client names the level it believes the piece to have. If a request arrives twice and the
    // first raised the level, the second is refused instead of paying for another step.
    require(piece->level() == request.level(), 1001);
    const int highest = highestOf(server.rules, *piece);
    require(piece->level() < highest, 7222);
    require(piece->level() < hero.level(), 7221);

    reply.set_card_type(request.card_type());
    reply.set_sid(request.sid());
    reply.set_old_level(piece->level());
    // Looks ahead to the next strike and reads the row anew, because the last one may have raised
    // the level. Missing stones or coins end the run quietly here; without this, strengthenOnce
    // would refuse the request after strikes already made.
    const auto canGoOn = [&] {
        const auto& row = server.rules.equipStrengthens.get(
            define::EquipStrengthen::key(piece->equip_id(), piece->level()));
        return piece->level() < std::min(hero.level(), highest) &&
               player.info().coin() >= row.coin_cost &&
               std::ranges::all_of(row.item_cost, [&](const auto& cost) {
                   return Belongings(server.rules, player).count(cost.item_id) >= cost.num;
               });
    };
    // The first strike doesn't ask canGoOn, so a player short of stones or coins gets the refusal
    // from strengthenOnce. The result of a strike is ignored: a failed one doesn't end the run, as
    // long as the means last.
    do strengthenOnce(server, player, *piece, reply);
    while (onAndOn && canGoOn());
    // A single strike has a fixed price, so the client's figure must match the coins charged. The
    // sum of a run depends on luck and isn't compared.
    require(onAndOn || reply.spend_coin() == request.spend_coin(), 1001);
    reply.set_new_level(piece->level());
    // One request counts once, however many strikes it took and whether they worked.
    countTask(server.rules, player, task::forge, piece->equip_id(), 1);
}

void sell(const Definitions& rules, Player& player, const pb::SellBagItemRequest& request,
          pb::SellBagItemResponse& reply)
{
    Belongings belongings(rules, player);
    int coins = 0;
    if (request.has_equip_sid()) {
        // The search covers the bag's list, so a worn piece is refused with 7201 until it is taken
        // off.
        const auto piece = takeOut(*player.mutable_equipment(), request.equip_sid());
        require(rules.equips.get(piece.equip_id()).is_sellable, 7007);
        coins = rules.equipStrengthens
                    .get(define::EquipStrengthen::key(piece.equip_id(), piece.level()))
                    .sell_price;
    } else {
        const auto& item = rules.items.get(request.item_id());
        require(item.can_sell, 7007);
        // The count must be positive before it is used below: -3 pieces at 10 coins would make
        // proceeds of -30.
        require(request.num() > 0, 7002);
        belongings.take(item.item_id, request.num());
        coins = item.sell_coin * request.num();
    }
    belongings.give(pb::DefineRewardItem::COIN, 0, coins);
    reply.set_item_id(request.item_id());
    reply.set_equip_id(request.equip_id());
    reply.set_equip_sid(request.equip_sid());
    reply.set_num(request.num());
    reply.set_bag_item_type(request.bag_item_type());
    reply.set_coin_num(coins);
}

// A treasure box holds one of its prizes.
const define::Reward& open(Server& server, const define::Item& box)
{
    // The ball lies between 0 and 100, and each chance is taken off until it falls below zero.
    // With chances of 70, 25 and 5, a ball of 80 drops to 10, then to -15, and the second prize
    // wins.
    double ball = std::uniform_real_distribution<>(0, 100)(server.random);
    for (const auto& prize : box.prizes)
        if ((ball -= prize.chance) < 0) return prize;
    // Reached when the chances add up to less than the ball, be it by rounding. The box needs at
    // least one prize.
    return box.prizes.back();
}

// What one kind of effect does, for all pieces that are used together.
void apply(Server& server, Player& player, const pb::BagItemUseRequest& request,
           const define::UseSetting& gift,
           google::protobuf::RepeatedPtrField<pb::DefineRewardItem>& lines)
{
    using Effect = pb::DefineItemPB;
    Belongings belongings(server.rules, player);
    // An effect type without a case of its own is passed to give as the type of the reward, its
    // value multiplied by the number used: three pieces worth 50 give 150 in one line.
    switch (gift.effect_type) {
    case Effect::PROBABILITY_REWARD_EFFECT:
        // Each box has its own draw, its own check for room and its own line: three boxes give
        // three lines, even with equal prizes.
        for (int box = 0; box < request.num(); ++box) {
            const auto& item = server.rules.items.get(request.item_id());
            belongings.requireRoomFor(item.prizes); // for any of them: luck isn't tried twice
            const auto& prize = open(server, item);
            *lines.Add() = belongings.give(prize.type, prize.id, prize.num);
        }
        return;
    // The scene decides whether the arena or hell gets the additional attempts. This effect adds
    // no line to the reward list.
    case Effect::CHALLENGE_TIMES_EFFECT:
        if (request.scene() == pb::BagItemScene::Arena)
            player.mutable_arena()->set_bought(player.arena().bought() + request.num());
        else if (request.scene() == pb::BagItemScene::Hell)
            player.mutable_hell()->set_bought(player.hell().bought() + request.num());
        else
            refuse(7001);
        return;
    default:
        *lines.Add() =
            belongings.give(gift.effect_type, gift.effect_id, gift.effect_value * request.num());
    }
}

// What pets eat and goddesses are given has requests of its own.
bool isForOthers(const define::UseSetting& gift)
{
    return gift.effect_type == pb::DefineItemPB::PET_MOOD_EFFECT ||
           gift.effect_type == pb::DefineItemPB::GODDESS_LOVE_EFFECT;
}

void use(Server& server, Player& player, const pb::BagItemUseRequest& request,
         pb::BagItemUseResponse& reply)
{
    const auto& item = server.rules.items.get(request.item_id());
    // One effect meant for pets or goddesses is enough to refuse the whole item, whatever its
    // other effects are.
    require(request.num() > 0 && !item.use_setting.empty() &&
                std::ranges::none_of(item.use_setting, isForOthers),
            7001);
    require(item.type != pb::DefineItemPB::TYPE_ENERGY || player.info().energy() < limit::energy,
            7013);
    Belongings belongings(server.rules, player);
    belongings.take(item.item_id, request.num());
    for (const auto& gift : item.use_setting)
        apply(server, player, request, gift, *reply.mutable_reward_list());
    reply.set_item_id(item.item_id);
    // This is what the player still has after the effects, not how many pieces he used.
    reply.set_num(belongings.count(item.item_id));
}

// The sections of the bag are different types with the same two accessors, so one template serves
// them. The target is a parameter because its name differs between the replies.
template <class Response, class Part>
void fillList(Response& reply, const Part& part, auto* list)
{
    reply.set_cellnum(part.cell_num());
    *list = part.lists();
}

} // namespace

// The lambdas run after this function has returned and refer to server and its rules, so server
// must outlive them.
void answerBag(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::PlayerBagInfo,
              [&](Player& player, const pb::CommonRequest&, pb::PlayerBagInfoResponse& reply) {
                  *reply.mutable_player_bag() = Belongings(rules, player).bag();
              });
    server.on(api::ItemRequest,
              [&](Player& player, const pb::BagItemListRequest&, pb::BagItemListResponse& reply) {
                  fillList(reply, Belongings(rules, player).bag().item(), reply.mutable_itemlist());
              });
    server.on(api::EqpRequest, [&](Player& player, const pb::BagEquipListRequest&,
                                   pb::BagEquipListResponse& reply) {
        fillList(reply, Belongings(rules, player).bag().equipment(), reply.mutable_equiplist());
    });
    server.on(api::SkillRequest, [&](Player& player, const pb::BagSkillbookListRequest&,
                                     pb::BagSkillbookListResponse& reply) {
        fillList(reply, Belongings(rules, player).bag().skill_book(), reply.mutable_itemlist());
    });
    server.on(api::CardRequest,
              [&](Player& player, const pb::BagCardListRequest&, pb::BagCardListResponse& reply) {
                  *reply.mutable_maincard() = player.info().maincard();
                  *reply.mutable_ownnpccardlist() = player.info().slavelist();
                  reply.set_cellnum(1 + player.info().slavelist_size());
              });

    server.on(api::SellItemRequest,
              [&](Player& player, const pb::SellBagItemRequest& request,
                  pb::SellBagItemResponse& reply) { sell(rules, player, request, reply); });
    server.on(api::UseItemRequest,
              [&](Player& player, const pb::BagItemUseRequest& request,
                  pb::BagItemUseResponse& reply) { use(server, player, request, reply); });

    server.on(api::EqpIntensify, [](Player& player, const pb::CardEquipListRequest&,
                                    pb::CardEquipListResponse& reply) {
        *reply.add_card_info() = player.info().maincard().cardinfo();
        for (const auto& hero : player.info().slavelist()) *reply.add_card_info() = hero.cardinfo();
    });
    server.on(api::EqpDetaile, [](Player& player, const pb::CardEquipDetailRequest& request,
                                  pb::CardEquipDetailResponse& reply) {
        reply.set_card_type(request.card_type());
        *reply.mutable_wear_equip() = heroOf(player, request.card_type()).card_equip();
    });
    server.on(api::EquipWear, [&](Player& player, const pb::EquipWearRequest& request,
                                  pb::EquipWearResponse&) { wear(rules, player, request); });
    server.on(api::EqpStren, [&](Player& player, const pb::EquipStrengthenRequest& request,
                                 pb::EquipStrengthenResponse& reply) {
        strengthen(server, player, request, false, reply);
    });
    server.on(api::EqpAutoStren, [&](Player& player, const pb::EquipStrengthenRequest& request,
                                     pb::EquipStrengthenResponse& reply) {
        strengthen(server, player, request, true, reply);
    });
}

} // namespace server
