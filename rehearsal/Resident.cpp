/*
 * Runs a player's life on the client's clock: live() takes up quest after quest, while the
 * overrides decide how a fight is done, when he rests and where he practises. When his time or
 * energy is gone, rest() calls leave(), which skips to his next hour, tells of the days that have
 * ended and lets him enter again. Over is thrown after the last evening, or when a splurge can buy
 * no more energy, and so ends everything from any depth of calls.
 */
#include "rehearsal/Resident.hpp"

#include "Arena.pb.h"
#include "engine/Guard.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/Driver.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>

namespace Kind = Consts::ChapterType;
using engine::Clock;

static constexpr int secondsADay = 24 * 60 * 60;

// What takes a player time beside the fights themselves: to get there and to look at what he has
// won, to talk to those who ask for something, and to look after his things.
static constexpr int aroundFight = 20, aroundQuest = 30, aroundTheHouse = 60;

Resident::Resident(Client& client, Habits habits, std::filesystem::path records)
    : Storyline(client),
      habits_(std::move(habits)),
      records_(std::move(records)),
      household_(client)
{
    // Days are counted from the midnight before he began, so that his hours can be added to it.
    engine::Date today = client.clock().today();
    today.hour = today.minute = today.second = 0;
    born_ = Clock::time(today);
}

// --- His days

void Resident::live(int days, const Tell& tell)
{
    days_ = days;
    tell_ = tell;
    if (habits_.pays) household_.payOnce();
    // Taken before enter(), so looking after his things uses up part of the visit.
    came_ = client_.clock().now();
    enter();
    while (true) try {
            // With the story done he only practises, on stages that he may sweep.
            if (isOver()) {
                fight(practiceStage(), true);
            } else {
                playQuest();
                spend(aroundQuest);
            }
        } catch (const Over&) {
            return;
        } catch (const std::exception& error) {
            // An error costs him the rest of this visit, not the days to come. Its text is kept
            // for the next evening, and a later error replaces it.
            trouble_ = error.what();
            try {
                leave();
            } catch (const Over&) {
                return;
            }
        }
}

int Resident::splurge()
{
    splurges_ = true;
    enter();
    try {
        // Over is the usual end here: rest() throws it when he lacks energy and can't eat.
        // Otherwise he stops at the highest level.
        grow(limit::mainLevel);
    } catch (const Over&) {
    }
    return client_.player().info().level();
}

// Looks after his things, which the client learns with the log-in.
void Resident::enter()
{
    const auto logIn = [this] {
        client_.loop().scenes.replace(createFirstScene());
        client_.returnToCity();
    };
    logIn();
    household_.keep();
    kept_ = client_.player().info().level();
    spend(aroundTheHouse);
    logIn();
    save();
}

bool Resident::isTired() const
{
    // With 30 minutes a visit he is tired after 1800 seconds on the clock. A splurge knows no such
    // end.
    return !splurges_ && client_.clock().now() - came_ > habits_.minutes * 60;
}

// Until the next time at which he usually comes.
void Resident::leave()
{
    household_.keep();
    const std::int64_t now = client_.clock().seconds();
    // Born at 0 and now at 165600, which is 22:00 on the second day, he gets 86400 as the last
    // midnight. With the hours 8 and 20 none is later today, so he sleeps 36000 seconds, until
    // 8:00.
    const std::int64_t midnight = now - (now - born_) % secondsADay;
    const auto isLater = [&](int hour) { return midnight + hour * 3600 > now; };
    // Takes the first hour that fits, so the hours have to be in ascending order, and there must
    // be at least one.
    const auto next = std::ranges::find_if(habits_.hours, isLater);
    if (next == habits_.hours.end()) {
        const int today = static_cast<int>((now - born_) / secondsADay) + 1;
        // A visit that runs past midnight finds an hour on the new day, and no evening is told
        // then. The loop makes up for it later, with one evening for each day.
        while (told_ < today) {
            ++told_;
            tell_(evening());
            trouble_.clear();
            // Checked after telling, so the last day is reported too. As told_ is at least 1 here,
            // 0 days would never end.
            if (told_ == days_) throw Over();
        }
        meals_ = 0;
        spend(static_cast<int>(midnight + secondsADay + habits_.hours.front() * 3600 - now));
    } else
        spend(static_cast<int>(midnight + *next * 3600 - now));
    came_ = client_.clock().now();
    enter();
    playElite();
}

