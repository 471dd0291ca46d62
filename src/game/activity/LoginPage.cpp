/*
 * Fills one page with three kinds of gifts: a week of days, the boxes of a month and a box for
 * VIPs. The constructor wires the buttons and draws each part from the progress the player already
 * has. A claim passes claim() a callback that redraws just the part concerned. boxes_ remembers
 * what each box of the month last showed, and pressBox() decides by it, so a change of look has to
 * go through setBoxStates().
 */
#include "game/activity/LoginPage.hpp"

#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/activity/VipOnly.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Push.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rules/definitions/Activity.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

using namespace engine;
namespace Active = Consts::ActiveDefineType;
namespace boxes = networkconnections;

static constexpr int week = 7;

// The opening of a box: what flies off, and what stays open.
static void setBxArmature(Widget& box)
{
    constexpr float speed = 5;
    loop().armatures.load("effect/xiangzi/xiangzi.ExportJson");
    for (const char* const movement : {"xiangzi", "xiangzi_Copy1"}) {
        auto& part = box.add(make<Armature>("xiangzi"));
        part.setPosition(box.size().width / 2, box.size().height / 2);
        part.setSpeed(speed);
        part.play(movement);
        part.onMovement([&part](MovementEvent event, const std::string& played) {
            // Both parts get this handler, but only the one that plays "xiangzi" takes itself
            // away, at its first event other than the start. The part with "xiangzi_Copy1" stays
            // on the box.
            if (event != MovementEvent::start && played == "xiangzi") part.remove();
        });
    }
}

LoginPage::LoginPage(UIFtue& panel, Widget& page) : ActivityPage(panel, page)
{
    page_.get<Button>("Button_mes").onTap([this] { openHelp(panel_, "login"); });
    setRewardList();
    setLJReward();
    setVIPUI();
}

bool LoginPage::waits() const
{
    return app.player().getCompleteActivity().dljl.any();
}

// --- The days of a week, which begins anew when one is missed

void LoginPage::setRewardList()
{
    for (int day = 1; day <= week; ++day) {
        auto& item = page_.get<Widget>(fmt::format("item_{}", day));
        const define::Activity* const row = activityRow(Active::ContinuousLanding, day);
        const std::vector<Goods> goods = goodsOf(row);
        item.setVisible(!goods.empty());
        if (goods.empty()) continue;
        auto& cell = item.get<Widget>("cell");
        showGoods(cell, goods.front());
        item.get<Label>("item_name").setText(goods.front().name);
        // row is read only when the cell is tapped, so it has to stay valid as long as the page.
        // The name is copied, because goods is gone after this round of the loop.
        cell.onTap([this, row, name = goods.front().name] {
            openOver(panel_, boxes::itemTip(name, row->reward_description), {.hidesOpener = false});
        });
        item.get<Button>("Button_get").onTap([this, day] { claimDay(day); });
    }
    // Without progress the items keep the look they were laid out with.
    const ActivityProgress* const progress = progressOf(Active::ContinuousLanding);
    if (!progress) return;
    page_.get<Label>("label_day_num").setText(std::to_string(progress->value));
    // A value of 0 counts as day 1. Otherwise (0 - 1) % 7 + 1 would make today 0 and lock the
    // whole week.
    setRewardListStates(std::max(progress->value, 1), isOffered(*progress, 0));
}

void LoginPage::setRewardListStates(int day, bool waits)
{
    // The count may go on past a week and is folded into 1 to 7: day 7 stays 7, day 8 becomes 1
    // and day 10 becomes 3.
    const int today = (day - 1) % week + 1;
    // On day 10, with its reward still to be taken, items 1 and 2 are claimed, 3 is claimable and
    // 4 to 7 are locked. Once it is taken, waits is false and 3 falls through to claimed.
    for (int i = 1; i <= week; ++i)
        setStates(i, i > today             ? State::locked
                     : i == today && waits ? State::claimable
                                           : State::claimed);
}

void LoginPage::setStates(int day, State state)
{
    auto& item = page_.get<Widget>(fmt::format("item_{}", day));
    item.get("Button_get").setVisible(state == State::claimable);
    item.get("get_img").setVisible(state == State::claimed);
    for (const char* const part : {"Image_day_num", "Image_unlock"})
        item.get(part).setVisible(state == State::locked);
    // Days 2, 3 and 7 glow while they are claimable. setGlow() is called with false, too, so that
    // the glow ends with the claim.
    const bool special = day == 2 || day == 3 || day == week;
    setGlow(item.get<Widget>("cell"), special && state == State::claimable);
}

// Reminds those who come in the morning of the next day's reward.
static void remindOfTomorrow()
{
    constexpr int noon = 12, hour = 60 * 60;
    const Date now = loop().clock().today();
    if (now.hour >= noon) return;
    push::plan("LoginReward",
               (noon + (24 - now.hour)) * hour - (60 - now.minute) * 60 - now.second);
}

void LoginPage::claimDay(int day)
{
    // Marks just this day instead of running setRewardList() again, which would also set all the
    // taps anew.
    claim(Active::ContinuousLanding, day, [this, day] {
        setStates(day, State::claimed);
        remindOfTomorrow();
    });
}

// --- The boxes of a month

