/*
 * Fills the HUD of a world boss fight and keeps it up to date. enter comes first: it makes the
 * skill buttons that update relies on and starts the regular request for the ranking. What happens
 * in the fight comes in through the overrides and ends in showLife, setExploit and showTime. The
 * ranking has two sources, the server's list and the player's own count, which show_exploit_rank
 * brings together whenever either changes. After showWorldBossResult the time label counts the
 * seconds until the fight is left, if no closing animation does the leaving.
 */
#include "game/worldboss/UIWBBattle.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/PublicApi.hpp"
#include "game/common/Sounds.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"
#include "game/worldboss/WorldBossRequests.hpp"
#include "game/worldboss/WorldBossStage.hpp"

#include <fmt/format.h>

#include <algorithm>

static constexpr double newsEvery = 5; // of the ranking
static constexpr int largeDigits = 10; // for so many last seconds
static constexpr int farewell = 5;     // seconds to enjoy a victory

UIWBBattle::UIWBBattle()
    : BattleHud("WorldBossFightUI.ExportJson"),
      _calls(get("slaves_skill_layer").add(make<UIBattleSkillLayer>()))
{}

const WorldBossStage& UIWBBattle::stage() const
{
    // A cast to a reference throws std::bad_cast if the fight runs on another kind of stage, so
    // this HUD belongs to fights on a WorldBossStage alone.
    return dynamic_cast<const WorldBossStage&>(fight().getStage());
}

void UIWBBattle::enter(BattleScene& fight)
{
    BattleHud::enter(fight);
    // The buttons need the fight, which the constructor doesn't have. update uses them without a
    // check, so it mustn't run before this.
    _skills = std::make_unique<SkillButtons>(get<Widget>("skill_panel"), fight);
    setButtons();
    showBoss();
    // No list has arrived yet, so this also puts "---" into the three places of the ranking.
    setExploit(stage().event().exploit());
    showTime(static_cast<int>(stage().timeLeft()));
    askRank();
    every(newsEvery, [this] { askRank(); });
}

void UIWBBattle::setButtons()
{
    auto& question = get("exitimage");
    get<Button>("btn_exit").onTap([&question] { question.setVisible(true); });
    get<Button>("back_btn").onTap([&question] { question.setVisible(false); });
    get<Button>("exit_btn").onTap([this] {
        fight().pause(true); // nothing is reported on the way out
        fight().leave();
    });
    get<Button>("Btnshow").onTap([this] {
        auto& ranking = get("Image_43");
        ranking.setVisible(!ranking.visible());
        auto& arrow = get("Btnshow");
        arrow.setScale(ranking.visible() ? 1.f : -1.f);
    });
}

void UIWBBattle::showBoss()
{
    const pb::WorldBossPB& boss = stage().event().world_boss();
    const define::Card& row = app.GameData->cards.get(stage().realBoss());
    get<Image>("Monster_icon").setPicture(loop().pictures.file(roundIconOf(row)));
    get<Label>("Label_monster_name").setText(stage().event().bossitem().boss_name());
    showLife(boss.boss_hp());
}

void UIWBBattle::showLife(int hp)
{
    // The full life is the base_hp of the boss's card, while what is left comes from the server at
    // first and from the hits in this fight later.
    const int full = static_cast<int>(app.GameData->cards.get(stage().realBoss()).base_hp);
    get<Label>("Label_monster_life").setText(getnumformat(hp) + "/" + getnumformat(full));
    get<ProgressBar>("ProgressBar_monster_life").setPercent(hp, full);
}

void UIWBBattle::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then));
}

void UIWBBattle::onAutoSkill(RoleSprite& caster)
{
    if (caster.getRoleType() == Consts::RoleType::Slave) _calls.addMessage(caster);
}

void UIWBBattle::onBossFound(RoleSprite& boss)
{
    // As a child of the boss the glow moves with him. It has to look for his death itself, as
    // nothing else here takes it away.
    auto& glow = boss.add(app.Effect->getMoHuaAni(), -1);
    glow.setPosition(0, -20);
    glow.run(scaleTo(0.5, 2));
    glow.everyFrame([&glow, &boss] {
        if (boss.isDead()) glow.remove();
    });
    app.Effect->palyBossFinded_animation(*this);
    playEffect("audio/battle_worldboss_realboss.mp3");
}

void UIWBBattle::onDamage(RoleSprite& target, int)
{
    // Hits on his doubles have another role ID and leave the bar alone.
    if (target.getRoleData().getRoleID() == stage().realBoss()) showLife(target.getCurrentHP());
}

// --- Exploit

