#pragma once

#include "game/pieces/Bars.hpp"
#include "game/pieces/CellGrid.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tools/PieceSamples.hpp"

#include <optional>

// Every widget, text style and way of drawing on its pages, as they look on a finished screen.
// After a change to one of them, this is where to see the result.
class Sampler : public Screen
{
public:
    explicit Sampler(int page = 1);

    void showPage(int page);

private:
    void setUpTexts();
    void setUpMails();
    void setUpHeroes();
    void setUpGoods();
    void setUpShared();

    std::optional<Paging> paging_;
    std::optional<NumberChooser> count_;
    std::optional<CellGrid> goods_;
    std::optional<ExperienceBar> experience_;
    std::optional<PieceSamples> pieces_;
};
