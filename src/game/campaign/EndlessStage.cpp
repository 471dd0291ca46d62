/*
 * Runs a fight in which the fallen come back after a countdown and the result is the number of
 * waves cleared. ask() keeps the server's answer, whose timestamp later signs the report. update()
 * counts the revivals down and stores a report after each newly cleared wave, while report() sends
 * the last one; both get theirs from makeReport().
 */
#include "game/campaign/EndlessStage.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Report.hpp"
#include "game/campaign/FightRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Sounds.hpp"
#include "rules/Api.hpp"

#include <algorithm>
#include <cmath>

// The more stars, the sooner.
static double revivalTime(const RoleSprite& fallen)
{
    // Three stars wait 12 seconds. Stars below 1 count as 1, and those above 6 as 6.
    static constexpr double seconds[]{20, 15, 12, 10, 8, 5};
    const int star = fallen.getRoleData().row->star;
    return seconds[std::clamp(star, 1, 6) - 1];
}

void EndlessStage::ask(engine::Then<bool> then)
{
    const auto take = [this, then](const pb::HeavenEndlessStartFightResponse& reply) {
        _start = reply;
        then(agreed(reply));
    };
    PublicApi::Send_HeavenEndlessStartFight(_party, {engine::forever, take});
}

void EndlessStage::update(double seconds)
{
    Stage::update(seconds);
    // Without an agreed start there is no timestamp to sign with. The comparison with the waves
    // already kept stores each wave's report once, not at every update.
    if (agreed(_start) && clearedWaves() > _kept_waves) keepReport(); // whatever comes next
    for (int place = 0; place < static_cast<int>(_revivals.size()); ++place) {
        RoleSprite* const role = place ? scene().getServant(place) : scene().getHero();
        auto& left = _revivals[static_cast<std::size_t>(place)];
        if (!role || !role->isDead()) continue;
        // The first update after a death starts from the full time, later ones go on from what is
        // left.
        left = left.value_or(revivalTime(*role)) - seconds;
        scene().hud().showRevival(place, std::max(0, static_cast<int>(std::ceil(*left))));
        if (*left > 0 || !role->isGone()) continue; // who still falls can't stand up
        // Emptied, so that the next death starts a full countdown again.
        left.reset();
        scene().revive(*role);
    }
}

void EndlessStage::reviveFallen()
{
    // Zero, not empty: the next update takes it below zero and revives, where an empty one would
    // start the full time.
    for (auto& left : _revivals)
        if (left) left = 0;
}

// However it ends, the waves that were stood count as a success.
std::optional<Outcome> EndlessStage::judge() const
{
    using namespace Consts::BattleResult;
    if (_heroEntry->fallen()) return Outcome{LoseMyHpZero, true};
    if (isCleared()) return Outcome{WinMonsterAllDead, true};
    return {};
}

// The waves that were stood count, though nobody watches any more.
void EndlessStage::leftAlone()
{
    if (_reported) return Stage::leftAlone();
    scene().pause(true);
    report({});
}

pb::HeavenEndlessEndFightRequest EndlessStage::makeReport() const
{
    auto report = app.Proto->buildRequest(api::HeavenEndlessEndFight);
    describe(*this, report);
    report.set_win_flag(1);
    report.set_waves(clearedWaves());
    // Signed last, because the signature is made from fields of the report itself.
    report.set_verify(signatureOf(_start.timestamp(), report.timestamp(), report.play_second(),
                                  fmt::format("{}&1&{}", companyOf(report), report.waves())));
    return report;
}

void EndlessStage::keepReport()
{
    _kept_waves = clearedWaves();
    keep(api::HeavenEndlessEndFight, makeReport());
}

void EndlessStage::report(const Outcome&)
{
    _reported = true;
    const auto show = [this](const pb::HeavenEndlessEndFightResponse& reply) {
        if (!agreed(reply)) return scene().leaveWhenRead();
        scene().pause(true);
        playMusic("audio/battle_pve_shengli.mp3", false);
        scene().hud().showMoonResult(clearedWaves(), reply.heavenendlessitem().current_rank());
    };
    PublicApi::Send_HeavenEndlessEndFight(makeReport(), {&scene(), show});
}
