/*
 * Works the designers' card and level editors by filling named boxes, tapping and dragging, and
 * then compares three places: the definitions in app.GameData, the open Bookshelf and the files on
 * disk. SetUp writes the workbooks before the shelf is opened on them, and opening a new shelf on
 * the same folder plays a restart. The level tests also start series of fights, which lead from
 * the editor to the BattleScene and back, and read the outcome from PvE_result.csv.
 */
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/TableView.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Random.hpp"
#include "game/player/GameData.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/MapEditor.hpp"
#include "game/tools/WriteWorkbooks.hpp"
#include "rehearsal/Client.hpp"
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>

using namespace testing;

namespace {

// A designer at work, with workbooks as the game writes them.
struct Editors : Test
{
    // Has to stay above folder, which is initialised from it: members are built in the order of
    // their declaration.
    Client client;
    const std::filesystem::path folder = client.folder() / "workbooks";
    // Empty until SetUp has written the workbooks. Emplacing it again drops what was held in
    // memory, so that what was saved is all there is to see.
    std::optional<Bookshelf> shelf;

    void SetUp() override
    {
        app.NowHandGuide = true; // as it is when the tools start: nobody has logged in
        app.MapEditor = true;
        writeWorkbooks(*app.GameData, folder);
        shelf.emplace(folder);
    }
    void write(const char* field, const std::string& text)
    {
        client.get<TextField>(field).setText(text);
    }
    std::string read(const char* field) { return client.get<TextField>(field).text(); }
    // Opens the file anew on each call and so shows what was saved, not what the shelf still
    // holds. Row and column are those of the spreadsheet, such as 4 and "AA".
    std::string inWorkbook(CardKind kind, int row, const char* column)
    {
        Workbook book(folder / cardWorkbook(kind));
        return textOf(book.sheet(0).read(row, columnOf(column)));
    }
};

struct CardEditing : Editors
{
    // Pushes the editor on top of the current scene, which comes back when the editor is left;
    // LevelEditing::open replaces the scene instead.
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
    define::Card& card = app.GameData->cards.get(first);
    // The text stays in the boxes for now. tapCard(1) stores it with the card at index 0, which is
    // still the chosen one.
    write("TextField_base_pa", "90|110");
    write("TextField_base_hp", "viel");
    write("TextField_cd", "2.5");
    write("TextField_target_range", "1,5");
    tapCard(1); // whatever was typed is stored with the card that it belongs to
    EXPECT_EQ(card.base_pa.text(), "90|110");
    EXPECT_GT(card.base_hp, 0) << "no number";
    const define::Skill& skill = app.GameData->skills.get(card.normal_attack).get(1);
    EXPECT_EQ(skill.cd, 2.5);
    EXPECT_EQ(skill.target_range.from, 1);
    EXPECT_TRUE(shelf->changed());
    // The shelf has the change, but the file keeps its 68 until the save button is tapped.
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

TEST_F(CardEditing, TellsWhatAFightCantRead)
{
    open();
    write("TextField_base_pa", "12O");
    client.tap("Button_save_0");
    client.pass(0.1);
    EXPECT_THAT(client.toast(), HasSubstr("12O"));
    // Bad text doesn't keep the designer from leaving. The warning is given again in the scene
    // that follows, and the card keeps its 68.
    client.tap("Button_battle");
    client.pass(0.1);
    EXPECT_NE(client.scene().name(), "CardEditor");
    EXPECT_THAT(client.toast(), HasSubstr("12O")) << "also where the designer goes on";
    EXPECT_EQ(app.GameData->cards.get(10001).base_pa.text(), "68");
}

TEST_F(CardEditing, GoesOnFromWhatWasSavedLast)
{
    const auto cooldown = [](const std::string& skill) {
        return app.GameData->skills.get(skill).get(1).cd;
    };
    const auto saved = [&](const std::string& skill) {
        const auto file = *client.loop().files.readWritten("defineSkillNew.json");
        return define::Json::parse(file).at(skill + ",1").at("cd");
    };
    // Plays a restart: the definitions are loaded afresh and the shelf is opened again before the
    // new scene is made. What is still there afterwards has come from files.
    const auto startAnew = [&] {
        app.GameData = std::make_unique<GameData>();
        shelf.emplace(folder);
        client.loop().scenes.replace(MapEditor::createScene(*shelf));
        client.passUntilScene("MapEditor");
    };
    // A copy of the name, because the card it comes from goes away with the old GameData.
    const std::string skill = app.GameData->cards.get(10001).normal_attack;
    const std::optional<double> own = cooldown(skill);
    open();
    write("TextField_cd", "3.5");
    write("TextField_base_pa", "555");
    client.tap("Button_save_0");

    startAnew();
    EXPECT_EQ(cooldown(skill), 3.5);
    EXPECT_EQ(app.GameData->cards.get(10001).base_pa.text(), "555") << "nobody has looked at it";
    EXPECT_FALSE(client.shown<MapEditor>()->changed());
    // Saving again without a new edit must not bring back the game's own cooldown.
    open();
    client.tap("Button_save_0");
    EXPECT_EQ(saved(skill), 3.5);

    // The game has got other skills since.
    std::filesystem::last_write_time(
        client.folder() / "defineSkillNew.json",
        std::filesystem::last_write_time(client.loop().files.locate("defineSkill.json")) -
            std::chrono::hours(1));
    // The saved skills are now an hour older than the game's defineSkill.json and no longer count.
    // The game's own cooldown is back, the file has left its place, and the label names one that
    // begins with defineSkillNew-.
    startAnew();
    EXPECT_EQ(cooldown(skill), own);
    EXPECT_THAT(client.get<Label>("Label_ended").text(), HasSubstr("defineSkillNew-"));
    EXPECT_FALSE(std::filesystem::exists(client.folder() / "defineSkillNew.json"));
}

TEST_F(CardEditing, BrowsingChangesNothing)
{
    open();
    // Choosing a card stores the boxes of the one before it, so a text that came back slightly
    // different from how it was read would count as a change. The final 0 makes sure that the card
    // at index 2 is left as well.
    for (const char* const category : {"Button_monster", "Button_soldier", "Button_all"}) {
        client.tap(category);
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
    // Text that is no number leaves the count at 1. A star of 0 is no wildcard by itself: with
    // 1001 it finds nothing, while 0 in both boxes brings the whole list back.
    EXPECT_EQ(search("3", "x"), 1) << "no number";
    EXPECT_EQ(search("0", "1001"), 0);
    EXPECT_EQ(search("0", "0"), all);
}

TEST_F(CardEditing, SaysWhatIsMissingAndWhatCantBeSaved)
{
    // The shelf was opened in SetUp, when this file was still there, so its absence has to be
    // noticed when the editor opens.
    std::filesystem::remove(folder / cardWorkbook(CardKind::monster));
    open();
    EXPECT_THAT(client.get<Label>("Label_missing").text(),
                HasSubstr(cardWorkbook(CardKind::monster)));

    // The designer has worked on it in a spreadsheet program meanwhile.
    Workbook other(folder / cardWorkbook(CardKind::hero));
    other.sheet(0).write(4, 1, "改名");
    EXPECT_EQ(other.save(), "");
    // The shelf still goes by the file as it was before the other program's change. Saving would
    // wipe that out, so it is refused, the toast names the workbook, and the edit stays in the
    // shelf.
    write("TextField_base_pa", "5");
    client.tap("Button_save_0");
    EXPECT_THAT(client.toast(), HasSubstr(cardWorkbook(CardKind::hero)));
    EXPECT_EQ(inWorkbook(CardKind::hero, 4, "A"), "改名");
    EXPECT_TRUE(shelf->changed());
    client.pass(1.1);
    EXPECT_THAT(client.get<Label>("Label_outdated").text(),
                HasSubstr(cardWorkbook(CardKind::hero)));

    // A file left here by a save would be in the way of create_directories. A folder with
    // something in it can't be replaced by a file, so the next save has to fail at the skills.
    std::filesystem::remove(client.folder() / "defineSkillNew.json");
    std::filesystem::create_directories(client.folder() / "defineSkillNew.json" / "in the way");
    client.tap("Button_save_0");
    EXPECT_THAT(client.toast(), HasSubstr("defineSkillNew.json"));
}

namespace {

struct LevelEditing : Editors
{
    MapEditor* editor = nullptr;

    void open(bool old = false)
    {
        client.loop().scenes.replace(MapEditor::createScene(*shelf, old));
        client.passUntilScene(old ? "RoleEditor" : "MapEditor");
        editor = client.shown<MapEditor>();
        choose(0);
    }
    // Does nothing if the list is too short, which open() relies on when a workbook yields no
    // stages.
    void choose(int index)
    {
        auto& list = client.get<TableView>("lst_sections");
        if (list.count() > index) client.tap(*list.cell(index));
    }
    ListView& waves() { return client.get<ListView>("ListView_15"); }
    std::string title(std::string_view name) { return client.get<Button>(name).title(); }
    void drag(engine::Vec2 from, engine::Vec2 to)
    {
        auto& touches = client.loop().touches;
        touches.began(0, from);
        touches.moved(0, to);
        touches.ended(0, to);
        client.pass(0.1);
    }
    std::string cell(int row, int column)
    {
        return textOf(Workbook(shelf->folder() / sectionWorkbook).sheet(1).read(row, column));
    }
    // The row of the workbook whose section is listed first.
    int firstListed()
    {
        // The list has its own order, and a row at the end of the sheet may be listed first. So
        // the row is searched by the id with which the entry's title begins; that id has to be in
        // the sheet.
        const std::string entry =
            static_cast<Button*>(client.get<TableView>("lst_sections").cell(0))->title();
        const Workbook book(shelf->folder() / sectionWorkbook);
        int row = firstRow;
        while (!entry.starts_with(textOf(const_cast<Workbook&>(book).sheet(1).read(row, 1)))) ++row;
        return row;
    }
};

} // namespace

TEST_F(LevelEditing, AWaveIsDrawnSavedAndReadAgain)
{
    open();
    const int row = firstListed();
    const std::string before = cell(row, 21);
    const int count = waves().count();
    client.tap("Button_add");
    client.pass(0.1);
    ASSERT_EQ(waves().count(), count + 1);
    auto& wave = waves().item(count);
    // A tap lands on a place of the screen, so the new wave has to be scrolled into view first.
    waves().scrollTo(waves().offsetToShow(wave), 0);
    client.pass(0.5);
    wave.get<TextField>("txt_monsterid").setText("13011");
    wave.get<TextField>("txt_count").setText("4");
    wave.get<TextField>("txt_delay").setText("2");
    wave.get<TextField>("txt_interval").setText("1");
    client.tap(wave.get<Button>("btn_setposition"));
    // Drawn from right to left: 600 - 420 gives the width 180 and 420 - 300 the height 120, both
    // positive although x decreases.
    drag({600, 300}, {420, 420});
    EXPECT_THAT(wave.get<Button>("btn_setposition").title(), EndsWith(",180,120"));
    EXPECT_TRUE(editor->changed());

    client.tap("Button_save");
    EXPECT_EQ(client.toast(), "已保存");
    EXPECT_FALSE(editor->changed());
    const std::string place = wave.get<Button>("btn_setposition").title();
    // Waves are joined by &, and the old ones stay letter for letter. In the new one 2 is the
    // delay and 13011=4 the monster with its count; the drawn rectangle follows further on.
    EXPECT_EQ(cell(row, 21), before + "&3|2|13011=4|1|" + place + "|1|0");

    shelf.emplace(folder);
    open();
    EXPECT_EQ(waves().count(), count + 1);
}

TEST_F(LevelEditing, NamesTheBoxesThatAFightCantRead)
{
    open();
    const int count = waves().count();
    client.tap("Button_add");
    client.pass(0.5);
    const auto& wave = waves().item(count);
    const engine::Rect view = waves().bounds();
    EXPECT_GE(wave.toScreen({0, 0}).y, view.y - 1) << "it can be seen";
    wave.get<TextField>("txt_monsterid").setText("1301l");
    const std::string place = fmt::format("第{}波 怪 “1301l”", count + 1);
    client.tap("btn_test");
    client.pass(0.2);
    EXPECT_THAT(client.toast(), HasSubstr(place));
    // Gives the first toast time to go, so that the next one is that of the save. Saving isn't
    // refused because of the bad box, but it names it too.
    client.pass(3);
    client.tap("Button_save");
    EXPECT_THAT(client.toast(), AllOf(HasSubstr("已保存"), HasSubstr(place)));
}

TEST_F(LevelEditing, AnotherStageIsLeftForOnTheSecondTapOnly)
{
    open();
    write("txt_hp", "55");
    choose(1);
    EXPECT_EQ(read("txt_hp"), "55");
    EXPECT_THAT(client.toast(), HasSubstr("没保存"));
    write("txt_hp", "56");
    // The new text makes the earlier warning void, so this is a first tap again: it warns, and the
    // next one leaves the stage and drops the 56.
    choose(1);
    EXPECT_EQ(read("txt_hp"), "56") << "more would be lost than the warning was for";
    choose(1);
    EXPECT_NE(read("txt_hp"), "56");
    EXPECT_FALSE(editor->changed());
}

TEST_F(LevelEditing, WhatNobodyTouchesStaysAsItWasRead)
{
    Workbook book(folder / sectionWorkbook);
    // Written to each row, so that it doesn't matter which is listed first. "short" can't be read
    // as a rectangle and appears as 0, yet both texts have to survive a save as they are.
    const std::string odd = "5|0|13011=1|1|0|7|0&9|1|13011=2|1|0|8|3&2|1|13011=3|1|0|2|3";
    for (int row = firstRow; row <= book.sheet(1).lastRow(); ++row) {
        book.sheet(1).write(row, 21, odd);
        book.sheet(1).write(row, 18, "short");
    }
    ASSERT_EQ(book.save(), "");
    open();
    const int row = firstListed();
    EXPECT_EQ(title("Button_self_pos"), "0");
    EXPECT_FALSE(editor->changed());
    client.tap("Button_save");
    EXPECT_EQ(cell(row, 21), odd);
    EXPECT_EQ(cell(row, 18), "short");

    // Tapping this button takes its wave away. Index 1 is the middle one, 9|1|13011=2, and its
    // neighbours must keep their text and order.
    client.tap(waves().item(1).get("btn_wave"));
    client.pass(0.1);
    client.tap("Button_save");
    EXPECT_EQ(cell(row, 21), "5|0|13011=1|1|0|7|0&2|1|13011=3|1|0|2|3");

    // A tap on the map draws no rectangle where there was none.
    client.tap("Button_self_pos");
    client.tap(engine::Vec2{600, 400});
    EXPECT_EQ(title("Button_self_pos"), "0");
}

TEST_F(LevelEditing, EachEditorRefusesTheOthersWorkbook)
{
    // The older layout has the same file name in a folder of its own, so this copy puts it before
    // the newer editor. That one lists no stages and names the workbook as missing, whereas
    // open(true) can read it.
    std::filesystem::copy_file(folder / "old" / sectionWorkbook, folder / sectionWorkbook,
                               std::filesystem::copy_options::overwrite_existing);
    open();
    EXPECT_EQ(client.get<TableView>("lst_sections").count(), 0);
    EXPECT_THAT(client.get<Label>("Label_missing").text(), HasSubstr(sectionWorkbook));
    open(true);
    EXPECT_GT(client.get<TableView>("lst_sections").count(), 0);
    client.tap("Button_role");
    client.passUntilScene("CardEditor");
    EXPECT_GT(client.get<TableView>("RoleIDListView").count(), 0) << "both know the same cards";
}

TEST_F(LevelEditing, PlaysTheSameSeriesTwiceWithOneSeed)
{
    // Plays two fights and returns the whole report. An empty health leaves the hero as he is; any
    // other changes the definition itself and stays for later calls, so the stronger hero has to
    // come last.
    const auto play = [&](const char* health) {
        Random::seed(5);
        write("txt_hero", "60001");
        write("txt_level", "60");
        write("test_times_num", "2");
        if (*health) app.GameData->cards.get(60001).base_hp = std::stod(health);
        client.tap("btn_test");
        int fights = 0;
        // A fight is counted when the scene turns into BattleScene. Seeing the editor isn't enough
        // to stop, for it is also on the screen before the first fight begins.
        for (std::string before = "MapEditor";
             fights < 2 || client.scene().name() != "MapEditor";) {
            client.pass(0.1);
            if (client.scene().name() == "BattleScene" && before != "BattleScene") ++fights;
            before = client.scene().name();
        }
        client.pass(1);
        EXPECT_EQ(client.scene().name(), "MapEditor");
        return *client.loop().files.readWritten("PvE_result.csv");
    };
    open();
    const std::string result = play("");
    // That is 32 lines: 10 for the report as a whole and 11 for each of the two fights.
    EXPECT_EQ(std::ranges::count(result, '\n'), 10 + 2 * 11);
    EXPECT_THAT(result, AllOf(StartsWith("stageID,"), HasSubstr("Win1Lose0,1,,,2,0\n")));
    EXPECT_EQ(play(""), result);
    EXPECT_NE(play("99999"), result) << "a stronger hero";
}

TEST_F(LevelEditing, ABatchFightsOtherMonstersAndLeavesTheStageAsItWas)
{
    open();
    const std::string id = cell(firstListed(), 1);
    // The batch lies next to the workbooks in a file named after the stage's id, and ids may be
    // numbers or strings. The stream is a temporary that closes with the statement, so the file is
    // complete before the button is tapped.
    std::ofstream(folder / (id + ".json"))
        << R"([{"hero_id": 60001, "slave_id": ["61001,1"], "enemy_id": [13011]},
               {"hero_id": "60004", "slave_id": [], "enemy_id": ["13011", 13021]}])";
    write("txt_level", "80");
    write("test_times_num", "1");
    const int count = waves().count();
    client.tap("btn_test_batch");
    client.passUntilScene("BattleScene");
    EXPECT_EQ(editor->speed(), 5);
    // The speed is 5 while an entry is fought and 1 again after it, so the editor at speed 1 marks
    // the end of an entry. The second one then starts without another tap.
    client.passUntil([&] { return client.scene().name() == "MapEditor" && editor->speed() == 1; });
    client.passUntilScene("BattleScene");
    client.passUntil([&] { return client.scene().name() == "MapEditor" && editor->speed() == 1; });
    client.pass(1);
    const std::string result = *client.loop().files.readWritten("PvE_result.csv");
    EXPECT_THAT(result, AllOf(HasSubstr("HeroIDs,\"60001|61001,1\",,,,1\n"),
                              HasSubstr("EnemyIDs,13011,,,,1\n"), HasSubstr("HeroIDs,60004,,,,2\n"),
                              HasSubstr("EnemyIDs,13011|13021,,,,2\n")));
    EXPECT_EQ(waves().count(), count);
    EXPECT_FALSE(editor->changed());
}

TEST_F(LevelEditing, ARefusedEntryEndsTheBatchAndLosesNothing)
{
    open();
    const std::string id = cell(firstListed(), 1);
    // The monster of the second entry is refused and a good entry follows it. The third must not
    // start, but the report keeps the fight that was won before.
    std::ofstream(folder / (id + ".json"))
        << R"([{"hero_id": 60001, "slave_id": [], "enemy_id": [13011]},
               {"hero_id": 60001, "slave_id": [], "enemy_id": [4711]},
               {"hero_id": 60001, "slave_id": [], "enemy_id": [13011]}])";
    write("txt_level", "80");
    write("test_times_num", "1");
    write("txt_hp", "55");
    const int count = waves().count();
    client.tap("btn_test_batch");
    client.passUntilScene("BattleScene");
    EXPECT_TRUE(editor->changed()) << "the edit waits behind the batch";
    client.passUntilScene("MapEditor");
    client.pass(3);
    EXPECT_EQ(client.scene().name(), "MapEditor");
    EXPECT_THAT(client.get<Label>("Label_ended").text(), HasSubstr("4711"));
    EXPECT_EQ(read("txt_hp"), "55");
    EXPECT_EQ(waves().count(), count);
    EXPECT_THAT(*client.loop().files.readWritten("PvE_result.csv"),
                AllOf(HasSubstr("Win1Lose0,1,,,1,1\n"), Not(HasSubstr("4711"))));
}

