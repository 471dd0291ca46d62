#pragma once

#include "game/scenes/Screen.hpp"

#include <string>
#include <vector>

// Everybody who appears in the game, with name and portrait: who adds a figure sees here whether it
// can be told from the others.
class Roster : public Screen
{
public:
    enum class Page
    {
        heroes = 1,
        monsters,
        bosses,
        companions // pets, goddesses and the people of the town
    };

    struct Figure
    {
        std::string name;
        std::string portrait;
    };
    static std::vector<Figure> figures(Page page);

    explicit Roster(Page page = Page::heroes);

private:
    void showPage(Page page);
};
