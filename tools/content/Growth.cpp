#include "Growth.hpp"

#include "Balance.hpp"

#include <fmt/format.h>

#include <array>
#include <cmath>
#include <map>

// A value that grows by the same amount every level.
struct Line
{
    double base, step;
    double at(int level) const { return base + step * level; }
};

// A one-star hero without talents or clothes.
constexpr Line health = {850, 410}, attack = {70, 33}, defence = {50, 18};
constexpr double perStar = 1.15;

// What sets one role off from another; 1 is average.
struct Talent
{
    double health = 1, attack = 1, armour = 1, resistance = 1;
    double interval = 1, speed = 1; // between blows, and on the road
    int crit = 0, critDamage = 0, dodge = 0;
};

// Milliseconds from one blow to the next, of an average hero, and what a blow takes of them. The
// tables give the rest between the two.
constexpr double heroInterval = 1300, monsterInterval = 1800, blowLasts = 700;

// Warriors last, hunters are quick, mages hit hardest and fall first.
static const std::array<Talent, 4> occupations = {
    Talent{},
    {.health = 1.25, .attack = 0.94, .armour = 1.25, .resistance = 0.95},
    {.health = 0.94, .attack = 1, .armour = 0.9, .resistance = 0.9, .interval = 0.85, .speed = 1.1},
    {.health = 0.86, .attack = 1.15, .armour = 0.75, .resistance = 1.3, .interval = 1.1}};

static const std::map<std::string, Talent> builds = {
    {"steady", {.health = 1.03, .attack = 1.03}},
    {"tough", {.health = 1.2, .attack = 0.92}},
    {"stubborn", {.attack = 0.94, .armour = 1.3, .resistance = 1.3}},
    {"sharp", {.health = 0.9, .attack = 1.13}},
    {"quick", {.attack = 0.97, .interval = 0.85, .speed = 1.15}},
    {"lucky", {.attack = 0.96, .crit = 1000, .critDamage = 1500}},
    {"slippery", {.health = 0.95, .dodge = 1000}}};

// The main hero's fall loses the fight: whatever the occupation, its health is this of an average
// hero's.
constexpr double leaderHealth = 1.6;
// Mercenaries help; the player decides.
constexpr double helpersAttack = 0.54;

// Fair play: how fights feel is said in blows, and the monsters' numbers follow from what a fair
// team has at their level. Such a team has grown a star every fourteen levels, and what it wears
// makes it a quarter stronger.
constexpr int levelsPerStar = 14;
constexpr double clothes = 1.25;
constexpr Line blowsToFell = {3.8, 0.045}; // a monster, by one hero; skills do the rest sooner
constexpr Line bitesToFell = {29, -0.25};  // a hero, by one monster

// Two heroes set out and the rest of the five are found along the first chapter; until then
// monsters go easy on them.
static double company(int level)
{
    return std::min(1.0, 0.36 + 0.026 * level);
}

// A newcomer's first fights win themselves. From there on monsters grow faster than a team does,
// and how the player fights counts for more.
static double challenge(int level)
{
    constexpr double easy = 10, last = 47;
    return 0.94 + 0.15 * std::pow(std::max(0.0, (level - easy) / (last - easy)), 0.6);
}

// How much more of a monster a boss is, by behaviour.
struct Rank
{
    double health = 1, attack = 1;
    int destruct = 1;    // what it takes off the headquarters when it gets there
    double interval = 1; // between its blows
};
static const std::map<Ai, Rank> ranks = {
    {Ai::hunts, {1, 0.85}},           {Ai::bossWalks, {6, 1, 3}},    {Ai::bossHunts, {6, 0.85, 3}},
    {Ai::bigBoss, {26, 0.6, 5, 1.6}}, {Ai::worldBoss, {43, 1.2, 5}}, {Ai::runs, {0.6, 0, 0}}};

static double fairTeam(const Line& line, int level)
{
    return line.at(level) * std::pow(perStar, static_cast<double>(level) / levelsPerStar) * clothes;
}

// What a blow takes, before luck and skill; and the attack that takes as much.
static double blow(double attacks, double defends)
{
    return attacks * attacks / (attacks + defends);
}
static double attackForBlow(double taken, double defends)
{
    return (taken + std::sqrt(taken * taken + 4 * taken * defends)) / 2;
}

static int whole(double value)
{
    return static_cast<int>(std::lround(value));
}

static int rest(double interval)
{
    return whole(interval - blowLasts);
}

