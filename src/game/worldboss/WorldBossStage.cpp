#include "game/worldboss/WorldBossStage.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Report.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Random.hpp"
#include "game/player/GameData.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "rules/WorldBoss.hpp"
#include "rules/definitions/Columns.hpp"

#include <utility>

static constexpr double patience = 120; // seconds to find him
static constexpr float trueSize = 1;    // of the boss, twice that of his doubles

WorldBossStage::WorldBossStage(int event) : Stage(worldboss::section), _event(event)
{
    if (_plan.waves.empty()) throw define::Flaw("nobody is at home in the worldboss::section");
}

// The server wants to know the heroes at their best, before the fight and after it.
std::vector<FightCard> WorldBossStage::wellRested() const
{
    std::vector<FightCard> cards = _party.cards;
    for (FightCard& card : cards) card.total_hp = card.current_hp;
    return cards;
}

void WorldBossStage::ask(engine::Then<bool> then)
{
    const auto take = [this, then](const pb::WorldBossStartFightResponse& reply) {
        _start = reply;
        if (const int left = reply.world_boss().close_countdown())
            _closes = engine::loop().clock().seconds() + left;
        // A boss that only a newer game knows can't be met.
        const bool known = agreed(reply) && app.GameData->cards.contains(realBoss());
        if (known) hide();
        then(known);
    };
    PublicApi::WorldBossStart(wellRested(), _event, {engine::forever, take});
}

// The last wave's place is the boss's own. He changes it with anybody's.
void WorldBossStage::hide()
{
    const define::WorldBoss& row = app.GameData->worldBosses.get(_event);
    define::Waves waves = _plan.waves;
    for (std::size_t i = 0; i < waves.size(); ++i) {
        waves[i].monster_id = row.double_id;
        waves[i].delay = static_cast<double>(i + 1) / 60; // or they would all come in one frame
    }
    const int place = Random::between(0, static_cast<int>(waves.size()) - 1);
    waves[static_cast<std::size_t>(place)].monster_id = realBoss();
    setWaves(std::move(waves));
}

void WorldBossStage::enter(BattleScene& scene)
{
    Stage::enter(scene);
    _heroEntry->bar().setVisible(false); // nobody comes for it
}

// The heroes would get lost among fifty as large as he is.
std::shared_ptr<RoleSprite> WorldBossStage::makeMonster(const Wave& wave, int number)
{
    auto monster = Stage::makeMonster(wave, number);
    monster->resize(trueSize / 2);
    return monster;
}

// The first scratch gives him away.
void WorldBossStage::update(double seconds)
{
    Stage::update(seconds);
    if (_found) return;
    for (RoleSprite* const role : scene().roles()) {
        if (role->getRoleData().getRoleID() != realBoss() ||
            role->getCurrentHP() >= role->getBaseHP())
            continue;
        _found = true;
        role->resize(trueSize);
        scene().hud().onBossFound(*role);
    }
}

double WorldBossStage::limit() const
{
    return patience;
}

void WorldBossStage::onMonsterDied(RoleSprite& monster)
{
    const bool boss = monster.getRoleData().getRoleID() == realBoss();
    _beaten = _beaten || boss;
    _exploit += boss ? worldboss::exploitForBoss : worldboss::exploitForDouble;
    scene().hud().setExploit(_start.exploit() + _exploit);
    Stage::onMonsterDied(monster);
}

std::optional<Outcome> WorldBossStage::judge() const
{
    using namespace Consts::BattleResult;
    if (!hasBegun()) return {};
    if (_beaten) return Outcome{WinBossDead, true};
    if (_start.world_boss().boss_hp() <= 0) return Outcome{WinBossDead, false}; // others did it
    if (_closes && engine::loop().clock().seconds() >= *_closes) return Outcome{DrawTimesUp, false};
    return Stage::judge();
}

void WorldBossStage::report(const Outcome& outcome)
{
    scene().pause(true);
    // When the boss has gone home, nothing counts any more.
    if (outcome.code != Consts::BattleResult::DrawTimesUp) {
        PublicApi::WorldBossReport report;
        report.cards = wellRested();
        report.play_second = static_cast<int>(playTime());
        report.exploit = _exploit;
        report.timestamp = _start.timestamp() + report.play_second;
        report.decrease_hp = _exploit >= worldboss::exploitForBoss ? worldboss::exploitForBoss : 0;
        std::vector<int> heroes, monsters;
        for (const FightCard& card : report.cards) heroes.push_back(card.card_type);
        for (const pb::FightRoundRewardPB& wave : _start.rewards())
            monsters.push_back(wave.card_id());
        report.verify =
            signatureOf(_start.timestamp(), report.timestamp, report.play_second,
                        fmt::format("{}&{}", fmt::join(heroes, "|"), fmt::join(monsters, "|")));
        PublicApi::WorldBossEnd(_start, report);
    }
    scene().hud().showWorldBossResult(outcome);
}
