#pragma once

#include "engine/Geometry.hpp"
#include "engine/Image.hpp"
#include "engine/Pictures.hpp"
#include "engine/ScrollView.hpp"
#include "game/player/GoddessInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Screen.hpp"
#include "rules/definitions/Values.hpp"

#include <functional>
#include <memory>
#include <string>

namespace define {
struct Goddess;
}

// What the goddesses' screens show alike.

// Of questGuides.json.
inline constexpr int callGuide = 127, wakeGuide = 128, wearGuide = 129;

// The player's record of her. The screens ask for it each time, since a log-in makes it anew.
GoddessInfo& goddessOf(int type);
const define::Goddess& rowOf(const GoddessInfo& goddess);

Picture formOf(const GoddessInfo& goddess);
// In colour once she has come, in grey as long as she waits to be called, and before that nothing
// but a shadow.
void showPortrait(Image& portrait, const GoddessInfo& goddess, heroIconType kind);

// Fills a copy of the fragment "goddess_page".
void showGoddess(Widget& page, int type);
// Lights as many of a row's stars "image_star_1" to "image_star_5".
void lightStars(const Widget& row, int stars);
Color runeColor(int star);

// A control that a quest's pointer may be on: the pointer goes with the first touch.
void onGuidedTap(Widget& control, Node& host, std::function<void()> tapped);
// Closes all down to the map, where a guide's last step points at the way out.
struct GuideEnd
{
    int quest;
    int questStep;
    const char* feature;
    int step;
};
void closeToMap(Screen& screen, const GuideEnd& guide);

// Blossoms drift over the picture behind a screen, and hearts fly up from what pleased her.
void addPetals(Node& picture);
void addHearts(Node& place);

// Things side by side in a scroll view, spread over its width as long as there are few.
class GoddessShelf
{
public:
    using Fill = std::function<void(Widget& cell, int index)>;

    // The panel has the view, and arrows that are there when something lies beyond its edge.
    GoddessShelf(Widget& panel, const char* view, std::shared_ptr<Widget> cell);

    void show(int count, const Fill& fill);

private:
    ScrollView& view_;
    std::shared_ptr<Widget> cell_;
};

// Toys that something asks for, each with how many there are of it. A tap leads to where to get
// more.
void showToys(GoddessShelf& shelf, Screen& screen, const define::Amounts& toys);
// Diamonds for those that are missing.
int priceOfMissing(const define::Amounts& toys);
bool hasToys(const define::Amounts& toys);
