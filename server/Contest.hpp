#pragma once

#include "server/Server.hpp"
#include "server/fights.hpp"
#include "server/pet.hpp"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <string>
#include <vector>

namespace server {

// What the battle of the camps and the tower's ladder have in common: players score day by day or
// week by week, the players of the house fill up the ranking, and the places of the period that
// ended are rewarded once.

// When the running day or week began, and the one before it.
struct Period
{
    std::int64_t running;
    std::int64_t last;
};
Period dayOf(std::int64_t now);
Period weekOf(std::int64_t now); // from Monday's noon

int scoreIn(const Season& season, std::int64_t period);
// Of the running period. What is older than the last one is forgotten.
void setScore(Season& season, const Period& period, int score);

inline constexpr int playersOfTheHouse = 100; // as many as on the arena's ladder

// Somebody with a place in the ranking: a player, or one of the house.
struct Ranked
{
    int score = 0;
    const Player* player = nullptr;
    int house = 0; // which of them
};
// Everybody on the player's game server who has scored, the best first. Of the house, number n has
// `ofHouse(n)`.
std::vector<Ranked> ranking(const Server& server, const Player& player,
                            const std::function<int(const Player&)>& score,
                            const std::function<int(int)>& ofHouse);
int placeOf(const std::vector<Ranked>& ranking, const Player& player); // 0 for who has none
Player playerOf(const Definitions& rules, const Ranked& one);

// What the last period has earned the player, by a key of define::RankReward.
bool hasReward(const Definitions& rules, const Season& season, const Period& period,
               const std::string& key);
std::vector<define::Reward> takeReward(const Definitions& rules, Season& season,
                                       const Period& period, const std::string& key);

// Whom a player takes along: the line-up of the arena, or the campaign's if he never made one
// there.
const pb::FormationPB& contestLineUp(const Player& player);

// A player as the records of both contests describe him: the main hero with his line-up, attacking
// or defending. A pet in a bad mood stays at home.
template <class Record>
Record rivalOf(const Player& player)
{
    const auto& main = player.info().maincard().cardinfo();
    Record view;
    view.set_player_id(player.info().player_id());
    view.set_nickname(player.info().nickname());
    view.set_vip(player.info().vip());
    view.set_card_type(main.card_type());
    view.set_star(main.star());
    view.set_level(main.level());
    view.set_id(main.id());
    *view.mutable_card_equip() = main.card_equip();
    const auto& lineUp = contestLineUp(player);
    const auto company = companyOf(player, lineUp);
    view.mutable_join_cards()->Add(company.begin(), std::prev(company.end())); // he is the last
    for (const auto& pet : player.info().petlist())
        if (pet.pet_id() == lineUp.pet_id() && isInTheMood(pet)) *view.mutable_join_pet() = pet;
    return view;
}

// Begins a fight with the company of a record that the player was given some time ago. His pet may
// have calmed down since, and stays at home all the same.
template <class Record>
void beginContest(Player& player, int section, const Record& company, std::int64_t now)
{
    const auto self = rivalOf<Record>(player);
    require(std::ranges::equal(company.join_cards(), self.join_cards(), {},
                               &pb::FightCardPB::card_type, &pb::FightCardPB::card_type),
            4407);
    const int pet = company.join_pet().pet_id();
    require(pet == 0 || pet == self.join_pet().pet_id(), 8004);
    beginFight(player, section, company.join_cards(), pet, now);
}

} // namespace server
