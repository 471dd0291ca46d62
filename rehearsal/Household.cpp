/*
 * Plays a player's household: it gathers rewards, picks and equips heroes, and spends coins,
 * diamonds and books on them. keep() is one round of it, and its steps build on each other. Each
 * step reads the player's state and the rules from client_, fills in a request and sends it with
 * ask(), whose empty result means that nothing came of it. stepsOf() lists the next skill levels
 * that a hero may learn, and learning, buying books and redeeming points all go by its first
 * entries. The last methods only measure progress.
 */
#include "rehearsal/Household.hpp"

#include "Activity.pb.h"
#include "Arena.pb.h"
#include "Bag.pb.h"
#include "Equip.pb.h"
#include "Goddess.pb.h"
#include "InAppPurchase.pb.h"
#include "Lottery.pb.h"
#include "Mail.pb.h"
#include "Pet.pb.h"
#include "Quest.pb.h"
#include "Skill.pb.h"
#include "Store.pb.h"
#include "rules/Activities.hpp"
#include "rules/Api.hpp"
#include "rules/Goddess.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "rules/Pet.hpp"
#include "server/heroes.hpp"

#include <algorithm>
#include <array>
#include <map>

// Coins that he keeps for the next skill.
static constexpr int putAside = 20'000;
// Diamonds that he keeps for what he needs, when he buys what he merely likes.
static constexpr int reserve = 1500;

using server::heroOf;
using Item = pb::DefineItemPB;

int Household::count(int item) const
{
    const auto& items = client_.player().items();
    const auto held = items.find(item);
    return held == items.end() ? 0 : held->second;
}

// The main hero comes first, and others rely on front() being him. The places hold card types as
// text, which is how lineUp() writes them.
std::vector<int> Household::company() const
{
    const server::Player& me = client_.player();
    std::vector<int> types{me.info().maincard().cardinfo().card_type()};
    for (const auto& place : me.formation().normal().formation())
        types.push_back(std::stoi(place.id()));
    return types;
}

// Refers into the player's own data, which a request may change. Methods that send requests while
// they still need the card take a copy.
const pb::CardPB& Household::hero(int card_type) const
{
    return heroOf(client_.player(), card_type);
}

void Household::keep()
{
    // The bag is relieved before rewards come in, and boxes are opened after the draws, which may
    // bring some. Souls are made into heroes before the line-up is chosen, so that a new one can
    // join at once.
    makeRoom();
    collect();
    draw();
    open();
    recruit();
    lineUp();
    drink();
    redeemScore();
    // Taken after lineUp(), so that the rest of the round serves the heroes who really go along.
    const std::vector<int> heroes = company();
    for (const int type : heroes) dress(type);
    for (const int type : heroes) {
        // Books are bought again after each step learnt, because then another step may be the
        // first in line. The loop ends with the first round in which nothing is learnt.
        do buyBooks(type);
        while (learn(type));
        raiseStar(type);
    }
    // A loop of its own, so that the books of all heroes come before anybody's clothes.
    for (const int type : heroes) buyClothes(type);
    callPets();
    growRunes();
    pleaseGoddesses();
    buyTreats();
    // Near the end, so that skills and runes have had their coins before the equipment takes the
    // rest.
    strengthen();
    fetchQuests();
}

// --- What waits for him

void Household::collect()
{
    ask(api::GetReward, [](pb::RewardRequest& request) {
        request.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
        request.set_id(0);
    });
    for (const auto type :
         {pb::RewardRequest::REWARD_TYPE_WORLD_BOSS, pb::RewardRequest::REWARD_TYPE_HEAVEN_GATE,
          pb::RewardRequest::REWARD_TYPE_HEAVEN_RUSH_TOWER})
        ask(api::GetReward, [type](pb::RewardRequest& request) { request.set_type(type); });
    // Every activity is asked for without looking whether it is due; a refusal changes nothing
    // here. For the VIP login the request carries his own VIP level instead of the row's value.
    for (const auto& [id, row] : client_.server().rules.activities)
        ask(api::ActivityPB, [&](pb::RewardLoginRequest& request) {
            request.set_type(row.type);
            request.set_value(row.type == activity::vipLogin ? client_.player().info().vip()
                                                             : row.value);
        });
}

