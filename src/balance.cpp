/*
 * Plays fights with nobody at the screen and prints how players of given levels fare in them.
 * playBalance takes the settings out of the words and turns the rest into jobs, which share() runs
 * in forked processes. The jobs of the table named others print their own lines; those of
 * playStages write into memory shared with the parent, which prints the table once the children
 * are gone. The settings fights, ahead and grown are plain globals, so they must be set before the
 * first fork, from which the children inherit them.
 */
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
#include <array>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

constexpr int mainHeroes[] = {1, 4, 5};

// What is asked for beside the fights' names.
std::uint32_t fights = 6;    // for each number, with each main hero in turn
int ahead = -2;              // levels of the player above those of the monsters
std::filesystem::path grown; // players whom --month has left there, in place of fair ones

// With a folder of records, tries this level and then the next lower ones: if 30 and 29 were
// skipped, 28.player serves. Without a folder, or with no record at or below the level, a fair
// player is made and the seed picks his main hero. Seeds 1 to 6 give 4, 5, 1, 4, 5, 1, so a number
// of fights divisible by three weighs the heroes equally.
SamplePlayer playerFor(int level, std::uint32_t seed)
{
    level = std::clamp(level, 1, 50);
    const auto record = [](int of) { return grown / fmt::format("{}.player", of); };
    for (int of = grown.empty() ? 0 : level; of > 0; --of) // some are skipped
        if (std::filesystem::exists(record(of))) return player().withRecord(record(of));
    return fairPlayer(level, mainHeroes[seed % std::size(mainHeroes)]);
}

const Definitions& definitions()
{
    static const auto shipped = server::readRules(engine::builtResources());
    return *shipped;
}

// The first monster of the first entry speaks for the whole stage. The setting must hold at least
// one entry, and that monster's card must carry monster data.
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

// The ways to play that are compared.
enum Way
{
    // The order is that of the columns: Row is indexed with these values, and the headings in
    // playStages follow them.
    watches,
    chases,
    times,
    ways
};

std::unique_ptr<Driver> driverOf(Way way, Fight& fight)
{
    switch (way) {
    case watches: return std::make_unique<Onlooker>(fight);
    case times: return std::make_unique<Tactician>(fight);
    default: return std::make_unique<Driver>(fight);
    }
}

// How the fights of a stage went, or of several stages.
struct Tally
{
    double played = 0;
    double won = 0;
    double full = 0; // with three stars
    double seconds = 0;
    double closest = 0; // the least of the team's health at any time, as a share

    // Sums stay undivided until text() prints them, so a chapter's figures are means over its
    // fights and not over its stages: 3 won of 6 and 6 won of 6 make 9 of 12, printed as 75.
    void add(const Tally& other)
    {
        played += other.played;
        won += other.won;
        full += other.full;
        seconds += other.seconds;
        closest += other.closest;
    }
    std::string text() const
    {
        const auto percent = [this](double part) { return 100 * part / played; };
        return fmt::format(" | {:3.0f} ({:3.0f}) {:4.0f} s {:3.0f}%", percent(won), percent(full),
                           seconds / played, percent(closest));
    }
};
using Row = std::array<Tally, ways>;

std::string text(const Row& row)
{
    return row[watches].text() + row[chases].text() + row[times].text();
}

// One client serves the whole series and gets a new player for each seed. The formation is read
// from the session after enterCity, so that the fight has the cards of the player who has just
// entered.
Tally play(Client& client, const define::Section& section, Way way)
{
    const Silence silence;
    Tally tally;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        client.enterCity(playerFor(levelOf(section) + ahead, seed));
        app.GameSession->setPVEFightCards(app.GameSession->getFormationData().getNormalFormation());
        Fight fight(client, std::make_unique<Stage>(section.section_id), seed);
        const auto driver = driverOf(way, fight);
        const bool won = driver->play().won;
        const Stage& stage = fight.scene().getStage();
        const bool full = won && stage.calculateStars() == 3;
        tally.add({1, won ? 1.0 : 0, full ? 1.0 : 0, stage.playTime(), driver->closest()});
    }
    return tally;
}

