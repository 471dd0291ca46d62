/*
 * Makes the waves of enemies that a stage sends, either from a written plan, as an endless row or
 * as a crowd of doubles around one boss. waveOf reads one line of a plan and roleOf turns its
 * letter into a member of the cast; all three ways find their monsters through monsterNamed.
 * beginOnTheWay is a later step over finished waves and fills in only the places that a plan left
 * open.
 */
#include "Waves.hpp"

#include <algorithm>
#include <cmath>
#include <map>
#include <regex>
#include <stdexcept>

int monsterNamed(Content& content, const std::string& name, int level, Ai ai)
{
    const Json& roster = content.source("roster");
    // Groups are searched in this order and the first match wins. The level is capped because role
    // ids only reach 59, and captains and bosses may stand above their stage.
    for (const char* group : {"monsters", "bosses", "worldBosses", "bonuses"})
        for (const Json& monster : roster[group])
            if (monster["name"] == name)
                return monsterAt(content, monster["id"], std::min(level, 59), ai);
    throw std::runtime_error("roster.json: no monster called " + name);
}

// The role that a letter of a plan stands for. Guards pounce, others walk; runaways only run.
static int roleOf(Content& content, char letter, bool guard, const Cast& cast)
{
    if (letter == '!') return monsterNamed(content, cast.boss, cast.bossLevel, Ai::bigBoss);
    if (letter == 'k')
        return monsterNamed(content, cast.captain, cast.level + 1,
                            guard ? Ai::bossHunts : Ai::bossWalks);
    // Letters wrap around the foes: with two of them "c" is the first again. The cast needs at
    // least one foe for this.
    const std::string& name =
        cast.foes.at(static_cast<std::size_t>(letter - 'a') % cast.foes.size());
    const Json& runaways = content.source("roster")["bonuses"];
    const bool runs = std::any_of(runaways.begin(), runaways.end(),
                                  [&](const Json& one) { return one["name"] == name; });
    return monsterNamed(content, name, cast.level, runs ? Ai::runs : guard ? Ai::hunts : Ai::walks);
}

static define::Wave waveOf(Content& content, const std::string& text, const Battlefield& field,
                           const Cast& cast)
{
    static const std::regex form(
        R"((start|died|come|either)(?:\+([\d.]+))? (\d+)([abcdk!])(?:/([\d.]+))?(?: @(\d)(?:([:>])([\d.]+))?)?)");
    using Type = define::Wave::Type;
    static const std::map<std::string, Type> starts = {
        {"start", Type::Immediately},
        {"died", Type::PrevEnemiesDied},
        {"come", Type::PrevEnemiesProduced},
        {"either", Type::PrevEnemiesDiedAndProduced}};
    std::smatch part;
    if (!std::regex_match(text, part, form))
        throw std::runtime_error("waves.json: not a wave: " + text);

    const auto number = [&](std::size_t i, double absent) {
        return part[i].matched ? std::stod(part[i]) : absent;
    };
    const char who = part.str(4)[0];
    const bool many = who != 'k' && who != '!';
    define::Wave wave;
    wave.type = starts.at(part[1]);
    wave.delay = number(2, 0);
    wave.monster_id = roleOf(content, who, part[7] == ":", cast);
    // The crowd scales common foes only: 5 at a crowd of 1.5 become 8, while captain and boss keep
    // the written count.
    wave.amount = static_cast<int>(std::lround(number(3, 1) * (many ? cast.crowd : 1)));
    wave.interval = number(5, 0);
    wave.enemyLineIndex = static_cast<int>(number(6, 1));
    // Both marks set a place on the road, but only ":" makes guards. Without a mark the location
    // stays empty, which is what beginOnTheWay looks for.
    if (part[7].matched) {
        wave.location = Battlefield::around(field.onRoad(wave.enemyLineIndex, number(8, 0)),
                                            5 * Battlefield::tile, 3 * Battlefield::tile);
        wave.enemyLinePos = field.cornerAfter(wave.enemyLineIndex, number(8, 0));
    }
    return wave;
}

define::Waves wavesOf(Content& content, const std::string& plan, const Battlefield& field,
                      const Cast& cast)
{
    const Json& plans = content.source("waves");
    if (!plans.contains(plan)) throw std::runtime_error("waves.json: no plan called " + plan);
    define::Waves waves;
    for (const Json& text : plans[plan]) waves.push_back(waveOf(content, text, field, cast));
    return waves;
}

void beginOnTheWay(define::Waves& waves, const Battlefield& field, double part)
{
    for (define::Wave& wave : waves) {
        if (wave.location) continue;
        wave.location = Battlefield::around(field.onRoad(wave.enemyLineIndex, part));
        wave.enemyLinePos = field.cornerAfter(wave.enemyLineIndex, part);
    }
}

define::Waves endlessWaves(Content& content, const Battlefield&, const Cast& cast,
                           const std::vector<std::string>& bosses)
{
    constexpr int lasting = 300;
    define::Waves waves;
    for (int i = 0; i < lasting; ++i) {
        // Whole tens count, so wave index 23 is 10 levels above the start. Every tenth wave is a
        // boss, taken from the list in turn; the others grow from 4 foes to 14, reached at index
        // 100.
        const int level = std::min(cast.level + i / 10 * 5, 59);
        const std::size_t turn = static_cast<std::size_t>(i);
        define::Wave wave;
        if (i > 0) wave.type = define::Wave::Type::PrevEnemiesDiedAndProduced;
        wave.delay = i == 0 ? 1 : 4;
        wave.enemyLineIndex = 1 + i % 3;
        if (i % 10 == 9) {
            wave.monster_id =
                monsterNamed(content, bosses[turn / 10 % bosses.size()], level, Ai::bigBoss);
        } else {
            wave.monster_id =
                monsterNamed(content, cast.foes[turn % cast.foes.size()], level, Ai::walks);
            wave.amount = std::min(4 + i / 10, 14);
            wave.interval = 0.8;
        }
        waves.push_back(wave);
    }
    return waves;
}

define::Waves doublesOf(Content& content, const std::string& boss, int level)
{
    constexpr int doubles = 49;
    define::Waves waves;
    // The last one, at index 49, is the boss itself; the 49 before it are hunters with its name
    // and level.
    for (int i = 0; i <= doubles; ++i) {
        define::Wave wave;
        wave.monster_id =
            monsterNamed(content, boss, level, i == doubles ? Ai::worldBoss : Ai::hunts);
        // Steps that share no factor with the counts reach every column and row in turn.
        const Place place = {(12 + i * 37 % 50 * 1.6) * Battlefield::tile,
                             (4.0 + i * 7 % 11 * 2) * Battlefield::tile};
        // Index 3 stands at x = 12 + 11 * 1.6 = 29.6 tiles and y = 4 + 10 * 2 = 24 tiles.
        wave.location = Battlefield::around(place);
        waves.push_back(wave);
    }
    return waves;
}