// Quests of the day are accepted as soon as they are open. What was done for them is thanked for.
void Household::fetchQuests()
{
    for (const auto& [id, row] : client_.server().rules.quests) {
        if (row.type == pb::DefineQuestItem::TYPE_THROWAWAY) continue;
        // Generic, because two different kinds of request take the same quest id.
        const auto name = [&row](auto& request) { request.set_quest_id(row.quest_id); };
        ask(api::RewardQuset, name);
        ask(api::AcceptQuest, name);
    }
}

// People thank nobody whose bag is full, so he sells half of what he has so much of.
void Household::makeRoom()
{
    // If a stack were 1000, selling would begin above 750, and of 800 there would be 400 left.
    constexpr int plenty = limit::stack * 3 / 4;
    for (const auto& [id, item] : client_.server().rules.items)
        if (item.can_sell && count(item.item_id) > plenty)
            ask(api::SellItemRequest, [&](pb::SellBagItemRequest& request) {
                request.set_item_id(item.item_id);
                request.set_num(count(item.item_id) / 2);
                request.set_bag_item_type(item.type);
            });
}

// Boxes, and what lies in them.
void Household::open()
{
    // A box may hold another one whose row has been passed already, so the whole list is gone
    // through three times. What lies deeper waits for the next round.
    for (int layers = 0; layers < 3; ++layers)
        for (const auto& [id, item] : client_.server().rules.items) {
            const int num = count(item.item_id);
            if (num && (item.type == Item::TYPE_TREASUREBOX || item.type == Item::TYPE_GIFT))
                ask(api::UseItemRequest, [&](pb::BagItemUseRequest& request) {
                    request.set_item_id(item.item_id);
                    // All of a kind at once, with the number read before the request.
                    request.set_num(num);
                });
        }
}

void Household::draw()
{
    const auto& pools = client_.server().rules.lotteryPools;
    ask(api::LotteryQuest, [](pb::DrawLotteryRequest& request) { request.set_is_free_coin(1); });
    ask(api::LotteryQuest, [](pb::DrawLotteryRequest& request) { request.set_is_free_ticket(1); });
    const auto forTicket = [&](pb::DrawLotteryRequest& request) {
        request.set_is_free_ticket(0);
        request.set_ticket_unit(1);
        request.set_ticket_price(pools.get("ticket").price);
    };
    // The answer is part of the condition: if a draw is refused the tickets stay, and counting
    // them alone would never end the loop.
    while (count(item::lotteryTicket) > 0 && ask(api::LotteryQuest, forTicket)) {
    }
    // With coins that nothing else takes, for as long as it is fun.
    constexpr int rounds = 10;
    const int price = pools.get("coin").price;
    // The coins are looked at anew before each draw, since the last one spent some. If ten draws
    // cost 10,000, he would need more than 70,000, and so keeps over 60,000.
    for (int round = 0; round < rounds; ++round)
        if (client_.player().info().coin() > 3 * putAside + limit::draws * price)
            ask(api::LotteryQuest, [&](pb::DrawLotteryRequest& request) {
                request.set_is_free_coin(0);
                request.set_coin_unit(limit::draws);
                request.set_coin_price(price);
            });
}

// --- Heroes

void Household::recruit()
{
    for (const auto& [id, item] : client_.server().rules.items) {
        if (item.type != Item::TYPE_CARD_FRAG) continue;
        // Costs are left to the server: without enough coins the request fails and the souls stay
        // for another time.
        if (count(item.item_id) >= item.compose_setting->soul_num)
            ask(api::CardSoulCompose, [&](pb::SoulComposeRequest& request) {
                request.set_item_id(item.item_id);
                request.set_pay_type(pb::SoulComposeRequest::COIN);
                request.set_total(item.compose_setting->soul_num);
                request.set_spend(item.compose_setting->cost_num);
            });
    }
}

