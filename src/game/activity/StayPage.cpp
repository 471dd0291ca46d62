/*
 * Runs a page with gifts for time spent online and gifts for levels reached. The online gifts are
 * taken in order: current_ is the first still on offer, and the countdown runs for that one alone.
 * showOnline() works out current_ and the states from the progress, after an answer from the
 * server or, the first time, even without one. The level gifts are drawn by initCj(), which runs
 * again after each claim.
 */
#include "game/activity/StayPage.hpp"

#include "Activity.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/activity/Activities.hpp"
#include "game/activity/ActivityRequests.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/RewardCells.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <array>

using namespace engine;
namespace Active = Consts::ActiveDefineType;

// When the time is over, the server is asked whether it thinks so, too.
StayPage::StayPage(UIFtue& panel, Widget& page)
    : ActivityPage(panel, page),
      onlineTime_(
          page, [this](int left) { countDown(left); },
          [this](Then<bool> answered) {
              PublicApi::getActivityInfo(
                  activity::untilOnlineGift,
                  {&panel_, [=, this](const pb::ActivityInfoResponse& reply) {
                       if (agreed(reply)) {
                           // This may stop the countdown and start it for the same or the next
                           // gift, before answered() is called.
                           showOnline();
                           panel_.updateRedPoint();
                       }
                       answered(agreed(reply));
                   }});
          })
{
    page_.get<Button>("Button_cdkey").onTap([this] { openWay(panel_, doors::giftCode); });
    page_.get<Button>("Button_mes_zx").onTap([this] { openHelp(panel_, "online"); });
    initOnline();
    initCj();
}

bool StayPage::waits() const
{
    return app.player().getCompleteActivity().tjhf.any();
}

// --- Gifts for staying

void StayPage::initOnline()
{
    for (std::size_t gift = 0; gift < activity::onlineGifts.size(); ++gift) {
        auto& item = page_.get<Widget>(fmt::format("item{}", gift + 1));
        const std::vector<Goods> goods =
            goodsOf(activityRow(Active::Online, activity::onlineGifts[gift]));
        if (!goods.empty()) showGoods(item.get<Widget>("cell"), goods.front());
        item.get<Label>("countTime").setText(minutesText(activity::onlineGifts[gift]));
        item.get<Button>("Button_get").onTap([this, gift] {
            // Asks the server again instead of marking the gift here, because the next gift has to
            // start its countdown as well. The layer is already visible, so there is nothing to
            // reveal.
            claim(Active::Online, activity::onlineGifts[gift], [this] { updateLayer([] {}); });
        });
    }
}

// The server knows how long the player has been here. If it doesn't say so, the page shows what was
// known before.
void StayPage::updateLayer(std::function<void()> reveal)
{
    PublicApi::getActivityInfo(
        activity::untilOnlineGift,
        {&panel_, [this, reveal = std::move(reveal)](const pb::ActivityInfoResponse& reply) {
             // A refusal counts only for the first drawing. Later it leaves the page alone, as
             // showOnline() would start the countdown over from the value held before.
             if (agreed(reply) || !shown_) showOnline();
             reveal();
         }});
}

void StayPage::showOnline()
{
    shown_ = true;
    const ActivityProgress* const progress = progressOf(Active::Online);
    // Skips the gifts that are no longer on offer. Without progress none is skipped and the first
    // gift is the current one. If all are gone, current_ equals the number of gifts and must not
    // be used as an index.
    current_ = 0;
    while (current_ < activity::onlineGifts.size() && progress && !isOffered(*progress, current_))
        ++current_;
    // The current gift is set to locked here at first, and gets its real state from the countdown
    // or from the last lines.
    for (std::size_t gift = 0; gift < activity::onlineGifts.size(); ++gift)
        setStates(gift, gift < current_ ? State::claimed : State::locked);
    // Stopped before the return below, so that countDown() isn't called with a current_ past the
    // last item.
    onlineTime_.stop();
    if (current_ == activity::onlineGifts.size()) return;
    // The value is the time already spent, so a gift at 600 with a value of 450 has 150 left. At 0
    // or less it can be claimed at once.
    const int left = activity::onlineGifts[current_] - (progress ? progress->value : 0);
    if (left > 0)
        onlineTime_.start(left);
    else
        setStates(current_, State::claimable);
}

void StayPage::countDown(int left)
{
    // The state comes first, because setStates() writes a time of its own for a claimable gift and
    // the text below has to replace it.
    setStates(current_, left > 0 ? State::countingDown : State::claimable);
    page_.get(fmt::format("item{}", current_ + 1))
        .get<Label>("countTime")
        .setText(minutesText(left));
}

void StayPage::setStates(std::size_t gift, State state)
{
    auto& item = page_.get<Widget>(fmt::format("item{}", gift + 1));
    auto& button = item.get<Button>("Button_get");
    // During the countdown the button is visible but disabled. It works only once the gift is
    // claimable.
    button.setVisible(state == State::claimable || state == State::countingDown);
    PublicApi::setButtonState(button, state == State::claimable);
    item.get("get_img").setVisible(state == State::claimed);
    item.get("alreadyTime").setVisible(state == State::claimed);
    item.get("Image_unlock").setVisible(state == State::locked);
    // Locked gifts keep the full time that initOnline() wrote.
    if (state == State::claimable) item.get<Label>("countTime").setText("00:00");
    if (state == State::claimed) item.get<Label>("countTime").setText(":");
    setGlow(item.get<Widget>("cell"), state == State::claimable);
    // Not every gift needs a piece of the way, so this one is looked up with find() and may be
    // null.
    if (auto* const way = page_.find<Widget>(fmt::format("rate{}", gift + 1)))
        way->get("rate_bg").setVisible(state == State::claimed);
}

// --- Gifts for growing up: the next two that were not taken

void StayPage::initCj()
{
    std::vector<int> open;
    const ActivityProgress* const progress = progressOf(Active::LevelUp);
    for (int tier = 1; tier <= activity::levelGifts; ++tier)
        if (!progress || isOffered(*progress, static_cast<std::size_t>(tier - 1)))
            open.push_back(tier);
    for (std::size_t i = 0; i < 2; ++i) {
        auto& line = page_.get<Widget>(fmt::format("line_{}", i + 1));
        // With a single open tier the second line is hidden, with none both are.
        line.setVisible(i < open.size());
        if (i < open.size()) initCjLine(line, open[i]);
    }
}

void StayPage::initCjLine(Widget& line, int tier)
{
    // The level needed grows with the tier: at ten levels per gift, tier 3 needs level 30.
    const bool reached = app.player().getMainCard().level >= tier * activity::levelsPerGift;
    showRewards(line, "item{}", goodsOf(activityRow(Active::LevelUp, tier)), &panel_);
    line.get<Image>("Image_num")
        .setPicture(loop().pictures.frame(fmt::format("ui_tj_{}.png", tier)));
    // Called for reached tiers as well, because a line is used again for the next tier after a
    // claim and may still be gray from before, or have to become so.
    for (const char* const part :
         {"Image_num", "Image_0", "Image_j", "item1", "item2", "item3", "item4", "item5"})
        PublicApi::makeImageGray(line.get<Widget>(part), !reached);
    auto& button = line.get<Button>("button_receive");
    PublicApi::setButtonState(button, reached);
    // A claim closes the gap: with tiers 2 and 3 in the lines, taking 2 moves 3 up and brings 4
    // into the second.
    button.onTap([this, tier] { claim(Active::LevelUp, tier, [this] { initCj(); }); });
}
