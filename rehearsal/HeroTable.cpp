/*
 * Fights many drawn line-ups and prints how often each mercenary of an occupation stood in those
 * that won. weighHeroes logs in a player who owns every mercenary of one star, draws four of the
 * occupation and four opponents from everybody, and hands both to fight. That plays the stages
 * through a Driver and the duels through Fight::play, and counts the wins in a LineUpResult.
 * shareOf then turns the collected results into percentages, for stages, duels and both together.
 */
#include "rehearsal/HeroTable.hpp"

#include "bench/Silence.hpp"
#include "game/App.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Driver.hpp"
#include "rehearsal/Duel.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <random>

namespace {

// Of each occupation, so that it wins about half of its fights: what always wins tells nothing.
constexpr int levels[] = {0, 38, 44, 33};
// Also picks the mercenaries in ownerOfAll: cards have a row for each star, and this one is taken.
constexpr int star = 3;
constexpr int hardStages[] = {10519, 20605, 20606};
// Levels that the others are ahead in duels, where only the player's side casts by hand.
constexpr int ahead[] = {20, 30, 40};

using Types = std::vector<int>; // of mercenaries

// A stage that goes on until one side has fallen.
class Trial : public Stage
{
public:
    using Stage::Stage;

    // Clearing the stage is looked at first, so it is a win even if the last hero falls in the
    // same moment. Otherwise one hero with health left keeps the fight going, until the time is
    // up.
    std::optional<Outcome> judge() const override
    {
        if (isCleared()) return Outcome{Consts::BattleResult::WinMonsterAllDead, true};
        if (Duel::healthOf(ours()) > 0 && timeLeft() > 0) return {};
        return Outcome{Consts::BattleResult::LoseHeroDead, false};
    }

private:
    // Each pointer is followed in healthOf, so places 1 to 4 have to be filled; line-ups of four
    // see to that.
    std::vector<const RoleSprite*> ours() const
    {
        std::vector<const RoleSprite*> all{scene().getHero()};
        for (int place = 1; place <= 4; ++place) all.push_back(scene().getServant(place));
        return all;
    }
};

// How many fights it won.
struct LineUpResult
{
    // Stays the first member, because fight() fills it in by position.
    Types heroes;
    int stages = 0;
    int duels = 0;
    int both() const { return stages + duels; }
};

LineUp lineUpOf(const Types& heroes)
{
    LineUp lineUp;
    // The size is taken before the new entry goes in, so the first hero gets place 1 and the
    // fourth place 4.
    for (const int type : heroes)
        lineUp.slave_type[type] = static_cast<int>(lineUp.slave_type.size()) + 1;
    return lineUp;
}

LineUpResult fight(Client& client, const Types& heroes, const Types& opponents, std::uint32_t seed)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    // Set for stages and arena alike before any Fight is made, since a fight takes the line-up
    // that the player has then.
    app.GameSession->setPVEFightCards(lineUpOf(heroes));
    app.GameSession->getFormationData().saveArenaFormation(lineUpOf(heroes));

    LineUpResult result{heroes};
    for (const int section : hardStages) {
        Fight hard(client, std::make_unique<Trial>(section), seed);
        result.stages += Driver(hard).play().won;
    }
    for (const int more : ahead) {
        // The opponents are copies of the player's own cards, the main hero first as Duel wants
        // it. Raising their levels leaves his untouched: at level 38 he meets the same five at 58,
        // 68 and 78.
        std::vector<CardInfo> others{player.getMainCard()};
        for (const int type : opponents) others.push_back(*player.getSlaveCard(type));
        for (CardInfo& one : others) one.level += more;
        result.duels += Fight(client, std::make_unique<Duel>(others), seed).play().won;
    }
    return result;
}

// Everybody of the game behind the main hero of an occupation.
SamplePlayer ownerOfAll(int occupation)
{
    // Indexed by occupation from 1 to 3, like the levels; the first entry only fills the gap.
    static constexpr int mainHeroes[] = {0, 1, 4, 5};
    const int level = levels[occupation];
    const int clothes = level / 2;
    const auto rules = server::readRules(engine::builtResources());
    SamplePlayer owner(mainHeroes[occupation]);
    owner.withLevel(level).withStar(star).withClothes(clothes);
    for (const auto& [id, hero] : rules->cards)
        if (hero.lead_type == Consts::LeadType::Slave && hero.star == star)
            owner.withHero(hero.card_type, star, level).withClothes(clothes, hero.card_type);
    return owner;
}

using Won = std::function<int(const LineUpResult&)>;

int sumOf(const std::vector<LineUpResult>& results, const Won& won)
{
    int sum = 0;
    for (const LineUpResult& one : results) sum += won(one);
    return sum;
}

// In how many of 100 won fights a hero stood.
int shareOf(int hero, const std::vector<LineUpResult>& results, const Won& won)
{
    // A hero is credited with all the wins of a line-up that he was in. If 25 fights were won and
    // he stood in 9 of them, his share is 36. With four in each line-up, the shares of all heroes
    // add up to about 400. Without any win the divisor is 1 and the share 0.
    const auto withHim = [&](const LineUpResult& one) {
        return std::ranges::count(one.heroes, hero) > 0 ? won(one) : 0;
    };
    return 100 * sumOf(results, withHim) / std::max(1, sumOf(results, won));
}

} // namespace

void weighHeroes(int occupation, int lineUps)
{
    std::vector<LineUpResult> results;
    std::map<int, std::string> names;
    {
        // Ends with the block, together with the client, before the table is printed.
        const Silence silence;
        Client client(ownerOfAll(occupation));
        Types all;
        for (const auto& [type, hero] : app.GameSession->getPlayerInfo().getSlaveList()) {
            all.push_back(type);
            if (hero.define.role_type == occupation) names[type] = hero.define.card_name;
        }
        // Used for nothing but the draws and seeded by the occupation.
        std::mt19937 luck(static_cast<std::uint32_t>(occupation));
        const auto draw = [&luck](const auto& heroes) {
            Types drawn;
            std::ranges::sample(heroes, std::back_inserter(drawn), 4, luck);
            // A sample keeps the order of what it is taken from. Without the shuffle, low card
            // types would stand in the front places more often.
            std::ranges::shuffle(drawn, luck);
            return drawn;
        };
        for (int i = 1; i <= lineUps; ++i)
            results.push_back(fight(client, draw(names | std::views::keys), draw(all),
                                    static_cast<std::uint32_t>(i)));
    }
    // A std::function takes pointers to fields and to methods alike, so the three counts can be
    // passed in the same way.
    const Won stages = &LineUpResult::stages;
    const Won duels = &LineUpResult::duels;
    const Won both = &LineUpResult::both;
    std::string table = fmt::format("occupation {}: won {} stages and {} duels of {}\n", occupation,
                                    sumOf(results, stages), sumOf(results, duels), 3 * lineUps);
    for (const auto& [type, name] : names)
        table += fmt::format("{} {:3}% (stages {:3}%, duels {:3}%) {}\n", type,
                             shareOf(type, results, both), shareOf(type, results, stages),
                             shareOf(type, results, duels), name);
    fmt::print("{}", table);
    std::fflush(stdout);
}
