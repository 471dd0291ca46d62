#pragma once

#include "game/scenes/Screen.hpp"

#include <memory>
#include <optional>

namespace engine {
class Button;
}
class CityWalk;
class MainScene;

// Where the story is, at the lower left of the city. It follows the player's record; a press leads
// on to whoever is next.
class QuestTracker
{
public:
    QuestTracker(MainScene& city, Screen& ui);
    ~QuestTracker();

    // Asks the server, since much of what quests want is done on other screens.
    void reFreshQuestState();
    // Leads on with a quest.
    void progressQuest(int quest);
    CityWalk& walk() const { return *walk_; }

private:
    struct Shown // what is drawn now
    {
        int quest = 0;
        int state = 0;
        bool operator==(const Shown&) const = default;
    };
    void updateSceneQuestUI();
    void press();
    void talk(int quest);

    MainScene& city_;
    Button& btnQuest;
    Button& btn_task;
    std::unique_ptr<CityWalk> walk_;
    std::optional<Shown> shown_;
};
