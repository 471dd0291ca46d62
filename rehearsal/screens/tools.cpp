/*
 * Pairs the names of the tool screens with the steps that bring a client to them. Pages of the
 * sampler and the roster go through alone with a page or number, while the editors need workbooks
 * on disk and start from openLevels. openCards and openSkills run its result first and then tap
 * their way further.
 */
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/MapEditor.hpp"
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
    // Static, because the reference outlives the call. Each call destroys the shelf of the call
    // before, so a reference from an earlier call must not be used any more.
    return shelf.emplace(client.folder() / "workbooks");
}

static auto openLevels(bool old)
{
    // Takes old by value, since the path runs long after openLevels has returned.
    return [old](Client& client) {
        const auto editor = MapEditor::createScene(shelfOf(client), old);
        // The next fight of a series that still runs may come in the same moment.
        while (&client.scene() != editor.get()) {
            // Asked again on each round, because a scene that came in between would otherwise stay
            // in place of the editor.
            client.loop().scenes.replace(editor);
            client.pass(0.2);
        }
        client.tap(*client.get<TableView>("lst_sections").cell(1));
    };
}

static void openCards(Client& client)
{
    openLevels(false)(client);
    client.tap("Button_role");
    client.passUntilScene("CardEditor");
}

static void openSkills(Client& client)
{
    openLevels(true)(client);
    client.get<TextField>("txt_slaves").setText("61001");
    client.tap("btn_test");
    client.passUntilScene("BattleScene");
    client.pass(9);
    client.tap("attack_1_1");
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
        {"MapEditor", openLevels(false)},
        {"MapEditorOld", openLevels(true)},
        {"SkillTest", openSkills},
    };
}
