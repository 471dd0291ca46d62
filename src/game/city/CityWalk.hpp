#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <optional>

namespace engine {
class Image;
class Label;
} // namespace engine
class MainScene;

// The hero's way to somebody or to a building, for a quest. What he comes for is done when he is
// there; whoever sends him elsewhere ends it.
class CityWalk
{
public:
    CityWalk(MainScene& city, Screen& ui);

    // To one of the city's people, by his id.
    void moveToNPC(int npc, std::function<void()> there = {});
    // To a building, whose icon is pressed then: "main_pet_icon".
    void getBuildingPosition(std::string_view building, std::function<void()> there = {});
    // The same for the tutorial, which hears of it and leaves the press to the player.
    void getBuildingPosition_guide(std::string_view building);
    void stop();
    bool isUnderWay() const { return nowPosition.has_value(); }

private:
    void start(Vec2 target, const std::string& name, std::function<void()> there);
    void setOut(Vec2 target, std::function<void()> there);
    void heroPathFinding(const std::string& name);
    void scheduleQuest(double seconds);
    bool isThere() const;

    MainScene& city_;
    Node& ui_;
    Label& label_;
    engine::Image& plate_; // behind it
    std::optional<Vec2> nowPosition;
    std::function<void()> there_;
    double stopped_ = 0; // seconds for which he has stood still
};
