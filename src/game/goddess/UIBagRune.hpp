#pragma once

#include "game/common/Consts.hpp"
#include "game/goddess/Runes.hpp"
#include "game/scenes/Screen.hpp"

#include <functional>

class GoddessBox;

// One rune: how fine it is, how far it was raised, and what its next level takes. Besides that it
// offers what its opener wants to do with it: to put it on a goddess, or to take it off.
class UIBagRune : public Screen
{
public:
    UIBagRune(RunePlace rune, int mode); // of Consts::Runes

    void setInsteadCallback(std::function<void()> act);
    void updateRune();

private:
    void showPieces(const RuneInfo& rune);
    void upgrade();
    void openBox(std::shared_ptr<GoddessBox> box, std::function<void()> done);

    const RunePlace rune_;
    const int mode_;
};
