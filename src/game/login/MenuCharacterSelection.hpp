#pragma once

#include "engine/Armature.hpp"
#include "game/login/LoginScreen.hpp"

#include <vector>

// Where a new player chooses one of three heroes and gives it a name.
class MenuCharacterSelection : public LoginScreen
{
public:
    MenuCharacterSelection();

private:
    void addFigures();
    void shoot(const engine::FrameEvent& event);
    void turn(int direction);
    void setPage(int direction);
    void swipe(engine::Press press, const engine::Touch& touch);
    void rollName();
    void start();

    std::vector<engine::Armature*> figures_;
    int nowPage = 0;
    bool underWay_ = false; // the role is being made
};