TEST_F(LevelEditing, AStageThatOnlyTheWorkbookHasCanBeFought)
{
    Workbook book(folder / sectionWorkbook);
    Sheet& sheet = book.sheet(1);
    const int row = sheet.lastRow() + 1;
    for (const Column& column : sectionColumns())
        sheet.write(row, column.number, sheet.read(firstRow, column.number));
    sheet.write(row, 1, 1.0);  // listed first
    sheet.write(row, 12, 1.0); // a small one, which is always won with all stars
    ASSERT_EQ(book.save(), "");
    open();
    EXPECT_EQ(firstListed(), row);
    write("txt_level", "2147483647"); // more than anybody's hit points can hold
    write("test_times_num", "1");
    client.tap("btn_test");
    client.passUntilScene("BattleScene");
    client.passUntilScene("MapEditor");
    EXPECT_THAT(*client.loop().files.readWritten("PvE_result.csv"),
                AllOf(StartsWith("stageID,1,"), HasSubstr("Win1Lose0,1,"), HasSubstr("Stars,3,")));
}

TEST_F(LevelEditing, TheEndlessNightIsTriedWithItsOwnPanel)
{
    Workbook book(folder / sectionWorkbook);
    Sheet& sheet = book.sheet(1);
    int row = firstRow;
    while (textOf(sheet.read(row, 1)) != std::to_string(Consts::moon_section_id)) ++row;
    // The stage takes the place of the first row, and since the id below it is emptied, it is the
    // only one listed and the one that open() chooses.
    for (const Column& column : sectionColumns())
        sheet.write(firstRow, column.number, sheet.read(row, column.number));
    sheet.write(firstRow + 1, 1, Cell()); // where the list ends
    ASSERT_EQ(book.save(), "");
    open();
    client.tap("btn_test");
    client.passUntilScene("BattleScene");
    EXPECT_TRUE(client.get("img_bg").visible()) << "with the heroes on it";
    client.tap("img_pause");
    EXPECT_FALSE(client.get("pauseimg").visible()) << "nobody leaves a series";
}