// Returns only when he is fresh and has the energy asked for. Each round he eats if he can; else
// he duels with what time is left, goes away and comes back.
void Resident::rest(int energy)
{
    constexpr int mealsADay = 4;
    constexpr int anyPrice = 1000;
    while (isTired() || client_.player().info().energy() < energy) {
        const bool buys = splurges_ || (habits_.pays && meals_ < mealsADay);
        const int before = client_.player().info().cash();
        if (!isTired() && household_.eat(buys ? anyPrice : 0)) {
            // Only a meal that has cost diamonds counts towards the four a day; free food doesn't.
            meals_ += client_.player().info().cash() < before;
            continue;
        }
        if (splurges_) throw Over();
        duel();
        leave();
    }
}

// --- His fights

bool Resident::maySweep(int stage)
{
    // More than a question: without a ticket it tries to buy a packet of 10. The level and the
    // three stars are checked first, so that nothing is bought in vain.
    const server::Player& me = client_.player();
    const auto known = me.sections().find(stage);
    if (me.info().level() < LevelToOpenSystem::PVE_sweep || known == me.sections().end() ||
        known->second.star() < 3)
        return false;
    constexpr int packet = 10;
    const auto tickets = me.items().find(item::sweepTicket);
    return (tickets != me.items().end() && tickets->second > 0) ||
           household_.buy(item::sweepTicket, packet);
}

bool Resident::fight(int stage, bool again)
{
    constexpr int later = 3; // levels, after which there is something to strengthen and to learn
    // If he last looked after his things at level 12, he does so again before the first fight from
    // level 15 on. enter() then moves the mark.
    if (!splurges_ && client_.player().info().level() >= kept_ + later) enter();
    bool won = true;
    if (again && maySweep(stage)) {
        constexpr int seconds = 5;
        spend(seconds);
        sweep(stage);
    } else
        won = Storyline::fight(stage, again);
    save();
    return won;
}

Storyline::Battle Resident::battle(int stage, bool again)
{
    // The stage needs an entry in his record by now, even for a first fight.
    const int stars = client_.player().sections().at(stage).star();
    // A mastered stage isn't played out: 90 seconds and the 20 around it pass, and he is taken to
    // have won with three stars.
    if (again && stars == 3) {
        constexpr int seconds = 90;
        spend(seconds + aroundFight);
        return {.won = true, .stars = stars, .seconds = seconds};
    }
    const bool inHell = app.GameData->sections.get(stage).type == Kind::HELL;
    const LineUp& lineUp = app.GameSession->getFormationData().getNormalFormation();
    Fight fight(
        client_,
        std::make_unique<Stage>(stage, inHell ? Party::ofHell(lineUp) : Party::ofCampaign()),
        ++fights_);
    const bool won = Tactician(fight).play().won;
    const Stage& fought = fight.scene().getStage();
    // Copied before he returns home, since the stage belongs to the battle's scene.
    const Battle result{won, won ? fought.calculateStars() : 0,
                        static_cast<int>(fought.playTime())};
    // Defeats in hell or on elite stages don't count as the story's.
    defeats_ += !won && app.GameData->sections.get(stage).type == Kind::NORMAL;
    returnHome();
    spend(aroundFight);
    return result;
}

// What he has won meanwhile may do; else a level more.
void Resident::takeHeart()
{
    enter();
    // Counts all losses, at whatever stage: after the first he only looks after his things, after
    // the second he also grows from, say, 20 to 21, and so on in turn.
    if (++losses_ % 2 == 0) grow(std::min(client_.player().info().level() + 1, limit::mainLevel));
}

// One of the last few that he can sweep, where the book falls that he lacks.
int Resident::practiceStage() const
{
    constexpr int last = 6;
    const int book = household_.wantedBook();
    std::vector<int> stages;
    for (const auto& [id, progress] : client_.player().sections())
        if (progress.star() == 3 && app.GameData->sections.get(id).type == Kind::NORMAL)
            stages.push_back(id);
    // The highest ids come first, so of nine mastered stages the six highest remain, and the
    // search for the book starts at the highest.
    std::ranges::sort(stages, std::greater());
    stages.resize(std::min<std::size_t>(stages.size(), last));
    const auto hasBook = [book](int stage) {
        return std::ranges::count(app.GameData->sections.get(stage).getDisplayRewards(), book,
                                  &define::Reward::id) > 0;
    };
    const auto best = std::ranges::find_if(stages, hasBook);
    if (best != stages.end()) return *best;
    // If none of them has the book, the highest will do; without a mastered stage the storyline
    // chooses.
    return stages.empty() ? Storyline::practiceStage() : stages.front();
}

