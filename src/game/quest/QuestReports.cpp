/*
 * Finds the task in the player's own records before reporting work on it; if the quest or the task
 * is not there, nothing is sent and `then` is not called.
 */
#include "game/quest/QuestReports.hpp"

#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"

void sendTaskDo(int quest, int task, int count, engine::Then<bool> then)
{
    const QuestInfo* const info = app.GameSession->getQuest().getQuestDataByID(quest);
    if (const auto* const item = info ? findIn(info->tasks, task) : nullptr)
        PublicApi::Send_Task_Do(*item, quest, count, std::move(then));
}

void sendQuestDetail(int quest, engine::Then<bool> then)
{
    PublicApi::Send_Quest_Detail(quest, std::move(then));
}
