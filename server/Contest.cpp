/*
 * Keeps scores by period, ranks the players together with the house, and pays the reward of the
 * last period once. A period is known by the time it began, which is the key of the scores as well
 * as the mark of a reward taken. Callers therefore get a Period from dayOf or weekOf first and use
 * the same kind for one season throughout.
 */
#include "server/Contest.hpp"

#include "server/Ranking.hpp"
#include "server/Time.hpp"
#include "server/arena.hpp"

#include <algorithm>

namespace server {

Period dayOf(std::int64_t now)
{
    const std::int64_t today = startOfDay(now);
    // A second before today lies in yesterday, whose start is then looked up, so no fixed length
    // of a day is assumed.
    return {today, startOfDay(today - 1)};
}

Period weekOf(std::int64_t now)
{
    const std::int64_t monday = lastMondayNoon(now);
    return {monday, lastMondayNoon(monday - 1)};
}

int scoreIn(const Season& season, std::int64_t period)
{
    const auto found = season.scores().find(period);
    return found == season.scores().end() ? 0 : found->second;
}

void setScore(Season& season, const Period& period, int score)
{
    // Read before the map is cleared, which would lose it. A last score of 0 needn't be kept, as
    // scoreIn gives 0 for a missing period.
    const int last = scoreIn(season, period.last);
    auto& scores = *season.mutable_scores();
    scores.clear();
    if (last) scores[period.last] = last;
    scores[period.running] = score;
}

std::vector<Ranked> ranking(const Server& server, const Player& player,
                            const std::function<int(const Player&)>& score,
                            const std::function<int(int)>& ofHouse)
{
    std::vector<Ranked> all;
    for (const Player* const one : rankingBy(score, server, player))
        all.push_back({score(*one), one});
    for (int number = 1; number <= playersOfTheHouse; ++number)
        all.push_back({ofHouse(number), nullptr, number});
    // Stable, and the players were added first, so at equal scores a player stands before the
    // house.
    std::ranges::stable_sort(all, std::ranges::greater(), &Ranked::score);
    return all;
}

int placeOf(const std::vector<Ranked>& ranking, const Player& player)
{
    // Compares addresses, so it has to be the very player that the ranking points to; a copy of
    // him has no place. The first entry gives 1.
    const auto place = std::ranges::find(ranking, &player, &Ranked::player);
    return place == ranking.end() ? 0 : static_cast<int>(place - ranking.begin()) + 1;
}

Player playerOf(const Definitions& rules, const Ranked& one)
{
    return one.player ? *one.player : houseAt(rules, one.house);
}

const pb::FormationPB& contestLineUp(const Player& player)
{
    const auto& lineUps = player.formation();
    return lineUps.arena().formation().empty() ? lineUps.normal() : lineUps.arena();
}

bool hasReward(const Definitions& rules, const Season& season, const Period& period,
               const std::string& key)
{
    // The mark holds the start of the period last rewarded, so it stops matching by itself when
    // the next period ends.
    return season.rewarded() != period.last && rules.rankRewards.find(key);
}

std::vector<define::Reward> takeReward(const Definitions& rules, Season& season,
                                       const Period& period, const std::string& key)
{
    require(season.rewarded() != period.last, 9601);
    require(rules.rankRewards.find(key), 9600);
    // Set before the rewards are handed out, so a second request for the same period is refused
    // with 9601.
    season.set_rewarded(period.last);
    return rules.rankRewards.get(key).reward_list;
}

} // namespace server
