/*
 * Keeps a player's heroes: their skills, stars, experience, equipment and line-ups, and the fight
 * power that comes of them. The main hero and the mercenaries lie in separate places of the
 * player's info; heroOf finds either by card type and returns a reference into the player, so
 * changes made through it last. Handlers check the request against the definitions, pay through
 * Belongings and put the result into the reply. Other code can build ready-made heroes with
 * newHero or addHero, then train and then dress, since equipment is chosen by the level that train
 * sets.
 */
#include "server/heroes.hpp"

#include "rules/Api.hpp"
#include "rules/FightPower.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <map>
#include <set>

namespace server {

namespace {

// Star and card type together pick the row, so a hero has a different one after gaining a star.
// Both must be set before this is called.
const define::Card& rowOf(const Definitions& rules, const pb::CardPB& hero)
{
    return rules.cards.get(define::Card::id(hero.star(), hero.card_type()));
}

// Pointers to the three lists inside the hero, so that callers can change every skill in one loop.
// They hold as long as the hero does.
auto skillsOf(pb::CardPB& hero)
{
    return std::array{hero.mutable_active_skills(), hero.mutable_auto_skills(),
                      hero.mutable_passive_skills()};
}

// Skills that ask for nothing are there from the start.
void addSkills(const Definitions& rules, const auto& skills, int index, auto* slots)
{
    for (const auto& id : skills) {
        auto& slot = *slots->Add();
        // The flag serves twice: true gives an unlocked skill at level 1, false a locked one at
        // level 0.
        const bool learned = rules.skills.get(id).get(1).player_level <= 1;
        slot.set_skill_id(fmt::format("{}", id));
        // The index goes up from the caller's start, so each of the three lists keeps its own
        // range.
        slot.set_index(index++);
        slot.set_is_unlocked(learned);
        slot.set_level(learned);
    }
}

template <class Books>
void addBooks(const define::Amounts& needed, Books* books)
{
    for (const auto& cost : needed) {
        auto& book = *books->Add();
        book.set_item_id(cost.id);
        book.set_total(cost.num);
    }
}

// Fills in what the next level costs. A locked skill is at level 0, so its price is that of level
// 1 and goes into the unlock fields; an open one uses the upgrade fields. At the highest level
// nothing is set, as there is no next row.
void addPrice(const Definitions& rules, int role_type, pb::SkillPB& skill)
{
    if (skill.level() >= limit::skillLevel) return;
    const int next = skill.level() + 1;
    const auto& price = rules.skillUpgrades.get(define::SkillUpgrade::key(role_type, next));
    const int needed = rules.skills.get(skill.skill_id()).get(next).player_level;
    if (skill.is_unlocked()) {
        skill.set_upgrade_coin(price.coin);
        skill.set_upgrade_cash(price.cash);
        skill.set_upgrade_level(needed);
        addBooks(price.books, skill.mutable_upgrade_list());
    } else {
        skill.set_unlock_coin(price.coin);
        skill.set_unlock_cash(price.cash);
        skill.set_unlock_level(needed);
        addBooks(price.books, skill.mutable_unlock_list());
    }
}

// Searches all three lists, so requests need not say what kind of skill they mean. An id that this
// hero lacks is refused with 7101.
pb::SkillPB& skillOf(pb::CardPB& hero, const std::string& id)
{
    for (auto* skills : skillsOf(hero))
        for (auto& skill : *skills)
            if (skill.skill_id() == id) return skill;
    refuse(7101);
}

// Brings a skill to its next level. Coins go with all of its books; with diamonds, those that are
// there will do.
template <class Request, class Items>
void learn(const Definitions& rules, Player& player, const Request& request, pb::SkillPB& skill,
           Items& spent)
{
    require(skill.level() < limit::skillLevel, 7105);
    const int next = skill.level() + 1;
    const auto& hero = heroOf(player, request.card_type());
    const auto& price =
        rules.skillUpgrades.get(define::SkillUpgrade::key(rowOf(rules, hero).role_type, next));
    // The hero's own level counts here, not the player's, and it is compared with the row of the
    // level to be reached.
    require(hero.level() >= rules.skills.get(skill.skill_id()).get(next).player_level, 7111);

    Belongings belongings(rules, player);
    belongings.pay(request, price.coin, price.cash);
    for (const auto& book : price.books) {
        // With 5 books asked for and 3 held, a coin request takes 5 and a diamond request takes 3.
        // The diamond price is the same either way.
        const int num =
            request.has_spend_coin() ? book.num : std::min(book.num, belongings.count(book.id));
        belongings.take(book.id, num);
        auto& item = *spent.Add();
        item.set_type(rules.items.get(book.id).type);
        item.set_item_id(book.id);
        item.set_num(num);
    }
    // Needed for the first level; for later ones it changes nothing. Unlocking and upgrading can
    // thus share this function.
    skill.set_is_unlocked(1);
    skill.set_level(next);
    // Reaching level 1 counts as learning, any later level as training.
    countTask(rules, player, next == 1 ? task::learn : task::train, request.card_type(), 1);
}

template <class Request, class Response>
void echo(const Request& request, const pb::SkillPB& skill, Response& reply)
{
    reply.set_card_id(request.card_id());
    reply.set_card_type(request.card_type());
    reply.set_skill_id(skill.skill_id());
    reply.set_index(skill.index());
    reply.set_spend_coin(request.spend_coin());
    reply.set_spend_cash(request.spend_cash());
}

void listStars(const Definitions& rules, const Player& player, pb::CardStarListResponse& reply)
{
    // Works on the copies in the reply, so the slot data does not get into the player's record.
    const auto addSlots = [&](pb::CardPB& hero) {
        const auto& step = rules.starUpgrades.get(hero.star());
        hero.mutable_star_upgrade()->set_soul_slot(step.soul_slot);
        hero.mutable_star_upgrade()->set_soul_capcity(step.soul_capcity);
    };
    *reply.mutable_maincard() = player.info().maincard();
    *reply.mutable_ownnpccardlist() = player.info().slavelist();
    addSlots(*reply.mutable_maincard()->mutable_cardinfo());
    for (auto& hero : *reply.mutable_ownnpccardlist()) addSlots(*hero.mutable_cardinfo());

    // A soul can end up in two places: its hero among those still to be had, and the soul itself
    // among the items if the player holds some.
    for (const auto& [key, item] : rules.items) {
        if (item.type != pb::DefineItemPB::TYPE_CARD_FRAG) continue;
        const auto& makes = rules.cards.get(item.compose_setting->product_id);
        if (!ownsHero(player, makes.card_type)) {
            auto& hero = *reply.add_nullnpccardlist()->mutable_cardinfo();
            hero.set_card_type(makes.card_type);
            hero.set_star(makes.star);
            hero.mutable_soul_compose()->set_item_id(item.item_id);
            hero.mutable_soul_compose()->set_total(item.compose_setting->soul_num);
        }
        const auto held = player.items().find(item.item_id);
        if (held == player.items().end()) continue;
        auto& soul = *reply.add_item();
        soul.set_init_star(starOfSoul(item));
        soul.mutable_item()->set_item_id(item.item_id);
        soul.mutable_item()->set_num(held->second);
        soul.mutable_item()->set_can_sell(item.can_sell);
        soul.mutable_item()->set_bag_item_type(item.type);
    }
}

// The chance, in percent, that the souls in a request give. They are used up in any case.
double burnSouls(const Definitions& rules, Player& player, const define::StarUpgrade& step,
                 const pb::CardStarUpgradeRequest& request, pb::CardStarUpgradeResponse& reply)
{
    require(request.item_size() <= step.soul_slot, 7311);
    double chance = 0;
    std::set<int> used;
    for (const auto& soul : request.item()) {
        const auto& item = rules.items.get(soul.item_id());
        // Each kind of soul may fill one slot, and a slot takes from 1 soul up to its capacity.
        // The set is what catches a kind named twice.
        require(item.type == pb::DefineItemPB::TYPE_CARD_FRAG && used.insert(item.item_id).second &&
                    soul.num() > 0 && soul.num() <= step.soul_capcity,
                7312);
        Belongings(rules, player).take(item.item_id, soul.num());
        // Each soul adds its worth for this step: 20 souls worth 2.5 give 50 percent. The sum may
        // pass 100; the caller cuts it where it matters.
        chance += step.soul(starOfSoul(item)) * soul.num();
        auto& spent = *reply.add_item();
        spent.set_type(item.type);
        spent.set_item_id(item.item_id);
        spent.set_num(soul.num());
    }
    return chance;
}

// Coins take full slots, and then luck decides; diamonds make up for whatever the souls lack.
void raiseStar(Server& server, Player& player, const pb::CardStarUpgradeRequest& request,
               pb::CardStarUpgradeResponse& reply)
{
    auto& hero = heroOf(player, request.card_type());
    // The request names the star it starts from, so one sent twice fails after the first has
    // succeeded.
    require(hero.star() == request.star() && hero.star() < limit::heroStar, 7301);
    const auto& step = server.rules.starUpgrades.get(hero.star());
    const double chance = burnSouls(server.rules, player, step, request, reply);
    // Rounds the gap to a whole percent: a chance of 62.4 leaves 37.6, which becomes 38. With a
    // fixed price of 10 and 1.5 for a percent, the next line gives 10 + 57 = 67 diamonds.
    const double missing = std::floor(100 - std::min(chance, 100.0) + 0.5);
    const int cash = static_cast<int>(std::ceil(step.fixed_cash + step.centile_value * missing));
    Belongings(server.rules, player).pay(request, step.coin_cost, cash);

    reply.set_card_type(request.card_type());
    reply.set_spend_coin(request.spend_coin());
    reply.set_spend_cash(request.spend_cash());
    // Read before the star can change, so the client can compare it with new_star and see whether
    // luck held.
    reply.set_old_star(hero.star());
    if (request.has_spend_coin()) {
        // For coins, every slot must be used and filled to capacity; diamonds allow fewer souls or
        // none.
        require(request.item_size() == step.soul_slot, 7312);
        for (const auto& soul : request.item()) require(soul.num() == step.soul_capcity, 7312);
    }
    // Diamonds raise the star without a draw. For coins, a failed draw is a normal answer and not
    // a refusal: the star stays and the souls and coins are gone.
    if (request.has_spend_cash() || server.lucky(chance)) {
        hero.set_star(hero.star() + 1);
        countTask(server.rules, player, task::raiseStar, hero.card_type(), 1);
    }
    reply.set_new_star(hero.star());
}

// Souls become the hero they belong to. Diamonds buy those that are missing.
pb::NpcCardPB recruit(const Definitions& rules, Player& player,
                      const pb::SoulComposeRequest& request)
{
    const auto& soul = rules.items.get(request.item_id());
    require(soul.type == pb::DefineItemPB::TYPE_CARD_FRAG, 7401);
    const auto& compose = *soul.compose_setting;
    const auto& makes = rules.cards.get(compose.product_id);
    // Keeps card types unique among the mercenaries, which heroOf relies on to find the right one.
    require(!ownsHero(player, makes.card_type), 7402);
    Belongings belongings(rules, player);
    if (request.pay_type() == pb::SoulComposeRequest::COIN) {
        // Coins buy no souls, so the full number has to be offered and the price must match
        // exactly.
        require(request.total() == compose.soul_num && request.spend() == compose.cost_num, 1001);
        belongings.payCoin(request.spend());
    } else {
        const int missing = std::max(0, compose.soul_num - request.total());
        // The coin price counts for a tenth in diamonds. With 30 souls needed, 24 offered, 5
        // diamonds a soul and a coin price of 1000, this is 6 * 5 + 100 = 130. The tenth can leave
        // a fraction, hence the margin below 1 in the check that follows.
        const double price = soul.buy_cash * missing + compose.cost_num / 10.0;
        require(std::abs(request.spend() - price) < 1, 1001);
        belongings.payCash(request.spend());
    }
    // Souls offered beyond the need are not taken.
    belongings.take(soul.item_id, std::min(request.total(), compose.soul_num));
    countTask(rules, player, task::recruit, makes.card_type, 1);
    pb::NpcCardPB hero;
    *hero.mutable_cardinfo() = addHero(rules, player, makes.card_type, makes.star);
    return hero;
}

constexpr int saving = 1; // of a request about a line-up, which else asks for it

// Types 1 and 2 share one line-up, so saving either changes both. An unset line-up comes into
// being here, empty, even if the request just asks for it.
pb::FormationPB& lineUpOf(Player& player, int type)
{
    auto& lineUps = *player.mutable_formation();
    switch (type) {
    case 1:
    case 2: return *lineUps.mutable_normal();
    case 3: return *lineUps.mutable_hell();
    case 4: return *lineUps.mutable_arena();
    default: refuse(1001);
    }
}

// Checks the whole request before the old line-up is replaced. Places run from 1 to 4 and neither
// a place nor a hero id may occur twice, so four heroes are the most; an empty list clears the
// line-up.
void saveLineUp(Player& player, const pb::SlaveFormationRequest& request, pb::FormationPB& lineUp)
{
    std::set<std::string> heroes;
    std::set<int> places;
    for (const auto& place : request.slaveformationlist()) {
        require(place.position() >= 1 && place.position() <= 4 &&
                    places.insert(place.position()).second && heroes.insert(place.id()).second,
                1001);
        // The id is the card type written as text. Mercenaries alone can be placed, as ownsHero
        // does not look at the main hero.
        require(ownsHero(player, std::atoi(place.id().c_str())), 7001);
    }
    const auto& pets = player.info().petlist();
    // Pet 0 means none; any other has to be the player's own.
    require(request.pet_id() == 0 ||
                std::ranges::any_of(
                    pets, [&](const auto& pet) { return pet.pet_id() == request.pet_id(); }),
            8001);
    *lineUp.mutable_formation() = request.slaveformationlist();
    lineUp.set_pet_id(request.pet_id());
    // Compared by address to tell whether this is the normal line-up, whose pet is also kept in
    // the player's info. A copy passed as lineUp would miss this.
    if (&lineUp == &player.formation().normal())
        player.mutable_info()->set_normal_def_pet_id(request.pet_id());
}

} // namespace

// Derives the star from the number of souls a hero takes: 30 gives 3. The division drops the rest,
// so 5 gives 0 and is lifted to 1, while 80 is cut to 6.
int starOfSoul(const define::Item& soul)
{
    return std::clamp(soul.compose_setting->soul_num / 10, 1, 6);
}

// Builds a hero at level 1 without touching any player; addHero is what puts one into a player's
// list.
pb::CardPB newHero(const Definitions& rules, int card_type, int star, const std::string& id)
{
    pb::CardPB hero;
    hero.set_card_type(card_type);
    hero.set_star(star);
    hero.set_level(1);
    hero.set_id(id);
    // Star and card type are already set above, which this lookup needs.
    const auto& row = rowOf(rules, hero);
    addSkills(rules, row.active_skills, pb::SkillPB::ACTIVE_1, hero.mutable_active_skills());
    addSkills(rules, row.auto_skills, pb::SkillPB::AUTO_1, hero.mutable_auto_skills());
    addSkills(rules, row.passive_skills, pb::SkillPB::PASSIVE_1, hero.mutable_passive_skills());
    return hero;
}

// Looks through the mercenaries and leaves out the main hero.
bool ownsHero(const Player& player, int card_type)
{
    return std::ranges::any_of(player.info().slavelist(), [&](const auto& hero) {
        return hero.cardinfo().card_type() == card_type;
    });
}

// Does not ask whether the player has this card type already, so callers check ownsHero first
// where that matters. The reference returned is the entry in the player's list, ready for train
// and dress.
pb::CardPB& addHero(const Definitions& rules, Player& player, int card_type, int star)
{
    auto& hero = *player.mutable_info()->add_slavelist()->mutable_cardinfo();
    hero = newHero(rules, card_type, star, Belongings(rules, player).newSid());
    return hero;
}

// Sets the level outright, free of charge, and brings the skills to where that level allows. If
// skill levels ask for 1, 5, 10 and 15, a hero at 12 gets level 3. A skill that is already higher
// keeps its level.
void train(const Definitions& rules, pb::CardPB& hero, int level)
{
    hero.set_level(level);
    for (auto* skills : skillsOf(hero))
        for (auto& skill : *skills) {
            const auto& rows = rules.skills.get(skill.skill_id());
            // The limit is tested first, so no row beyond the highest level is asked for.
            while (skill.level() < limit::skillLevel &&
                   rows.get(skill.level() + 1).player_level <= level)
                skill.set_level(skill.level() + 1);
            skill.set_is_unlocked(skill.level() > 0);
        }
}

// Makes the piece through Belongings, so that it is set up like any other, and then moves it from
// the bag to the hero. This counts on give putting the new piece at the end of the equipment.
void putOn(const Definitions& rules, Player& player, pb::CardPB& hero, int equip_id, int strength)
{
    Belongings(rules, player).give(pb::DefineRewardItem::EQPT, equip_id, 1);
    // A copy and not a reference, because the next line removes the original.
    auto piece = *player.mutable_equipment()->rbegin();
    player.mutable_equipment()->RemoveLast();
    piece.set_level(strength);
    auto& worn = *hero.mutable_card_equip();
    // One piece of a type is worn at a time, so the old one has to go before the new one is added.
    // It does not return to the bag.
    worn.erase(std::remove_if(worn.begin(), worn.end(),
                              [&](const auto& old) { return old.type() == piece.type(); }),
               worn.end());
    *worn.Add() = piece;
}

// Puts on the best piece for each place up to the boots. The hero's level must be set before, as
// it decides which pieces can be worn.
void dress(const Definitions& rules, Player& player, pb::CardPB& hero, int strength)
{
    constexpr int boots = 3; // jewels come after them
    const int trade = rowOf(rules, hero).role_type;
    std::map<int, const define::Equip*> best; // by where it is worn
    for (const auto& [id, piece] : rules.equips) {
        // Role 0 fits every trade.
        const bool fits = piece.role_type == 0 || piece.role_type == trade;
        if (!fits || piece.type > boots || !piece.is_sellable || piece.card_level > hero.level())
            continue;
        // A reference to the pointer in the map, so the assignment below updates the map. For a
        // place not seen yet it starts as null. At equal quality the piece found first stays.
        const define::Equip*& known = best[piece.type];
        if (!known || known->quality < piece.quality) known = &piece;
    }
    for (const auto& [type, piece] : best) putOn(rules, player, hero, piece->equip_id, strength);
}

// The main hero is tried first, then the mercenaries. The reference leads into the player, which
// addExperience needs to recognise the main hero by address.
pb::CardPB& heroOf(Player& player, int card_type)
{
    auto& info = *player.mutable_info();
    auto& main = *info.mutable_maincard()->mutable_cardinfo();
    if (main.card_type() == card_type) return main;
    for (auto& mercenary : *info.mutable_slavelist())
        if (mercenary.cardinfo().card_type() == card_type) return *mercenary.mutable_cardinfo();
    refuse(7001);
}

// Works on local values and writes them at the end, so a false result leaves the hero as it was. A
// mercenary may not pass the player's level; experience that would do so is turned down as a
// whole, not cut. The main hero is capped instead, and carries the player's level along.
bool addExperience(const Definitions& rules, Player& player, pb::CardPB& hero, int experience)
{
    const auto& needed = rules.upgrades.get(rowOf(rules, hero).lead_type);
    int level = hero.level();
    int left = hero.exp() + experience;
    while (level < limit::heroLevel && left >= needed.get(level)) left -= needed.get(level++);
    // Nothing is left to collect for at the highest level, so the rest is dropped.
    if (level == limit::heroLevel) left = 0;

    auto& info = *player.mutable_info();
    const bool isMain = &hero == &info.maincard().cardinfo();
    if (isMain) level = std::min(level, limit::mainLevel);
    // The hero's own level is part of the limit, so one who is already above the player can still
    // gain experience within that level.
    if (!isMain && level > std::max(info.level(), hero.level())) return false;
    hero.set_level(level);
    hero.set_exp(left);
    if (isMain) info.set_level(level);
    return true;
}

template <class Skills>
static double powerOf(const Skills& skills)
{
    // Locked skills add nothing to the sum.
    double power = 0;
    for (const pb::SkillPB& skill : skills)
        if (skill.is_unlocked()) power += fightPower::ofSkill(skill.level());
    return power;
}

static double powerOf(const Definitions& rules, const pb::CardPB& hero)
{
    double power = fightPower::ofHero(rowOf(rules, hero), hero.level()) +
                   powerOf(hero.active_skills()) + powerOf(hero.auto_skills()) +
                   powerOf(hero.passive_skills());
    // A piece counts by the row for its id and its strength, so a strength set by putOn needs a
    // row there.
    for (const auto& piece : hero.card_equip())
        power += fightPower::ofEquipment(rules.equipStrengthens.get(
            define::EquipStrengthen::key(piece.equip_id(), piece.level())));
    return power;
}

static double powerOf(const Definitions& rules, const pb::PetPB& pet)
{
    // A pet's active skill counts by its level without a check for a lock, while the passive ones
    // go through the sum for skills.
    const auto& row = rules.pets.get(define::Pet::key(pet.star(), pet.pet_id()));
    return fightPower::ofPet(row, pet.level()) + fightPower::ofSkill(pet.active_skill().level()) +
           powerOf(pet.passive_skills());
}

// The main hero counts in every line-up, though it is not listed there. Mercenaries are matched by
// their card type as text, the same form that saveLineUp accepts as id.
int strengthOf(const Definitions& rules, const Player& player, const pb::FormationPB& lineUp)
{
    const auto& info = player.info();
    double sum = powerOf(rules, info.maincard().cardinfo());
    for (const auto& hero : info.slavelist())
        if (std::ranges::count(lineUp.formation(), std::to_string(hero.cardinfo().card_type()),
                               &pb::SlaveFormationPB::id))
            sum += powerOf(rules, hero.cardinfo());
    for (const auto& pet : info.petlist())
        if (pet.pet_id() == lineUp.pet_id()) sum += powerOf(rules, pet);
    // Cut to a whole number after summing, so fractions add up first: 10.6 and 10.6 give 21, not
    // 20.
    return static_cast<int>(sum);
}

// Writes the prices into the hero it is given, so pass a copy unless they are meant to be kept.
void addPrices(const Definitions& rules, pb::CardPB& hero)
{
    const int role_type = rowOf(rules, hero).role_type;
    for (auto* skills : skillsOf(hero))
        for (auto& skill : *skills) addPrice(rules, role_type, skill);
}

void answerHeroes(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::CardSkillList,
              [&](Player& player, const pb::CommonRequest&, pb::CardSkillListResponse& reply) {
                  *reply.mutable_maincard() = player.info().maincard();
                  *reply.mutable_ownnpccardlist() = player.info().slavelist();
              });