// Every role has all columns, since a missing one does not count as 0 in battle.
static Json emptyColumns()
{
    Json columns = Json::object();
    for (const char* name : {"hp", "pa", "ma", "arm", "mr", "cs", "tgs", "hit", "avo", "arp", "mrp",
                             "hp5", "ld", "pdr", "mdr", "pdrp", "mdrp", "csb", "csr"})
        columns[std::string("base_") + name] = 0;
    for (const char* name : {"hp", "pa", "ma", "arm", "mr"})
        columns[std::string("multi_") + name] = 0;
    return columns;
}

static void set(Json& columns, const std::string& name, const Line& line, double factor)
{
    columns["base_" + name] = whole(line.base * factor);
    columns["multi_" + name] = whole(line.step * factor);
}

Json growth::heroColumns(int occupation, const std::string& build, int star, int rare, bool leads)
{
    const Talent& job = occupations[static_cast<std::size_t>(occupation)];
    const Talent& own = builds.at(build);
    const double grown = std::pow(perStar, star - 1) * (1 + 0.04 * (rare - 1));
    const bool magic = occupation == 3;
    Json columns = emptyColumns();
    set(columns, "hp", health, grown * (leads ? leaderHealth : job.health) * own.health);
    set(columns, magic ? "ma" : "pa", attack,
        grown * job.attack * own.attack * (leads ? 1 : helpersAttack));
    set(columns, magic ? "pa" : "ma", attack, grown * 0.2);
    set(columns, "arm", defence, grown * job.armour * own.armour);
    set(columns, "mr", defence, grown * job.resistance * own.resistance);
    columns["base_cs"] = 200 + 100 * star + own.crit;
    columns["base_csb"] = own.critDamage;
    columns["base_tgs"] = 100 + 100 * star;
    columns["base_hit"] = 300 + 100 * star;
    columns["base_avo"] = 100 + 100 * star + own.dodge;
    columns["base_as"] = rest(heroInterval * job.interval * own.interval);
    columns["base_ms"] = whole(6 * job.speed * own.speed);
    return columns;
}

Json growth::monsterColumns(int occupation, int level, Ai ai)
{
    const Talent& job = occupations[static_cast<std::size_t>(occupation)];
    const auto found = ranks.find(ai);
    const Rank rank = found == ranks.end() ? Rank{} : found->second;
    const bool magic = occupation == 3;

    const double guard = fairTeam(defence, level) * 0.6;
    const double lasts =
        company(level) * blowsToFell.at(level) * blow(fairTeam(attack, level), guard);
    const double taken = company(level) * fairTeam(health, level) / bitesToFell.at(level);
    const double bite = attackForBlow(taken, fairTeam(defence, level));

    const double grown = challenge(level);
    Json columns = emptyColumns();
    columns["base_hp"] = whole(lasts * rank.health * job.health * grown);
    columns[magic ? "base_ma" : "base_pa"] =
        std::max(1, whole(bite * rank.attack * job.attack * grown));
    columns["base_arm"] = whole(guard * job.armour);
    columns["base_mr"] = whole(guard * job.resistance);
    columns["base_hit"] = 10 * level;
    columns["base_tgs"] = 10 * level;
    columns["base_as"] = rest(monsterInterval * job.interval * rank.interval);
    columns["base_ms"] = ai == Ai::runs ? 5 : 3.5;
    columns["extra_monster"] = {{"mst_type", ai == Ai::worldBoss ? 5 : static_cast<int>(ai)},
                                {"mst_lv", level},
                                {"mst_destruct", rank.destruct},
                                {"mst_reward_energy", 0},
                                {"mst_reward_cash", 0}};
    return columns;
}

Json growth::petColumns(bool magic, const Json& gifts, int star)
{
    const double grown = std::pow(perStar, star - 1);
    Json columns = emptyColumns();
    set(columns, "hp", health, grown);
    set(columns, magic ? "ma" : "pa", attack, grown * 1.3);
    set(columns, "arm", defence, grown);
    set(columns, "mr", defence, grown);
    columns["base_as"] = rest(1500);
    for (const char* name : {"as", "ms", "hp", "pa", "ma", "arm", "mr"})
        columns[fmt::format("maincard_{}_add", name)] = 0;
    for (const std::string gift : gifts) { // in ten-thousandths
        const double more = 300 + 150 * star;
        columns[fmt::format("maincard_{}_add", gift)] = whole(gift == "as" ? hurry(more) : more);
    }
    return columns;
}

double growth::hurry(double percent)
{
    return percent * heroInterval / (heroInterval - blowLasts);
}

int growth::experience(int level)
{
    return balance::round(60 * std::pow(level, 1.6));
}

double growth::ofSkill(const Json& range, int level)
{
    if (!range.is_array()) return range;
    const double first = range[0], last = range[1];
    const double value = first + (last - first) * (level - 1) / 9;
    const double parts = value >= 10 ? 1 : value >= 1 ? 10 : 100;
    return std::round(value * parts) / parts;
}
