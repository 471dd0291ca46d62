/*
 * Drives the card editor through its own widgets, as a designer would, and checks the places where
 * an edit can land: the game data in memory, the workbooks on disk and the written JSON. Each test
 * starts from workbooks freshly written from the game data, pushes the editor's scene and works on
 * named fields and buttons. Typed text reaches the game data when another card is tapped, and the
 * workbook when the save button is.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/TableView.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/WriteWorkbooks.hpp"
#include "rehearsal/Client.hpp"
#include "rules/definitions/Columns.hpp"

#include <gmock/gmock.h>

using namespace testing;

namespace {

// A designer at work, with workbooks as the game writes them.
struct Editors : Test
{
    Client client;
    const std::filesystem::path folder = client.folder() / "workbooks";
    std::optional<Bookshelf> shelf;

    void SetUp() override
    {
        // The app outlives a test, so TearDown has to take the flag back.
        app.MapEditor = true;
        // The workbooks must be written before the shelf is set up on their folder.
        writeWorkbooks(*app.GameData, folder);
        shelf.emplace(folder);
    }
    void TearDown() override { app.MapEditor = app.RoleEditor = false; }

    void write(const char* field, const std::string& text)
    {
        client.get<TextField>(field).setText(text);
    }
    std::string read(const char* field) { return client.get<TextField>(field).text(); }
    // Opens the workbook afresh from disk, so it sees what has been saved and not what the shelf
    // still holds. Columns go by their letters, and columnOf("A") is 1.
    std::string inWorkbook(CardKind kind, int row, const char* column)
    {
        Workbook book(folder / cardWorkbook(kind));
        return textOf(book.sheet(0).read(row, columnOf(column)));
    }
};

struct CardEditing : Editors
{
    void open()
    {
        client.loop().scenes.push(CardEditor::createScene(*shelf));
        client.passUntilScene("CardEditor");
    }
    void tapCard(int index) { client.tap(*client.get<TableView>("RoleIDListView").cell(index)); }
};

} // namespace

TEST_F(CardEditing, ChangesCardsForTheNextFightAndSavesThem)
{
    open();
    const int first = 10001;
    // A reference into the game data, so the checks below see what the editor changes in it.
    define::Card& card = app.GameData->cards.get(first);
    write("TextField_base_pa", "90|110");
    write("TextField_base_hp", "viel");
    write("TextField_cd", "2.5");
    write("TextField_target_range", "1,5");
    tapCard(1); // whatever was typed is stored with the card that it belongs to
    EXPECT_EQ(card.base_pa.text(), "90|110");
    EXPECT_GT(card.base_hp, 0) << "no number";
    // These two fields belong to the card's normal attack, not to the card itself. The text "1,5"
    // becomes a range that starts at 1.
    const define::Skill& skill = app.GameData->skills.get(card.normal_attack).get(1);
    EXPECT_EQ(skill.cd, 2.5);
    EXPECT_EQ(skill.target_range.from, 1);
    EXPECT_TRUE(shelf->changed());
    // Nothing has been saved yet, so the file still has the old value.
    EXPECT_EQ(inWorkbook(CardKind::hero, 4, "AA"), "68");

    tapCard(0);
    EXPECT_EQ(read("TextField_base_pa"), "90|110");
    client.tap("Button_save_0");
    EXPECT_EQ(client.toast(), "已保存");
    EXPECT_EQ(inWorkbook(CardKind::hero, 4, "AA"), "90|110");
    EXPECT_FALSE(shelf->changed());
    const auto file = define::Json::parse(*client.loop().files.readWritten("defineCardNew.json"));
    EXPECT_EQ(file["10001"]["base_pa"], "90|110");

    const std::size_t depth = client.loop().scenes.depth();
    client.tap("Button_battle");
    client.pass(0.1);
    EXPECT_EQ(client.loop().scenes.depth(), depth - 1);
}

TEST_F(CardEditing, BrowsingChangesNothing)
{
    open();
    for (const char* const category : {"Button_monster", "Button_soldier", "Button_all"}) {
        client.tap(category);
        // Leaving a card stores its fields even if nobody typed. A value that came back from its
        // text in another form would count as a change.
        for (const int index : {1, 2, 0}) tapCard(index);
    }
    EXPECT_FALSE(shelf->changed());
}

TEST_F(CardEditing, FindsCardsByStarAndType)
{
    open();
    auto& list = client.get<TableView>("RoleIDListView");
    const int all = list.count();
    const auto search = [&](const char* star, const char* type) {
        write("TextField_starid", star);
        write("cardtype_textfield", type);
        client.tap("Button_search");
        return list.count();
    };
    EXPECT_EQ(search("3", "1001"), 1);
    EXPECT_THAT(static_cast<Button*>(list.cell(0))->title(), StartsWith("3-1001"));
    EXPECT_EQ(client.get<Label>("Label_lead_type").text(), "佣兵");
    EXPECT_EQ(search("3", "x"), 1) << "no number";
    // A star of 0 beside a real type finds nothing; with both at 0 the whole list is back.
    EXPECT_EQ(search("0", "1001"), 0);
    EXPECT_EQ(search("0", "0"), all);
}

TEST_F(CardEditing, SaysWhatIsMissingAndWhatCantBeSaved)
{
    std::filesystem::remove(folder / cardWorkbook(CardKind::monster));
    open();
    EXPECT_THAT(client.get<Label>("Label_missing").text(),
                HasSubstr(cardWorkbook(CardKind::monster)));

    // The designer has worked on it in a spreadsheet program meanwhile.
    Workbook other(folder / cardWorkbook(CardKind::hero));
    // This is saved after the shelf was set up, so the editor's own save has to refuse and name
    // the workbook instead of writing over the new name.
    other.sheet(0).write(4, 1, "改名");
    EXPECT_EQ(other.save(), "");
    write("TextField_base_pa", "5");
    client.tap("Button_save_0");
    EXPECT_THAT(client.toast(), HasSubstr(cardWorkbook(CardKind::hero)));
    EXPECT_EQ(inWorkbook(CardKind::hero, 4, "A"), "改名");
    EXPECT_TRUE(shelf->changed());
}