// How long the moon palace stands through the endless night.
std::string playNight(int level)
{
    const Silence silence;
    std::string waves;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(playerFor(level, seed));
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
    // Health is the memory of the search: whoever has lost some has been tried. While the real
    // boss is unhurt, the hero goes for the nearest enemy at full health; once a scratch has found
    // the boss, he is the target whatever stands nearer.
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
            // Overwritten at each thought without a wounded boss, so it ends up as the time of the
            // last one before he was found.
            found = scene().time();
            next = nearestEnemy(isFresh);
        } else
            left = 1.0 * next->getCurrentHP() / next->getBaseHP();
        // Farther than this from the target, the hero just walks. Close to it, dead, or without a
        // target, he does what the ordinary driver decides.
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
        Client client(playerFor(level, seed));
        meetWorldBoss(client);
        Fight fight(client, seed);
        Seeker seeker(fight);
        const Outcome outcome = seeker.play();
        const auto& stage = dynamic_cast<const WorldBossStage&>(fight.scene().getStage());
        // The share left dates from the last thought and may still show some health after the
        // final blow, so a win prints 0 instead.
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
        double worst = 0; // share of the others' health that was lost within a second
        for (std::uint32_t seed = 1; seed <= fights; ++seed) {
            Client client(playerFor(level, seed));
            std::vector<CardInfo> opponents;
            for (const auto& hero : server::companyOf(other, other.formation().arena()))
                opponents.insert(opponents.begin(), CardInfo(hero));
            auto stage = std::make_unique<Duel>(opponents);
            // The fight takes over the stage below, but the object itself does not move, so this
            // reference holds as long as the fight does.
            const Duel& duel = *stage;
            Fight fight(client, std::move(stage), seed);
            // No driver plays here; time passes in steps of a second. The variable before is the
            // others' share at the end of the last step, so a fall from 0.9 to 0.55 makes worst
            // 0.35, printed as 35% at once. It is the worst of the rank's fights, not their mean.
            for (double before = 1; !fight.scene().outcome(); before = duel.leftOfOthers()) {
                fight.pass(1);
                worst = std::max(worst, before - duel.leftOfOthers());
            }
            won += fight.scene().outcome()->won;
            seconds += fight.scene().getStage().playTime() / fights;
        }
        const int strength = server::strengthOf(definitions(), other, other.formation().arena());
        duels += fmt::format(
            "\n    place {:3}, level {} with {}: won {} of {} in {:.0f} s, took {:.0f}% at once",
            rank, other.info().level(), strength, won, fights, seconds, 100 * worst);
    }
    return fmt::format("arena, level {}{}", level, duels);
}

