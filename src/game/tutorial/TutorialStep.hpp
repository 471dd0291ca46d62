#pragma once

#include "engine/Geometry.hpp"

#include <optional>
#include <string>
#include <vector>

// One thing that the new player's tutorial shows, or has shown to it. The list of them is written
// in resource/ui/tutorial.json.
struct TutorialStep
{
    std::string guide_id;
    std::string next_guide_id;
    // The number of the group that it belongs to, which is as far as the server remembers. A player
    // who comes back begins with the first step of a group.
    int new_id = 0;

    // --- What is pointed at. Without a place there is only the text.
    std::optional<engine::Vec2> pos; // the middle of the target
    std::string sign;                // of a building, which is where the city's view has it
    engine::Size size;
    engine::Size touch_size;
    std::optional<engine::Rect> lit; // what isn't dimmed, if there is more to be read
    std::string hole; // the pictures whose shapes the hole has in what is dimmed, and its frame
    std::string frame;
    enum Touches
    {
        all = 0,    // reach the screen
        none = 1,   // does, and any leads on to the next step
        inside = 2, // those that begin inside the target do
    };
    std::optional<int> isSwallowTouches;
    std::vector<std::string> des;        // the hint, line by line
    std::optional<engine::Vec2> des_pos; // where it stands, if not beside the target
    bool isAddBtn = false;               // with the mark of a tap that leads on

    // --- What is shown by others, who tell when they are done
    std::string building; // the hero walks there
    bool MainScene_doFunGuide = false;
    int Stage_doNewGuide = 0;

    // --- Where a player who comes back goes on, by the state of a quest of the story
    enum Quest
    {
        opening = 1, // the step leads to the quest
        claiming = 2 // or takes its reward
    };
    int isQuest = 0;
    int quest_id = 0;
    struct
    {
        std::string inProcess;
        std::string canRewarded;
    } next_guide_list;
};

// In the order in which they come, most of the time.
std::vector<TutorialStep> readTutorial();
