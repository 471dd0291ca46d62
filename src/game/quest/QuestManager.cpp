#include "game/quest/QuestManager.hpp"

#include "Quest.pb.h"

void QuestManager::setQuestList(int type, const pb::QuestListResponse& reply)
{
    if (reply.response().result() != 1) return;
    List& list = lists_[type];
    list.clear();
    const auto take = [&list](const auto& quests) {
        for (const auto& quest : quests) list[quest.quest_id()] = quest.info();
    };
    switch (type) {
    case pb::DefineQuestItem::TYPE_THROWAWAY: take(reply.throwawaylist()); break;
    case pb::DefineQuestItem::TYPE_DAILY: take(reply.dailylist()); break;
    case pb::DefineQuestItem::TYPE_PERIOD: take(reply.periodlist()); break;
    default: take(reply.bountylist());
    }
    timestamp_ = reply.timestamp();
}
