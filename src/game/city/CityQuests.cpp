/*
 * Leads the player through his quests by joining the quest panel, the walk and the server's
 * answers. progressQuest is the centre: it either reports a talk or refreshes the panel, and the
 * panel and the quest ways call back into it or into the walks to people and buildings. asked_
 * holds the one quest whose answer is awaited; an answer about another is dropped. The panel is
 * hidden before a walk and, with a person, opened again on arrival.
 */
#include "game/city/CityQuests.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityWalk.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/NPC.hpp"
#include "game/city/RewardFlight.hpp"
#include "game/common/Find.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestReports.hpp"
#include "game/quest/QuestWays.hpp"
#include "game/quest/UIQuest.hpp"
#include "rules/Tasks.hpp"

#include <utility>

static constexpr int panelOrder = 25; // over all other controls

// The handlers capture this and use panel_, ways_ and walk_ only when they are called. None may
// run during construction, before the members are bound.
CityQuests::CityQuests(MainScene& city, Screen& ui)
    : city_(city),
      walk_(std::make_unique<CityWalk>(city, ui)),
      panel_(ui.add(make<UIQuest>(UIQuest::City{
                        .exitScene =
                            [this] {
                                // Closing the panel also gives up the awaited answer, so a late
                                // one can't bring it back.
                                asked_.reset();
                                panel_.hide();
                                city_.updateMainHeroLevelUp();
                            },
                        .progressQuest = [this](int quest) { progressQuest(quest); },
                        .rewardSpScene =
                            [this](int quest) {
                                flyToHeader(city_, app.quests().getQuestRewardList(quest));
                            }}),
                    panelOrder)),
      ways_(std::make_shared<QuestWays>(QuestWays{
          .progressQuest = [this](int quest) { progressQuest(quest); },
          .moveToNPC = [this](int npc) { moveToNPC(npc); },
          .getBuildingPosition =
              [this](std::string_view building, std::string_view button,
                     std::function<void()> there) {
                  getBuildingPosition(building, button, std::move(there));
              },
          .toPage = [this](Door screen, const Errand& errand) { city_.enter(screen, errand); },
          .toGoods = [this](int type, int goods) { city_.buy(type, goods); }}))
{
    setQuestWays(ways_);
}

// Stands here because the header only declares CityWalk, and the unique_ptr needs the whole type
// to delete it.
CityQuests::~CityQuests() = default;

// --- Leading

// A quest to talk to somebody is told the server at once. If it is still not done after that, the
// player isn't led in a circle.
void CityQuests::progressQuest(int id)
{
    const QuestInfo* const quest = app.quests().getQuestDataByID(id);
    const bool story = id == app.quests().getCurrentMainQuestID();
    const bool elsewhere = asked_ || walk_->isUnderWay();
    // An unknown quest does nothing. The story gives way to a pending answer or a walk, unless
    // isDoNowHand holds; other quests go ahead and take over asked_.
    if (!quest || (story && elsewhere && !isDoNowHand())) return;
    const auto* const talks = findIn(quest->tasks, task::talk);
    asked_ = id;
    // Only a running quest whose talk isn't counted in full goes this way; the others go on to the
    // panel.
    if (talks && quest->info.inprocess() && talks->num() < talks->total()) return talk(id);
    city_.unVisibleBtn();
    panel_.updateQuestUIData(id, {&panel_, [this, id, story] {
                                      if (!isAwaited(id)) return;
                                      if (story &&
                                          app.quests().getQuestState(id) == QuestState::ISUNLOCK)
                                          panel_.hide();
                                      else
                                          panel_.updateTAsk();
                                  }});
}

void CityQuests::leadToReward(int id)
{
    // An open panel is left alone, so what it shows isn't replaced.
    if (!panel_.visible()) progressQuest(id);
}

void CityQuests::talk(int id)
{
    sendTaskDo(id, task::talk, 1, {&panel_, [this, id](bool) {
                                       // isAwaited also clears asked_. Without that, progressQuest
                                       // below would take a story quest as being led elsewhere and
                                       // return.
                                       if (!isAwaited(id)) return;
                                       const QuestInfo* const quest =
                                           app.quests().getQuestDataByID(id);
                                       // Going on only when the quest is no longer in process
                                       // keeps progressQuest and talk from calling each other for
                                       // ever.
                                       if (quest && !quest->info.inprocess()) progressQuest(id);
                                   }});
}

void CityQuests::stop()
{
    // Both are needed: the walk may not have begun while an answer is still on its way.
    asked_.reset();
    walk_->stop();
}

// Whether the player still waits for the answer about a quest, which has come now.
bool CityQuests::isAwaited(int quest)
{
    // If 5 was asked and then 8, the answer for 5 fails here and leaves 8 waiting; the answer for
    // 8 passes once and clears it.
    if (asked_ != quest) return false;
    asked_.reset();
    return true;
}

// Doesn't ask whether the player is under way, and opens the panel without a walk.
void CityQuests::tell(int quest)
{
    asked_ = quest;
    panel_.updateQuestUIData(quest, {&panel_, [this, quest] {
                                         if (isAwaited(quest)) openPanel();
                                     }});
}

void CityQuests::openPanel()
{
    city_.unVisibleBtn();
    panel_.show();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

void CityQuests::moveToNPC(int npc)
{
    panel_.hide();
    // The panel must have its content before this is called, for on arrival it is merely shown.
    walk_->moveToNPC(npc, [this] { openPanel(); });
}

void CityQuests::getBuildingPosition(std::string_view building, std::string_view button,
                                     std::function<void()> there)
{
    panel_.hide();
    walk_->getBuildingPosition(building,
                               [this, key = std::string(button), there = std::move(there)] {
                                   // Looked up only on arrival. A missing or folded button gets no
                                   // pointer, but what was to happen there still happens.
                                   const Button* const target = city_.doors().fanButton(key);
                                   if (target && target->visible()) TOQUESTGUIDE(*target, city_);
                                   if (there) there();
                               });
}

// --- Whoever is touched

// The quest about which somebody has something to say now: he gives it, or waits for its end.
std::optional<int> CityQuests::questOf(int npc) const
{
    const auto story = app.quests().getCurrentMainQuestID();
    if (!story) return {};
    // The quest data gives people's ids as text, so the number is turned into text once for all
    // comparisons.
    const std::string id = std::to_string(npc);
    // While the story runs, a person speaks only about a running talk task whose reward lies with
    // him. The first match wins, and it may belong to a side quest.
    if (app.quests().getQuestState(*story) == QuestState::INPROCESS) {
        for (const auto& running : app.quests().getRunningQuestTask())
            if (running.task == task::talk && id == app.quests().getRewardNPCID(running.quest))
                return running.quest;
        return {};
    }
    const bool waits =
        id == app.quests().getSceneNPCID(*story) || id == app.quests().getRewardNPCID(*story);
    const int level = app.quests().getQuestDataByID(*story)->define.accept_lv;
    // With an accept_lv of 12 and a player at level 11, even the right person has no quest yet and
    // says his ordinary words.
    return waits && level <= app.GameSession->getPlayerInfo().level ? story : std::nullopt;
}

void CityQuests::_AddNpcCallBack(const NPC& npc)
{
    if (const auto quest = questOf(npc.id)) return progressQuest(*quest);
    // Filled before the walk, because moveToNPC opens the panel as it is when the hero arrives.
    panel_.updateNormalQuestUI(app.GameData->getSceneNPCDefine().get("changan").get(npc.id));
    moveToNPC(npc.id);
}
