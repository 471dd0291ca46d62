/*
 * Carries one fight for the tower's ladder from the server's leave to begin to the report of its
 * end. startTowerFight builds the stage from the records of both players; ask sends them and keeps
 * the reply, whose time stamp the report needs later. During the fight judge looks at the two
 * headquarters and the clock. Its outcome is turned into a message by makeReport, and report sends
 * that and passes it with the reply to the HUD.
 */
#include "game/tower/TowerStage.hpp"

#include "game/App.hpp"
#include "game/arena/PvpManager.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/RecordedParty.hpp"
#include "game/battle/Report.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/common/PublicApi.hpp"
#include "game/tower/TowerRequests.hpp"
#include "rules/Api.hpp"

#include <utility>

// The attacker is read for the base class and then moved into his member. That works because a
// base class is initialised before the members.
TowerStage::TowerStage(pb::HeavenRushTowerPlayerPB attacker, pb::HeavenRushTowerPlayerPB defender)
    : PvpStage(HeavenRushTowerCommon::section_id, partyOf(attacker)),
      _attacker(withoutNoPet(std::move(attacker))),
      _defender(withoutNoPet(std::move(defender)))
{
    // This has to use the member: the parameter has been moved from by now.
    setOpponents(near(_plan.enemy.location, troupeOf(_defender)));
}

void PvpManager::startTowerFight(const pb::HeavenRushTowerPlayerPB& player,
                                 const pb::HeavenRushTowerPlayerPB& opponent,
                                 engine::Then<bool> then)
{
    app.GameSession->setStagePlayMode(Consts::StagePlayStyle::PVP);
    // The maker holds references to both players, so it has to run while they still exist. The
    // stage itself takes copies.
    startBattle([&] { return std::make_unique<TowerStage>(player, opponent); }, std::move(then));
}

void TowerStage::ask(engine::Then<bool> then)
{
    auto request = app.Proto->buildRequest(api::HeavenRushTowerStartFight);
    request.set_section_id(section().getID());
    *request.mutable_attacker() = _attacker;
    *request.mutable_defender() = _defender;
    const auto take = [this, then](const pb::HeavenRushTowerStartFightResponse& reply) {
        // The whole reply is kept, because makeReport counts the end of the fight from its time
        // stamp.
        _start = reply;
        then(agreed(reply) && reply.limit_time() > 0); // a fight without an end is none
    };
    app.Proto->send(api::HeavenRushTowerStartFight, request, {engine::forever, take});
}

void TowerStage::enter(BattleScene& scene)
{
    PvpStage::enter(scene);
    _heroEntry->sprite()->setVisible(true);
    app.GameSession->setNextSectionId(section().getID()); // where every way out leads
}

Headquarters* TowerStage::stronghold(const RoleSprite& building) const
{
    // The comparison is by address, so it matches this one sprite and no other building that looks
    // like it. The base class answers for the rest.
    return &building == _heroEntry->sprite().get() ? _heroEntry.get()
                                                   : PvpStage::stronghold(building);
}

// Decided by the headquarters alone, not by who falls.
std::optional<Outcome> TowerStage::judge() const
{
    if (!hasBegun()) return {};
    // The order settles the ties. If both headquarters have fallen by the same check, the player
    // wins; and if one has fallen when the time is up, that counts and not the draw.
    if (monsterEntry().fallen())
        return Outcome{Consts::PVPBattleResult::WinDefenderHQDestroyed, true};
    if (heroEntry().fallen())
        return Outcome{Consts::PVPBattleResult::LoseAttackerHQDestroyed, false};
    if (timeLeft() <= 0) return Outcome{Consts::BattleResult::DrawTimesUp, false};
    return {};
}

pb::HeavenRushTowerEndFightRequest TowerStage::makeReport(const Outcome& outcome) const
{
    using Report = pb::HeavenRushTowerEndFightRequest;
    auto report = app.Proto->buildRequest(api::HeavenRushTowerEndFight);
    *report.mutable_attacker() = _attacker;
    *report.mutable_defender() = _defender;
    // won is false for a draw and a defeat alike, so the code has to tell them apart. Whatever is
    // neither won nor out of time is reported as lost.
    report.set_battle_result(outcome.won ? Report::BATTLE_RESULT_TYPE_WIN
                             : outcome.code == Consts::BattleResult::DrawTimesUp
                                 ? Report::BATTLE_RESULT_TYPE_DRAW
                                 : Report::BATTLE_RESULT_TYPE_LOSE);
    // Fractions are cut off, and the end is counted from the server's start and not from the
    // device's clock: 83.7 seconds after a start at 1000 give 83 and 1083.
    report.set_play_second(static_cast<int>(playTime()));
    report.set_timestamp(_start.timestamp() + report.play_second());
    // The signature is made from both time stamps, the play time and the attacker's company, so it
    // has to come after they are set. A later change to one of them would no longer match it.
    report.set_verify(signatureOf(_start.timestamp(), report.timestamp(), report.play_second(),
                                  companyOf(_attacker)));
    return report;
}

void TowerStage::keepReport()
{
    // The kept report is built like the sent one, signature included, but from an empty outcome
    // and not from a judged one.
    keep(api::HeavenRushTowerEndFight, makeReport({}));
}

void TowerStage::report(const Outcome& outcome)
{
    const auto report = makeReport(outcome);
    const auto show = [this, report](const pb::HeavenRushTowerEndFightResponse& reply) {
        // Without the server's agreement there is no result to show, so the scene is left instead.
        if (!agreed(reply)) return scene().leaveWhenRead();
        scene().pause(true);
        scene().hud().showTowerResult(report, reply);
    };
    // The callback is tied to the scene but uses this stage, so the stage has to last as long as
    // the scene does.
    PublicApi::sendTowerEndFight(report, {&scene(), show});
}
