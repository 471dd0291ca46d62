/*
 * Shows the game's figures in a grid, one tab at a time. A tap on a tab leads to showPage, which
 * empties the grid, gathers that page's figures from the game's tables, picks a cell size from
 * their number and places them row by row. The gathered list isn't kept, so the tables are read
 * again at the next tap.
 */
#include "game/tools/Roster.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>

static constexpr int pages = 4;
static constexpr Size room{1060, 530};
static constexpr float nameHeight = 30;
static constexpr float largest = 120; // portrait

// The town's people bear the lowest numbers of all figures, bosses the highest.
static Roster::Page pageOf(const define::Card& card)
{
    constexpr int firstMonster = 200;
    constexpr int firstBoss = 300;
    if (card.lead_type != Consts::LeadType::Monster) return Roster::Page::heroes;
    // A card without a model icon compares as less than a number, so it fails both tests and lands
    // among the companions.
    if (card.model_icon >= firstBoss) return Roster::Page::bosses;
    return card.model_icon >= firstMonster ? Roster::Page::monsters : Roster::Page::companions;
}

std::vector<Roster::Figure> Roster::figures(Page page)
{
    // Many rows look alike: one for each star and each strength.
    std::map<int, Figure> byModel;
    for (const auto& [key, card] : app.GameData->cards) {
        // Cards without an icon share the key 0. try_emplace keeps the first figure of a key, so
        // later rows with the same model change nothing.
        const int model = card.model_icon.value_or(0);
        if (pageOf(card) == page)
            byModel.try_emplace(model, card.card_name,
                                getHeroIconPath(fmt::format("{:03}", model), heroIconType::small));
    }
    if (page == Page::companions) {
        // Cards on this page have models below 200, so adding 1000 keeps pets off their keys: pet
        // 9 gets 1009. The keys also set the order on the page.
        for (const auto& [key, pet] : app.GameData->pets)
            byModel.try_emplace(1000 + pet.pet_id, pet.pet_name, "pet/icon/" + pet.pet_icon);
        for (const auto& [key, goddess] : app.GameData->goddesses)
            byModel.try_emplace(
                goddess.model, goddess.name,
                fmt::format("hero/goddess_form/hero_{}_goddess.png", goddess.model));
    }
    std::vector<Figure> figures;
    for (const auto& [model, figure] : byModel) figures.push_back(figure);
    return figures;
}

Roster::Roster(Page page) : Screen("Roster.ExportJson")
{
    get<Button>("button_exit").onTap([this] { exit(); });
    // The values of Page are the tab numbers, so a new page needs a tab of its number and a higher
    // count in pages.
    for (int i = 1; i <= pages; ++i)
        get<Button>(fmt::format("tab_{}", i)).onTap([this, i] { showPage(static_cast<Page>(i)); });
    showPage(page);
}

struct Cells
{
    int columns = 0;
    float width = 0;
    float height = 0;

    float portrait() const { return std::min({width - 16, height - nameHeight, largest}); }
};

// As large as they can be to be seen all at once.
static Cells cellsFor(std::size_t count)
{
    // The empty start has a portrait of -30, so real cells beat it. For 30 figures, 8 columns give
    // 4 rows of 132.5 and a portrait of 102.5; 10 columns give only 90, being 106 wide.
    Cells best;
    for (int columns = 1; columns <= 20; ++columns) {
        const auto rows = std::ceil(static_cast<float>(count) / static_cast<float>(columns));
        const Cells cells{columns, room.width / static_cast<float>(columns), room.height / rows};
        if (cells.portrait() > best.portrait()) best = cells;
    }
    return best;
}

static void addFigure(Node& place, const Roster::Figure& figure, Vec2 top, const Cells& cells)
{
    const float side = cells.portrait();
    auto& portrait = place.add(make<Image>(loop().pictures.file(figure.portrait)));
    portrait.setSize({side, side});
    portrait.setPosition(top - Vec2{0, side / 2});
    TextStyle style = loop().layouts.style("body");
    style.size = cells.width > 100 ? 20 : 16;
    auto& name = place.add(make<Label>(figure.name, style));
    name.setScale(std::min(1.f, (cells.width - 14) / name.size().width));
    name.setPosition(top - Vec2{0, side + 13});
}

void Roster::showPage(Page page)
{
    for (int i = 1; i <= pages; ++i)
        get<Button>(fmt::format("tab_{}", i)).setBright(i == static_cast<int>(page));
    auto& place = get("figures");
    place.removeAllChildren();
    const auto all = figures(page);
    const Cells cells = cellsFor(all.size());
    for (int i = 0; i < static_cast<int>(all.size()); ++i) {
        // With 8 columns, index 9 lands in column 1 of row 1. Its x is the middle of the cell, its
        // y the upper edge, measured down from the top of the room.
        const auto column = static_cast<float>(i % cells.columns);
        const auto row = static_cast<float>(i / cells.columns);
        addFigure(place, all[static_cast<std::size_t>(i)],
                  {(column + 0.5f) * cells.width, room.height - row * cells.height}, cells);
    }
}
