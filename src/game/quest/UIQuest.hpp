#pragma once

#include "game/quest/QuestInfo.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>
#include <string>
#include <vector>

namespace define {
struct SceneNpc;
}

// The panel in which quests are told. The city's people and the player's hero speak in turn; the
// player accepts a quest here, pays for it, and claims what it is worth. Who has no quest mutters a
// line to himself.
class UIQuest : public Screen
{
public:
    // What happens around it.
    struct City
    {
        std::function<void()> exitScene; // everything is said: the panel goes
        std::function<void(int quest)> progressQuest;
        std::function<void(int quest)> rewardSpScene; // its rewards have been claimed
    };
    explicit UIQuest(City city);

    // Asks how far a quest is and draws it. One with which nothing can be done closes the panel.
    void updateQuestUIData(int quest, Then<> drawn = {});
    void updateNormalQuestUI(const define::SceneNpc& person);
    // Leads the player on with the quest.
    void updateTAsk() const;

private:
    void updateQuestUI();
    void showRewards(const std::vector<define::Reward>& rewards);
    void showSpeaker(const std::string& picture, const std::string& model);
    void updateQuestString();
    void updateBtnStates();

    void _Exit();
    void accept();
    void pay();
    void claim();
    void celebrate(int quest);
    void goOn(int quest);
    void questRewardCallBack(int quest);
    Then<bool> redrawAfter(const char* button, std::function<void()> agreed);
    void lookAgain(int quest);

    const City city_;
    int nowQuestID = 0;                                // none while somebody mutters
    int wanted = 0;                                    // the one that is drawn next
    QuestState questStateMark = QuestState::NOTEXECUT; // as it was drawn
    std::vector<std::string> stringDialog;
    std::size_t dialogJS = 0; // the line that is shown; the hero has every second one
};
