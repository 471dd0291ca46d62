#pragma once

#include "game/pieces/NewDay.hpp"
#include "game/scenes/Screen.hpp"

class MainScene;
namespace engine {
class Button;
class Image;
} // namespace engine

// What there is to be had: a present that lies in the bag or, once that is used, the activities,
// and at the left edge the two that a player has only once. Whatever waits to be taken glows.
class CityGifts
{
public:
    CityGifts(MainScene& city, Screen& ui);

    // Chooses between the two. Returns whether a present lies in the bag.
    bool updateLBType();

    // Whether the newcomer's present has been opened since this was asked last.
    bool hasOpenedNewcomers();

    // For the guides.
    enum Kind
    {
        newcomer = 1,
        activation = 2,
        none = 3
    };
    int lb_type = newcomer;

private:
    bool showPresent(Kind kind);
    void showActivities();
    void openPresent();
    void openActivities();
    void setBtnGuang(Button& button, bool withRedPoint);
    void setRedPoint(Button& button, bool on);

    MainScene& city_;
    bool opensNewcomers_ = false;
    Button& lb_btn;
    Button& yyhd_btn;
    Button& sclb_btn;
    Button& yygl_btn;
    Image& caption_;
    const Vec2 yyglPlace_;
    NewDay newDay_; // which has new gifts
};