// Rare heroes are worth the levels that they lack.
void Household::lineUp()
{
    constexpr std::size_t places = 4;
    constexpr int levelsPerStar = 5;
    std::vector<std::pair<int, int>> heroes; // worth and card type
    for (const auto& one : client_.player().info().slavelist()) {
        const pb::CardPB& card = one.cardinfo();
        // A star counts as much as five levels: level 30 with three stars is worth 45, the same as
        // level 35 with two. Between equals the higher card type goes first, as pairs compare.
        heroes.emplace_back(card.level() + levelsPerStar * card.star(), card.card_type());
    }
    std::ranges::sort(heroes, std::greater());
    // Limited by the number of heroes, because resize() would otherwise fill up with pairs of
    // zeros.
    heroes.resize(std::min(heroes.size(), places));
    // The same four are saved for the stages and for the arena.
    for (const int type : {Consts::TROPTYPE::PVENormal, Consts::TROPTYPE::PVP})
        ask(api::TroupList, [&](pb::SlaveFormationRequest& request) {
            for (const auto& [worth, card_type] : heroes) {
                auto& place = *request.add_slaveformationlist();
                // The place has been added already, so its position is the new size, from 1 on.
                place.set_position(request.slaveformationlist_size());
                place.set_id(std::to_string(card_type));
            }
            request.set_status(Consts::GETORSAVETRP::SAVE);
            request.set_type(type);
        });
}

// Experience is for whoever has fallen behind, or else for the main hero.
void Household::drink()
{
    constexpr int behind = 5; // levels
    for (const auto& [id, item] : client_.server().rules.items) {
        if (item.type != Item::TYPE_POTION) continue;
        // One potion at a time, because each may change who is behind.
        while (count(item.item_id) > 0) {
            const std::vector<int> heroes = company();
            const auto level = [this](int card_type) { return hero(card_type).level(); };
            const int main = level(heroes.front());
            const int last = *std::ranges::min_element(heroes, {}, level);
            const bool isGrown = main == limit::mainLevel;
            // With the main hero at 40, a mercenary at 34 drinks, but one at 35 does not and the
            // potion goes to the main hero. Once he has reached the highest level, it goes to
            // whoever is lowest.
            const int drinker = isGrown || level(last) < main - behind ? last : heroes.front();
            const auto drunk = ask(api::ExperienceUse, [&](pb::ExperienceUseRequest& request) {
                request.set_item_id(item.item_id);
                request.set_num(1);
                request.set_card_type(drinker);
            });
            // A refused potion stays in the bag, so going on would offer it for ever.
            if (!drunk) return;
        }
    }
}

// The finest that is in the bag, for each place.
void Household::dress(int card_type)
{
    const Definitions& rules = client_.server().rules;
    const auto qualityOf = [&rules](int piece) { return rules.equips.get(piece).quality; };
    // A copy, since putting on a piece changes the card.
    const pb::CardPB card = hero(card_type);
    const int role = rules.cards.get(define::Card::id(card.star(), card.card_type())).role_type;
    // Begins with what the hero wears, so a piece from the bag has to be strictly finer to take
    // its place. A place where nothing is worn starts at quality 0.
    std::map<int, std::pair<int, std::string>> best; // quality and sid, by place
    for (const auto& worn : card.card_equip())
        best[rules.equips.get(worn.equip_id()).type] = {qualityOf(worn.equip_id()), ""};
    for (const auto& piece : client_.player().equipment()) {
        const define::Equip& row = rules.equips.get(piece.equip_id());
        // Role 0 stands for pieces that fit everybody.
        const bool fits = row.role_type == 0 || row.role_type == role;
        if (fits && row.card_level <= card.level() && row.quality > best[row.type].first)
            best[row.type] = {row.quality, piece.sid()};
    }
    // Sent only after the whole bag has been looked through, so that no request changes the list
    // while it is being read.
    for (const auto& [place, piece] : best)
        if (!piece.second.empty())
            ask(api::EquipWear, [&](pb::EquipWearRequest& request) {
                request.set_card_type(card_type);
                request.add_equip_sid_on(piece.second);
            });
}

// At most one step for each skill, active or automatic: the level after its present one, if the
// hero's own level allows it. Whether he can pay is for the callers to find out.
std::vector<Household::Step> Household::stepsOf(int card_type) const
{
    const Definitions& rules = client_.server().rules;
    const pb::CardPB& card = hero(card_type);
    const int role = rules.cards.get(define::Card::id(card.star(), card_type)).role_type;
    std::vector<Step> steps;
    for (const auto* const skills : {&card.active_skills(), &card.auto_skills()})
        for (const pb::SkillPB& skill : *skills) {
            const int next = skill.level() + 1;
            // The limit is checked first, so that no row beyond the highest level is looked up.
            if (next > limit::skillLevel ||
                rules.skills.get(skill.skill_id()).get(next).player_level > card.level())
                continue;
            steps.push_back(
                {skill, rules.skillUpgrades.get(define::SkillUpgrade::key(role, next))});
        }
    // The lowest skills come first, so that they grow evenly: levels 4, 2 and 2 become 2, 2 and 4.
    // Equal ones keep their order, active before automatic.
    std::ranges::stable_sort(steps, {}, [](const Step& step) { return step.skill.level(); });
    return steps;
}

