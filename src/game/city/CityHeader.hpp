#pragma once

#include "game/scenes/Screen.hpp"

class MainScene;

// The upper edge of the city: who the player is, and what he has. Every second it is brought up to
// date, and a second passes on the way to the next energy.
class CityHeader
{
public:
    CityHeader(MainScene& city, Screen& ui);

    void updateHeroData();

private:
    void showPlayer();
    void listen();
    void tellExperience();
    void showMusic();
    void addSparkles();
    void updateHeroMessage();
    void updateEnergy();
    void slideTab(bool out);

    MainScene& city_;
    Screen& ui_;
    bool recovering_ = false;
    bool asking_ = false; // whether the energy has come
};
