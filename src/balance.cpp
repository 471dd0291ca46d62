#include "bench/Silence.hpp"
#include "engine/Files.hpp"
#include "game/App.hpp"
#include "game/player/FormationData.hpp"
#include "rehearsal/Driver.hpp"

#include <fmt/format.h>

#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

// For tuning the campaign: a plain driver plays each stage, or those that are named, with a player
// of its level, and a table tells how it went.

namespace {

constexpr int cores = 3;
constexpr std::uint32_t fights = 3; // for each stage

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

// How it went, on average.
struct Result
{
    std::string stars; // of each fight; 0 for a lost one
    double seconds = 0;
    double health = 0; // of the whole team, as a share
    double hero = 0;
    double entry = 0;

    void add(const BattleScene& scene, const Outcome& outcome)
    {
        const Stage& stage = scene.getStage();
        stars += std::to_string(outcome.won ? stage.calculateStars() : 0);
        seconds += stage.playTime() / fights;
        double full = 0;
        double left = 0;
        for (int place = 0; place <= 4; ++place) {
            const RoleSprite* const one = place ? scene.getServant(place) : scene.getHero();
            if (!one) continue;
            full += one->getBaseHP();
            left += one->getCurrentHP();
        }
        health += left / full / fights;
        hero += 1.0 * scene.getHero()->getCurrentHP() / scene.getHero()->getBaseHP() / fights;
        entry += 1.0 * stage.heroEntry().hp() / stage.heroEntry().maxHp() / fights;
    }
};

std::string play(const define::Section& section)
{
    const Silence silence;
    const int level = levelOf(section);
    Result result;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(fairPlayer(level));
        app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
        Fight fight(client, std::make_unique<Stage>(section.section_id), seed);
        const Outcome outcome = Driver(fight).play();
        result.add(fight.scene(), outcome);
    }
    return fmt::format("{} kind {}.{} level {:2} stars {} {:4.0f} s of {:3}, left: team {:3.0f}% "
                       "hero {:3.0f}% gate {:3.0f}% {}",
                       section.section_id, section.drawType, section.winType, level, result.stars,
                       result.seconds, section.playSecond, 100 * result.health, 100 * result.hero,
                       100 * result.entry, section.section_name);
}

std::vector<const define::Section*> asked(const std::vector<std::string>& names)
{
    constexpr int elite = 2;
    std::vector<const define::Section*> sections;
    for (const std::string& name : names) sections.push_back(&definitions().sections.get(name));
    if (names.empty())
        for (const auto& [id, section] : definitions().sections)
            if (section.type <= elite) sections.push_back(&section);
    return sections;
}

} // namespace

int main(int count, char** arguments)
{
    const auto sections = asked({arguments + 1, arguments + count});
    for (std::size_t core = 0; core < cores; ++core) {
        if (fork() != 0) continue;
        for (std::size_t i = core; i < sections.size(); i += cores) {
            fmt::print("{}\n", play(*sections[i]));
            std::fflush(stdout);
        }
        return 0;
    }
    while (wait(nullptr) > 0) {
    }
    return 0;
}
