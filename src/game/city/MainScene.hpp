#pragma once

#include "game/scenes/LoadResourceScene.hpp"
#include "game/scenes/Screen.hpp"

// The city, where the player's hero arrives after the log-in and after every fight. A screen like
// any other, but one that is never closed.
class MainScene : public Screen
{
public:
    // What has to be loaded, and asked of the server, before the city can be shown.
    static ResourceTable getResources();

    MainScene();

    void exit() override {}
    Ground ground() const override { return Ground::city; }

private:
    void addHero(Node& map);
};
