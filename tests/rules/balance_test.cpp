/*
 * Simulates fights in steps of a tenth of a second and holds the outcome against limits for time
 * and remaining health. The level of a section's first monster decides what team fairTeam builds;
 * Fight then lets waves, heroes and foes act in turn, and Outcome says how long it took and what
 * is left. Chance is replaced by a constant factor, so a run with the same definitions gives the
 * same result. Changing a card or a skill can therefore fail a stage here.
 */
#include "engine/Files.hpp"
#include "rules/definitions/StagePlan.hpp"
#include "server/Server.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <set>

// Plays the stages in numbers alone: a fair team of a stage's level trades blows with its waves,
// with average luck and nobody walking around. Good enough to see where the formulas are off.

using namespace testing;

namespace {

const Definitions& definitions()
{
    // Read once, at first use, and kept to the end, so pointers and references into it stay good.
    static const auto shipped = server::readRules(engine::builtResources());
    return *shipped;
}

struct Spell
{
    double damage; // in blows
    int targets;
    double wait, next;
};

struct Fighter
{
    double health, attack, armour, resistance, interval;
    bool magic;
    double next = 0; // when it strikes again
    std::vector<Spell> spells = {};
    int wave = 0;

    // Without defence a blow does the full attack, with equal defence half: 100 against 100 makes
    // 50. More defence lessens a blow but doesn't bring it to zero.
    double blowOn(const Fighter& other) const
    {
        return attack * attack / (attack + (magic ? other.resistance : other.armour));
    }
};

Fighter fighter(const define::Card& card, int level)
{
    const bool magic = card.role_type == 3;
    return {.health = card.base_hp + card.multi_hp * level,
            .attack =
                magic ? card.base_ma + card.multi_ma * level : card.base_pa + card.multi_pa * level,
            .armour = card.base_arm + card.multi_arm * level,
            .resistance = card.base_mr + card.multi_mr * level,
            .interval = 0.7 + card.base_as / 1000, // a blow, and the rest after it
            .magic = magic};
}

// What an own piece of equipment of a slot adds, kept up as a player would.
void wear(Fighter& hero, int type, int role, int level, double share)
{
    // Type 2, role 3 and level 25 make 2000 + 300 + 3 = 2303, strengthened to 17. The last digit
    // stops at 5, from level 40 on.
    const int id = type * 1000 + role * 100 + std::min(1 + level / 10, 5);
    const auto& piece = definitions().equipStrengthens.get(
        define::EquipStrengthen::key(id, static_cast<int>(level * 0.7)));
    for (const auto& [name, worth] : piece.attributes) {
        const double more = worth * share;
        if (name == "base_hp") hero.health += more;
        if (name == "base_pa" || name == "base_ma") hero.attack += more;
        if (name == "base_arm") hero.armour += more;
        if (name == "base_mr") hero.resistance += more;
    }
}

// The main hero and, as they are found, up to four mercenaries: about a star for every fourteen
// levels, one after the other, a skill level for every five, and good clothes on the main hero
// alone.
std::vector<Fighter> fairTeam(int level)
{
    std::vector<Fighter> team;
    // Two at first, three from level 4, five from level 12.
    const std::size_t found = std::clamp(2 + level / 4, 2, 5);
    for (const int type : {1, 1001, 1002, 1024, 1005}) {
        if (team.size() == found) break;
        // Each later one is counted three levels further. At level 20 the first has 1 + 20 / 14 =
        // 2 stars and the fourth 1 + 29 / 14 = 3.
        const auto& card = definitions().cards.get(
            define::Card::id(1 + (level + 3 * static_cast<int>(team.size())) / 14, type));
        Fighter hero = fighter(card, level);
        for (const int slot : {1, 2, 3})
            wear(hero, slot, card.role_type, level, type == 1 ? 1 : 0.4);
        std::vector<std::string> skills = card.auto_skills;
        skills.insert(skills.end(), card.active_skills.begin(), card.active_skills.end());
        for (const auto& id : skills) {
            const auto& skill = definitions().skills.get(id).get(std::clamp(level / 5, 1, 10));
            const auto& first = skill.effects.front();
            // Skills above the team's level and those that don't begin with damage are left out;
            // the others must have a percent. 250 percent are 2.5 blows. First casts come at 3 s,
            // 4 s and so on, so that a hero's spells don't all fall together.
            if (skill.player_level <= level && first.effect_id.ends_with("_damage"))
                hero.spells.push_back({*first.percent / 100, skill.target_num.value_or(1),
                                       skill.cd.value_or(0), 3.0 + hero.spells.size()});
        }
        team.push_back(hero);
    }
    return team;
}

// How far a wave has come.
struct Wave : define::Wave
{
    // Negative until the wave is triggered, then the time its first foe comes.
    double starts = -1;
    int sent = 0;
    // Counts those not yet sent too, so it reaches zero when all have come and died.
    int left = amount;

