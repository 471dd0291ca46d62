/*
 * Draws the bounty board from the quests that app.quests() holds. Fresh lists come through
 * sendQuestList; sortQuest then puts their ids in order into questListID, lays out the cards and
 * starts the countdown. A card's number is its index in questListID, so drawing, the times and the
 * guide find a quest's card by that index. Giving up a quest and the end of the countdown both ask
 * for fresh data and, if that is granted, come back to sortQuest.
 */
#include "game/quest/UIPostReward.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/PageView.hpp"
#include "game/App.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/TimeText.hpp"
#include "game/quest/QuestCard.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/quest/QuestWays.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <tuple>

using Type = pb::DefineQuestItem;

static constexpr int cardsOnPage = 6;

UIPostReward::UIPostReward()
    : Screen("UITask.ExportJson"),
      page_(takeTemplate<Widget>("Panel_68")),
      pages_(get<PageView>("PageView_58")),
      paging_(pages_, get<Widget>("paging")),
      countdown_(
          *this, [this](int) { showTimes(); }, [this](auto then) { askAgain(then); })
{
    get<Button>("close").onTap([this] { exit(); });
    get<Button>("Button_message").onTap([this] { openHelp(*this, "bounties"); });
}

void UIPostReward::sendQuestList(Then<bool> then)
{
    // The lists are asked for one after the other, and then is called once: with false if the
    // first is refused, otherwise with the answer to the second. No screen is involved, hence
    // forever.
    PublicApi::Send_Quest_List(Type::TYPE_DAILY, {forever, [then](bool agreed) {
                                                      if (!agreed) return then(false);
                                                      PublicApi::Send_Quest_List(Type::TYPE_PERIOD,
                                                                                 then);
                                                  }});
}

// --- Drawing

// Quests of a period come first; of each kind, those that ask for something to be done.
static int rankOf(const QuestInfo& quest)
{
    switch (quest.getState()) {
    case QuestState::ISUNLOCK: return 1;
    case QuestState::CANREWARD: return 2;
    case QuestState::INPROCESS: return 3;
    default: return 4;
    }
}

void UIPostReward::sortQuest()
{
    // Tuples compare from left to right: the negated type puts the higher type number first, then
    // the rank decides, then the id, so equal ranks keep a fixed order.
    std::vector<std::tuple<int, int, int>> order; // kind, rank, id
    int next = std::numeric_limits<int>::max();
    for (const int type : {Type::TYPE_PERIOD, Type::TYPE_DAILY})
        for (const auto& [id, quest] : app.quests().getQuestList(type)) {
            // Claimed quests get no card, yet their countdown counts here too, so the board also
            // asks again when one of those runs out.
            next = std::min(next, app.quests().getQuestCountdown(id));
            if (!quest.info.isrewarded()) order.emplace_back(-type, rankOf(quest), id);
        }
    std::ranges::sort(order);
    questListID.clear();
    for (const auto& [type, rank, id] : order) questListID.push_back(id);
    createQuestUI(static_cast<int>(order.size()));
    countdown_.start(next);
}

Widget& UIPostReward::card(int number) const
{
    // Card 7 is bounty_2 on page 1: 7 / 6 gives the page, counted from 0, and 7 % 6 + 1 the name,
    // counted from 1.
    return pages_.item(number / cardsOnPage)
        .get<Widget>(fmt::format("bounty_{}", number % cardsOnPage + 1));
}

void UIPostReward::createQuestUI(int count)
{
    // Rounded up: 7 quests take 2 pages, and the 5 places left over are hidden below; 0 quests
    // take none.
    const int pages = (count + cardsOnPage - 1) / cardsOnPage;
    // Must be read before pages are added. A redraw that finds pages already there does not jump
    // to a finished quest.
    const bool opens = pages_.count() == 0;
    while (pages_.count() < pages) pages_.push(copy(*page_));
    while (pages_.count() > pages) pages_.removeItem(pages);
    paging_.update();
    get("all_done").setVisible(count == 0);
    for (int i = 0; i < pages * cardsOnPage; ++i) {
        card(i).setVisible(i < count);
        if (i < count) setQuestItem(card(i), questListID[static_cast<std::size_t>(i)]);
    }
    if (opens) showFinished();
    offerGuide();
    // showFinished and offerGuide may have turned the page since the update above.
    paging_.update();
}

// A reward that waits is in view.
void UIPostReward::showFinished()
{
    const auto done = std::ranges::find(questListID, QuestState::CANREWARD,
                                        [](int id) { return app.quests().getQuestState(id); });
    if (done != questListID.end())
        pages_.setPage(static_cast<int>(done - questListID.begin()) / cardsOnPage);
}

void UIPostReward::setQuestItem(Widget& card, int id)
{
    showQuestCard(card, *app.quests().getQuestDataByID(id));
    // The handlers keep the id, not the card's number, which may belong to another quest after the
    // next sort.
    card.onTap([this, id] { touchCard(id); });
    card.get<Button>("btn_fq").onTap([this, id] { quitQuest(id); });
}

// The first card of the day.
void UIPostReward::offerGuide()
{
    constexpr const char* guide = "main_task_icon";
    if (getStatesByName(guide)) return;
    const auto daily = std::ranges::find_if(questListID, [](int id) {
        return app.quests().getQuestType(id) == Type::TYPE_DAILY &&
               app.quests().getQuestState(id) != QuestState::ISUNLOCK;
    });
    if (daily == questListID.end()) return;
    const int number = static_cast<int>(daily - questListID.begin());
    pages_.setPage(number / cardsOnPage);
    const Rect button = placeOn(*this, card(number).get("btn_statws"));
    toGuide(guide, 1, {.Layer = this, .pos = Vec2{button.middle().x, button.y}, .upOrDown = 1});
}

// --- Touches

void UIPostReward::touchCard(int quest)
{
    // Asked anew at the touch, since the state may have changed after the card was drawn. ISUNLOCK
    // means a quest that is still locked.
    const QuestState state = app.quests().getQuestState(quest);
    if (state == QuestState::NOTEXECUT)
        return PublicApi::setErrorNoticeMessage("任务暂时不可以进行");
    if (state == QuestState::ISUNLOCK)
        return PublicApi::setErrorNoticeMessage("尚未解锁，请达到等级再来试试吧");
    exit();
    // Without a city there are no ways, and the board just closes.
    if (const auto ways = questWays()) ways->progressQuest(quest);
}

void UIPostReward::quitQuest(int quest)
{
    const Then<bool> draw{this, [this](bool) { sortQuest(); }};
    PublicApi::Send_Quit_Quest(quest, {this, [quest, draw](bool agreed) {
                                           if (!agreed) return;
                                           if (app.quests().getQuestType(quest) == Type::TYPE_DAILY)
                                               PublicApi::Send_Quest_Detail(quest, draw);
                                           else
                                               PublicApi::Send_Quest_List(Type::TYPE_PERIOD, draw);
                                       }});
}

// --- Time

void UIPostReward::showTimes()
{
    for (std::size_t i = 0; i < questListID.size(); ++i)
        card(static_cast<int>(i))
            .get<Label>("time")
            .setText(hoursText(app.quests().getQuestCountdown(questListID[i])));
}

// The first countdown is over: another day has begun, or a quest opens.
void UIPostReward::askAgain(const Then<bool>& answered)
{
    // On success sortQuest starts the next countdown before the answer is passed on. After a
    // refusal the board stays as it was drawn.
    sendQuestList({this, [this, answered](bool agreed) {
                       if (agreed) sortQuest();
                       answered(agreed);
                   }});
}
