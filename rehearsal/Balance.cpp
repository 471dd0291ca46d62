#include "rehearsal/Balance.hpp"

#include "ItemRecords.pb.h"
#include "game/App.hpp"
#include "game/player/StarManager.hpp"
#include "server/Belongings.hpp"

#include <fmt/format.h>

#include <map>
#include <set>

namespace {

// How much there is of what.
using Balance = std::map<std::string, int>;

void addHero(Balance& balance, int type, int star, int level, int exp)
{
    const std::string hero = fmt::format("hero {}", type);
    balance[hero + ", star"] = star;
    balance[hero + ", level"] = level;
    balance[hero + ", experience"] = exp;
}

Balance balanceOf(const PlayerInfo& player)
{
    Balance all{{"coins", player.coin}, {"diamonds", player.cash}, {"level", player.level}};
    for (const auto* items : {&player.getItemList(), &player.getSkillBookList()})
        for (const auto& [id, item] : *items) all[fmt::format("item {}", id)] = item.num;
    for (const auto& [sid, piece] : player.getEquipList())
        all[fmt::format("equipment {} ({})", sid, piece.equip_id)] = piece.level;
    const auto add = [&](const CardInfo& hero) {
        addHero(all, hero.card_type, hero.star, hero.level, hero.exp);
    };
    add(player.getMainCard());
    for (const auto& [type, hero] : player.getSlaveList()) add(hero);
    return all;
}

Balance balanceOf(const server::Server& server, const server::Player& player)
{
    const auto& info = player.info();
    Balance all{{"coins", info.coin()}, {"diamonds", info.cash()}, {"level", info.level()}};
    server::Player copy = player;
    const auto bag = server::Belongings(server.rules, copy).bag();
    const auto addStacks = [&](const auto& items) {
        for (const auto& item : items) all[fmt::format("item {}", item.item_id())] = item.num();
    };
    addStacks(bag.item().lists());
    addStacks(bag.skill_book().lists());
    for (const auto& piece : bag.equipment().lists())
        all[fmt::format("equipment {} ({})", piece.sid(), piece.equip_id())] = piece.level();
    const auto add = [&](const pb::CardPB& hero) {
        addHero(all, hero.card_type(), hero.star(), hero.level(), hero.exp());
    };
    add(info.maincard().cardinfo());
    for (const auto& hero : info.slavelist()) add(hero.cardinfo());
    return all;
}

// The device lists souls once somebody asks for them. From then on it keeps count of them as well.
void addSouls(Balance& here, Balance& there, const server::Server& server,
              const server::Player& player)
{
    const auto& souls = app.GameSession->getStarManager().getDebriLists();
    if (souls.empty()) return;
    for (const auto& [id, soul] : souls) here[fmt::format("souls {}", id)] = soul.item.num;
    for (const auto& [id, num] : player.items())
        if (server.rules.items.get(id).type == pb::DefineItemPB::TYPE_CARD_FRAG)
            there[fmt::format("souls {}", id)] = num;
}

// It recovers on the server, and the device hears of it with the next answer.
std::string energyDifference(const PlayerInfo& device, const server::Player& player)
{
    constexpr int secondsPerEnergy = 300;
    const auto recovered = (player.seen() - device.energy_update_time) / secondsPerEnergy;
    const int energy = player.info().energy();
    if (energy >= device.energy && energy <= device.energy + recovered) return {};
    return fmt::format("energy: {}, {} on the server; ", device.energy, energy);
}

} // namespace

std::string differenceOf(const PlayerInfo& device, const server::Server& server)
{
    const auto found = server.players.all().find(device.player_id);
    if (found == server.players.all().end())
        return fmt::format("the server knows no player {}", device.player_id);
    Balance here = balanceOf(device);
    Balance there = balanceOf(server, found->second);
    addSouls(here, there, server, found->second);
    std::set<std::string> names;
    for (const Balance* const balance : {&here, &there})
        for (const auto& [name, num] : *balance) names.insert(name);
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
