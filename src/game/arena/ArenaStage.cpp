/*
 * Runs an arena duel from the request to the report. ask() sends both players and, if the reply
 * makes a fair fight, meet() takes over the server's version of them and lines up the opponents.
 * During the fight update() casts the hero's skills and judge() looks for an outcome, which
 * report() sends with a signature. The stored start reply ties this together: it gives the
 * players, the time limit and the timestamp that the report counts from.
 */
#include "game/arena/ArenaStage.hpp"

#include "game/App.hpp"
#include "game/arena/ArenaRequests.hpp"
#include "game/arena/arenaBattleStart.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Report.hpp"
#include "game/common/Find.hpp"
#include "game/common/PublicApi.hpp"
#include "rules/Api.hpp"

#include <algorithm>

static constexpr int skillSlots = 4;
static constexpr double secondsBetweenCasts = 1;

// Where the opponent's hero and his mercenaries come in.
static constexpr define::Area places[]{{1134, 363, 35, 88},
                                       {1042, 363, 35, 88},
                                       {916, 230, 35, 88},
                                       {1134, 95, 35, 88},
                                       {1042, 95, 35, 88}};

ArenaStage::ArenaStage(arenaPlayerPB opponent, arenaPlayerPB player)
    : PvpStage(ArenaCommon::section_id, Party::ofArena()),
      _opponent(std::move(opponent)),
      _player(std::move(player))
{}

// --- Before the fight

void ArenaStage::ask(engine::Then<bool> then)
{
    const auto take = [this, then](const pb::ArenaStartFightResponse& reply) {
        // Stored before the checks, since meet() and limit() read it. meet() in turn comes before
        // the caller is told, so that the opponents are set when he goes on.
        _start = reply;
        // A fight without an end is none.
        const bool fair = agreed(reply) && reply.playsecond() > 0 && reply.player_size() == 2;
        if (fair) meet();
        then(fair);
    };
    PublicApi::sendArenaBattleStart(_opponent, _player, {engine::forever, take});
}

// The server knows best who they are by now.
void ArenaStage::meet()
{
    // The id decides which record is replaced, so the order of the entries doesn't matter.
    for (const pb::ArenaPlayerPB& one : _start.player())
        (one.player_id() == app.GameSession->getPlayerID() ? _player : _opponent) =
            arenaPlayerPB(one);
    const arenaPlayerPB::Cards line = _opponent.getMianCardAndMercenaryCards();
    std::vector<FightCard> cards;
    if (line.main) cards.push_back(*line.main);
    for (const auto& [role, card] : line.mercenaries) cards.push_back(card);

    const arenaBattleStart& known = app.GameSession->getArenaBattleStart();
    std::vector<CardInfo> heroes;
    // A card for which the session has no hero is left out, and those behind it move up a place.
    for (const FightCard& card : cards)
        if (const CardInfo* const hero = known.getSlaveCard(card.card_type))
            heroes.push_back(*hero);
    face(heroes);
}

void ArenaStage::face(const std::vector<CardInfo>& heroes)
{
    std::vector<Opponent> opponents;
    // The number of opponents so far is the index of the next place: the first hero takes
    // places[0], the fifth places[4]. Later ones are dropped, which keeps the index inside the
    // table.
    for (const CardInfo& hero : heroes)
        if (opponents.size() < std::size(places))
            opponents.push_back({hero, places[opponents.size()]});
    setOpponents(std::move(opponents));
}

// --- The fight

void ArenaStage::enter(BattleScene& scene)
{
    PvpStage::enter(scene);
    // Hidden, not removed: laneGoal() still measures from their positions.
    for (const Headquarters* const entry : {&heroEntry(), &monsterEntry()})
        entry->sprite()->setVisible(false);
}

std::optional<engine::Vec2> ArenaStage::laneGoal() const
{
    // Halfway between the entries, at the height of ours: with x at 100 and 1100 the goal is at
    // 600.
    const engine::Vec2 ours = heroEntry().sprite()->position();
    return engine::Vec2{(ours.x + monsterEntry().sprite()->x()) / 2, ours.y};
}

// Nobody begins with his best blow.
void ArenaStage::startProduceMonster()
{
    PvpStage::startProduceMonster();
    // Each skill counts as just used, so it has to wait out its cooldown before update() can cast
    // it.
    for (int slot = 1; slot <= skillSlots; ++slot)
        if (const auto skill = scene().getHero()->activeSkill(slot))
            skill->setLastUseTime(scene().time());
}