TEST_F(LevelEditing, WhatGoesWrongEndsTheSeriesWithItsReason)
{
    open();
    waves().item(0).get<TextField>("txt_monsterid").setText("4711");
    client.tap("btn_test");
    client.pass(0.2);
    EXPECT_THAT(client.toast(), HasSubstr("4711"));
    EXPECT_EQ(client.scene().name(), "MapEditor");

    // The bad monster is an unsaved edit, so the first tap only warns and the second leaves the
    // stage.
    choose(1);
    choose(1);
    // A folder that isn't empty stands where the report belongs. The fight is played, but its
    // result can't be written, so the toast has to name the file and no other fight may follow.
    std::filesystem::create_directories(client.folder() / "PvE_result.csv" / "in the way");
    write("txt_hero", "60001");
    write("txt_level", "80");
    client.tap("btn_test");
    client.passUntilScene("BattleScene");
    client.passUntilScene("MapEditor");
    client.pass(0.2);
    EXPECT_THAT(client.toast(), HasSubstr("PvE_result.csv"));
    client.pass(3);
    EXPECT_EQ(client.scene().name(), "MapEditor");
    std::filesystem::remove_all(client.folder() / "PvE_result.csv");
    client.pass(1); // until what had no place is written, and nobody warns of it any more

    // Fights between players have waves of their own.
    const std::string waves = app.GameData->sections.get(cell(firstListed() + 1, 1)).enemySetting;
    {
        Workbook book(folder / sectionWorkbook);
        // Replacing the first character by 5 makes waves of that other kind. Each row gets them,
        // so the stage that open() chooses has them as well.
        for (int row = firstRow; row <= book.sheet(1).lastRow(); ++row)
            book.sheet(1).write(row, 21, "5" + waves.substr(1));
        ASSERT_EQ(book.save(), "");
        shelf.emplace(folder);
        open();
    }
    client.tap("btn_test");
    client.pass(0.2);
    EXPECT_THAT(client.toast(), HasSubstr("enemySetting"));
    EXPECT_EQ(client.scene().name(), "MapEditor");
}

