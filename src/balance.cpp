#include "balance.hpp"

#include "bench/Silence.hpp"
#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/camp/CampStage.hpp"
#include "game/campaign/EndlessStage.hpp"
#include "game/player/FormationData.hpp"
#include "game/worldboss/WorldBossStage.hpp"
#include "rehearsal/Driver.hpp"
#include "rehearsal/Duel.hpp"
#include "rehearsal/HeroTable.hpp"
#include "rules/Tower.hpp"
#include "server/arena.hpp"
#include "server/fights.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace {

constexpr int cores = 3;
constexpr std::uint32_t fights = 6; // for each stage, with each main hero in turn
constexpr int mainHeroes[] = {1, 4, 5};

const Definitions& definitions()
{
    static const auto shipped = server::readRules(engine::builtResources());
    return *shipped;
}

int levelOf(const define::Section& section)
{
    const int first = define::Waves::parse(section.enemySetting).front().monster_id;
    return *definitions().cards.get(first).extra_monster->mst_lv;
}

const char* kindOf(const define::Section& section)
{
    using namespace Consts::StageDrawType;
    const bool storms = section.winType == Consts::StageWinType::Attack;
    switch (section.drawType) {
    case MINI: return storms ? "small rush" : "small defence";
    case BONUS: return "bonus";
    case BOSS: return "boss";
    default: return storms ? "rush" : "defence";
    }
}

// How it went, on average.
struct Result
{
    std::string stars; // of each fight; 0 for a lost one
    double seconds = 0;
    double closest = 0; // the least of the team's health at any time, as a share
    double hero = 0;    // what is left of the main hero
    double entry = 0;
    double fallen = 0; // heroes

    void add(const BattleScene& scene, const Outcome& outcome)
    {
        const Stage& stage = scene.getStage();
        stars += std::to_string(outcome.won ? stage.calculateStars() : 0);
        seconds += stage.playTime() / fights;
        hero += 1.0 * scene.getHero()->getCurrentHP() / scene.getHero()->getBaseHP() / fights;
        entry += 1.0 * stage.heroEntry().hp() / stage.heroEntry().maxHp() / fights;
        const auto all = stage.fighters();
        fallen +=
            1.0 * static_cast<double>(std::ranges::count(all, 1, &FightCard::is_dead)) / fights;
    }
};

std::string play(const define::Section& section)
{
    const Silence silence;
    const int level = levelOf(section);
    Result result;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
        app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
        Fight fight(client, std::make_unique<Stage>(section.section_id), seed);
        Driver driver(fight);
        const Outcome outcome = driver.play();
        result.add(fight.scene(), outcome);
        result.closest += driver.closest() / fights;
    }
    return fmt::format(
        "{} {:13} level {:2} stars {} {:4.0f} s of {:3}, team down to {:3.0f}%, {:.1f} "
        "fell, left: hero {:3.0f}% gate {:3.0f}% {}",
        section.section_id, kindOf(section), level, result.stars, result.seconds,
        section.playSecond, 100 * result.closest, result.fallen, 100 * result.hero,
        100 * result.entry, section.section_name);
}

// How long the moon palace stands through the endless night.
std::string playNight(int level)
{
    const Silence silence;
    std::string waves;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
        app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
        Fight fight(client, std::make_unique<EndlessStage>(), seed);
        Driver(fight).play();
        const Stage& stage = fight.scene().getStage();
        waves += fmt::format(" {} in {:.0f} s,", stage.clearedWaves(), stage.playTime());
    }
    return fmt::format("endless night, level {}: waves{}", level, waves);
}

// Scratches one after the other until the boss is found out, and then strikes him alone.
class Seeker : public Driver
{
public:
    using Driver::Driver;

    double found = 0; // seconds until then
    double left = 1;  // of the boss's health

private:
    void think() override
    {
        const auto& stage = dynamic_cast<const WorldBossStage&>(scene().getStage());
        const auto isFresh = [](const RoleSprite& one) {
            return one.getCurrentHP() >= one.getBaseHP();
        };
        const RoleSprite* next = nearestEnemy([&](const RoleSprite& one) {
            return one.getRoleData().getRoleID() == stage.realBoss() && !isFresh(one);
        });
        if (!next) {
            found = scene().time();
            next = nearestEnemy(isFresh);
        } else
            left = 1.0 * next->getCurrentHP() / next->getBaseHP();
        constexpr float close = 150;
        RoleSprite& hero = *scene().getHero();
        if (!next || hero.isDead() || length(next->position() - hero.position()) < close)
            Driver::think();
        else
            hero.handleEvent(Events::UserClickMove({.destination = next->position()}));
    }
};

// How soon he is found and beaten, and what that earns.
std::string playHunt(int level)
{
    const Silence silence;
    std::string hunts;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
        meetWorldBoss(client);
        Fight fight(client, seed);
        Seeker seeker(fight);
        const Outcome outcome = seeker.play();
        const auto& stage = dynamic_cast<const WorldBossStage&>(fight.scene().getStage());
        hunts += fmt::format("\n    found in {:3.0f} s, {} in {:3.0f} s, {:3.0f}% left, exploit {}",
                             seeker.found, outcome.won ? "felled" : "lost", stage.playTime(),
                             outcome.won ? 0 : 100 * seeker.left, stage.exploit());
    }
    return fmt::format("world boss, level {}:{}", level, hunts);
}

