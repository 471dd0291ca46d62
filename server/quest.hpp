#pragma once

#include "Quest.pb.h"
#include "rules/definitions/Definitions.hpp"
#include "server/Account.pb.h"

namespace server {

// Tells all quests that something was done: which task, of what or whom, and how often.
void countTask(const Definitions& rules, Player& player, int task, int id, int num);

// All quests of a type, see pb::DefineQuestItem::Type, and how far the player is in each.
void listQuests(const Definitions& rules, const Player& player, int type,
                pb::QuestListResponse& reply);

// Quests of the day are open again if one has begun between these moments. Theirs begins at two in
// the morning. What was paid for waits until its reward is fetched.
void startDayOfQuests(const Definitions& rules, Player& player, std::int64_t before,
                      std::int64_t now);

} // namespace server