    server.on(api::CardSkillDetail, [&](Player& player, const pb::CardSkillDetailRequest& request,
                                        pb::CardSkillDetailResponse& reply) {
        // A copy, so that the prices go into the reply and not into the player's record.
        auto hero = heroOf(player, request.card_type());
        addPrices(rules, hero);
        const bool isMain = player.info().maincard().cardinfo().card_type() == request.card_type();
        *(isMain ? reply.mutable_maincard()->mutable_cardinfo()
                 : reply.mutable_npccard()->mutable_cardinfo()) = hero;
    });

    server.on(api::SkillUnlock, [&](Player& player, const pb::SkillUnlockRequest& request,
                                    pb::SkillUnlockResponse& reply) {
        auto& skill = skillOf(heroOf(player, request.card_type()), request.skill_id());
        // Keeps unlocking apart from upgrading: learn itself would raise an open skill just as
        // well.
        require(!skill.is_unlocked(), 7106);
        learn(rules, player, request, skill, *reply.mutable_delta_items());
        echo(request, skill, reply);
        reply.set_level(skill.level());
    });

    server.on(api::SkillUpgrade, [&](Player& player, const pb::SkillUpgradeRequest& request,
                                     pb::SkillUpgradeResponse& reply) {
        auto& skill = skillOf(heroOf(player, request.card_type()), request.skill_id());
        require(skill.is_unlocked(), 7107);
        // The level named must be the present one, so a repeated request does not pay for a second
        // step. It also makes the request's level the right level_before once learn has changed
        // the skill.
        require(skill.level() == request.level(), 1001);
        learn(rules, player, request, skill, *reply.mutable_delta_items());
        echo(request, skill, reply);
        reply.set_level_before(request.level());
        reply.set_level_after(skill.level());
    });