// How far up the arena's ladder a player gets.
std::string playArena(int level)
{
    const Silence silence;
    const int ladder[] = {100, 80, 60, 40, 20, 10, 5, 1};
    std::string duels;
    for (const int rank : ladder) {
        const server::Player other = server::houseAt(definitions(), rank);
        int won = 0;
        double seconds = 0;
        for (std::uint32_t seed = 1; seed <= fights; ++seed) {
            Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
            std::vector<CardInfo> opponents;
            for (const auto& hero : server::companyOf(other, other.formation().arena()))
                opponents.insert(opponents.begin(), CardInfo(hero));
            Fight fight(client, std::make_unique<Duel>(opponents), seed);
            won += fight.play().won;
            seconds += fight.scene().getStage().playTime() / fights;
        }
        const int strength = server::strengthOf(definitions(), other, other.formation().arena());
        duels += fmt::format("\n    place {:3}, level {} with {}: won {} of {} in {:.0f} s", rank,
                             other.info().level(), strength, won, fights, seconds);
    }
    return fmt::format("arena, level {}{}", level, duels);
}

// How long a player stands in the battle of the camps, and what he breaks or repairs there.
std::string playCamp(int level, bool defends)
{
    const Silence silence;
    std::string battles;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
        meetCamp(client, defends);
        Fight fight(client, seed);
        const auto& stage = dynamic_cast<const CampStage&>(fight.scene().getStage());
        const int gate = stage.gate().hp();
        const int tower = stage.tower().hp();
        client.server().trouble.delay = 5; // or the field is gone before one has looked at it
        Driver(fight).play();
        battles +=
            fmt::format("\n    {:3.0f} s, gate {:+7}, tower {:+7}, damage {}", stage.playTime(),
                        stage.gate().hp() - gate, stage.tower().hp() - tower, stage.damage());
    }
    return fmt::format("camp, level {}, {}{}", level, defends ? "defence" : "attack", battles);
}

// How somebody does against the three whom the tower offers him.
std::string playTower(int level)
{
    const Silence silence;
    std::string duels;
    for (std::size_t opponent = 0; opponent < tower::opponents; ++opponent) {
        duels += "\n    ";
        for (std::uint32_t seed = 1; seed <= fights; ++seed) {
            Client client(fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]));
            meetOnTower(client, opponent);
            Fight fight(client, seed);
            const Outcome outcome = Driver(fight).play();
            const Stage& stage = fight.scene().getStage();
            const char* const how = outcome.won                  ? "won"
                                    : stage.heroEntry().fallen() ? "lost"
                                                                 : "drawn";
            duels += fmt::format("{:>6} {:3.0f} s {:3}:{:3}", how, stage.playTime(),
                                 stage.heroEntry().hp(), stage.monsterEntry().hp());
        }
    }
    return fmt::format("tower, level {}{}", level, duels);
}

// What there is to play, each as a line of the table.
std::vector<std::function<std::string()>> fightsCalled(std::vector<std::string> names)
{
    enum Type
    {
        story = 1,
        elite = 2,
        hell = 3
    };
    static const std::map<std::string, std::set<int>> groups{{"campaign", {story, elite}},
                                                             {"hell", {hell}}};
    std::vector<std::function<std::string()>> lines;
    if (names.empty()) names = {"campaign"};
    for (const std::string& name : names) {
        if (name == "night")
            for (const int level : {25, 35, 47})
                lines.push_back([level] { return playNight(level); });
        else if (name == "boss")
            for (const int level : {35, 42, 50})
                lines.push_back([level] { return playHunt(level); });
        else if (name == "arena")
            for (const int level : {15, 20, 30, 40, 50})
                lines.push_back([level] { return playArena(level); });
        else if (name == "tower")
            for (const int level : {25, 35, 45}) lines.push_back([=] { return playTower(level); });
        else if (name == "camp")
            for (const int level : {25, 35, 45})
                for (const bool defends : {false, true})
                    lines.push_back([=] { return playCamp(level, defends); });
        else if (const auto group = groups.find(name); group != groups.end()) {
            for (const auto& [id, section] : definitions().sections)
                if (group->second.contains(section.type))
                    lines.push_back([&section] { return play(section); });
        } else
            lines.push_back(
                [&section = definitions().sections.get(name)] { return play(section); });
    }
    return lines;
}

} // namespace

// Does the jobs from 0 on in so many processes, since a client is alone in its own.
static void share(std::size_t jobs, const std::function<void(std::size_t job)>& work)
{
    for (std::size_t core = 0; core < cores; ++core) {
        if (fork() != 0) continue;
        for (std::size_t job = core; job < jobs; job += cores) work(job);
        std::exit(0);
    }
    while (wait(nullptr) > 0) {
    }
}

void playBalance(const std::vector<std::string>& asked)
{
    if (!asked.empty() && asked[0] == "heroes") {
        constexpr int occupations = 3;
        const int lineUps = asked.size() > 1 ? std::stoi(asked[1]) : 1500;
        share(occupations,
              [&](std::size_t job) { weighHeroes(static_cast<int>(job) + 1, lineUps); });
        return;
    }
    const auto lines = fightsCalled(asked);
    share(lines.size(), [&](std::size_t job) {
        fmt::print("{}\n", lines[job]());
        std::fflush(stdout);
    });
}
