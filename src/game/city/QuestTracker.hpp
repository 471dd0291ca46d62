#pragma once

#include "game/scenes/Screen.hpp"

#include <optional>

namespace engine {
class Button;
}
class MainScene;

// Where the story is, at the lower left of the city. It follows the player's record; a press leads
// on to whoever is next.
class QuestTracker
{
public:
    QuestTracker(MainScene& city, Screen& ui);

    // Asks the server, since much of what quests want is done on other screens.
    void reFreshQuestState();
    // Points at the tracker, unless there is something else to look at.
    void questGuide();

private:
    struct Shown // what is drawn now
    {
        int quest = 0;
        int state = 0;
        bool operator==(const Shown&) const = default;
    };
    void updateSceneQuestUI();
    void press(bool tells);
    void remind();

    MainScene& city_;
    Screen& ui_;
    Button& btnQuest;
    Button& btn_task;
    std::optional<Shown> shown_;
    bool reminded_ = false; // since the last touch
};