void LoginPage::setLJReward()
{
    // The taps are set before the progress is looked at, so the boxes answer even without any.
    // boxes_ then still says locked, its initial value. It has 3 places, so loginBoxes must not
    // have more.
    for (std::size_t box = 0; box < activity::loginBoxes.size(); ++box)
        boxButton(box).onTap([this, box] { pressBox(box); });
    const ActivityProgress* const progress = progressOf(Active::MoonLanding);
    if (!progress) return;
    const int days = progress->value;
    page_.get<Label>("label_day_num_0").setText(std::to_string(days));
    // The bar is full at the days of the last box, which therefore has to need the most. If that
    // were 20, 5 days would give 25 percent; the cap holds it at 100 beyond that.
    page_.get<ProgressBar>("ProgressBar_59")
        .setPercent(std::min(100.f, static_cast<float>(days) / activity::loginBoxes.back() * 100));
    for (std::size_t box = 0; box < activity::loginBoxes.size(); ++box)
        setBoxStates(box, days < activity::loginBoxes[box] ? State::locked
                          : isOffered(*progress, box)      ? State::claimable
                                                           : State::claimed);
}

Button& LoginPage::boxButton(std::size_t box) const
{
    return page_.get<Button>(fmt::format("Button_bx_{}", box + 1));
}

void LoginPage::setBoxStates(std::size_t box, State state)
{
    boxes_[box] = state;
    // Pictures count the boxes from 0, while the buttons count from 1. Box 0 is Button_bx_1, with
    // ui_dl_bx_01.png until it is claimed and ui_dl_bx_02.png afterwards.
    const int picture = state == State::claimed ? 2 : 1;
    boxButton(box).setPictures(
        loop().pictures.frame(fmt::format("ui_dl_bx_{}{}.png", box, picture)));
    setGlow(boxButton(box), state == State::claimable);
}

void LoginPage::pressBox(std::size_t box)
{
    const int days = activity::loginBoxes[box];
    const define::Activity* const row = activityRow(Active::MoonLanding, days);
    // A box without a row gets the same answer as a claimed one. From here on row can be read.
    if (boxes_[box] == State::claimed || !row) return PublicApi::setErrorNoticeMessage("已领取");
    const bool waits = boxes_[box] == State::claimable;
    const auto opened = [this, box] {
        setBxArmature(boxButton(box));
        setBoxStates(box, State::claimed);
    };
    // waits is copied when the tip opens, so the caption of its button and what the button does
    // agree, whatever happens to boxes_ meanwhile. For a box not yet reached, confirming only
    // tells how many days it takes.
    const auto confirm = [=, this] {
        if (waits)
            claim(Active::MoonLanding, days, opened);
        else
            PublicApi::setErrorNoticeMessage(fmt::format("本月累计登录{}天可领取", days));
    };
    openOver(panel_,
             boxes::itemTip(row->title.empty() ? "宝箱" : row->title, row->reward_description,
                            confirm, waits ? boxes::Confirm::collect : boxes::Confirm::agree),
             {.hidesOpener = false});
}

// --- The daily box of VIPs

void LoginPage::setVIPUI()
{
    const auto notYet = [] { PublicApi::setErrorNoticeMessage("此功能暂未开放"); };
    page_.get<Button>("Button_vip").onTap([this] { openWay(panel_, doors::vip); });
    page_.get<Widget>("bx_vip").onTap([this] { showVipTip(); });
    page_.get<Button>("Button_VIP").onTap([this] { claimVip(); });
    page_.get<Widget>("bx_svip").onTap(notYet);
    page_.get<Button>("Button_SVIP").onTap(notYet);
    showVipBox();
    // The way to more privileges leads past the packs of diamonds, and back here.
    page_.everyFrame([this, known = app.player().vip]() mutable {
        // exchange() stores the present level and returns that of the frame before. When it goes
        // from 0 to 1, a single frame sees the difference and redraws; the next one compares 1
        // with 1.
        if (std::exchange(known, app.player().vip) == app.player().vip) return;
        showVipBox();
        panel_.updateRedPoint();
    });
}

void LoginPage::showVipBox()
{
    page_.get<Label>("Label_33").setText(std::to_string(app.player().vip));
    // Below VIP 1 the box is shown closed, whatever the progress says.
    const bool open = app.player().vip >= 1 && isOver(Active::VipLanding);
    page_.get<Image>("bx_vip").setPicture(
        loop().pictures.frame(open ? "ui_dl_bx_v2.png" : "ui_dl_bx_v1.png"));
}

void LoginPage::showVipTip()
{
    // Players without VIP get to see the box of VIP 1.
    const define::Activity* const row =
        activityRow(Active::VipLanding, std::max(app.player().vip, 1));
    if (!row) return;
    openOver(panel_,
             boxes::itemTip(row->title.empty() ? "VIP宝箱" : row->title, row->reward_description),
             {.hidesOpener = false});
}

void LoginPage::claimVip()
{
    // The level is also the number of the reward that is claimed, so those below 1 have to be
    // turned away before claim().
    if (app.player().vip < 1) return askForVip(panel_);
    if (isOver(Active::VipLanding))
        return PublicApi::setErrorNoticeMessage("今日已领取，不可重复领取！");
    claim(Active::VipLanding, app.player().vip, [this] {
        setBxArmature(page_.get<Widget>("bx_vip"));
        showVipBox();
    });
}
