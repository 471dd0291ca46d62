#pragma once

#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoadResourceScene.hpp"

// The city, where the player's hero arrives after the log-in and after every fight.
class MainScene : public GameScene
{
public:
    // What has to be loaded, and asked of the server, before the city can be shown.
    static ResourceTable getResources();

    MainScene();

    // Brings what the player sees up to date with the server.
    void leftAlone() override;

private:
    void onEnter() override;
    void onExit() override;
    void addHero(Node& map);
};