int Household::missingFor(const Step& step) const
{
    int missing = 0;
    // Too many of one book do not make up for another. If 3 and 2 are needed and he has 5 and 0, 2
    // are missing.
    for (const auto& book : step.price.books) missing += std::max(0, book.num - count(book.id));
    return missing;
}

// One step, if there is one that he can pay. Nobody takes the book that the main hero lacks.
bool Household::learn(int card_type)
{
    // A mercenary passes over every step whose price includes this book. For the main hero nothing
    // is held back.
    const int kept = card_type == company().front() ? 0 : wantedBook();
    // A refused step does not end the search, as a later one may be cheaper. After a success the
    // list is out of date, so it returns and the caller asks again.
    for (const auto& [skill, price] : stepsOf(card_type)) {
        if (std::ranges::count(price.books, kept, &define::Amount::id)) continue;
        const auto fill = [&](auto& request) {
            request.set_card_id(hero(card_type).id());
            request.set_card_type(card_type);
            request.set_skill_id(skill.skill_id());
            request.set_index(skill.index());
            request.set_spend_coin(price.coin);
            // Only one of the two kinds of request needs to have a level; this lets the same
            // lambda fill in both. What it sends is the present level, not the next.
            if constexpr (requires { request.set_level(1); }) request.set_level(skill.level());
        };
        const bool learnt = skill.is_unlocked() ? ask(api::SkillUpgrade, fill).has_value()
                                                : ask(api::SkillUnlock, fill).has_value();
        if (learnt) return true;
    }
    return false;
}

// With the souls of heroes who are here already, once they make it likely.
void Household::raiseStar(int card_type)
{
    const Definitions& rules = client_.server().rules;
    const pb::CardPB card = hero(card_type);
    // There is no further star to look up a price for.
    if (card.star() >= limit::heroStar) return;
    const define::StarUpgrade& step = rules.starUpgrades.get(card.star());
    constexpr double likely = 40; // percent
    std::vector<const define::Item*> souls;
    // Souls count only if they can fill a whole slot and belong to a hero he owns, so that none
    // are taken from one he could still recruit.
    for (const auto& [id, item] : rules.items)
        if (item.type == Item::TYPE_CARD_FRAG && count(item.item_id) >= step.soul_capcity &&
            server::ownsHero(client_.player(),
                             rules.cards.get(item.compose_setting->product_id).card_type))
            souls.push_back(&item);
    // Those of which a hero takes the most go first, and only as many kinds as there are slots are
    // kept.
    std::ranges::stable_sort(souls, std::greater(),
                             [](const auto* soul) { return soul->compose_setting->soul_num; });
    // Each slot gets a kind of its own, so too few kinds mean no attempt, however many souls there
    // are.
    if (static_cast<int>(souls.size()) < step.soul_slot) return;
    souls.resize(static_cast<std::size_t>(step.soul_slot));
    double chance = 0;
    // Each soul adds its own percentage. Three slots of 5 souls at 3 percent each would give 45,
    // enough to try; at 2 percent they would give 30, and he waits.
    for (const define::Item* const soul : souls)
        chance += step.soul(server::starOfSoul(*soul)) * step.soul_capcity;
    if (chance < likely) return;
    ask(api::CardStarUpgrade, [&](pb::CardStarUpgradeRequest& request) {
        request.set_card_type(card_type);
        request.set_star(card.star());
        request.set_spend_coin(step.coin_cost);
        for (const define::Item* const soul : souls) {
            auto& slot = *request.add_item();
            slot.set_item_id(soul->item_id);
            slot.set_num(step.soul_capcity);
        }
    });
}

