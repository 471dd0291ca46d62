#pragma once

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
    void countdownScheduler();
    void offerGuide();

    const std::shared_ptr<Widget> page_;
    PageView& pages_;
    Paging paging_;
    std::vector<int> questListID; // as they are shown
    std::int64_t ends_ = 0;       // when the first countdown does, by the server's time
    bool asking_ = false;
};
