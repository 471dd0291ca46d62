#pragma once

#include "QuestRecords.pb.h"
#include "rules/definitions/Quest.hpp"

#include <map>
#include <string>
#include <vector>

// What can be done with a quest now.
enum class QuestState
{
    ISUNLOCK, // nothing before it is paid for
    CANACCEPT,
    INPROCESS,
    CANREWARD,
    NOTEXECUT // nothing at all
};

// One of the player's quests: how far it is, as the server told last, and what it is about.
class QuestInfo
{
public:
    explicit QuestInfo(int id);

    int quest_id;
    pb::QuestInfoPB info;                     // its flags alone
    std::map<int, pb::QuestTaskItemPB> tasks; // by their numbers, see rules/Tasks.hpp
    define::Quest define;

    // Tasks that are not named stay as they were.
    void updateInfo(const pb::QuestInfoPB& told);
    // Prices and what the bounty board shows are always the table's.
    void updateDefine(const pb::DefineQuestItem& told);
    void setStep(bool canAccept, bool inProcess, bool canRewarded);

    QuestState getState() const;
    bool isEveryTaskDone() const;
    std::vector<std::string> getAcceptDialog() const;
    std::vector<std::string> getRewardDialog() const;
};
