#pragma once

#include "game/arena/arenaPlayerPB.hpp"
#include "game/pieces/NewDay.hpp"
#include "game/scenes/Screen.hpp"

#include <optional>

struct Errand;

// The door of the arena: how the player stands on the ladder, and four others whom he may
// challenge.
class UIArenaSelection : public Screen
{
public:
    UIArenaSelection();

    // After the arena was asked how things are.
    void update();
    // Line-up and score may have changed meanwhile.
    void show() override;
    void exit() override;
    void clickToArenaStore();

private:
    void setButtons();
    void showStanding();
    void showOpponents();
    void showCoolTime(int seconds);

    void askAnew(const Then<bool>& answered);
    void choose(std::size_t opponent);
    void fight();
    void addFightingNum();
    void useToken(int item, Then<> used);
    void askToReset();

    Countdown bufferTime; // until the next challenge
    NewDay newDay_;       // which has new challenges
    std::optional<arenaPlayerPB> chosen_;
};

// The page "store" of an errand is the score shop.
void openArena(Screen& opener, const Errand& errand);