void ArenaStage::update(double seconds)
{
    PvpStage::update(seconds);
    if (!hasBegun() || scene().time() < _nextCast) return;
    // _nextCast starts at 0, so the first try comes as soon as the fight has begun. A try at 12.3
    // sets the next to 13.3, and one try may cast several skills.
    _nextCast = scene().time() + secondsBetweenCasts;
    RoleSprite& hero = *scene().getHero();
    for (int slot = 1; slot <= skillSlots && !hero.isDead(); ++slot)
        if (const auto skill = hero.activeSkill(slot); skill && skill->ready(scene().time()))
            hero.useSkill(slot);
}

// --- The end

namespace {

// What is left of a side.
struct Health
{
    explicit Health(const std::vector<const RoleSprite*>& side)
    {
        for (const RoleSprite* const role : side) {
            // The dead count in full but not in now: two heroes of 1000, one dead and one at 400,
            // give now 400 and full 2000.
            if (!role->isDead()) now += role->getCurrentHP();
            full += role->getBaseHP();
        }
    }
    double share() const { return full > 0 ? now / full : 0; }

    int now = 0;
    int full = 0;
};

} // namespace

std::optional<Outcome> ArenaStage::judge() const
{
    using namespace Consts::PVPBattleResult;
    if (!hasBegun()) return {};
    // Comes before the look at the own side, so if the last heroes of both fall together, the
    // player wins.
    if (isCleared()) return Outcome{WinEnemyDead, true};
    const Health mine(ours());
    if (mine.now == 0) return Outcome{LoseAllMyRolesDead, false};
    if (timeLeft() > 0) return {};
    return mine.share() > Health(theirs()).share() ? Outcome{WinTimeUp, true}
                                                   : Outcome{LoseTimeUp, false};
}

// The player's record as the server had it, with what the fight has left of his heroes. Gives what
// they can take by the arena's own measure, which knows neither clothes nor pets.
static int addPlayer(pb::ArenaEndFightRequest& report, arenaPlayerPB& player,
                     const std::vector<const RoleSprite*>& side)
{
    pb::ArenaPlayerPB& entry = *report.add_player();
    PublicApi::setArenaBattleReqPlayer(entry, player);
    const auto [main, mercenaries] = player.getArenaPlayerTotalHP();
    for (pb::FightCardPB& card : *entry.mutable_join_cards()) {
        // Mercenaries are found by star and type. A card without an entry counts as the main hero.
        const double* const mercenary =
            findIn(player.mercenarysHP, define::Card::id(card.star(), card.card_type()));
        card.set_total_hp(static_cast<int>(mercenary ? *mercenary : main));
        for (const RoleSprite* const role : side)
            if (role->getRoleData().getCardType() == card.card_type()) {
                card.set_current_hp(role->isDead() ? 0 : role->getCurrentHP());
                card.set_is_dead(role->isDead());
            }
    }
    return static_cast<int>(main + mercenaries);
}

pb::ArenaEndFightRequest ArenaStage::makeReport(bool won)
{
    auto report = app.Proto->buildRequest(api::ArenaEndFight);
    // The player must be added before the opponent, because the signature takes player(0) for him.
    report.set_total_hp(addPlayer(report, _player, ours()));
    report.set_current_hp(Health(ours()).now);
    report.set_enemy_total_hp(addPlayer(report, _opponent, theirs()));
    report.set_enemy_current_hp(Health(theirs()).now);
    // Cut to whole seconds: 62.9 becomes 62, and a start at 1000 gives the timestamp 1062. The
    // signature reads these values back from the report, so it has to come after them.
    report.set_play_second(static_cast<int>(playTime()));
    report.set_win_flag(won);
    report.set_timestamp(_start.timestamp() + report.play_second());
    report.set_verify(
        signatureOf(_start.timestamp(), report.timestamp(), report.play_second(),
                    fmt::format("{}&{}", companyOf(report.player(0)), report.win_flag())));
    return report;
}

void ArenaStage::keepReport()
{
    // Written as lost, however the fight stands at this moment.
    keep(api::ArenaEndFight, makeReport(false));
}

void ArenaStage::report(const Outcome& outcome)
{
    const auto show = [this, outcome](const pb::ArenaEndFightResponse& reply) {
        if (!agreed(reply)) return scene().leaveWhenRead();
        scene().pause(true);
        scene().hud().showArenaResult(outcome.won, reply);
    };
    PublicApi::sendArenaEndFight(makeReport(outcome.won), outcome.won, {&scene(), show});
}
