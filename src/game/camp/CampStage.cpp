/*
 * Plays the camps' battle, in which one side storms a gate and a tower and the other repairs them.
 * startCampFight makes the stage from the prepared camp; ask fetches the opponents into _start,
 * meet sorts them into _groups, and enter puts up the buildings. From then on is_attacker in
 * _start decides which side the player is on, and so who may hit what and where the way is open.
 * Fallen opponents are followed by another group until judge finds an end, and report sends the
 * result with the buildings' remaining strength.
 */
#include "game/camp/CampStage.hpp"

#include "game/App.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Report.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/battle/RecordedParty.hpp"
#include "game/common/PublicApi.hpp"
#include "game/role/NeutralSprite.hpp"
#include "rules/Api.hpp"

#include <algorithm>
#include <utility>

static constexpr int opponentsWanted = 10;
// A hero runs ahead of his mercenaries, so that whoever is fast meets them one by one.
static constexpr double betweenComrades = 8; // seconds
// The roles of the two buildings, and where they stand.
static constexpr int towerRole = 12996;
static constexpr int gateRole = 12997;
static constexpr define::Area towerPlace{2400, 300, 20, 20};
static constexpr define::Area gatePlace{1334, 200, 20, 20};

CampStage::CampStage(const pb::HeavenGateFightPrepareResponse& camp)
    : PvpStage(HeavenGateCommon::section_id, partyOf(camp.player_info())),
      _camp(camp)
{}

void PvpManager::startCampFight(const pb::HeavenGateFightPrepareResponse& camp,
                                engine::Then<bool> then)
{
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::PVP);
    startBattle([&] { return std::make_unique<CampStage>(camp); }, std::move(then));
}

// --- Before the fight

void CampStage::ask(engine::Then<bool> then)
{
    auto request = app.Proto->buildRequest(api::HeavenGateStartFight);
    request.set_section_id(section().getID());
    *request.mutable_player_info() = withoutNoPet(_camp.player_info());
    request.set_how_many(opponentsWanted);
    const auto take = [this, then](const pb::HeavenGateStartFightResponse& reply) {
        // Kept before meet, which reads the side and the opponents from _start. A refused answer
        // adds no groups, so `then` gets false.
        _start = reply;
        if (agreed(reply)) meet();
        then(!_groups.empty() && reply.limit_time() > 0); // a fight without an end is none
    };
    app.Proto->send(api::HeavenGateStartFight, request, {engine::forever, take});
}

// Attackers come from the left. Who defends the tower stands before it.
void CampStage::meet()
{
    constexpr float before = 240;
    // The swap comes first, since heroBirth and the places of the groups below are taken from the
    // swapped plan.
    if (!_start.is_attacker()) std::swap(_plan.hero.location, _plan.enemy.location);
    _plan.heroBirth = _plan.hero.location;
    if (!_start.is_attacker()) _plan.heroBirth.x -= before;
    for (const pb::HeavenGatePlayerPB& player : _start.opponent_list_info()) {
        Opponents group = near(_plan.enemy.location, troupeOf(player));
        // Three comrades get delays of 0, 8 and 16 seconds.
        for (std::size_t i = 0; i < group.size(); ++i)
            group[i].delay = betweenComrades * static_cast<double>(i);
        if (!group.empty()) _groups.push_back(std::move(group));
    }
    if (!_groups.empty()) setOpponents(_groups.front());
}

std::set<int> CampStage::models() const
{
    std::set<int> models = PvpStage::models();
    for (const int role : {towerRole, gateRole})
        models.insert(RoleData::modelOf(app.GameData->cards.get(role)));
    // Only the first group was given to setOpponents, so the models of those who come later are
    // added here.
    for (const Opponents& group : _groups)
        for (const Opponent& one : group) models.insert(RoleData::modelOf(one.card.define));
    return models;
}

// --- Gate and tower

void CampStage::enter(BattleScene& scene)
{
    PvpStage::enter(scene);
    // The gate and the tower stand in for the two headquarters of the base class.
    for (const Headquarters* const entry : {&heroEntry(), &monsterEntry()})
        entry->sprite()->setVisible(false);
    _gate = build(gateRole, gatePlace, _camp.gate_current_blood(), _camp.gate_total_blood());
    _tower = build(towerRole, towerPlace, _camp.tower_current_blood(), _camp.tower_total_blood());
    app.GameSession->setNextSectionId(section().getID()); // where every way out leads
}

std::unique_ptr<Headquarters> CampStage::build(int role, define::Area where, int hp, int full)
{
    define::Headquarters plan;
    plan.location = where;
    plan.hp = full;
    auto building = std::make_unique<Headquarters>(
        plan, engine::make<NeutralSprite>(
                  scene(), RoleData(CardInfo::newByMonster(app.GameData->cards.get(role))),
                  Consts::AIType::HeroHQ));
    // The full strength went into the plan; what is left is set afterwards, such as 3000 of 5000.
    building->setHp(hp);
    scene().join(building->sprite());
    return building;
}

