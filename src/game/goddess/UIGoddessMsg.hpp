#pragma once

#include "game/goddess/GoddessPieces.hpp"
#include "game/scenes/Screen.hpp"

// One goddess of the garden: the toys she wants before she comes, and once she is there, the forms
// she can take.
class UIGoddessMsg : public Screen
{
public:
    explicit UIGoddessMsg(int type);

    void updateView();
    void show() override;

private:
    void showForms();
    void showForm(Widget& cell, int form);
    void unlock(int form);
    void summon();
    void showCard();

    const int type_;
    GoddessShelf toys_;
    GoddessShelf forms_;
    int chosen_ = 1;
};
