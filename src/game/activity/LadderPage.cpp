/*
 * Shows an activity whose steps are reached by paying or spending, and lets each be claimed. The
 * tables give the steps and their dates, the player's record tells how far he is, and stateOf
 * joins the two into the one answer that the buttons and the tab's mark rest on. The page is built
 * once, on the first visit; after a claim, update() goes over the rows it kept. Gift packs among
 * the rewards are used up at once, and their contents are gathered into a single message.
 */
#include "game/activity/LadderPage.hpp"

#include "Activity.pb.h"
#include "Bag.pb.h"
#include "ItemRecords.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/ScrollArrows.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/RewardCells.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;
namespace Active = Consts::ActiveDefineType;

struct LadderPage::Kind
{
    int activity;
    const char* name;       // in those of its pictures
    const char* unit;       // of its steps
    const char* amountUnit; // of how far the player is
};
// An activity needs a row here before a page can be made for it, since the constructor takes its
// kind from this table.
const LadderPage::Kind LadderPage::kinds[]{{activity::recharged, "ljcz", "元", "元"},
                                           {activity::spent, "ljxh", "钻", ""},
                                           {activity::singleRecharge, "dbcz", "元", "元"}};

// --- When it runs: from the midnight that begins its first day to the one that begins the day
// after its last. One without dates has a season each month

static const define::Activity* firstStep(int activity)
{
    // The dates of the first step stand for the whole activity.
    const auto& steps = app.GameData->getDLRewardDefine(activity);
    return steps.empty() ? nullptr : steps.begin()->second;
}

struct Season
{
    define::Date from, to;
};

static Season seasonOf(const define::Activity& step)
{
    const engine::Date today = app.GameSession->serverDate();
    const define::Date thisMonth{today.year, today.month};
    // December has to lead into the next year: 12 / 12 adds one to the year and 12 % 12 + 1 gives
    // month 1. In June, 6 / 12 adds nothing and the month becomes 7.
    const define::Date next{today.year + today.month / 12, today.month % 12 + 1};
    // Each date is replaced on its own, so a step with only one of them takes the other from the
    // current month.
    return {step.start_date.value_or(thisMonth), step.end_date.value_or(next)};
}

// Zero or less once the date has come, by the server's clock and not the device's.
static std::int64_t secondsTo(const define::Date& date)
{
    return app.GameSession->momentOf(date) - app.GameSession->serverTime();
}

bool LadderPage::runs(int activity)
{
    const define::Activity* const step = firstStep(activity);
    if (!step) return false;
    const auto [from, to] = seasonOf(*step);
    // The first moment belongs to the season and the last does not, so a season that ends when
    // another begins never overlaps it.
    return secondsTo(from) <= 0 && secondsTo(to) > 0;
}

// --- What can be claimed

enum class StepState
{
    // Also the state of a step the server has said nothing of, and of an unclaimed one whose
    // season is over.
    notYet,
    waits,
    taken
};

// How often a step was claimed, and could have been.
static ActivityProgress::Times timesOf(const define::Activity& step)
{
    const ActivityProgress* const progress = progressOf(step.type);
    if (!progress) return {};
    const auto times =
        std::ranges::find(progress->times, step.value, &ActivityProgress::Times::value);
    // Without an entry a blank one is returned, so callers need no check for null.
    return times == progress->times.end() ? ActivityProgress::Times{} : *times;
}

static StepState stateOf(const define::Activity& step)
{
    const ActivityProgress::Times times = timesOf(step);
    // Comparing the values tells a real entry from the blank one of timesOf. Outside the season
    // every step is notYet, even one that was claimed.
    if (times.value != step.value || !LadderPage::runs(step.type)) return StepState::notYet;
    // A single payment can earn its step several times. With reward_times 3, one claim out of 2
    // earned waits, 2 out of 2 is notYet, and 3 claims are taken.
    if (step.type == activity::singleRecharge) {
        if (times.times >= step.reward_times) return StepState::taken;
        return times.allTimes > times.times ? StepState::waits : StepState::notYet;
    }
    if (times.times != 0) return StepState::taken;
    // The other kinds add up and give each step once: a total of 500 opens the steps at 100 and
    // 500, but not the one at 1000.
    return step.value <= progressOf(step.type)->value ? StepState::waits : StepState::notYet;
}

bool LadderPage::waits() const
{
    // Reads only the tables and the player's record, so it can answer before the page is built.
    return std::ranges::any_of(app.GameData->getDLRewardDefine(activity_), [](const auto& step) {
        return stateOf(*step.second) == StepState::waits;
    });
}

// --- The page, which is built when it is first looked at

LadderPage::LadderPage(UIFtue& panel, Widget& page, int activity)
    : ActivityPage(panel, page),
      activity_(activity),
      kind_(*std::ranges::find(kinds, activity, &Kind::activity))
{}

void LadderPage::updateLayer(std::function<void()> reveal)
{
    // time_ is filled by initLjcz and so doubles as the sign that the page is built. Building
    // again would add a second ladder.
    if (!time_) initLjcz();
    reveal();
}