Headquarters* CampStage::at(const RoleSprite& building) const
{
    // Compared by identity: null for any other role, and also before enter has built the two.
    for (const auto& one : {_gate.get(), _tower.get()})
        if (one && one->sprite().get() == &building) return one;
    return nullptr;
}

bool CampStage::attacks(const RoleSprite& role) const
{
    // Opponents are Monsters. If the player attacks, a Monster gives true != true, so false, and a
    // hero gives true; if he defends, it is the other way round.
    return (role.getRoleType() == Consts::RoleType::Monster) != _start.is_attacker();
}

// Attackers leave a ruin alone, and defenders what is whole.
bool CampStage::areEnemies(const RoleSprite& one, const RoleSprite& other) const
{
    const Headquarters* const building = at(other);
    if (!building) return PvpStage::areEnemies(one, other);
    if (one.isBuilding()) return false;
    // With 3000 of 5000 left, a building is a target for both sides; at 5000 for attackers alone,
    // and once fallen for defenders alone.
    return attacks(one) ? !building->fallen() : building->hp() < building->maxHp();
}

bool CampStage::hitBuilding(RoleSprite& building, RoleSprite& attacker, int damage)
{
    if (attacker.getRoleType() != Consts::RoleType::Monster) _damage += damage; // repairs, too
    // A hit of 200 is lose(200) from an attacker and lose(-200) from a defender.
    if (Headquarters* const hit = at(building)) hit->lose(attacks(attacker) ? damage : -damage);
    return building.isBuilding();
}

// --- The fight

// All meet at the gate. Behind its ruin lies the tower.
std::optional<engine::Vec2> CampStage::laneGoal() const
{
    const bool through = !_start.is_attacker() && _gate->fallen();
    return (through ? _tower : _gate)->sprite()->position();
}

// While the gate holds, nobody walks through it.
bool CampStage::isOpen(engine::Vec2 place) const
{
    // An attacking player gets past gatePlace.x once the gate has less than half its strength: of
    // 5000, 2500 still bars the way and 2499 opens it. For a defending player every place is open.
    return !_start.is_attacker() || place.x < gatePlace.x || _gate->hp() * 2 < _gate->maxHp();
}

// When the last opponent has fallen, the first one is back on his feet, and keeps coming.
void CampStage::onMonsterDied(RoleSprite& monster)
{
    PvpStage::onMonsterDied(monster);
    if (getActiveMonsters() > 0) return;
    // With three groups and _next at 2 this calls the third and leaves _next at 3; from then on
    // each call brings the first group again.
    call(_groups[_next < _groups.size() ? _next++ : 0]);
}

std::optional<Outcome> CampStage::judge() const
{
    using namespace Consts::PVPBattleResult;
    if (!hasBegun()) return {};
    // Asked before the time, so if both happen at once the fight is lost. Holding out until the
    // time is up wins, whatever is left of the buildings.
    if (std::ranges::all_of(ours(), &RoleSprite::isDead)) return Outcome{LoseAllMyRolesDead, false};
    if (timeLeft() <= 0) return Outcome{WinTimeUp, true};
    return {};
}

pb::HeavenGateEndFightRequest CampStage::makeReport(bool won) const
{
    auto report = app.Proto->buildRequest(api::HeavenGateEndFight);
    *report.mutable_player_info() = withoutNoPet(_camp.player_info());
    report.mutable_player_info()->set_damage(_damage);
    report.set_gate_current_hp(_gate->hp());
    report.set_tower_current_hp(_tower->hp());
    report.set_battle_result(won);
    // Whole seconds: 61.9 become 61, and the timestamp is that of the start plus 61. The signature
    // is made from both, so they must be set before it.
    report.set_play_second(static_cast<int>(playTime()));
    report.set_timestamp(_start.timestamp() + report.play_second());
    report.set_verify(signatureOf(_start.timestamp(), report.timestamp(), report.play_second(),
                                  companyOf(report.player_info())));
    return report;
}

void CampStage::keepReport()
{
    // There is no outcome yet, so the fight is put down as lost, with the damage and the
    // buildings' strength so far.
    keep(api::HeavenGateEndFight, makeReport(false));
}

void CampStage::report(const Outcome& outcome)
{
    // The camp's screen shows how it ended.
    const auto leave = [this](const pb::HeavenGateEndFightResponse& reply) {
        agreed(reply) ? scene().leave() : scene().leaveWhenRead();
    };
    app.Proto->send(api::HeavenGateEndFight, makeReport(outcome.won), {&scene(), leave});
}
