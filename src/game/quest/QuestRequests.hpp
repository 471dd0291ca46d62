#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class QuestTaskItemPB;
} // namespace pb

namespace PublicApi {

// --- Quests. The types are those of pb::DefineQuestItem.
void Send_Quest_List(int type, Then<bool> then = {});
void Send_Quest_Detail(int quest_id, Then<bool> then);
void Send_Quest_Accept(int quest_id, Then<bool> then);
void Send_Quest_Reward(int quest_id, Then<bool> then);
void Send_Quit_Quest(int quest_id, Then<bool> then);
// For diamonds: finishes a quest at once, or unlocks it.
void Send_Quest_Do(int quest_id, int cash, Then<bool> then);
void Send_Quest_Unlock(int quest_id, int unlock_cash, Then<bool> then);
// Tells how much of a quest's task was done, where only the client can see it.
void Send_Task_Do(const pb::QuestTaskItemPB& task, int quest_id, int num, Then<bool> then);

} // namespace PublicApi