TEST_F(LevelEditing, InTheOlderEditorTheHeroOnlyDoesWhatHeIsTold)
{
    open(true);
    // The reference holds until leave() is called. The 20 seconds give anybody who would walk up
    // to an enemy the time to do so.
    const auto start = [&](const char* slaves) -> BattleScene& {
        write("txt_slaves", slaves);
        client.tap("btn_test");
        client.passUntilScene("BattleScene");
        client.pass(20);
        return dynamic_cast<BattleScene&>(client.scene());
    };
    // Puts the hero 100 units to the left of the last role, which is a monster here, so that
    // nobody has to walk.
    const auto meet = [&](BattleScene& fight) {
        RoleSprite& monster = *fight.roles().back();
        fight.getHero()->setPosition(monster.position() - engine::Vec2{100, 0});
    };
    const auto hurt = [](const BattleScene& fight) {
        return std::ranges::any_of(fight.roles(), [](const RoleSprite* role) {
            return !role->isBuilding() && role->getCurrentHP() < role->getBaseHP();
        });
    };
    const auto leave = [&] {
        client.tap("btn_pause");
        client.pass(0.5);
        client.tap("BtnExit");
        client.passUntilScene("RoleEditor");
    };
    BattleScene& alone = start("");
    EXPECT_FALSE(hurt(alone)) << "nobody goes to meet anybody";
    meet(alone);
    client.tap("attack_1_1");
    client.pass(3);
    EXPECT_TRUE(hurt(alone));
    leave();
    BattleScene& together = start("61001");
    meet(together);
    // Nothing is tapped in this fight, so whoever gets hurt was hurt without an order to the hero.
    client.pass(8);
    EXPECT_TRUE(hurt(together)) << "mercenaries fight by themselves";
    leave();
}