    server.on(api::CardStarList,
              [&](Player& player, const pb::CardStarListRequest&, pb::CardStarListResponse& reply) {
                  listStars(rules, player, reply);
              });

    server.on(api::CardStarUpgrade, [&](Player& player, const pb::CardStarUpgradeRequest& request,
                                        pb::CardStarUpgradeResponse& reply) {
        raiseStar(server, player, request, reply);
    });

    server.on(api::CardSoulCompose, [&](Player& player, const pb::SoulComposeRequest& request,
                                        pb::SoulComposeResponse& reply) {
        *reply.mutable_npc_card() = recruit(rules, player, request);
    });

    server.on(api::ExperienceUse,
              [&](Player& player, const pb::ExperienceUseRequest& request, pb::CommonResponse&) {
                  // A count of 0 or less is refused before anything is taken.
                  require(request.num() > 0, 7001);
                  const auto& item = rules.items.get(request.item_id());
                  require(item.type == pb::DefineItemPB::TYPE_POTION, 7001);
                  Belongings(rules, player).take(item.item_id, request.num());
                  // The whole stack counts as one gift: 3 potions of 100 add 300 at once. If that
                  // would lift a mercenary past the player's level, the request is refused with
                  // 7012.
                  require(addExperience(rules, player, heroOf(player, request.card_type()),
                                        item.use_setting.at(0).effect_value * request.num()),
                          7012);
              });

    server.on(api::SlaveList,
              [](Player& player, const pb::SlaveListRequest&, pb::SlaveListResponse& reply) {
                  for (const auto& hero : player.info().slavelist())
                      *reply.add_slave_list()->mutable_cardinfo() = hero.cardinfo();
              });

    server.on(api::TroupList, [&](Player& player, const pb::SlaveFormationRequest& request,
                                  pb::SlaveFormationResponse& reply) {
        // Saving and asking share this request and its reply, which shows the line-up as it stands
        // after a save.
        auto& lineUp = lineUpOf(player, request.type());
        if (request.status() == saving) {
            saveLineUp(player, request, lineUp);
            countTask(rules, player, task::lineUp, request.type(), 1);
        }
        *reply.mutable_slaveformationlist() = lineUp.formation();
        reply.set_pet_id(lineUp.pet_id());
        // Worked out anew from the present heroes and pet, so it follows their growth without
        // another save.
        reply.set_defense_power(strengthOf(rules, player, lineUp));
    });
}

} // namespace server
