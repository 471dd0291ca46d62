#include "game/scenes/Screen.hpp"

#include "engine/Loop.hpp"

Screen::Screen(const std::string& layout)
{
    setSource(layout);
    const auto root = loop().layouts.load(layout);
    setSize(root->size());
    add(root);
}

void Screen::exit()
{
    opener_();
    remove();
}