// How long a player stands in the battle of the camps, and what he breaks or repairs there.
std::string playCamp(int level, bool defends)
{
    const Silence silence;
    std::string battles;
    for (std::uint32_t seed = 1; seed <= fights; ++seed) {
        Client client(playerFor(level, seed));
        meetCamp(client, defends);
        Fight fight(client, seed);
        const auto& stage = dynamic_cast<const CampStage&>(fight.scene().getStage());
        // Taken before the fight, since the text shows differences: a gate that goes from 5000 to
        // 3800 is -1200, and a repair comes out positive.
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

// The table of jobs holds functions that take a level alone, so the side is fixed here and in
// defendCamp.
std::string attackCamp(int level)
{
    return playCamp(level, false);
}
std::string defendCamp(int level)
{
    return playCamp(level, true);
}

// How somebody does against the three whom the tower offers him.
std::string playTower(int level)
{
    const Silence silence;
    std::string duels;
    for (std::size_t opponent = 0; opponent < tower::opponents; ++opponent) {
        duels += "\n    ";
        for (std::uint32_t seed = 1; seed <= fights; ++seed) {
            Client client(playerFor(level, seed));
            meetOnTower(client, opponent);
            Fight fight(client, seed);
            const Outcome outcome = Driver(fight).play();
            const Stage& stage = fight.scene().getStage();
            // A fight that was not won counts as lost only if the player's own hero fell;
            // otherwise it is drawn.
            const char* const how = outcome.won                  ? "won"
                                    : stage.heroEntry().fallen() ? "lost"
                                                                 : "drawn";
            duels += fmt::format("{:>6} {:3.0f} s {:3}:{:3}", how, stage.playTime(),
                                 stage.heroEntry().hp(), stage.monsterEntry().hp());
        }
    }
    return fmt::format("tower, level {}{}", level, duels);
}

using Jobs = std::vector<std::function<void()>>;

// Each in a process of its own, since a client is alone there, and as many at once as there are
// cores.
void share(const Jobs& jobs)
{
    unsigned running = 0;
    for (const auto& job : jobs) {
        // With the cores taken, waits for whichever child ends first: with 8 of them, the ninth
        // job starts after one of the first eight has ended.
        if (running == std::thread::hardware_concurrency()) {
            wait(nullptr);
            --running;
        }
        if (fork() == 0) {
            job();
            // The child must end here, or it would go on with the loop and fork the remaining jobs
            // itself. The exit also writes out what stdio still holds, so the parent should have
            // no unwritten text when it calls share; playStages prints its heading afterwards.
            std::exit(0);
        }
        ++running;
    }
    // Gives -1 when no child is left, so no job is still running when share returns.
    while (wait(nullptr) > 0) {
    }
}

// Three columns for each stage, and for the main fights of each chapter together.
void playStages(const std::vector<const define::Section*>& sections)
{
    // What the processes write where all see it.
    const std::size_t size = sections.size() * sizeof(Row);
    // The mapping is shared because in ordinary memory each child would change a copy of its own.
    // It starts as zeros, the same as rows of empty tallies, and each job has one cell to itself,
    // so no lock is needed.
    auto* const rows = static_cast<Row*>(
        mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    if (rows == MAP_FAILED) throw engine::Error("no memory for the results");
    // Each process goes on from here, which saves it the start.
    std::optional<Client> client;
    {
        const Silence silence;
        // Kept in an optional so that the client can be made while Silence lasts and still be
        // there afterwards.
        client.emplace();
    }
    Jobs jobs;
    for (std::size_t i = 0; i < sections.size(); ++i)
        for (const Way way : {watches, chases, times})
            jobs.push_back([=, &client, &section = *sections[i]] {
                // The children inherit one client with one folder; a subfolder named after the
                // process keeps their files apart. It has to be set before play begins.
                engine::loop().files.setWritable(client->folder() / std::to_string(getpid()));
                rows[i][static_cast<std::size_t>(way)] = play(*client, section, way);
            });
    share(jobs);

    fmt::print("Won of 100 (with three stars), seconds, and the least that was left of the team:\n"
               "{:28} | {:22} | {:22} | {:22}\n",
               "", "no touch", "chases and casts", "well timed");
    std::map<int, Row> mainFights;
    for (std::size_t i = 0; i < sections.size(); ++i) {
        const define::Section& section = *sections[i];
        fmt::print("{:7} {:13} of {:3}{} {}\n", section.section_id, kindOf(section),
                   levelOf(section), text(rows[i]), section.section_name);
        // Stages of the draw types below PRIMARY have their own line but are left out of the
        // chapter's sum.
        if (section.drawType < Consts::StageDrawType::PRIMARY) continue;
        for (std::size_t way = 0; way < ways; ++way)
            mainFights[section.chapter_id][way].add(rows[i][way]);
    }
    for (const auto& [chapter, row] : mainFights)
        fmt::print("main fights of chapter {:5}{}\n", chapter, text(row));
    munmap(rows, size);
}

// What is told in a few lines for each level of the player.
const std::map<std::string, std::pair<std::vector<int>, std::vector<std::string (*)(int)>>> others{
    {"night", {{25, 35, 47}, {playNight}}},
    {"boss", {{35, 42, 50}, {playHunt}}},
    {"arena", {{15, 20, 30, 40, 50}, {playArena}}},
    {"tower", {{25, 35, 45}, {playTower}}},
    {"camp", {{25, 35, 45}, {attackCamp, defendCamp}}}};

// The stages of a kind of chapter, or the one with this number.
void addStages(const std::string& name, std::vector<const define::Section*>& sections)
{
    static const std::map<std::string, int> types{{"campaign", 1}, {"elite", 2}, {"hell", 3}};
    const auto type = types.find(name);
    if (type == types.end()) return sections.push_back(&definitions().sections.get(name));
    for (const auto& [id, section] : definitions().sections)
        if (section.type == type->second) sections.push_back(&section);
}

} // namespace

void playBalance(std::vector<std::string> asked)
{
    // This word counts only in first place and is dealt with before the settings below are read;
    // the word after it is the number of line-ups.
    if (!asked.empty() && asked[0] == "heroes") {
        const int lineUps = asked.size() > 1 ? std::stoi(asked[1]) : 1500;
        Jobs jobs;
        for (const int occupation : {1, 2, 3})
            jobs.push_back([=] { weighHeroes(occupation, lineUps); });
        return share(jobs);
    }
    // Goes through the whole list before any job is made, so a setting works wherever it stands:
    // of "elite x30 -2" only elite remains, with fights at 30 and ahead at -2. Folders are looked
    // for first, so a directory named x30 counts as one.
    std::erase_if(asked, [](const std::string& word) {
        if (std::filesystem::is_directory(word)) {
            grown = word;
            return true;
        }
        if (word[0] == 'x') fights = static_cast<std::uint32_t>(std::stoi(word.substr(1)));
        if (word[0] == '+' || word[0] == '-') ahead = std::stoi(word);
        return word[0] == 'x' || word[0] == '+' || word[0] == '-';
    });
    // Settings alone still mean the campaign, since they are gone from the list by now.
    if (asked.empty()) asked = {"campaign"};
    std::vector<const define::Section*> sections;
    Jobs jobs;
    for (const std::string& name : asked) {
        const auto other = others.find(name);
        if (other == others.end()) {
            addStages(name, sections);
            continue;
        }
        for (const int level : other->second.first)
            for (const auto tell : other->second.second)
                jobs.push_back([=] {
                    // Printed by the child, so the texts come in the order in which the jobs end.
                    fmt::print("{}\n", tell(level));
                    std::fflush(stdout);
                });
    }
    share(jobs);
    if (!sections.empty()) playStages(sections);
}
