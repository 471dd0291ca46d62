#pragma once

#include "game/pieces/Countdown.hpp"
#include "game/pieces/Paging.hpp"
#include "game/scenes/Screen.hpp"

#include <cstdint>
#include <vector>

// The bounty board, with all that is to be done today or for some weeks. A card leads to whoever
// pays for it, or gives it up.
class UIPostReward : public Screen
{
public:
    UIPostReward();

    // Asks for both lists of quests.
    static void sendQuestList(Then<bool> then);
    // Draws the board by them.
    void sortQuest();

private:
    void createQuestUI(int count);
    Widget& card(int number) const;
    void setQuestItem(Widget& card, int quest);
    void touchCard(int quest);
    void quitQuest(int quest);
    void showTimes();
    void askAgain(const Then<bool>& answered);
    void showFinished();
    void offerGuide();

    const std::shared_ptr<Widget> page_;
    PageView& pages_;
    Paging paging_;
    std::vector<int> questListID; // as they are shown
    Countdown countdown_;         // of the quest that changes next
};
