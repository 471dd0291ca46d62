/*
 * Picks one of two forms and empties the other: place 2 shows common_2.png without text, 4 hides
 * the medal and reads "4".
 */
#include "game/pieces/Rank.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>

#include <string>

void showRank(engine::Image& medal, engine::Label& number, int place)
{
    constexpr int medals = 3;
    const bool ranked = place > 0;
    const bool wears = ranked && place <= medals;
    medal.setVisible(wears);
    if (wears) medal.setPicture(engine::loop().pictures.frame(fmt::format("common_{}.png", place)));
    number.setText(wears ? "" : ranked ? std::to_string(place) : "--");
}