// All that is worn, evenly, with what coins are left when the next skill has been put aside.
void Household::strengthen()
{
    const Definitions& rules = client_.server().rules;
    // Each turn raises one piece by one request and then gathers and sorts everything anew,
    // because its level, its price and his coins have changed. It ends when no piece can be paid
    // or every request is refused.
    for (bool goesOn = true; goesOn;) {
        goesOn = false;
        std::vector<std::pair<int, pb::PlayerEquipPB>> worn;
        for (const int type : company())
            for (const auto& piece : hero(type).card_equip()) worn.emplace_back(type, piece);
        // The weakest piece is tried first, whoever wears it.
        std::ranges::stable_sort(worn, {}, [](const auto& entry) { return entry.second.level(); });
        for (const auto& [wearer, piece] : worn) {
            const auto* const price = rules.equipStrengthens.find(
                define::EquipStrengthen::key(piece.equip_id(), piece.level()));
            const int level = client_.player().info().level();
            // The sum put aside grows with his level: at half of the highest he keeps 10,000, at
            // the highest the full 20,000.
            const int spare = client_.player().info().coin() - putAside * level / limit::mainLevel;
            // A piece without a price for its level cannot go higher; one that is too dear is
            // passed over, as a later one may cost less.
            if (!price || price->coin_cost > spare) continue;
            goesOn = ask(api::EqpStren, [&, type = wearer,
                                         &one = piece](pb::EquipStrengthenRequest& request) {
                         request.set_card_type(type);
                         request.set_sid(one.sid());
                         request.set_level(one.level());
                         request.set_spend_coin(price->coin_cost);
                     }).has_value();
            if (goesOn) break;
        }
    }
}

// --- Pets and goddesses

// Each with things of one kind, which is heard best.
void Household::callPets()
{
    for (const int element : pet::elements) {
        const auto call = [element](pb::PetSummonRequest& request) {
            auto& things = *request.add_itemlist();
            things.set_item_id(element);
            things.set_num(pet::elementsToCall);
        };
        // Goes on until too few of this element are left for a call, or a call is refused.
        while (count(element) >= pet::elementsToCall && ask(api::PetSummon, call)) {
        }
    }
}

// They come for toys, and grow with more of them.
void Household::pleaseGoddesses()
{
    const Definitions& rules = client_.server().rules;
    for (const auto& [id, row] : rules.goddesses) {
        // The last digit is the goddess, what stands before it the level: 23 is level 2 of goddess
        // 3, and is taken up only while she is at level 1.
        const int name = std::stoi(id); // level and number
        if (name / 10 != goddessLevel(name % 10) + 1) continue;
        int price = 0;
        // Only the toys that he lacks are paid for in diamonds; those in the bag count first.
        for (const auto& toy : row.material)
            price += std::max(0, toy.num - count(toy.id)) * rules.items.get(toy.id).buy_cash;
        // If nothing has to be bought, the reserve does not matter.
        if (price && !canSpare(price)) continue;
        ask(api::GoddessAuto, [&](pb::GoddessAutoRequest& request) {
            request.set_id(name);
            request.set_cost_cash(price);
        });
        ask(api::GoddessSummon, [name](pb::GoddessInfoRequest& request) { request.set_id(name); });
    }
}

// Each brings a rune with every level. Its next one takes pieces, and many coins.
void Household::growRunes()
{
    const Definitions& rules = client_.server().rules;
    // A copy, because the upgrades below change the runes while the loop is under way. Each rune
    // rises by one level at most in a round.
    const auto runes = client_.player().runes();
    for (const pb::RuneInfo& rune : runes) {
        const define::RuneUpgrade& step = rules.runeUpgrades.get(rune.star()).get(rune.level());
        if (rune.level() == goddess::highestRune) continue;
        double price = 0;
        // Pieces that he lacks are priced from the row for level 0 of their rune. Fractions are
        // added up and cut off only at the end.
        for (const auto& piece : step.upgrade_piece) {
            const auto& held = client_.player().rune_pieces();
            const auto mine = held.find(piece.id);
            price += rules.runeUpgrades.get(piece.id).get(0).piece_cash *
                     std::max(0, piece.num - (mine == held.end() ? 0 : mine->second));
        }
        const int diamonds = static_cast<int>(price);
        // The diamonds must leave the reserve and the coins must leave 20,000 after the upgrade. A
        // rune that lacks no pieces still waits for the reserve.
        if (!canSpare(diamonds) || client_.player().info().coin() < step.upgrade_coin + putAside)
            continue;
        // The missing pieces come first, since the upgrade uses them.
        ask(api::PieceAuto, [&](pb::PieceAutoRequest& request) {
            request.set_sid(rune.sid());
            request.set_cost_cash(diamonds);
        });
        ask(api::RuneUpgrade, [&](pb::RuneRequest& request) { request.set_sid(rune.sid()); });
    }
}

