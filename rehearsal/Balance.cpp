/*
 * Compares what the device believes a player owns with what the server has stored, and puts the
 * differences into words. Both sides are flattened into maps from a name to a number, by one
 * balanceOf() each; addSouls() and addGoddesses() then extend both maps with what the device may
 * not have asked for yet. Entries meet by their names alone, so both sides have to format them
 * alike, which is why they share the small add functions. Pets, line-ups, quests and souls of the
 * device come from app.GameSession, not from the PlayerInfo passed in, so the two must belong
 * together.
 */
#include "rehearsal/Balance.hpp"

#include "ItemRecords.pb.h"
#include "game/App.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/StarManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "server/Belongings.hpp"
#include "server/quest.hpp"

#include <fmt/format.h>

#include <map>
#include <ranges>
#include <set>
#include <vector>

namespace {

// Both sides are asked for quests of this type alone; others are not compared.
constexpr int story = pb::DefineQuestItem::TYPE_THROWAWAY;

// How much there is of what.
using Balance = std::map<std::string, int>;

// Heroes are told apart by type, and a piece they wear by sid and equip_id: piece 7 of kind 40 at
// level 3 on hero 1 becomes "hero 1 wears 7 (40)" = 3. A piece worn by different heroes on the two
// sides thus shows up as two differences.
void addHero(Balance& all, int type, int star, int level, int exp, const auto& worn)
{
    const std::string hero = fmt::format("hero {}", type);
    all[hero + ", star"] = star;
    all[hero + ", level"] = level;
    all[hero + ", experience"] = exp;
    for (const EquipInfo& piece : worn)
        all[fmt::format("{} wears {} ({})", hero, piece.sid, piece.equip_id)] = piece.level;
}

void addHero(Balance& all, const pb::CardPB& hero)
{
    // Turned into the device's own type, so that the shared function can read sid, equip_id and
    // level the same way for both sides.
    const std::vector<EquipInfo> worn(hero.card_equip().begin(), hero.card_equip().end());
    addHero(all, hero.card_type(), hero.star(), hero.level(), hero.exp(), worn);
}

void addHero(Balance& all, const CardInfo& hero)
{
    addHero(all, hero.card_type, hero.star, hero.level, hero.exp,
            std::views::values(hero.card_equip));
}

void addPet(Balance& all, const PlayerPetInfo& pet)
{
    const std::string name = fmt::format("pet {}", pet.pet_id);
    all[name + ", star"] = pet.star;
    all[name + ", level"] = pet.level;
    all[name + ", experience"] = pet.exp;
    all[name + ", skill"] = pet.active_skill.level;
    // The id ends the name here, while the active skill above has none, so the two kinds cannot
    // overwrite each other.
    for (const auto& [id, skill] : pet.passive_skills) all[name + ", skill " + id] = skill.level;
}

void addLineUp(Balance& all, const char* name, const LineUp& lineUp)
{
    // The map leads from type to place, and is turned round here: the place goes into the name, so
    // a different hero in it reads as one changed number.
    for (const auto& [type, place] : lineUp.slave_type)
        all[fmt::format("{} line-up, place {}", name, place)] = type;
    // Without a pet there is no entry, and two line-ups without one are equal.
    if (lineUp.pet_id) all[fmt::format("{} line-up, pet", name)] = *lineUp.pet_id;
}

// That it was accepted, and not rewarded yet. Whether others could begin, and how far this one is,
// the device asks when somebody wants to know.
void addQuest(Balance& all, const QuestInfo& quest)
{
    if (quest.info.inprocess() || quest.info.canrewarded())
        all[fmt::format("quest {}", quest.quest_id)] = 1;
}

Balance balanceOf(const PlayerInfo& player)
{
    Balance all{{"coins", player.coin}, {"diamonds", player.cash}, {"level", player.level}};
    // Skill books share the prefix of other items, as they do on the server's side, so it makes no
    // difference which of the two lists holds them.
    for (const auto* items : {&player.getItemList(), &player.getSkillBookList()})
        for (const auto& [id, item] : *items) all[fmt::format("item {}", id)] = item.num;
    for (const auto& [sid, piece] : player.getEquipList())
        all[fmt::format("equipment {} ({})", sid, piece.equip_id)] = piece.level;
    addHero(all, player.getMainCard());
    for (const auto& [type, hero] : player.getSlaveList()) addHero(all, hero);
    for (const auto& [id, pet] : app.GameSession->getPetInfo().getPetList()) addPet(all, pet);
    const FormationData& lineUps = app.GameSession->getFormationData();
    addLineUp(all, "campaign", lineUps.getNormalFormation());
    addLineUp(all, "arena", lineUps.getArenaFormation());
    addLineUp(all, "hell", lineUps.getHellFormation());
    for (const auto& [id, quest] : app.GameSession->getQuest().getQuestList(story))
        addQuest(all, quest);
    return all;
}

Balance balanceOf(const server::Server& server, const server::Player& player)
{
    const auto& info = player.info();
    Balance all{{"coins", info.coin()}, {"diamonds", info.cash()}, {"level", info.level()}};
    // Belongings is given a copy, as player is const here.
    server::Player copy = player;
    const auto bag = server::Belongings(server.rules, copy).bag();
    const auto addStacks = [&](const auto& items) {
        for (const auto& item : items) all[fmt::format("item {}", item.item_id())] = item.num();
    };
    addStacks(bag.item().lists());
    addStacks(bag.skill_book().lists());
    for (const auto& piece : bag.equipment().lists())
        all[fmt::format("equipment {} ({})", piece.sid(), piece.equip_id())] = piece.level();
    addHero(all, info.maincard().cardinfo());
    for (const auto& hero : info.slavelist()) addHero(all, hero.cardinfo());
    for (const auto& told : info.petlist()) {
        // The message is read by the device's own class, so addPet() finds the same fields filled
        // on both sides. Line-ups and quests below go the same way.
        PlayerPetInfo pet;
        pet.update(told);
        addPet(all, pet);
    }
    addLineUp(all, "campaign", FormationData::updataData(player.formation().normal()));
    addLineUp(all, "arena", FormationData::updataData(player.formation().arena()));
    addLineUp(all, "hell", FormationData::updataData(player.formation().hell()));
    pb::QuestListResponse quests;
    server::listQuests(server.rules, player, story, quests);
    for (const auto& told : quests.throwawaylist()) {
        QuestInfo quest(told.quest_id());
        quest.updateInfo(told.info());
        addQuest(all, quest);
    }
    return all;
}

// The device hears of goddesses, their toys and runes once somebody asks for them. From then on it
// keeps count of them.
void addGoddesses(Balance& here, Balance& there, const PlayerInfo& device,
                  const server::Server& server, const server::Player& player)
{
    // Nothing is added to either side until the device has a goddess; otherwise whatever the
    // server holds would count as missing here.
    if (device.getGoddessList().empty()) return;
    const auto addRune = [](Balance& all, const std::string& where, const RuneInfo& rune) {
        all[fmt::format("{} {} ({}, {} stars)", where, rune.sid, rune.rune_id, rune.star)] =
            rune.level;
    };
    const auto add = [&addRune](Balance& all, const GoddessInfo& goddess) {
        const std::string name = fmt::format("goddess {}", goddess.type);
        all[name + ", level"] = goddess.level;
        all[name + ", form"] = goddess.form;
        all[name + ", love"] = goddess.love;
        // A worn rune is named after its goddess and a loose one just "rune", so one that is worn
        // on a single side differs in both places.
        for (const auto& [sid, rune] : goddess.getRuneList()) addRune(all, name + " wears", rune);
    };
    for (const auto& [type, goddess] : device.getGoddessList()) add(here, goddess);
    for (const auto& [sid, rune] : device.getRuneList()) addRune(here, "rune", rune);
    here["rune energy"] = device.getRuneEnergy();
    there["rune energy"] = player.rune_energy();
    constexpr int highestRune = 5;
    for (int star = 1; star <= highestRune; ++star) {
        const std::string pieces = fmt::format("rune pieces, {} stars", star);
        // The server may have no entry for a number of stars, while the device is asked for a
        // number in any case. The missing entry is written as 0, since differenceOf() would take
        // an absent name for a difference.
        const auto held = player.rune_pieces().find(star);
        here[pieces] = device.runePieceNum(star);
        there[pieces] = held == player.rune_pieces().end() ? 0 : held->second;
    }
    for (const pb::GoddessInfo& told : player.goddesses()) {
        GoddessInfo goddess;
        goddess.update(told);
        add(there, goddess);
    }
    for (const pb::RuneInfo& told : player.runes()) {
        RuneInfo rune;
        rune.update(told);
        addRune(there, "rune", rune);
    }
    // Goes through the rules and not through what the player holds, so each toy gets an entry on
    // both sides, with 0 where the server has none.
    for (const auto& [id, item] : server.rules.items)
        if (item.type == pb::DefineItemPB::TYPE_TOY) {
            const std::string toy = fmt::format("toy {}", item.item_id);
            const auto held = player.items().find(item.item_id);
            here[toy] = device.materialNum(item.item_id);
            there[toy] = held == player.items().end() ? 0 : held->second;
        }
}

// The device lists souls once somebody asks for them. From then on it keeps count of them as well.
void addSouls(Balance& here, Balance& there, const server::Server& server,
              const server::Player& player)
{
    const auto& souls = app.GameSession->getStarManager().getDebriLists();
    // An empty list is taken as not asked for yet, and the server's souls are left out as well.
    if (souls.empty()) return;
    for (const auto& [id, soul] : souls) here[fmt::format("souls {}", id)] = soul.item.num;
    // The server keeps souls among all other items, and only the type in the rules tells them
    // apart.
    for (const auto& [id, num] : player.items())
        if (server.rules.items.get(id).type == pb::DefineItemPB::TYPE_CARD_FRAG)
            there[fmt::format("souls {}", id)] = num;
}

// The pet recovers on the server, and the device learns it from the next answer.
std::string energyDifference(const PlayerInfo& device, const server::Player& player)
{
    constexpr int secondsPerEnergy = 300;
    const auto recovered = (player.seen() - device.energy_update_time) / secondsPerEnergy;
    const int energy = player.info().energy();
    if (energy >= device.energy && energy <= device.energy + recovered) return {};
    return fmt::format("energy: {}, {} on the server; ", device.energy, energy);
}

} // namespace

