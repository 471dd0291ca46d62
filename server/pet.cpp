/*
 * Looks after the pets: calling new ones, feeding them, training their skills, letting their mood
 * recover and taking them to fights. What a player owns lies in the pet list of the player's info,
 * while the fixed traits come from the rules by star and pet id. Mood links the parts:
 * requireGoodMood checks it before a fight, takeToFight lowers it, and recoverMoods and feed raise
 * it again. Prices for skills are worked out on copies when they are needed, so the stored pets
 * don't carry them.
 */
#include "server/pet.hpp"

#include "rules/Api.hpp"
#include "rules/Errors.hpp"
#include "rules/Limits.hpp"
#include "rules/Pet.hpp"
#include "rules/Tasks.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/quest.hpp"

#include <algorithm>
#include <array>
#include <set>

namespace server {

namespace {

const define::Pet& rowOf(const Definitions& rules, const pb::PetPB& pet)
{
    // Star and pet id form the key together, so both must be set before a row is looked up.
    return rules.pets.get(define::Pet::key(pet.star(), pet.pet_id()));
}

pb::PetPB& petOf(Player& player, int pet_id)
{
    // The result refers to the stored pet, so changes to it are kept. A pet that the player
    // doesn't own is refused with 8001.
    auto& pets = *player.mutable_info()->mutable_petlist();
    const auto pet = std::ranges::find(pets, pet_id, &pb::PetPB::pet_id);
    require(pet != pets.end(), 8001);
    return *pet;
}

bool owns(const Player& player, int pet_id)
{
    return std::ranges::count(player.info().petlist(), pet_id, &pb::PetPB::pet_id) > 0;
}

std::set<int> allPets(const Definitions& rules)
{
    // The rules are kept by star and id, so the same pet can turn up once for each star. The set
    // leaves one of each, in rising order.
    std::set<int> ids;
    for (const auto& [key, pet] : rules.pets) ids.insert(pet.pet_id);
    return ids;
}

void addPrice(const Definitions& rules, const pb::PetPB& pet, pb::SkillPB& skill)
{
    // At the highest level there is no next row to look up, so the price fields stay as they are.
    if (skill.level() >= limit::skillLevel) return;
    // Price and condition are those of the level to be reached: for a skill at level 3 they come
    // from the rows for 4.
    const int next = skill.level() + 1;
    skill.set_upgrade_coin(rules.skillUpgrades.get(define::SkillUpgrade::key(1, next)).coin);
    skill.set_upgrade_level(rules.skills.get(skill.skill_id()).get(next).player_level);
    // This tells only whether the pet's own level is high enough, although the rule speaks of
    // player_level. Whether there are enough coins isn't considered.
    skill.set_can_upgrade_by_coin(pet.level() >= skill.upgrade_level());
}

// The pet is taken by value, so the prices land on the copy that goes into the reply.
pb::PetPB withPrices(const Definitions& rules, pb::PetPB pet)
{
    addPrice(rules, pet, *pet.mutable_active_skill());
    for (auto& skill : *pet.mutable_passive_skills()) addPrice(rules, pet, skill);
    return pet;
}

// Each pet belongs to an element, and the element that most of the materials are of decides who
// hears the call. Whoever adds nothing else is heard best.
void summon(Server& server, Player& player, const pb::PetSummonRequest& request,
            pb::PetSummonResponse& reply)
{
    int total = 0, most = 0;
    std::size_t element = 0;
    for (const auto& material : request.itemlist()) {
        // The place of the material in the list is the number of its element, which is compared
        // with the pets' ids below.
        const auto* const found = std::ranges::find(pet::elements, material.item_id());
        require(found != pet::elements.end() && material.num() > 0, 8002);
        Belongings(server.rules, player).take(material.item_id(), material.num());
        total += material.num();
        // The lines are compared one by one, and on a tie the earlier one keeps the lead.
        if (material.num() > most) {
            most = material.num();
            element = found - pet::elements.begin();
        }
    }
    require(total == pet::elementsToCall, 8002);

    std::vector<int> candidates;
    // The ids go round the elements in turn, starting with element 0 at pet::first. If there were
    // five elements, the pet seven places after the first would belong to element 7 % 5 = 2.
    for (const int id : allPets(server.rules))
        if ((id - pet::first) % pet::elements.size() == element && !owns(player, id))
            candidates.push_back(id);
    // This speaks of the chosen element alone; pets of other elements may still be missing.
    require(!candidates.empty(), error::allPetsHere);
    const int caller = candidates[server.random() % candidates.size()];
    // Counted before the dice are thrown, so a call that nobody answers counts for the task too.
    countTask(server.rules, player, task::callPet, caller, 1);
    const bool isFirst = player.info().petlist().empty(); // which nobody should miss
    // A single material gives 40 + 50 = 90, and one that makes up half of the total 40 + 25 = 65,
    // each before the vip's share. The 50.0 keeps the fraction that whole numbers would cut off.
    const double chance =
        40 + 50.0 * most / total + server.rules.vips.get(player.info().vip()).pet_rate;
    // A failed call still names the pet that was called, but without pet_info. The materials are
    // used up either way.
    if (!isFirst && !server.lucky(chance)) {
        reply.set_pet_id(caller);
        return;
    }
    // The second throw happens only if the first one fails. Read as percentages, this gives 10 for
    // three stars, 90 * 0.3 = 27 for two and 63 for one.
    const int star = server.lucky(10) ? 3 : server.lucky(30) ? 2 : 1;
    *reply.mutable_pet_info() = addPet(server.rules, player, caller, star, server.now());
}

void feed(const Definitions& rules, Player& player, const pb::PetFeedRequest& request,
          pb::PetFeedResponse& reply)
{
    auto& pet = petOf(player, request.pet_id());
    require(std::ranges::count(pet::foods, request.item_id()) && request.num() > 0, 8001);
    Belongings(rules, player).take(request.item_id(), request.num());
    reply.set_pid(pet.pid());
    reply.set_pet_id(pet.pet_id());
    reply.set_mood_before(pet.mood());
    // What one piece adds, taken from the item's first setting; at() throws if the item has none.
    const int joy = rules.items.get(request.item_id()).use_setting.at(0).effect_value;
    // Food can lift the mood above restedMood, where recovery ends, up to highestMood. Whatever
    // goes beyond that is lost, although all pieces are taken.
    pet.set_mood(std::min(pet.mood() + joy * request.num(), pet::highestMood));
    reply.set_mood_after(pet.mood());
    countTask(rules, player, task::feed, pet.pet_id(), request.num());
}

void train(const Definitions& rules, Player& player, const pb::PetSkillUpgradeRequest& request,
           pb::PetSkillUpgradeResponse& reply)
{
    auto& pet = petOf(player, request.pet_id());
    // The active skill is the starting point, and a passive one with the requested index takes its
    // place. An index that fits no passive skill leaves the active one, so the skill id has to
    // agree as well.
    pb::SkillPB* skill = pet.mutable_active_skill();
    for (auto& passive : *pet.mutable_passive_skills())
        if (passive.index() == request.index()) skill = &passive;
    // The request names the level from which it wants to go up. When it is sent twice, the second
    // no longer matches, and nothing is paid again.
    require(skill->skill_id() == request.skill_id() && skill->level() == request.level(), 8001);
    // Must come before addPrice, which sets no price at the highest level.
    require(skill->level() < limit::skillLevel, 7105);

    // Priced on a copy, so that only the new level is written to the stored skill.
    pb::SkillPB price = *skill;
    addPrice(rules, pet, price);
    require(price.can_upgrade_by_coin(), 7171);
    require(request.spend_coin() == price.upgrade_coin(), 1001);
    Belongings(rules, player).payCoin(price.upgrade_coin());
    skill->set_level(skill->level() + 1);
    reply.set_pid(pet.pid());
    reply.set_pet_id(pet.pet_id());
    reply.set_skill_id(skill->skill_id());
    reply.set_index(skill->index());
    reply.set_level_before(request.level());
    reply.set_level_after(skill->level());
    reply.set_spend_coin(request.spend_coin());
}

} // namespace

pb::PetPB& addPet(const Definitions& rules, Player& player, int pet_id, int star, std::int64_t now)
{
    // The pet is added to the list first and filled in there, so the result refers to the stored
    // pet.
    auto& pet = *player.mutable_info()->add_petlist();
    pet.set_pet_id(pet_id);
    pet.set_star(star);
    pet.set_level(1);
    pet.set_pid(Belongings(rules, player).newSid());
    // It arrives rested, so there is nothing to recover at first.
    pet.set_mood(pet::restedMood);
    pet.set_mood_update_time(static_cast<int>(now));
    const auto learn = [](pb::SkillPB& skill, const std::string& id, int index, int level) {
        skill.set_skill_id(id);
        skill.set_index(index);
        skill.set_level(level);
        skill.set_is_unlocked(1);
    };
    const auto& row = rowOf(rules, pet);
    learn(*pet.mutable_active_skill(), row.active_skill, pb::SkillPB::ACTIVE_1, 1);
    // What it does for its master grows with its stars alone, so there is nothing to train.
    int index = pb::SkillPB::PASSIVE_1;
    // The skills get consecutive indexes in the order of the rules, which train uses to tell them
    // apart. As they start at the highest level, train refuses them with 7105.
    for (const auto& id : row.passive_skills)
        learn(*pet.add_passive_skills(), id, index++, limit::skillLevel);
    return pet;
}

void recoverMoods(const Definitions& rules, Player& player, std::int64_t now)
{
    for (auto& pet : *player.mutable_info()->mutable_petlist()) {
        // Seconds for one point of mood. At least 1, as the next lines divide by it.
        const int step = std::max(1, static_cast<int>(rowOf(rules, pet).mood_recovery_time * 60));
        const int since = static_cast<int>(now) - pet.mood_update_time();
        // Whole points only, and no more than are missing up to restedMood. A pet that was fed
        // above that gets 0 and doesn't lose anything.
        const int points = std::min(since / step, std::max(0, pet::restedMood - pet.mood()));
        pet.set_mood(pet.mood() + points);
        const bool rested = pet.mood() >= pet::restedMood;
        // The time that didn't make a whole point is kept: with a step of 600 and 1500 seconds
        // gone, there are 2 points, the clock moves on by 1200, and 300 count towards the next.
        // For a rested pet the clock follows the present, so that idle hours aren't saved up.
        // takeToFight leaves this clock alone, so moods should be brought up to date before a
        // fight.
        pet.set_mood_update_time(rested ? static_cast<int>(now)
                                        : pet.mood_update_time() + points * step);
        // The seconds that remain until the next point, not a time of day; in the example above
        // 600 - 300 = 300.
        pet.set_recover_mood_next_time(pet.mood_update_time() + step - static_cast<int>(now));
    }
}

bool isInTheMood(const pb::PetPB& pet)
{
    return pet.mood() >= pet::leastMoodToFight;
}

void requireGoodMood(Player& player, const pb::PetPB& joined)
{
    // A pet id of 0 means that no pet comes along, and there is nothing to check.
    if (joined.pet_id()) require(isInTheMood(petOf(player, joined.pet_id())), 8004);
}

pb::PetPB takeToFight(const Definitions& rules, Player& player, const pb::PetPB& joined,
                      int experience)
{
    if (joined.pet_id() == 0) return {};
    // Only the id is taken from the request; level, mood and experience are those of the stored
    // pet.
    auto& pet = petOf(player, joined.pet_id());
    const auto& row = rowOf(rules, pet);
    pet.set_mood(std::max(0, pet.mood() - row.fight_mood_cost));
    pet.set_exp(pet.exp() + experience);
    const auto& needed = rules.upgrades.get(row.lead_type);
    // The experience counts from the present level, so each step pays for itself: with 260 points
    // and steps of 100 and 150, the pet rises twice and keeps 10. It never rises above its
    // player's level; until the player has caught up, the points pile up and are used after a
    // later fight.
    while (pet.level() < player.info().level() && pet.exp() >= needed.get(pet.level())) {
        pet.set_exp(pet.exp() - needed.get(pet.level()));
        pet.set_level(pet.level() + 1);
    }
    // The gain is noted on a copy for the reply and doesn't stay with the stored pet.
    pb::PetPB after = pet;
    after.set_delta_xp(experience);
    return after;
}

void answerPets(Server& server)
{
    const auto& rules = server.rules;

    server.on(api::PetAndItemList,
              [&](Player& player, const pb::CommonRequest&, pb::PetListResponse& reply) {
                  reply.set_summon_total(pet::elementsToCall);
                  *reply.mutable_ownpetlist() = player.info().petlist();
                  for (const int id : allPets(rules)) {
                      // Pets that the player doesn't have yet are shown with their id and one
                      // star.
                      if (owns(player, id)) continue;
                      auto& pet = *reply.add_nullpetlist();
                      pet.set_pet_id(id);
                      pet.set_star(1);
                  }
                  // Held in a variable so that it lasts through the loop, which walks over a part
                  // of it.
                  const auto bag = Belongings(rules, player).bag();
                  for (const auto& stack : bag.item().lists())
                      if (std::ranges::count(pet::elements, stack.item_id()) ||
                          std::ranges::count(pet::foods, stack.item_id()))
                          *reply.add_itemlist() = stack;
              });

    server.on(api::PetDetaile,
              [&](Player& player, const pb::CommonRequest&, pb::PetDetailListResponse& reply) {
                  for (const auto& pet : player.info().petlist())
                      *reply.add_ownpetlist() = withPrices(rules, pet);
              });

    server.on(api::PetMoodRecovery, [](Player& player, const pb::PetMoodRecoveryRequest& request,
                                       pb::PetMoodRecoveryResponse& reply) {
        // Tells what recoverMoods worked out last; asking doesn't move the mood on.
        const auto& pet = petOf(player, request.pet_id());
        reply.set_mood_update_time(pet.mood_update_time());
        reply.set_recover_mood_next_time(pet.recover_mood_next_time());
    });

    server.on(api::PetSummon,
              [&](Player& player, const pb::PetSummonRequest& request,
                  pb::PetSummonResponse& reply) { summon(server, player, request, reply); });
    server.on(api::PetFeed,
              [&](Player& player, const pb::PetFeedRequest& request, pb::PetFeedResponse& reply) {
                  feed(rules, player, request, reply);
              });
    server.on(api::PetUpGrade,
              [&](Player& player, const pb::PetSkillUpgradeRequest& request,
                  pb::PetSkillUpgradeResponse& reply) { train(rules, player, request, reply); });
}

} // namespace server
