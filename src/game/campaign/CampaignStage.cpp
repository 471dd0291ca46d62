/*
 * Ties a fight in the campaign or in hell to the server. ask keeps the reply in _start and lays
 * out one loot entry for each planned wave. During the fight, cardOf takes the values of a boss
 * from that reply, and onMonsterDied copies the rewards of killed enemies into the loot. At the
 * end makeReport joins loot, outcome, stars and signature; report sends this and shows the result,
 * while keepReport stores it as a loss.
 */
#include "game/campaign/CampaignStage.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Report.hpp"
#include "game/campaign/FightRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Sounds.hpp"
#include "rules/Api.hpp"

void CampaignStage::ask(engine::Then<bool> then)
{
    const auto take = [this, then](const pb::StartFightResponse& reply) {
        _start = reply;
        // Each wave gets its entry now, even if nothing will fall in it, since onMonsterDied finds
        // entries by wave number and the signature lists the ids of all of them. A second call of
        // ask would append the waves again.
        for (const Wave& wave : _plan.waves) {
            _loot.emplace_back().set_card_id(wave.monster_id);
            _loot.back().set_count(wave.amount);
        }
        then(agreed(reply));
    };
    PublicApi::sendStartFight(_section.getID(), _party, {engine::forever, take});
}

std::string CampaignStage::music() const
{
    return inHell() ? "audio/battle_gudai_zhanchang3.mp3" : Stage::music();
}

// --- During the fight

// The server may send a boss of its own making.
CardInfo CampaignStage::cardOf(const Wave& wave) const
{
    CardInfo card = Stage::cardOf(wave);
    const pb::CardPB& boss = _start.boss();
    // Only a wave whose monster has the boss's id, made from star and type, gets the server's
    // values. Other waves keep the card that Stage gives them.
    if (define::Card::id(boss.star(), boss.card_type()) == wave.monster_id)
        card.updateAttributes(boss.card_attributes());
    return card;
}

// A monster that falls leaves its loot. One that gets through takes it along.
void CampaignStage::onMonsterDied(RoleSprite& monster)
{
    // Wave and index count from 1, the lists of the server from 0: the first monster of wave 2
    // looks in rewards(1) for the enemy with index 0. A wave outside the server's list leaves
    // nothing.
    const auto [number, index] = monster.wave();
    if (monster.getCurrentHP() <= 0 && number >= 1 && number <= _start.rewards_size())
        for (const pb::EnemyRewardPB& enemy : _start.rewards(number - 1).enemy_rewards())
            if (enemy.index() == index - 1)
                *_loot[static_cast<std::size_t>(number - 1)].add_enemy_rewards() = enemy;
    Stage::onMonsterDied(monster);
}

// --- The end

pb::EndFightRequest CampaignStage::makeReport(bool won) const
{
    pb::EndFightRequest report = app.Proto->buildRequest(api::EndFight);
    describe(*this, report);
    report.set_win_flag(won);
    report.set_star(won ? calculateStars() : 0);
    std::vector<int> waves;
    for (const pb::FightRoundRewardPB& wave : _loot) {
        *report.add_rewards() = wave;
        waves.push_back(wave.card_id());
    }
    // Has to come last, because it signs what the report already holds: timestamp, play second,
    // win flag and stars. A field changed afterwards would no longer match. The ids of the waves
    // go in by order of the plan, joined as in 101|102|103.
    report.set_verify(
        signatureOf(_start.timestamp(), report.timestamp(), report.play_second(),
                    fmt::format("{}&{}&{}&{}", companyOf(report), fmt::join(waves, "|"),
                                report.win_flag(), report.star())));
    return report;
}

void CampaignStage::keepReport()
{
    keep(api::EndFight, makeReport(false));
}

void CampaignStage::report(const Outcome& outcome)
{
    const pb::EndFightRequest report = makeReport(outcome.won);
    // Demands are looked up only where stars are shown, so a road through hell never lists any.
    const std::vector<StarRule> missed = showsStars() ? missedStars() : std::vector<StarRule>();
    const std::string lacking = missed.empty() ? "" : starDemands(_section, missed);
    const auto show = [this, report, lacking](const pb::EndFightResponse& reply) {
        if (agreed(reply))
            showResult(report, reply, lacking);
        else
            scene().leaveWhenRead();
    };
    PublicApi::sendEndFight(report, {&scene(), show});
}

void CampaignStage::showResult(const pb::EndFightRequest& report, const pb::EndFightResponse& reply,
                               const std::string& lacking)
{
    const FightResult result{.won = report.win_flag() == 1,
                             .stars = report.star(),
                             .lacking = lacking,
                             .cards = fighters(),
                             .reply = std::make_shared<pb::EndFightResponse>(reply)};
    const auto show = [this, result] {
        if (result.won) playMusic("audio/battle_pve_shengli.mp3", false);
        scene().hud().showResult(result);
    };
    scene().pause(true);
    // After a win the closing dialog comes first, and the result waits until it is over. A loss
    // shows its result at once. The scene is paused in both cases.
    if (result.won)
        scene().speak(_plan.dialog.spoken(true), {&scene(), show});
    else
        show();
}