// Returns an empty string when both sides agree, else one part for each difference, each ending in
// "; ". With 120 coins here and 100 there it says "coins: 120, 100 on the server; ". A player the
// server does not know ends the comparison at once.
std::string differenceOf(const PlayerInfo& device, const server::Server& server)
{
    const auto found = server.players.all().find(device.player_id);
    if (found == server.players.all().end())
        return fmt::format("the server knows no player {}", device.player_id);
    Balance here = balanceOf(device);
    Balance there = balanceOf(server, found->second);
    addSouls(here, there, server, found->second);
    addGoddesses(here, there, device, server, found->second);
    // Names from both sides are joined, so that what only one of them has is found too. The set
    // holds each name once and sorted, which keeps the order of the report the same.
    std::set<std::string> names;
    for (const Balance* const balance : {&here, &there})
        for (const auto& [name, num] : *balance) names.insert(name);
    // An absent name gives "none", which differs from "0": a stack of 0 on one side and no stack
    // on the other is reported.
    const auto amount = [](const Balance& balance, const std::string& name) {
        const auto one = balance.find(name);
        return one == balance.end() ? "none" : std::to_string(one->second);
    };
    std::string difference = energyDifference(device, found->second);
    for (const std::string& name : names)
        if (amount(here, name) != amount(there, name))
            difference += fmt::format("{}: {}, {} on the server; ", name, amount(here, name),
                                      amount(there, name));
    return difference;
}
