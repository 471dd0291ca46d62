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
#include <map>
#include <random>

namespace {

constexpr int level = 40;
constexpr int star = 3;
constexpr int hardStages[] = {10519, 10520}; // a crowd and a boss, for somewhat higher levels

using Types = std::vector<int>; // of mercenaries

// A stage that goes on until one side has fallen.
class Trial : public Stage
{
public:
    explicit Trial(int section) : Stage(section)
    {
        for (const Wave& wave : plan().waves)
            _enemies += wave.amount * app.GameData->cards.get(wave.monster_id).base_hp;
    }
    void onMonsterDied(RoleSprite& monster) override
    {
        if (monster.getCurrentHP() <= 0) _felled += monster.getBaseHP();
        Stage::onMonsterDied(monster);
    }
    std::optional<Outcome> judge() const override
    {
        if (isCleared()) return Outcome{Consts::BattleResult::WinMonsterAllDead, true};
        if (Duel::healthOf(ours()) > 0 && timeLeft() > 0) return {};
        return Outcome{Consts::BattleResult::LoseHeroDead, false};
    }
    double lead() const
    {
        double lost = _felled;
        for (const RoleSprite* const role : scene().roles())
            if (role->getRoleType() == Consts::RoleType::Monster && !role->isBuilding())
                lost += role->getBaseHP() - role->getCurrentHP();
        return Duel::healthOf(ours()) - (1 - lost / _enemies);
    }

private:
    std::vector<const RoleSprite*> ours() const
    {
        std::vector<const RoleSprite*> all{scene().getHero()};
        for (int place = 1; place <= 4; ++place) all.push_back(scene().getServant(place));
        return all;
    }

    double _enemies = 0;
    double _felled = 0;
};

struct LineUpResult
{
    Types heroes;
    double trial;
    double duel;
    double both() const { return trial + duel; }
};

LineUp lineUpOf(const Types& heroes)
{
    LineUp lineUp;
    for (const int type : heroes)
        lineUp.slave_type[type] = static_cast<int>(lineUp.slave_type.size()) + 1;
    return lineUp;
}

LineUpResult fight(Client& client, const Types& heroes, const Types& opponents, std::uint32_t seed)
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    app.GameSession->setPVEFightCards(lineUpOf(heroes));
    app.GameSession->getFormationData().saveArenaFormation(lineUpOf(heroes));

    double trials = 0;
    for (const int section : hardStages) {
        auto stage = std::make_unique<Trial>(section);
        const Trial& trial = *stage;
        Fight hard(client, std::move(stage), seed);
        Driver(hard).play();
        trials += trial.lead() / std::size(hardStages);
    }

    std::vector<CardInfo> others{player.getMainCard()};
    for (const int type : opponents) others.push_back(*player.getSlaveCard(type));
    auto arena = std::make_unique<Duel>(others);
    const Duel& duel = *arena;
    Fight(client, std::move(arena), seed).play();
    return {heroes, trials, duel.lead()};
}

// Everybody of the game behind the main hero of an occupation.
SamplePlayer ownerOfAll(int occupation)
{
    static constexpr int mainHeroes[] = {0, 1, 4, 5};
    constexpr int clothes = level / 2;
    const auto rules = server::readRules(engine::builtResources());
    SamplePlayer owner(mainHeroes[occupation]);
    owner.withLevel(level).withStar(star).withClothes(clothes);
    for (const auto& [id, hero] : rules->cards)
        if (hero.lead_type == Consts::LeadType::Slave && hero.star == star)
            owner.withHero(hero.card_type, star, level).withClothes(clothes, hero.card_type);
    return owner;
}

// How many of the best tenth of the line-ups a hero stands in.
double shareOf(int hero, std::vector<LineUpResult> results, double (*worth)(const LineUpResult&))
{
    std::ranges::sort(results, std::greater(), worth);
    results.resize(results.size() / 10);
    const auto stands = [hero](const LineUpResult& one) {
        return std::ranges::count(one.heroes, hero) > 0;
    };
    return 1.0 * static_cast<double>(std::ranges::count_if(results, stands)) /
           static_cast<double>(results.size());
}

} // namespace

void weighHeroes(int occupation, int lineUps)
{
    std::vector<LineUpResult> results;
    std::map<int, std::string> names;
    {
        const Silence silence;
        Client client(ownerOfAll(occupation));
        Types all;
        for (const auto& [type, hero] : app.GameSession->getPlayerInfo().getSlaveList()) {
            all.push_back(type);
            if (hero.define.role_type == occupation) names[type] = hero.define.card_name;
        }
        std::mt19937 luck(static_cast<std::uint32_t>(occupation));
        const auto draw = [&luck](const auto& heroes) {
            Types drawn;
            std::ranges::sample(heroes, std::back_inserter(drawn), 4, luck);
            std::ranges::shuffle(drawn, luck);
            return drawn;
        };
        for (int i = 1; i <= lineUps; ++i)
            results.push_back(fight(client, draw(names | std::views::keys), draw(all),
                                    static_cast<std::uint32_t>(i)));
    }
    const auto mean = [&](auto worth) {
        double sum = 0;
        for (const LineUpResult& one : results) sum += worth(one);
        return sum / lineUps;
    };
    const auto trial = [](const LineUpResult& one) { return one.trial; };
    const auto duel = [](const LineUpResult& one) { return one.duel; };
    const auto both = [](const LineUpResult& one) { return one.both(); };
    std::string table = fmt::format("occupation {}: lead {:+.2f} in the stage, {:+.2f} in duels\n",
                                    occupation, mean(trial), mean(duel));
    for (const auto& [type, name] : names)
        table +=
            fmt::format("{} {:3.0f}% (stage {:3.0f}%, duels {:3.0f}%) {}\n", type,
                        100 * shareOf(type, results, both), 100 * shareOf(type, results, trial),
                        100 * shareOf(type, results, duel), name);
    fmt::print("{}", table);
    std::fflush(stdout);
}