    bool guards() const { return location.has_value(); } // wait on the road for whoever comes by
};

std::vector<Wave> wavesOf(const define::Section& section)
{
    std::vector<Wave> waves;
    for (const auto& wave : define::Waves::parse(section.enemySetting)) waves.push_back({wave});
    return waves;
}

int levelOf(const define::Section& section)
{
    // The first monster stands for the whole section. There must be a wave, and its card must have
    // a level.
    return *definitions().cards.get(wavesOf(section).front().monster_id).extra_monster->mst_lv;
}

struct Outcome
{
    double seconds;
    double health; // of the team, of what it began with
    bool won;
};

double healthOf(const std::vector<Fighter>& fighters)
{
    double sum = 0;
    // A last blow may take more than was left. The surplus mustn't eat into the health of the
    // others.
    for (const Fighter& one : fighters) sum += std::max(0.0, one.health);
    return sum;
}

class Fight
{
public:
    explicit Fight(const define::Section& section)
        : section_(section),
          waves_(wavesOf(section)),
          team_(fairTeam(levelOf(section)))
    {}

    Outcome play()
    {
        const double whole = healthOf(team_);
        // Who comes may be struck in the same step, and who is struck dead doesn't bite any more,
        // since strike buries the dead before the foes' turn. 600 s without an end count as lost.
        for (; now_ < 600 && healthOf(team_) > 0; now_ += step) {
            send();
            for (Fighter& hero : team_)
                if (hero.health > 0 && !foes_.empty()) strike(hero);
            for (Fighter& foe : foes_) bite(foe);
            if (foes_.empty() && waves_.back().left == 0) break;
        }
        const bool won = healthOf(team_) > 0 && now_ < 600;
        // The siege adds to the time after the win is settled, so one that takes too long shows in
        // seconds and not in won.
        return {now_ + siege(), healthOf(team_) / whole, won};
    }

private:
    static constexpr double step = 0.1;
    static constexpr double walk = 5; // until those who come have met
    static constexpr double luck = 0.92;

    void send()
    {
        for (std::size_t i = 0; i < waves_.size(); ++i) {
            Wave& wave = waves_[i];
            if (wave.starts < 0 && triggered(i)) wave.starts = now_ + wave.delay + walk;
            // More than one can be due in a step. With a delay of 2 s and an interval of 1.5 s, a
            // wave triggered at 0 comes at 7 s, 8.5 s and so on, as walk adds 5 s.
            while (wave.starts >= 0 && wave.sent < wave.amount &&
                   now_ >= wave.starts + wave.sent * wave.interval) {
                ++wave.sent;
                const auto& card = definitions().cards.get(wave.monster_id);
                foes_.push_back(fighter(card, 0));
                foes_.back().next = now_ + 1;
                foes_.back().wave = static_cast<int>(i);
            }
        }
    }

    bool triggered(std::size_t i) const
    {
        if (i == 0) return true;
        const Wave& last = waves_[i - 1];
        // Guards wait until the wave before them is dead, whatever their type says.
        if (waves_[i].guards()) return last.left == 0;
        using Type = define::Wave::Type;
        const bool died = last.left == 0, come = last.sent == last.amount;
        switch (waves_[i].type) {
        case Type::Immediately: return true;
        case Type::PrevEnemiesDied: return died;
        case Type::PrevEnemiesProduced: return come;
        case Type::PrevEnemiesDiedAndProduced: return died || come;
        }
        return false;
    }

