#pragma once

#include "QuestRecords.pb.h"

#include <map>

namespace pb {
class QuestListResponse;
}

// The player's quests as the server told last: those of the story, of the day and of a period, each
// list by the quests' ids.
class QuestManager
{
public:
    using List = std::map<int, pb::QuestInfoPB>;

    void setQuestList(int type, const pb::QuestListResponse& reply);
    // See pb::DefineQuestItem::Type.
    const List& getQuestList(int type) { return lists_[type]; }
    // The server's clock at the last list, for what opens and closes at a certain time.
    int getTimestamp() const { return timestamp_; }

private:
    std::map<int, List> lists_;
    int timestamp_ = 0;
};
