// What the client asks the server about quests.

#include "game/quest/QuestRequests.hpp"

#include "game/net/Ask.hpp"
#include "game/quest/QuestManager.hpp"

void PublicApi::Send_Quest_List(int type, Then<bool> then)
{
    const auto fill = [type](pb::QuestListRequest& request) { request.set_type(type); };
    // The type asked for is kept for the reply, since setQuestList has to be told which list to
    // replace.
    const auto take = [type](const auto& reply) { app.quests().setQuestList(type, reply); };
    askForAll(api::QuestList, fill, take, then);
}

void PublicApi::Send_Quest_Detail(int quest_id, Then<bool> then)
{
    const auto fill = [=](pb::QuestDetailRequest& request) { request.set_quest_id(quest_id); };
    const auto take = [](const auto& reply) { app.quests().setQuestDetail(reply); };
    askForAll(api::QuestDetail, fill, take, then);
}

// Asks for something to be done with one quest, which the records then hear of.
template <class Request, class Reply>
static void askFor(const api::Entry<Request, Reply>& entry, int quest_id,
                   void (QuestManager::*take)(const Reply&), const engine::Then<bool>& then)
{
    // The closures copy the id, the handler and `then`, because the reply may come after this
    // function has returned.
    ask(
        entry, [quest_id](Request& request) { request.set_quest_id(quest_id); },
        [take, then](const Reply& reply) {
            (app.quests().*take)(reply);
            // Comes after the records have changed, so that `then` already finds the quest in its
            // new step.
            tell(then, reply);
        });
}

void PublicApi::Send_Quest_Accept(int quest_id, Then<bool> then)
{
    askFor(api::AcceptQuest, quest_id, &QuestManager::setQuestAccept, then);
}
void PublicApi::Send_Quest_Reward(int quest_id, Then<bool> then)
{
    askFor(api::RewardQuset, quest_id, &QuestManager::setQuestReward, then);
}
void PublicApi::Send_Quit_Quest(int quest_id, Then<bool> then)
{
    askFor(api::QuitQuest, quest_id, &QuestManager::setQuestQuit, then);
}

void PublicApi::Send_Quest_Do(int quest_id, int cash, Then<bool> then)
{
    const auto fill = [=](pb::DoQuestRequest& request) {
        request.set_quest_id(quest_id);
        request.set_cash(cash);
    };
    // The same cash goes out with the request and into setQuestDo, where charge gets it along with
    // the change that the reply names.
    ask(api::DoQuest, fill, [cash, then](const pb::DoQuestResponse& reply) {
        app.quests().setQuestDo(reply, cash);
        // `then` hears the manager's flag and not just the reply's outcome: it is false as well
        // when the server agreed but charge returned false.
        then(app.quests().isQuestDo);
    });
}

void PublicApi::Send_Quest_Unlock(int quest_id, int unlock_cash, Then<bool> then)
{
    const auto fill = [=](pb::QuestUnlockRequest& request) {
        request.set_quest_id(quest_id);
        request.set_unlock_cash(unlock_cash);
    };
    ask(api::QuestUnlock, fill, [unlock_cash, then](const pb::QuestUnlockResponse& reply) {
        app.quests().setQuestUnlock(reply, unlock_cash);
        // As with finishing a quest, the flag includes what charge returned, and it is read only
        // after setQuestUnlock has set it.
        then(app.quests().isQuestUnlock);
    });
}

void PublicApi::Send_Task_Do(const pb::QuestTaskItemPB& task, int quest_id, int num,
                             Then<bool> then)
{
    // Holds the task by reference, so it has to run before this function returns; the closure for
    // the reply copies what it needs.
    const auto fill = [&](pb::DoTaskRequest& request) {
        // A number that the TaskIdPB enum doesn't know is sent as 0.
        request.set_task_id(pb::TaskIdPB_IsValid(task.task_id()) ? task.task_id() : 0);
        request.set_id(task.id());
        request.set_num(num);
    };
    ask(api::DoTask, fill, [quest_id, num, then](const pb::DoTaskResponse& reply) {
        // setTaskDo adds num to the count kept here, so it must be the same amount that was sent.
        app.quests().setTaskDo(reply, num, quest_id);
        tell(then, reply);
    });
}
