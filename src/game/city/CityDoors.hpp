#pragma once

#include "engine/Geometry.hpp"

#include <functional>
#include <string_view>
#include <vector>

namespace engine {
class Armature;
class Button;
class Image;
class Node;
} // namespace engine
class CityMap;
class MainScene;
class Screen;
struct FanButton;

// The doors of the city. An icon floats over each building: some open a screen, the others unfold a
// fan of buttons at the lower edge. Mail and lottery can be touched themselves.
class CityDoors
{
public:
    CityDoors(MainScene& city, CityMap& map, const Screen& ui);

    // As if the player had pressed the icon over a building: "main_pet_icon".
    void press(std::string_view building);
    // Where the hero stands when he has come to a building.
    static engine::Vec2 walkPoint(std::string_view building);
    static const char* buildingName(std::string_view building); // as the way there says it
    // A button of a fan by its key: "main_skill_icon".
    engine::Button* fanButton(std::string_view key) const;

    // The sign over a building, wherever the view has it.
    const engine::Node& sign(std::string_view building) const;

    // Folds all fans, since something was touched: the door of a feature, by its name, or none.
    void unVisibleBtn(std::string_view entered = {});
    static constexpr double popInSeconds = 0.4;
    static void popIn(engine::Button& button); // a button of a fan comes
    // One round of light over the icon of a building.
    void showIconShining(std::string_view building, std::function<void()> then);
    void setBtnHX(); // the icons breathe, unless a guide points at one
    // The marks for new letters, and for rewards that wait at the bounty board.
    void updateMarks();

private:
    void addBuildings();
    void addIcons();
    void setFunIcon();
    void clear(const engine::Node& buttons);
    void unfold(std::string_view building);
    void pressFan(const FanButton& row);

    MainScene& city_;
    CityMap& map_;
    engine::Armature& shine_;
    std::function<void()> shone_;
    engine::Image* newMail_ = nullptr;
    engine::Image* reward_ = nullptr;
    std::vector<engine::Image*> icons_; // and what they lie on
    std::vector<engine::Button*> fans_; // in the order of their table
};
