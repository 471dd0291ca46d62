/*
 * Fills the panel of one draw from the terms kept in the game session, and turns taps into calls
 * of the draw callback. The constructor sets up the prizes and the handlers, which stay as they
 * are; update() has to run after it, and again whenever the session has new terms. termsOf() picks
 * the coin or the ticket half of the shared Lottery record, and the number that the player chooses
 * is written back there.
 */
#include "game/lottery/LotteryPool.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Lottery.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int prizes = 4;
static constexpr double noHurry = 1e9; // a press is one draw more, however long it lasts
static constexpr Color freeColor{63, 143, 43, 255};
static constexpr Color waitColor{138, 74, 26, 255};

// The numbers are copies, but chosen refers into the session's record, so writing to it changes
// the record even through a temporary Terms.
struct Terms
{
    int price;
    int most; // draws that the player can pay for
    bool isFree;
    int freeSeconds;
    int& chosen;
};
static Terms termsOf(bool forCoins)
{
    Lottery& now = app.GameSession->getLottery();
    if (forCoins)
        return {now.coin_price, now.coin_max_unit, now.is_free_coin == 1,
                now.coin_free_time_seconds, now.lastCoinNum};
    return {now.ticket_price, now.ticket_max_unit, now.is_free_ticket == 1,
            now.ticket_free_time_seconds, now.lastCashNum};
}

// count_ and freeTime_ are built from panel_, so panel_ has to stay declared before them in the
// class.
LotteryPool::LotteryPool(Screen& screen, const char* panel, bool forCoins, Draw draw,
                         Countdown::Ask ask)
    : screen_(screen),
      panel_(screen.get<Widget>(panel)),
      forCoins_(forCoins),
      draw_(std::move(draw)),
      count_(panel_.get<Widget>("count"), noHurry),
      freeTime_(
          panel_, [this](int left) { showFreeTime(left); }, std::move(ask))
{
    showPrizes();
    if (!forCoins)
        panel_.get<Image>("cost_icon").setPicture(loop().pictures.frame("item_20001.png"));
    // The number goes into the record at once, since update() takes it from there.
    count_.onChange([this](int number) {
        termsOf(forCoins_).chosen = number;
        showCost();
    });
    // With 3 draws payable, 3 passes, while 4 brings up the notice and a no.
    count_.onRaise([this](int next) {
        const bool payable = next <= termsOf(forCoins_).most;
        if (!payable) PublicApi::setErrorNoticeMessage(forCoins_ ? "金币不足" : "奖券不足");
        return payable;
    });
    panel_.get<Button>("btn_lottery").onTap([this] { press(); });
    panel_.get<Button>("btn_lottery_free").onTap([this] { draw_(forCoins_, free); });
}

// The first rows of the table are for coins.
void LotteryPool::showPrizes()
{
    constexpr int hero = 3;
    for (int i = 1; i <= prizes; ++i) {
        // With 4 prizes, coins take rows 1 to 4 and tickets rows 5 to 8.
        const auto& prize = app.GameData->getLotteryIcon().get(forCoins_ ? i : prizes + i);
        auto& slot = panel_.get<Widget>(fmt::format("prize_{}", i));
        auto& cell = slot.get<Widget>("cell");
        auto& portrait = slot.get<Widget>("hero");
        cell.setVisible(prize.type != hero);
        portrait.setVisible(prize.type == hero);
        if (prize.type == hero)
            showHero(portrait, prize.item_id, 0);
        else
            showGoods(cell, {.icon = prize.icon, .quality = prize.quality.value_or(0)});
        slot.get<Label>("prize_name").setText(prize.name);
        // The handler keeps a reference to the table's row, so the table has to outlive the panel.
        slot.onTap([this, &prize] {
            openOver(screen_, networkconnections::itemTip(prize.name, prize.description),
                     {.hidesOpener = false});
        });
    }
}

void LotteryPool::update()
{
    const Terms terms = termsOf(forCoins_);
    // Somebody who can pay for none is told so when he tries.
    count_.setRange(1, limit::draws);
    // The lower bound is applied last and wins: 5 chosen with 3 payable gives 3, but with 0
    // payable it gives 1.
    count_.set(std::max(1, std::min(terms.chosen, terms.most)));
    // The price of a draw can change while the number doesn't, so the cost is written anew here.
    showCost();
    panel_.get("paid").setVisible(!terms.isFree);
    panel_.get("btn_lottery_free").setVisible(terms.isFree);
    auto& label = panel_.get<Label>("free_time");
    label.setColor(terms.isFree ? freeColor : waitColor);
    // A countdown that still ran would write the time left over the text for a free draw.
    freeTime_.stop();
    if (terms.isFree)
        label.setText("本次免费");
    else
        freeTime_.start(terms.freeSeconds);
}

void LotteryPool::showCost()
{
    const Terms terms = termsOf(forCoins_);
    panel_.get<Label>("cost").setText(addStringSpace(count_.number() * terms.price));
    panel_.get<Button>("plus").setBright(count_.number() < terms.most);
}

void LotteryPool::showFreeTime(int left)
{
    // 3599 seconds are still written in minutes, 3600 already in hours.
    constexpr int hour = 60 * 60;
    panel_.get<Label>("free_time")
        .setText((left < hour ? minutesText(left) : hoursText(left)) + " 后免费");
}

void LotteryPool::press()
{
    // Only coins are refused here. Tickets go on to the callback even when none can be paid for,
    // because UILottery::draw() then offers to sell some.
    if (forCoins_ && termsOf(forCoins_).most == 0)
        PublicApi::setErrorNoticeMessage("金币不足");
    else
        draw_(forCoins_, count_.number());
}
