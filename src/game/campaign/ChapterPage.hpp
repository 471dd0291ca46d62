#pragma once

#include "engine/Button.hpp"
#include "engine/Image.hpp"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class PlayerChapterInfo;

// A stage of a chapter, or a city of hell, as the map shows it.
struct MapPlace
{
    enum class Kind
    {
        mini,
        bonus,
        main,
        boss // the last one of a chapter
    };
    std::string name;
    Kind kind = Kind::main;
    bool open = false;
    std::optional<int> star = {}; // what was won there, where stars can be won
    int price = 0;                // in stars, to open it
    std::string face = {};        // the picture of who waits there
    int number = 0;               // the stage's in its chapter, on a place without a face
};

// One chapter on the map: its picture, and a button for each place on the road through it.
class ChapterPage : public engine::Widget
{
public:
    explicit ChapterPage(PlayerChapterInfo& chapter);

    PlayerChapterInfo& chapter() const { return chapter_; }

    // The page that is pressed may be on its way out, and no longer the current one.
    using Pressed = std::function<void(int index, engine::Button& button, engine::Press press)>;
    // Brings the picture, which is large, before the page is seen.
    void showMap();
    // Shows how far the player has come.
    void draw(const std::vector<MapPlace>& places, const Pressed& pressed);
    engine::Button& button(int index) const
    {
        return *buttons_.at(static_cast<std::size_t>(index));
    }
    // Of the places that are open.
    int furthest() const { return furthest_; }

private:
    void addDots();
    void addPlace();
    void show(engine::Button& button, const MapPlace& place) const;
    void showFace(engine::Button& button, const MapPlace& place) const;
    void setBtnStates(bool anyOpen);

    PlayerChapterInfo& chapter_;
    std::shared_ptr<engine::Widget> layout_;
    std::shared_ptr<engine::Widget> place_; // to be copied
    engine::Image& map_;
    std::vector<engine::Button*> buttons_;
    int furthest_ = 0;
    engine::Image* marker_ = nullptr; // glows behind the furthest place
};