// --- What diamonds buy

bool Household::canSpare(int diamonds) const
{
    // To spend 200 he must have at least 1700.
    return client_.player().info().cash() >= diamonds + reserve;
}

bool Household::buy(int goods, int num, int spare)
{
    const define::Store& row = client_.server().rules.store.get(goods);
    // The discount is tried first and the ordinary price after it, if the first is refused or
    // cannot be paid. In both cases at least the given number of diamonds stays with him.
    for (const int price : {row.cash_discount_price, row.cash})
        if (client_.player().info().cash() >= price * num + spare &&
            ask(api::ShopPurchase, [&](pb::StorePurchaseRequest& request) {
                request.set_id(goods);
                request.set_num(num);
                request.set_cash(price * num);
            }))
            return true;
    return false;
}

bool Household::eat(int diamonds)
{
    constexpr std::array meals{40004, 40003, 40002, 40001}; // the best first
    const auto have = [this](int meal) {
        return ask(api::UseItemRequest,
                   [meal](pb::BagItemUseRequest& request) {
                       request.set_item_id(meal);
                       request.set_num(1);
                   })
            .has_value();
    };
    // Stops at the first meal that goes down, so no more than one is eaten.
    if (std::ranges::any_of(meals, have)) return true;
    constexpr int noodles = 40003;
    const int price = client_.server().rules.store.get(noodles).cash;
    // The ordinary price has to fit the allowance, even if buy() then gets a discount. Nothing is
    // bought unless it does, and nothing eaten unless it was bought.
    return price <= diamonds && buy(noodles) && have(noodles);
}

void Household::payOnce()
{
    const auto offered = ask(api::RechargeDiamond, [](auto&) {});
    for (const auto& offer : offered->product_list()) {
        constexpr std::array levels{pack::small, 1, 2, pack::monthCard};
        // Offers of other pack levels are left alone.
        if (!std::ranges::count(levels, offer.pack_level())) continue;
        const auto& goods = client_.server().rules.iaps.get(offer.id());
        const auto order = ask(api::PurchaseDiamond, [&](pb::ProductPurchaseRequest& request) {
            request.set_id(goods.id);
            request.set_rmb_num(static_cast<int>(goods.new_price));
        });
        // Comes after the order, because it names the order by its sid.
        ask(api::PurchaseValidate, [&](pb::ValidatePurchaseRequest& request) {
            request.set_sid(order->sid());
            request.set_receipt("paid");
        });
    }
}

// For a hero's next step, if the diamonds are there. The main hero comes first.
void Household::buyBooks(int card_type)
{
    // For the main hero's skills he goes down to 100 diamonds, for a mercenary's only to the
    // reserve.
    const int spare = card_type == company().front() ? 100 : reserve;
    const std::vector<Step> steps = stepsOf(card_type);
    if (steps.empty()) return;
    // Only the first step is provided for. Each kind of book is bought on its own, just as many as
    // are missing: with 2 of 5 in the bag, 3.
    for (const auto& book : steps.front().price.books)
        if (const int missing = book.num - count(book.id); missing > 0)
            buy(book.id, missing, spare);
}

// The finest of what a hero still lacks, one piece at a time.
void Household::buyClothes(int card_type)
{
    constexpr int finest = 5;
    const Definitions& rules = client_.server().rules;
    const pb::CardPB card = hero(card_type);
    const int role = rules.cards.get(define::Card::id(card.star(), card_type)).role_type;
    for (const auto& [id, goods] : rules.store) {
        // The store sells other things too; those have no row among the equipment and are passed
        // over.
        const define::Equip* const piece = rules.equips.find(id);
        const bool fits = piece && (piece->role_type == 0 || piece->role_type == role);
        if (!fits || piece->quality < finest || piece->card_level > card.level()) continue;
        const auto isAsGood = [&](const pb::PlayerEquipPB& worn) {
            const define::Equip& other = rules.equips.get(worn.equip_id());
            return other.type == piece->type && other.quality == finest;
        };
        // Skips a place that already has a piece of the finest quality. After a purchase the
        // copied card is out of date, so the piece is put on and the search ends, which makes it
        // one for each hero in a round.
        if (std::ranges::none_of(card.card_equip(), isAsGood) && buy(goods.id))
            return dress(card_type);
    }
}

