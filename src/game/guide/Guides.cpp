/*
 * Answers the screens' calls about guides with constants or with nothing, and sends quests on by
 * the ways that questWays() returns.
 */
#include "game/guide/Guides.hpp"

#include "game/App.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestWays.hpp"
#include "rules/Tasks.hpp"

#include <cstdlib>

using namespace engine;

bool isDoNowHand()
{
    return false;
}
void TOGUIDEBYTOUCH(int) {}
void TOGUIDEBYID(int) {}

void toGuide(std::string_view, int, const GuidePlace&) {}
bool getStatesByName(std::string_view)
{
    return true;
}

void updateTAsk(int quest, QuestStep step)
{
    const auto ways = questWays();
    if (!ways) return;
    const QuestManager& quests = app.GameSession->getQuest();
    // Fresh and finished quests lead to their NPC. One in progress goes on only if it is found and
    // its tasks include talk; otherwise nothing happens.
    if (step != QuestStep::inProgress)
        ways->moveToNPC(std::atoi(quests.getSceneNPCID(quest).c_str()));
    else if (const QuestInfo* const info = quests.getQuestDataByID(quest);
             info && info->tasks.contains(task::talk))
        ways->progressQuest(quest);
}
void TOQUESTGUIDE(const Rect&, Node&, int) {}
void QuestGuideDo(int, int, Node&, const std::optional<Rect>&) {}
void QuestGuideDo(Node&) {}
