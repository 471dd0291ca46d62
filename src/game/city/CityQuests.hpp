#pragma once

#include "game/scenes/Screen.hpp"

#include <memory>
#include <optional>

class CityWalk;
class MainScene;
class NPC;
class UIQuest;
struct QuestWays;

// How the player comes on with his quests in the city: he is led to people and to buildings, and
// whoever he comes to or touches speaks to him.
class CityQuests
{
public:
    CityQuests(MainScene& city, Screen& ui);
    ~CityQuests();

    // Leads on with a quest. The story waits while the player is led elsewhere.
    void progressQuest(int quest);
    // To whoever has promised something for it.
    void leadToReward(int quest);
    // The player has turned to something else, and is led nowhere.
    void stop();
    // Tells at once what one is about, wherever the player stands.
    void tell(int quest);
    // Somebody was touched.
    void _AddNpcCallBack(const NPC& npc);

    CityWalk& walk() const { return *walk_; }
    const UIQuest& panel() const { return panel_; }

private:
    void talk(int quest);
    bool isAwaited(int quest);
    void openPanel();
    void moveToNPC(int npc);
    void getBuildingPosition(std::string_view building, std::string_view button,
                             std::function<void()> there);
    std::optional<int> questOf(int npc) const;

    MainScene& city_;
    std::unique_ptr<CityWalk> walk_;
    UIQuest& panel_;
    std::shared_ptr<const QuestWays> ways_;
    std::optional<int> asked_; // about this one, before anybody is led on with it
};