// With diamonds that no skill asks for.
void Household::buyTreats()
{
    constexpr int stones = item::strengtheningStone;
    // In keep() the draws are over by now, so these tickets serve the next round.
    buy(item::lotteryTicket, limit::draws, reserve);
    // Bought in fifties, and only while he has less than half a stack.
    if (count(stones) < limit::stack / 2) buy(stones, 50, reserve);
}

// The arena's points buy what the main hero's skills take.
void Household::redeemScore()
{
    const std::vector<Step> steps = stepsOf(company().front());
    if (steps.empty()) return;
    // The last book in the price of the step that comes first.
    const int wanted = steps.front().price.books.back().id;
    // One at a time until the server refuses, which is when the points run out at the latest. The
    // number that he needs is not looked at.
    for (const auto& [id, goods] : client_.server().rules.scoreRewards)
        while (goods.reward_list.front().id == wanted &&
               ask(api::ArenaBuyScoreItem, [&, &number = id](pb::ScoreRedeemRequest& request) {
                   request.set_id(std::stoi(number));
                   request.set_num(1);
                   request.set_score_cost(goods.price);
               })) {
        }
}

// --- How far he is

Household::Skills Household::skills() const
{
    Skills found;
    const pb::CardPB& main = hero(company().front());
    for (const auto* const skills : {&main.active_skills(), &main.auto_skills()})
        for (const pb::SkillPB& skill : *skills) found.levels += skill.level();
    const std::vector<Step> steps = stepsOf(company().front());
    // Nothing is missing either when no step is open to him at his level.
    found.missing = steps.empty() ? 0 : missingFor(steps.front());
    return found;
}

// Adds up only the automatic skills of the mercenaries; the main hero is counted in skills().
int Household::helpers() const
{
    int levels = 0;
    for (const int type : company())
        if (type != company().front())
            for (const pb::SkillPB& skill : hero(type).auto_skills()) levels += skill.level();
    return levels;
}

int Household::goddessLevel(int type) const
{
    for (const pb::GoddessInfo& one : client_.player().goddesses())
        if (one.type() == type && one.states() == pb::GoddessInfo::Unlock) return one.level();
    // A goddess who is not unlocked counts as level 0, so pleaseGoddesses() begins with her row
    // for level 1.
    return 0;
}

int Household::friends() const
{
    const server::Player& me = client_.player();
    int all = me.info().petlist_size();
    // Going through goddessLevel() leaves out those who are not unlocked. With 2 pets, a goddess
    // at level 3 and a rune at level 2 the sum is 7.
    for (const pb::GoddessInfo& one : me.goddesses()) all += goddessLevel(one.type());
    for (const pb::RuneInfo& rune : me.runes()) all += rune.level();
    return all;
}

// The first book that the main hero's next step lacks. If he has them all, the first of its price
// is named, so that learn() still keeps the mercenaries from using it up. 0 means that no step is
// open.
int Household::wantedBook() const
{
    const std::vector<Step> steps = stepsOf(company().front());
    if (steps.empty()) return 0;
    const auto& books = steps.front().price.books;
    const auto lacks = [this](const auto& book) { return count(book.id) < book.num; };
    const auto missing = std::ranges::find_if(books, lacks);
    return missing == books.end() ? books.front().id : missing->id;
}

int Household::books() const
{
    const Definitions& rules = client_.server().rules;
    const pb::CardPB& main = hero(company().front());
    const int role = rules.cards.get(define::Card::id(main.star(), main.card_type())).role_type;
    const auto priceOf = [&](int level) {
        return rules.skillUpgrades.get(define::SkillUpgrade::key(role, level)).books.front();
    };
    // Books in the bag and books already spent are added together, so that learning does not make
    // him look poorer. Only the first book of each price counts.
    int books = count(priceOf(1).id);
    // Every level reached is priced again from the first on: a skill at level 3 whose levels took
    // 1, 2 and 3 books adds 6.
    for (const auto* const skills : {&main.active_skills(), &main.auto_skills()})
        for (const pb::SkillPB& skill : *skills)
            for (int level = 1; level <= skill.level(); ++level) books += priceOf(level).num;
    return books;
}