    void strike(Fighter& hero)
    {
        for (Spell& spell : hero.spells) {
            if (now_ < spell.next) continue;
            spell.next = now_ + spell.wait;
            for (int i = 0; i < spell.targets && i < static_cast<int>(foes_.size()); ++i)
                foes_[static_cast<std::size_t>(i)].health -=
                    luck * spell.damage * hero.blowOn(foes_[static_cast<std::size_t>(i)]);
            // At once, so that the next spell and the blow don't go to the dead, and front() isn't
            // asked of an empty list.
            bury();
            if (foes_.empty()) return;
        }
        if (now_ < hero.next) return;
        hero.next = now_ + hero.interval;
        foes_.front().health -= luck * hero.blowOn(foes_.front());
        bury();
    }

    void bury()
    {
        std::erase_if(foes_, [this](const Fighter& foe) {
            if (foe.health > 0) return false;
            --waves_[static_cast<std::size_t>(foe.wave)].left;
            return true;
        });
    }

    void bite(Fighter& foe)
    {
        if (now_ < foe.next) return;
        foe.next = now_ + foe.interval;
        for (std::size_t i = 0; i < team_.size(); ++i) {
            // turn_ is shared by all foes and runs on, so bites go round the team. The fallen are
            // passed over, and after one round without anybody the bite is dropped.
            Fighter& hero = team_[turn_++ % team_.size()];
            if (hero.health <= 0) continue;
            hero.health -= luck * foe.blowOn(hero);
            return;
        }
    }

    // Headquarters to be stormed fall by the number of blows, however strong.
    double siege() const
    {
        if (section_.winType != 1) return 0;
        // Two left with intervals of 1 s and 1.25 s strike 1 + 0.8 = 1.8 times a second, so 360
        // points take 200 s. The 0.1 below keeps a fallen team from dividing by zero.
        double blows = 0;
        for (const Fighter& hero : team_)
            if (hero.health > 0) blows += 1 / hero.interval;
        return define::Headquarters::parse(section_.enemyHqInfo).hp / std::max(blows, 0.1);
    }

    const define::Section& section_;
    std::vector<Wave> waves_;
    std::vector<Fighter> team_, foes_;
    double now_ = 0;
    std::size_t turn_ = 0;
};

std::vector<const define::Section*> campaign()
{
    std::vector<const define::Section*> sections;
    for (const auto& [id, section] : definitions().sections)
        if (section.type <= 3 && !section.enemySetting.empty()) sections.push_back(&section);
    return sections;
}

} // namespace

// Bonus stages end with their time and count what was caught until then.
constexpr int bonusStage = 2;

TEST(Balance, AFairTeamWinsEveryStageInTimeAndFeelsIt)
{
    ASSERT_GE(campaign().size(), 60u);
    for (const define::Section* section : campaign()) {
        if (section->drawType == bonusStage) continue;
        const Outcome outcome = Fight(*section).play();
        SCOPED_TRACE(fmt::format("{} at level {}", section->section_id, levelOf(*section)));
        EXPECT_TRUE(outcome.won);
        // Of 300 s the team must use more than 30 and less than 255.
        EXPECT_THAT(outcome.seconds, AllOf(Gt(30), Lt(0.85 * section->playSecond)));
        EXPECT_GT(outcome.health, 0.15);
    }
}

TEST(Balance, NobodyFallsFromAFewBlowsOfABoss)
{
    for (const auto& [id, card] : definitions().cards) {
        if (!card.extra_monster || card.normal_attack.empty()) continue;
        const int level = *card.extra_monster->mst_lv;
        // These are full blows, without the factor for luck that the simulated fights apply.
        for (const Fighter& hero : fairTeam(level))
            EXPECT_GT(hero.health, 7 * fighter(card, 0).blowOn(hero)) << id;
    }
}

// For tuning: how long each stage takes, and how much of the team is left. Run it with
// --gtest_also_run_disabled_tests --gtest_filter=Balance.*Table
TEST(Balance, DISABLED_Table)
{
    for (const define::Section* section : campaign()) {
        const Outcome outcome = Fight(*section).play();
        fmt::print("{:>8} level {:>2} kind {} {:>4.0f} s of {:>3} health {:>3.0f}% {}\n",
                   section->section_id, levelOf(*section), section->drawType, outcome.seconds,
                   section->playSecond, 100 * outcome.health, outcome.won ? "" : "LOST");
    }
}
