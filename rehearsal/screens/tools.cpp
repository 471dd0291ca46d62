#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/Roster.hpp"
#include "game/tools/Sampler.hpp"
#include "game/tools/WriteWorkbooks.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// With workbooks as a designer gets them.
static Bookshelf& shelfOf(const Client& client)
{
    static std::optional<Bookshelf> shelf;
    writeWorkbooks(*app.GameData, client.folder() / "workbooks");
    return shelf.emplace(client.folder() / "workbooks");
}

static void openCards(Client& client)
{
    client.loop().scenes.replace(CardEditor::createScene(shelfOf(client)));
}

std::vector<ScreenPath> toolScreens()
{
    return {
        {"Sampler", alone<Sampler>()},
        {"SamplerTexts", alone<Sampler>(2)},
        {"SamplerDrawing", alone<Sampler>(3)},
        {"SamplerShared", alone<Sampler>(4), 1.5},
        {"SamplerHeroes", alone<Sampler>(5), 2.3},
        {"Roster", alone<Roster>(Roster::Page::heroes)},
        {"RosterMonsters", alone<Roster>(Roster::Page::monsters)},
        {"RosterBosses", alone<Roster>(Roster::Page::bosses)},
        {"RosterCompanions", alone<Roster>(Roster::Page::companions)},
        {"CardEditor", openCards},
    };
}