void UIWBBattle::setExploit(int exploit)
{
    // Kept as well as shown, because a ranking that arrives later needs it to replace the server's
    // older number.
    myyhonorshow = exploit;
    get<Label>("Label_myprice").setText(getnumformat(exploit));
    show_exploit_rank();
}

// Each refusal lies over the fight for a while, so they become rarer.
void UIWBBattle::askRank()
{
    // Rounds are skipped after a refusal. With one every 5 seconds, the first refusal skips one
    // round, so the next request goes out 10 seconds after the refused one; a second in a row
    // skips two and makes it 15.
    if (_pause > 0) {
        --_pause;
        return;
    }
    PublicApi::getWorldBossRank(
        stage().event().world_boss().id(),
        {this, [this](const pb::ExploitRankListResponse& reply) { takeRank(reply); }});
}

void UIWBBattle::takeRank(const pb::ExploitRankListResponse& reply)
{
    // A refusal leaves the last list on view. The first agreement sets the count back, so that a
    // later refusal costs a single round again.
    if (!agreed(reply)) {
        _pause = ++_refusals;
        return;
    }
    _refusals = 0;
    player_rank_list.clear();
    for (const pb::PlayerExploitPB& one : reply.player_list())
        player_rank_list.push_back({one.player_id(), one.nickname(), one.exploit()});
    show_exploit_rank();
}

// The player's own count is fresher than the server's.
void UIWBBattle::show_exploit_rank()
{
    // If the server says 40 for the player and 60 for a rival, but the player has 90 by now, the
    // player moves to the top at once. A player who isn't in the list gets no line. The sort is
    // stable, so equals stay in the order of the reply.
    for (Line& line : player_rank_list)
        if (line.player == app.GameSession->getPlayerID()) line.exploit = myyhonorshow;
    std::ranges::stable_sort(player_rank_list, std::ranges::greater(), &Line::exploit);
    for (std::size_t i = 0; i < 3; ++i) {
        const bool known = i < player_rank_list.size();
        get<Label>(fmt::format("Label_name_{}", i + 1))
            .setText(known ? player_rank_list[i].nickname : "---");
        get<Label>(fmt::format("Label_price{}", i + 1))
            .setText(known ? getnumformat(player_rank_list[i].exploit) : "---");
    }
}

// --- Time

void UIWBBattle::update(double timeLeft)
{
    _skills->update();
    showTime(static_cast<int>(timeLeft));
}

void UIWBBattle::showTime(int seconds)
{
    get<Label>("Label_time_minute").setText(minutesText(seconds));
    // At 10 both pictures are seen, a 1 and 10 % 10 = 0; at 7 the first is hidden and the second
    // shows 7.
    const bool near = seconds <= largeDigits && !_over;
    get("countdown").setVisible(near);
    if (!near) return;
    const auto digit = [](int number) {
        return loop().pictures.frame(fmt::format("common_00{}.png", number));
    };
    get("endcount1").setVisible(seconds == largeDigits);
    get<Image>("endcount1").setPicture(digit(1));
    get<Image>("endcount").setPicture(digit(seconds % largeDigits));
}

// --- The end

void UIWBBattle::showWorldBossResult(const Outcome& outcome)
{
    // showTime reads this. Without it the farewell, which starts at 5, would bring the large
    // digits back.
    _over = true; // the banner comes in the countdown's place
    get("countdown").setVisible(false);
    using namespace Consts::BattleResult;
    const Then<> leave{this, [this] { fight().leave(); }};
    get("closing").setVisible(true);
    // The animations that are given leave end the fight themselves. The one for a victory isn't,
    // so leaveSoon must follow it, as it does for any code not named here.
    if (outcome.won) {
        if (outcome.code == WinBossDead) app.Effect->palyBosskilled_animation(*this);
        leaveSoon();
    } else if (outcome.code == WinBossDead)
        app.Effect->otherPalyBoss_animation(*this, leave);
    else if (outcome.code == DrawTimesUp)
        app.Effect->playWorldBossRunAwayAnimation(*this, leave);
    else if (outcome.code == LoseTimesUp)
        app.Effect->playWorldBossTimeOutAnimation(*this, leave);
    else
        leaveSoon();
}

void UIWBBattle::leaveSoon()
{
    showTime(farewell);
    // left lives in the callback and goes 4, 3, 2, 1, 0. Leaving happens at exactly 0, so a
    // further tick would neither leave twice nor show less than 0.
    every(1, [this, left = farewell]() mutable {
        showTime(std::max(--left, 0));
        if (left == 0) fight().leave();
    });
}
