/*
 * Shows a page of privileges for each VIP level from 1 up, beside the player's own level and how
 * far his recharges have come towards the next one. updateInfo fills the upper part from the
 * player's data and then calls updatePage, which rebuilds the page and keeps its level in
 * nowPageNumber_. Buttons and swipes go through turn, which counts from that number. A page exists
 * only where pageOf finds a definition, so the arrows, turn and updatePage ask it first.
 * updateInfo runs on construction, on show and when the recharged total changes, and goes back to
 * the player's own page.
 */
#include "game/shop/UIVip.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/ScrollView.hpp"
#include "game/App.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Help.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/UIRichText.hpp"
#include "game/shop/UIShopRechargeConfirmWin.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

static constexpr float swipeWay = 50;
static constexpr float rowStep = 29;
static constexpr Size rowSize{500, 22};

// What a level grants, as it is read. A rate has its sign with it.
static std::vector<std::string> privileges(const define::Vip& vip)
{
    // Number and sign share one colour between two white parts: a value of 2.5 with the sign "%"
    // reads 2.5%. Without a sign the number stands alone.
    const auto row = [](std::string_view before, double value, std::string_view after,
                        const char* sign = "") {
        return fmt::format("<white>{}</><battleyellow>{}{}</><white>{}</>", before, value, sign,
                           after);
    };
    return {
        row("累计充值", vip.cash, "元即可享受该级特权。"),
        row("宠物召唤成功率提升", vip.pet_rate, "。", "%"),
        row("地狱副本初始挑战次数提升到", vip.hell_challenge_time, "次。"),
        row("竞技场初始挑战次数提升到", vip.arena_challenge_time, "次。"),
        row("宠物技能伤害加成", vip.pet_skill_times, "。", "%"),
        row("战斗后金币收益增加", vip.coin_multiply, "。", "%"),
        row("战斗后经验收益增加", vip.exp_multiply, "。", "%"),
        row("精英副本初始扫荡次数提升到", vip.weep_count, "次。"),
        row("每日登录奖励增加", vip.login_bonus_multiply, "倍。"),
        "<white>可领取VIP专属礼包。</>",
        "<white>可领取VIP登录奖励。</>",
        row("装备强化成功率提升", vip.equipment_strengthen_rate, "。", "%"),
        row("每日额外免费领取体力", vip.extra_energy_package, "瓶。"),
        row("每日可重置", vip.heaven_rush_tower_reset_challenge_time, "次凌霄殿挑战次数。"),
    };
}

// Level 0 grants nothing and has no page.
static const define::Vip* pageOf(int level)
{
    // Null also for a level past the last definition. Callers use that as the answer to whether
    // there is a page: on page 1 the question for level 0 hides btn_pro.
    return level > 0 ? app.GameData->vips.find(level) : nullptr;
}

UIVip::UIVip() : Screen("UIVip.ExportJson")
{
    get<Button>("Button_back").onTap([this] { exit(); });
    get<Button>("Button_message").onTap([this] { openHelp(*this, "vip"); });
    get<Button>("btn_czh").onTap([this] { openRecharge(*this); });
    get<Button>("btn_pro").onTap([this] { turn(-1); });
    auto& next = get<Button>("btn_next");
    next.onPress([this](Press press, const Touch&) {
        if (press == Press::began) QuestGuideDo(*this);
    });
    next.onTap([this] {
        turn(1);
        QuestGuideDo(120, 3, *this);
        toGuide("VIP", 2, {.Layer = this});
    });
    get<Widget>("Panel_touch").onPress([this](Press press, const Touch& touch) {
        swipe(press, touch);
    });
    updateInfo();
    // A receipt may take its time.
    everyFrame([this, known = app.player().accumulatedRecharge]() mutable {
        // The closure keeps the last total it saw, hence mutable. Without this check updateInfo
        // would run on each frame and throw the player back to his own page as soon as he turned
        // one.
        if (known == app.player().accumulatedRecharge) return;
        known = app.player().accumulatedRecharge;
        updateInfo();
    });
}

void UIVip::show()
{
    updateInfo();
    Screen::show();
}

void UIVip::updateInfo()
{
    const int level = app.player().vip, recharged = app.player().accumulatedRecharge;
    // Null at the highest level: the parts about the next level are then hidden, and the two
    // vip_max parts take their place.
    const define::Vip* const next = app.GameData->vips.find(level + 1);
    for (const char* const part : {"Image_35", "Label_28", "lable_all", "Label_31", "nex_vip"})
        get(part).setVisible(next);
    for (const char* const part : {"Image_vip_max", "Label_vip_max"}) get(part).setVisible(!next);
    get<Label>("now_vip").setText(std::to_string(level));
    if (next) {
        for (const char* const label : {"all_money", "lable_all"})
            get<Label>(label).setText(fmt::format("{}", next->cash));
        get<Label>("nex_vip").setText(std::to_string(next->level));
        get<Label>("now_money").setText(std::to_string(recharged));
        // Multiplied before dividing, so that whole numbers don't drop the fraction: 30 of 120
        // gives 3000 / 120 = 25.
        get<ProgressBar>("money_bar").setPercent(static_cast<float>(100 * recharged / next->cash));
    }
    // A player of level 0 has no page of his own and sees that of level 1.
    updatePage(std::max(level, 1));
}

void UIVip::updatePage(int level)
{
    nowPageNumber_ = level;
    get<Label>("vip_lable").setText(fmt::format("VIP{}", level));
    get<Image>("vip_gift")
        .setPicture(loop().pictures.frame(fmt::format("vip_crown_{}.png", level)));
    get("btn_pro").setVisible(pageOf(level - 1));
    get("btn_next").setVisible(pageOf(level + 1));
    get<Label>("vip_pro").setText(fmt::format("VIP{}", level - 1));
    get<Label>("vip_next").setText(fmt::format("VIP{}", level + 1));

    auto& list = get<ScrollView>("ScrollView");
    list.content().removeAllChildren();
    const define::Vip* const vip = pageOf(level);
    if (!vip) return;
    // Rows are placed by their lower left corner, from the top down: the first lies 29 below the
    // upper edge, the fourteenth 406.
    float top = list.innerSize().height;
    for (const std::string& text : privileges(*vip)) {
        auto& row = list.add(make<UIRichText>(text, 22, rowSize));
        row.setAnchor({0, 0});
        row.setPosition(0, top -= rowStep);
    }
}

void UIVip::turn(int way)
{
    // Past either end nothing happens, which swipes rely on, as they don't look at the arrows.
    if (pageOf(nowPageNumber_ + way)) updatePage(nowPageNumber_ + way);
}

void UIVip::swipe(Press press, const Touch& touch)
{
    if (press != Press::ended && press != Press::cancelled) return;
    // Judged once, when the touch is over. From x 300 to 360 is +60, more than swipeWay, and turns
    // back a page; 300 to 240 turns forward; exactly 50 does nothing.
    const float way = touch.at.x - touch.start.x;
    if (std::abs(way) > swipeWay) turn(way > 0 ? -1 : 1);
}

void openVip(Screen& opener, const Errand&)
{
    auto screen = make<UIVip>();
    // Taken before the pointer is moved away, since the callback needs the screen later.
    Screen& there = *screen;
    openOver(opener, std::move(screen), {.shown = [&there] {
                 QuestGuideDo(120, 2, there);
                 toGuide("VIP", 1, {.Layer = &there});
             }});
}
