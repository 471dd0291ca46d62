#pragma once

#include "game/quest/QuestInfo.hpp"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace pb {
class AcceptQuestResponse;
class DoQuestResponse;
class DoTaskResponse;
class QuestDetailResponse;
class QuestListResponse;
class QuestUnlockResponse;
class QuitQuestResponse;
class RewardQuestResponse;
} // namespace pb

// The player's quests: those of the story, of the day and of a period. The server's replies fill
// the lists and change single quests; screens ask here what to show. Of a quest that is in no list
// there is nothing to tell.
class QuestManager
{
public:
    using List = std::map<int, QuestInfo>; // by the quests' ids

    // --- What the server answered
    void setQuestList(int type, const pb::QuestListResponse& reply);
    void setQuestDetail(const pb::QuestDetailResponse& reply);
    void setQuestAccept(const pb::AcceptQuestResponse& reply);
    void setQuestReward(const pb::RewardQuestResponse& reply);
    void setTaskDo(const pb::DoTaskResponse& reply, int num, int quest);
    void setQuestDo(const pb::DoQuestResponse& reply, int cash);
    void setQuestUnlock(const pb::QuestUnlockResponse& reply, int cash);
    void setQuestQuit(const pb::QuitQuestResponse& reply);

    // Whether it did what it was asked for last, for who waits for the answer.
    bool isAccept = false;
    bool isReward = false;
    bool isTaskDo = false;
    bool isQuestDo = false;
    bool isQuestUnlock = false;
    bool isQuestQuit = false;

    // --- The quests. See pb::DefineQuestItem::Type.
    const List& getQuestList(int type) { return lists_[type]; }
    std::optional<int> getQuestType(int id) const;
    const QuestInfo* getQuestDataByID(int id) const;
    QuestState getQuestState(int id) const;
    std::optional<int> getCurrentMainQuestID() const; // where the story is

    // What the player is at: the tasks of the current story quest, whatever its state, and of all
    // others that were accepted.
    struct RunningTask
    {
        int task = 0; // see rules/Tasks.hpp
        int quest = 0;
        int id = 0; // of whom, what or where
    };
    std::vector<RunningTask> getRunningQuestTask() const;

    // --- What is shown of one
    std::string getQuestName(int id) const;
    int getQuestStar(int id) const;
    int getQuestCash(int id) const; // to unlock it, or to finish it at once
    std::vector<define::Reward> getQuestRewardList(int id) const;
    std::vector<std::string> getDialog(int id) const;
    // Seconds until a quest of a period opens today, or until all quests begin anew.
    int getQuestCountdown(int id) const;

    // --- Who stands for it in the city: the one who gives it or, once it is done, who thanks for
    // it
    void setSceneID(std::string id) { sceneID_ = std::move(id); }
    std::string getSceneNPCID(int id) const;
    std::string getRewardNPCID(int id) const;
    std::string getSceneNPCModel(int id) const;
    std::string getSceneNPCIcon(int id) const;

private:
    QuestInfo* find(int id);
    void setQuestDoData(QuestInfo& quest);
    void updateQuestAccept(const QuestInfo& quest) const;

    std::map<int, List> lists_;
    std::string sceneID_;
};
