/*
 * Closes screens along a chain of openers, with `next_` carrying the wish to close further from
 * one exit to the next.
 */
#include "game/scenes/Screen.hpp"

#include "engine/Loop.hpp"

#include <utility>

Screen::Screen(const std::string& layout)
{
    setSource(layout);
    const auto root = loop().layouts.load(layout);
    setSize(root->size());
    add(root);
}

void Screen::setOpener(Screen& opener, bool hidden)
{
    openerHidden_ = hidden;
    opener_ = &opener;
    openerLife_ = opener.life();
}

void Screen::exit()
{
    const auto next = std::exchange(next_, {});
    // Read before `openerLife_` is reset, after which `opener()` gives null.
    Screen* const below = opener();
    openerLife_.reset();
    remove();
    if (below && openerHidden_) below->show();
    if (next) next(below);
}

void Screen::exitDownTo(Ground wanted, std::function<void()> there)
{
    if (ground() >= wanted) {
        if (there) there();
        return;
    }
    // An override of `exit` may wait for an answer first, so the rest of the way is stored until
    // Screen::exit runs.
    next_ = [wanted, there = std::move(there)](Screen* below) {
        if (below)
            below->exitDownTo(wanted, there);
        else if (there)
            there();
    };
    exit();
}
