#pragma once

#include "game/battle/StagePlan.hpp"
#include "game/scenes/Screen.hpp"

#include <string>

// The story around a fight, line by line: the player's hero speaks from the left, all others from
// the right. A tap anywhere goes on.
class UIDialog : public Screen
{
public:
    // `ended` is called when the last line has been read and nothing of it is left.
    UIDialog(define::Dialog lines, std::string playerName, Then<> ended);

    void setTitleName(const std::string& title);

private:
    void loadSpeaking();
    void setName(const std::string& speaker);
    void step();

    const define::Dialog dialogarray;
    const std::string _playerName;
    const Then<> _ended;
    std::size_t presentnum = 0; // the line that is shown
};