// A new one, or the last he has won.
void Resident::playElite()
{
    constexpr int aVisit = 4;
    const server::Player& me = client_.player();
    for (int time = 0; time < aVisit && !isTired(); ++time) {
        int chosen = 0;
        bool isNew = false;
        for (const auto& [id, section] : app.GameData->sections) {
            if (section.type != Kind::ELITE || section.lvRequire > me.info().level() ||
                me.info().level() < LevelToOpenSystem::elite_dungeon)
                continue;
            // An elite stage opens only when its twin has three stars.
            const auto twin = me.sections().find(section.twin_id);
            const auto known = me.sections().find(section.section_id);
            const bool played = known != me.sections().end();
            if (twin == me.sections().end() || twin->second.star() < 3) continue;
            // A limit of 0 means none; with a limit of 3, a stage played three times is passed
            // over.
            if (played && section.timesPerDay && known->second.times() >= section.timesPerDay)
                continue;
            // Each stage that fits replaces the one before, so the last in the table's order
            // remains unless a new one ends the search.
            chosen = section.section_id;
            isNew = !played || !known->second.won();
            if (isNew) break;
        }
        if (!chosen || me.info().energy() < app.GameData->sections.get(chosen).energyRequire)
            return;
        // One that he has already won counts as a repetition and may be swept.
        fight(chosen, !isNew);
    }
}

// With the time that is left when his energy is used up.
void Resident::duel()
{
    constexpr int aVisit = 3;
    for (int time = 0; time < aVisit && !isTired(); ++time) {
        const server::Player& me = client_.player();
        if (me.info().level() < LevelToOpenSystem::arena) return;
        // Ready at 1300 and now at 1000, he waits 300 seconds; zero or less means at once. The
        // wait uses up his visit, but the duel after it still takes place.
        const auto wait = me.arena().ready() - client_.clock().seconds();
        if (wait > 0) spend(static_cast<int>(wait));
        returnHome();
        PublicApi::sendPlayersInfo({});
        // The list of opponents comes by way of the server, so some time has to pass before it is
        // read.
        client_.pass(0.5);
        const arenaPlayer& lobby = app.GameSession->getArenaPlayers();
        app.PvpManager->startFight(lobby.players.front(), lobby.currentPlayer);
        Fight fight(client_, ++fights_);
        fight.play();
        client_.pass(2); // until the server has heard of it
        returnHome();
    }
}

// --- What he leaves behind

void Resident::save()
{
    const int level = client_.player().info().level();
    if (records_.empty()) return;
    std::filesystem::create_directories(records_);
    // A file is written over as long as he stays at its level, so it ends up with his last state
    // there.
    std::ofstream file(records_ / fmt::format("{}.player", level), std::ios::binary);
    client_.player().SerializeToOstream(&file);
}

Resident::Evening Resident::evening() const
{
    const server::Player& me = client_.player();
    Evening now;
    now.day = told_;
    now.isOver = isOver();
    now.level = me.info().level();
    // Counted since he began, not for this day alone.
    now.defeats = defeats_;
    for (const auto& [id, quest] : me.quests())
        now.quests += quest.rewarded() && app.GameData->quests.get(id).type == 1;
    for (const auto& [id, stage] : me.sections())
        now.stages += stage.won() && app.GameData->sections.get(id).type == Kind::NORMAL;
    const Household::Skills skills = household_.skills();
    now.skills = skills.levels;
    now.missing = skills.missing;
    now.books = household_.books();
    now.helpers = household_.helpers();
    now.friends = household_.friends();
    // Stars and clothes are sums over the whole company, so a change in the line-up can lower
    // them.
    for (const int hero : household_.company()) {
        const pb::CardPB& card = household_.hero(hero);
        now.stars += card.star();
        for (const auto& piece : card.card_equip()) now.clothes += piece.level();
    }
    now.coins = me.info().coin();
    now.diamonds = me.info().cash();
    now.trouble = trouble_;
    return now;
}
