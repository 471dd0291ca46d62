/*
 * Shows the current main quest on a button and keeps it in step with the player's record. The
 * record is compared each frame with what was drawn last, and the button's contents are rebuilt
 * only when quest or state differ. A press goes on to the city's quests, which tell about the
 * quest or move it forward. A check every second uses the same drawn state to decide whether an
 * idle player should be pointed to the tracker.
 */
#include "game/city/QuestTracker.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestReports.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace {
struct StateLook
{
    const char* text = "";
    const char* color = "white";
    const char* stamp = nullptr;
    Vec2 place = {};
};
} // namespace
// By the tracker's state: nothing to do, locked, to be accepted, in progress, done.
static constexpr StateLook looks[]{
    {},
    {"未解锁", "red"},
    {"未领取", "battlegreen", "quest_states_no.png", {236, 42}},
    {"进行中", "white", "quest_states_ing.png", {236, 42}},
    {"已完成", "yellow", "quest_states_com.png", {236, 45}},
};

// An index into the table above, as are the numbers returned below; rows and numbers must change
// together.
static constexpr int lockedState = 1;

// The first flag that holds wins, so a quest whose reward is ready counts as done whatever the
// other flags say. An unlocked quest with no flag set gets row 0, which has no text and no stamp.
static int stateOf(const QuestInfo& quest)
{
    if (quest.info.canrewarded()) return 4;
    if (quest.info.canaccept()) return 2;
    if (quest.info.inprocess()) return 3;
    return quest.info.isunlocked() ? 0 : lockedState;
}

static std::shared_ptr<Button> makeTracker()
{
    auto button = make<Button>(loop().pictures.frame("quest_anniu.png"));
    button->setName("btnQuest");
    button->setAnchor({0.5f, 0});
    button->setPosition(203, 118);
    return button;
}

QuestTracker::QuestTracker(MainScene& city, Screen& ui)
    : city_(city),
      ui_(ui),
      btnQuest(ui.add(makeTracker(), 24)),
      btn_task(ui.get<Button>("btn_quest"))
{
    btnQuest.onTap([this] { press(false); });
    btn_task.onTap([this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        press(true);
    });
    // Draws at once, and so fills shown_ before the timer below reads it without a check.
    updateSceneQuestUI();
    ui.everyFrame([this] { updateSceneQuestUI(); });
    ui.every(1, [this] { remind(); });
}

// Whoever comes back with a quest done is led to its reward. The tutorial has something else to
// show at first.
void QuestTracker::reFreshQuestState()
{
    const auto quest = app.quests().getCurrentMainQuestID();
    if (!quest) return;
    // The id is copied since the answer comes later, but the quest's state is read only then, when
    // the record is up to date.
    sendQuestDetail(*quest, {&btnQuest, [this, quest = *quest](bool) {
                                 const bool done =
                                     app.quests().getQuestState(quest) == QuestState::CANREWARD;
                                 if (done && city_.visible() && !isGuanZiReward())
                                     city_.quests().leadToReward(quest);
                             }});
}

void QuestTracker::updateSceneQuestUI()
{
    const auto id = app.quests().getCurrentMainQuestID();
    const QuestInfo* const quest = id ? app.quests().getQuestDataByID(*id) : nullptr;
    btnQuest.setVisible(quest);
    btn_task.setVisible(quest);
    // No quest counts as quest 0 in state 0. shown_ starts without a value, which equals neither,
    // so the first call always gets past the comparison.
    const Shown now = quest ? Shown{*id, stateOf(*quest)} : Shown{};
    if (shown_ == now) return;
    shown_ = now;
    btnQuest.removeAllChildren();
    if (!quest) return;
    const StateLook& look = looks[now.state];
    // A quest X in progress gives "<white>【</><wheat>X</><white>】</><white>进行中</>".
    const std::string line = fmt::format("<white>【</><wheat>{}</><white>】</><{}>{}</>",
                                         quest->define.name, look.color, look.text);
    btnQuest.add(make<UIRichText>(line, 20, Size{250, 44})).setPosition(133, 13);
    if (look.stamp)
        btnQuest.add(make<Sprite>(loop().pictures.frame(look.stamp))).setPosition(look.place);
}

// One of the two buttons also tells again what a quest is about.
void QuestTracker::press(bool tells)
{
    city_.unVisibleBtn();
    const auto id = app.quests().getCurrentMainQuestID();
    const QuestInfo* const quest = id ? app.quests().getQuestDataByID(*id) : nullptr;
    if (!quest) return PublicApi::setErrorNoticeMessage("暂时还没有任务哦");
    const int level = quest->define.accept_lv;
    // At level 9, a quest for level 10 gives the notice with "10" and a pointer to the experience,
    // and goes no further.
    if (level > app.GameSession->getPlayerInfo().level) {
        PublicApi::setErrorNoticeMessage(fmt::format("此任务{}级可解锁", level));
        constexpr Rect experience{235, 705, 0, 0};
        return TOQUESTGUIDE(experience, *loop().scenes.current(), 1);
    }
    // Only a quest in progress is told again; in any other state both buttons do the same.
    if (tells && quest->getState() == QuestState::INPROCESS)
        city_.quests().tell(*id);
    else
        city_.quests().progressQuest(*id);
}

// --- Who has done nothing for a while is shown where the story goes on

void QuestTracker::remind()
{
    constexpr int patience = 30;
    if (isDoNowHand() || !shown_->quest || shown_->state == lockedState) return;
    if (city_.quests().panel().visible()) { // he reads
        app.IdleWatch->setEndTouchTime();
        // Returns before the idle flag is touched, so an open panel neither uses up the reminder
        // nor renews it.
        return QuestGuideDo(ui_);
    }
    const bool idle = app.IdleWatch->idleSeconds() >= patience;
    // Once for each stretch of idleness: at 30 seconds the guide is tried, at 31 the flag holds it
    // back, and a count below 30 clears it. The flag is set even if the guide found a reason not
    // to appear.
    if (idle && !reminded_) questGuide();
    reminded_ = idle;
}

void QuestTracker::questGuide()
{
    constexpr Rect tracker{210, 184, 0, 0};
    const Node& scene = *city_.parent();
    // Only other visible screens beside the city cover it; plain nodes on the scene don't count.
    const bool covered = std::ranges::any_of(scene.children(), [this](const auto& node) {
        return node.get() != &city_ && node->visible() && dynamic_cast<const Screen*>(node.get());
    });
    if (covered || !city_.visible() || city_.quests().panel().visible()) return;
    // A guide may already hang on any of these three, and a second one must not be put beside it.
    for (const Node* const host :
         {&scene, static_cast<const Node*>(&city_), static_cast<const Node*>(&ui_)})
        if (host->childByTag(UIGuide::guideTag)) return;
    TOQUESTGUIDE(tracker, ui_, 2);
}