void LadderPage::initLjcz()
{
    auto& ladder = page_.add(loop().layouts.load("UIFtue_ljcz.ExportJson"));
    showPictures(ladder);

    auto& list = ladder.get<ListView>("Panel_reward");
    // The row in the layout is only a pattern. It is taken out so that it doesn't show among its
    // copies, and the pointer keeps it alive for the measuring below.
    const auto row = std::static_pointer_cast<Widget>(ladder.get("row").remove());
    for (const auto& [value, step] : app.GameData->getDLRewardDefine(activity_))
        addStep(list.push(copy(*row)), *step);
    // The arrows get the height of three rows with their gaps: rows of 100 with a gap of 10 make
    // 330.
    constexpr int rowsInView = 3;
    joinArrows(list, ladder.get<Widget>("Image_jt1"), ladder.get<Widget>("Image_jt2"),
               rowsInView * (row->size().height + list.gap()));

    auto& label = ladder.get<Label>("Label_time");
    time_.emplace(page_, [&label](int left) { label.setText(daysText(left)); });
    // runs() is false for an activity without steps, so firstStep can be followed here.
    if (runs(activity_))
        time_->start(secondsTo(seasonOf(*firstStep(activity_)).to));
    else
        label.setText("活动结束");
    update();
}

void LadderPage::showPictures(Widget& ladder)
{
    const auto show = [&](const char* image, const char* what) {
        ladder.get<Image>(image).setPicture(
            loop().pictures.frame(fmt::format("ui_{}_{}.png", kind_.name, what)));
    };
    show("Image_title", "title");
    show("Image_505", "title2");
    show("Image_des", "des");
    show("Image_zi", "zi");
    // Single payments are not added up, so the total is hidden and the number of times takes its
    // place.
    const bool counts = activity_ != activity::singleRecharge;
    if (counts) show("Image_ljcz_num", "zi2");
    for (const char* const part : {"Image_ljcz_num_bg", "Image_ljcz_num", "Label_ljcz_num"})
        ladder.get(part).setVisible(counts);
    ladder.get("Image_times_bg").setVisible(!counts);
    ladder.get("Image_ljxh_cash").setVisible(activity_ == activity::spent);

    const define::Activity* const step = firstStep(activity_);
    if (!step) return;
    const auto [from, to] = seasonOf(*step);
    ladder.get<Label>("label_time")
        .setText(fmt::format("{}年{}月{}日-{}年{}月{}日", from.year, from.month, from.day, to.year,
                             to.month, to.day));
}

void LadderPage::addStep(Widget& row, const define::Activity& step)
{
    row.get<Label>("label_num").setText(fmt::format("{}{}", step.value, kind_.unit));
    showRewards(row, "item_icon_bg_{}", goodsOf(&step), &panel_);
    // The value is copied into the handler, which runs long after this call. Once the claim has a
    // yes, all rows are renewed.
    row.get<Button>("button_receive").onTap([this, value = step.value] {
        claim(activity_, value, [this] { update(); });
    });
    // Only pointers are kept: the row belongs to the list and the step to the tables, and both
    // have to stay as long as update() is called.
    steps_.push_back({&row, &step});
}

void LadderPage::update()
{
    const ActivityProgress* const progress = progressOf(activity_);
    // A player without progress is shown a 0.
    page_.get<Label>("Label_ljcz_num")
        .setText(fmt::format("{}{}", progress ? progress->value : 0, kind_.amountUnit));
    for (const Step& step : steps_) updateStep(*step.row, *step.define);
}

void LadderPage::updateStep(Widget& row, const define::Activity& step)
{
    const StepState state = stateOf(step);
    PublicApi::setButtonState(row.get<Widget>("button_receive"), state == StepState::waits);
    row.get<Image>("Image_499")
        .setPicture(loop().pictures.frame(state == StepState::taken ? "ui_dl_btn_lq2.png"
                                                                    : "ui_dl_btn_lq.png"));
    // Shows the claims that are left: with 3 allowed and 1 made, "2/3".
    row.get<Label>("Label_times")
        .setText(fmt::format("{}/{}", step.reward_times - timesOf(step).times, step.reward_times));
}

// --- Gift packs are opened at once, and what was in them is shown in their place. One that can't
// be opened stays in the bag.

static bool isPack(const pb::DefineRewardItem& line)
{
    // Only the id of a PROP is looked up among the items. One that isn't in the table counts as no
    // pack and is shown as it is.
    const define::Item* const item = line.type() == pb::DefineRewardItem::PROP
                                         ? app.GameData->items.find(std::atoi(line.id().c_str()))
                                         : nullptr;
    return item && item->type == pb::DefineItemPB::TYPE_GIFT;
}

void LadderPage::showTaken(const pb::RewardLoginResponse& reply)
{
    struct Taken
    {
        RewardList lines;
        int closed = 0; // packs
    };
    // Shared by the replies of all packs, which may come after this call has ended. The last of
    // them to go frees it.
    const auto taken = std::make_shared<Taken>();
    std::vector<pb::DefineRewardItem> packs;
    for (const pb::DefineRewardItem& line : reply.reward_list())
        if (isPack(line))
            packs.push_back(line);
        else
            *taken->lines.Add() = line;
    // The full number is set before the first pack is sent, so that no early reply can bring the
    // count to zero too soon.
    taken->closed = static_cast<int>(packs.size());
    if (packs.empty()) return ActivityPage::showTaken(reply);

    const auto opened = [taken](const pb::BagItemUseResponse& pack) {
        // A refused pack adds nothing but is still counted, or the message would never come. With
        // two packs the count goes from 2 to 1 to 0, and the second reply shows everything.
        if (agreed(pack)) taken->lines.MergeFrom(pack.reward_list());
        if (--taken->closed == 0) PublicApi::setRewardMessage(rewardLines(taken->lines));
    };
    // The claim has put the packs into the bag already, and fastUse gives the player what they
    // hold. The false keeps it from showing a message for each pack, and `forever` ties the
    // replies to no screen.
    for (const pb::DefineRewardItem& pack : packs)
        PublicApi::fastUse(std::atoi(pack.id().c_str()), pack.num(), {}, {forever, opened}, false);
}
