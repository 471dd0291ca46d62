/*
 * Shows the sections of a workbook, lets the designer edit the selected one on its map, and fights
 * what the screen shows. A selected record fills the buttons, fields and wave rows; readScreen
 * turns them back into a record, which saving, the check for lost edits and test battles share. A
 * test pushes a scene, and the return through onEnter starts the next run or batch entry until
 * goOn or endSeries stops. selected_ is -1 until a section is chosen, so whatever reads the screen
 * must check it first.
 */
#include "game/tools/MapEditor.hpp"

#include "CardRecords.pb.h"
#include "engine/CheckBox.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "engine/Slider.hpp"
#include "engine/TextField.hpp"
#include "game/App.hpp"
#include "game/battle/Scenery.hpp"
#include "game/battle/StartBattle.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/ErrorMessageBox.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Shown.hpp"
#include "game/tools/CardEditor.hpp"
#include "game/tools/Cards.hpp"
#include "game/tools/Edit.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <set>

static constexpr Color chosenColor{255, 255, 0};

// "x,y,w,h", or nothing.
static std::optional<Rect> rectIn(const std::string& title)
{
    const auto parts = split(title, ',');
    // Exactly four parts make a rectangle, so the default position "0" gives none. A part that
    // strtod can't read counts as 0.
    if (parts.size() != 4) return {};
    float place[4];
    for (std::size_t i = 0; i < 4; ++i)
        place[i] = static_cast<float>(std::strtod(parts[i].c_str(), nullptr));
    return Rect{place[0], place[1], place[2], place[3]};
}

static constexpr const char* statusFile = "MapEditorLastStatus.txt";
// keepStatus writes them in this order and restoreStatus reads them by place, so another order
// would misread an existing file.
static constexpr const char* statusFields[]{"txt_hero", "test_times_num", "game_speed_num"};
// Far above it hit points are too many to count.
static constexpr int highestLevel = 1000;
// What the older editor does without.
static constexpr const char* newerOnly[]{"hero_birth", "series", "wave_place", "section_scroll",
                                         "monster_scroll"};

// The rectangle that is being drawn.
class PickedRect : public Node
{
public:
    // Keeps references to the editor's own corners, not copies, so it follows a drag without being
    // told.
    PickedRect(const std::optional<Vec2>& from, const std::optional<Vec2>& to)
        : from_(from),
          to_(to)
    {}

private:
    void draw(Painter& painter) override
    {
        if (!from_ || !to_) return;
        const Vec2 corners[]{*from_, {to_->x, from_->y}, *to_, {from_->x, to_->y}};
        for (std::size_t i = 0; i < 4; ++i)
            painter.line(corners[i], corners[(i + 1) % 4], 3, {169, 0, 0, 200});
    }

    const std::optional<Vec2>& from_;
    const std::optional<Vec2>& to_;
};

std::shared_ptr<Scene> MapEditor::createScene(Bookshelf& shelf, bool old)
{
    app.MapEditor = true;
    app.RoleEditor = old;
    app.NowHandGuide = false; // nobody is new here
    forgetGuides();
    useCards(shelf);
    const LevelEditorKind& kind = levelEditor(old);
    auto scene = make<GameScene>(kind.scene);
    scene->add(make<MapEditor>(shelf, kind));
    return scene;
}

// showMap comes first so that map_ is never null once the map can be touched. restoreStatus comes
// after loadSections because it selects by an index into sections_.
MapEditor::MapEditor(Bookshelf& shelf, const LevelEditorKind& kind)
    : Screen("map_editor/MapEditor_1.ExportJson"),
      shelf_(shelf),
      kind_(kind),
      wave_(loop().layouts.load("map_editor/Monster_1.ExportJson"))
{
    for (const char* const name : newerOnly) get(name).setVisible(!kind.old);
    get<TextField>("txt_slaves").setText(kind.slaves);
    showMap("1101");
    listen();
    loadSections();
    get<Label>("Label_ended").setText(useSavedSkills());
    if (!kind.old) restoreStatus();
    every(1, [this] { get<Label>("Label_outdated").setText(shelf_.outdated()); });
}

void MapEditor::listen()
{
    get<Button>("Button_save").onTap([this] { save(); });
    get<Button>("Button_add").onTap([this] { addWave(); });
    get<Button>("btn_test").onTap([this] { startSeries(); });
    get<Button>("btn_test_batch").onTap([this] { startBatch(); });
    get<Button>("Button_role").onTap([this] {
        loop().scenes.push(CardEditor::createScene(shelf_));
    });
    for (const char* const name : {"Button_other_pos", "Button_self_pos", "Button_hero_pos"})
        get<Button>(name).onTap([this, name] { pick(get<Button>(name)); });
    if (!kind_.old) {
        joinHandle(get<TableView>("lst_sections"), get<Widget>("section_scroll"), 25, 725);
        joinHandle(get<ListView>("ListView_15"), get<Widget>("monster_scroll"), 92, 567);
    }
    listenToMap();
}

// --- The workbook

void MapEditor::say(const std::string& problem)
{
    get<Label>("Label_missing").setText(problem);
}

Sheet* MapEditor::sheet()
{
    std::string problem;
    Workbook* const book = shelf_.open(kind_.workbook, problem);
    // The sections lie on the second sheet. Only the text of problem decides below, which relies
    // on open to give one whenever it returns null.
    if (book && book->sheetCount() < 2) problem = std::string(kind_.workbook) + " 没有第二张表";
    if (!problem.empty()) say(problem);
    return problem.empty() ? &book->sheet(1) : nullptr;
}

// The editors' columns have the same names in other places.
static bool belongsTo(const Sheet& sheet, const LevelEditorKind& kind)
{
    const LevelEditorKind& other = levelEditor(!kind.old);
    const auto names = [&](const LevelEditorKind& one) {
        return std::ranges::count_if(one.columns, [&](const Column& column) {
            return textOf(sheet.read(nameRow, column.number)) == column.field;
        });
    };
    // A layout scores for each column whose name stands where it expects it. With 20 hits here and
    // 3 for the other editor the sheet is taken; a tie passes too, even with no hits at all.
    return names(kind) >= names(other);
}

void MapEditor::loadSections()
{
    auto& list = get<TableView>("lst_sections");
    const auto entry = takeTemplate<Button>("section_item");
    list.setCells(
        {entry->size().width, entry->size().height + 4}, [entry] { return copy(*entry); },
        [this](Widget& cell, int index) {
            const Record& record = sections_[static_cast<std::size_t>(index)].record;
            static_cast<Button&>(cell).setTitle(text(record, "section_id") +
                                                text(record, "section_name"));
            cell.setTint(index == selected_ ? chosenColor : white);
            cell.onTap([this, index] { tapSection(index); });
        });
    const Sheet* const sheet = this->sheet();
    if (!sheet) return;
    if (!belongsTo(*sheet, kind_))
        return say(std::string(kind_.workbook) + " 属于另一个关卡编辑器");
    std::map<std::string, Section> byId; // of two rows with one id the lower counts
    for (int row = firstRow; !textOf(sheet->read(row, 1)).empty(); ++row) {
        Section section{row};
        for (const Column& column : kind_.columns)
            section.record[column.field] = sheet->read(row, column.number);
        byId[text(section.record, "section_id")] = std::move(section);
    }
    // Sorted by id as text, "10" before "9", so an index into sections_ is no row number and save
    // needs the row each Section remembers.
    for (auto& [id, section] : byId) sections_.push_back(std::move(section));
    list.reload(static_cast<int>(sections_.size()));
}

// A headquarters' text changes only if one of its parts does.
static std::string withHq(const std::string& before,
                          const std::map<std::size_t, std::string>& parts)
{
    HqTexts texts = splitHq(before);
    const HqTexts shown = texts;
    for (const auto& [index, part] : parts) texts[index] = part;
    // An empty cell is shown as the defaults of splitHq. Comparing the parts keeps it empty while
    // nobody touches them, instead of writing the defaults and calling the section changed.
    return texts == shown ? before : join(texts, "|");
}

// Starts from the section's record, so columns without a control keep their values. Needs a valid
// selected_. sections_ stays untouched, which lets the result serve for comparing and fighting as
// well as saving.
Record MapEditor::readScreen() const
{
    Record record = sections_[static_cast<std::size_t>(selected_)].record;
    const auto set = [&](const char* field, const std::string& value) {
        Cell& cell = record[field];
        cell = typed(value, cell);
    };
    const auto title = [this](const char* name) { return get<Button>(name).title(); };
    set("enemyHqInfo", withHq(text(record, "enemyHqInfo"), {{2, title("Button_other_pos")}}));
    set("hqInfo", withHq(text(record, "hqInfo"), {{2, title("Button_self_pos")},
                                                  {3, get<TextField>("txt_icon_count").text()},
                                                  {4, get<TextField>("txt_hp").text()}}));
    if (!kind_.old) set("heroBirthPosition", title("Button_hero_pos"));
    std::vector<WaveTexts> waves;
    for (const UIEnemySetting& wave : waves_) waves.push_back(wave.exportData());
    const std::string before = text(record, "enemySetting");
    // Compared part by part, because joinWaves writes out defaults: "1|0|61001" would come back as
    // "1|0|61001=1|0|0|1|0" and look edited.
    if (waves != splitWaves(before)) set("enemySetting", joinWaves(waves));
    return record;
}

// Nothing, or which boxes hold what a fight can't read.
std::string MapEditor::unread() const
{
    std::string boxes;
    for (const UIEnemySetting& wave : waves_) boxes += wave.unread();
    return boxes.empty() ? "" : "战斗读不懂：" + boxes;
}

bool MapEditor::changed() const
{
    return shelf_.changed() || sectionChanged();
}

bool MapEditor::sectionChanged() const
{
    // During a batch the screen shows an entry's enemies, so own_, what the designer had before,
    // is compared instead.
    return selected_ >= 0 &&
           (own_ ? *own_ : readScreen()) != sections_[static_cast<std::size_t>(selected_)].record;
}

void MapEditor::save()
{
    if (selected_ < 0) return PublicApi::setErrorNoticeMessage("先选一个关卡");
    Sheet* const sheet = this->sheet();
    if (!sheet) return;
    Section& section = sections_[static_cast<std::size_t>(selected_)];
    section.record = readScreen();
    for (const Column& column : kind_.columns)
        sheet->write(section.row, column.number, section.record[column.field]);
    const std::string problem = shelf_.save({kind_.workbook});
    if (!problem.empty()) return PublicApi::setErrorNoticeMessage(problem, "#RED");
    const std::string unread = this->unread();
    PublicApi::setErrorNoticeMessage(unread.empty() ? "已保存" : "已保存，但" + unread, "#GREEN");
}

// --- The screen

// The first tap only warns of what would be lost.
void MapEditor::tapSection(int index)
{
    if (sectionChanged()) {
        // The warning is bound to the target and to the edits it would lose. Tapping section 3
        // twice goes there; tapping 5 after 3, or editing between the taps, warns again.
        const std::pair going(index, readScreen());
        if (std::exchange(leaving_, going) != going)
            return PublicApi::setErrorNoticeMessage("这关还有没保存的修改，再点一次就换关");
    }
    selectSection(index);
}

// Ignores an index out of range, which restoreStatus relies on. showSection must run before the
// position is read from its button, and showMap before lookAt, since it replaces the node that
// lookAt moves. Dropping own_ keeps endSeries from putting the former section's values on this
// one.
void MapEditor::selectSection(int index)
{
    if (index < 0 || index >= static_cast<int>(sections_.size())) return;
    selected_ = index;
    own_.reset();
    const Record& record = sections_[static_cast<std::size_t>(index)].record;
    showSection(record);
    showMap(text(record, kind_.mapField));
    if (const auto home = rectIn(get<Button>("Button_self_pos").title())) lookAt(*home);
    get<TableView>("lst_sections").refill();
}

void MapEditor::showSection(const Record& record)
{
    // target_ may point to a button in one of the wave rows that are about to go.
    stopPicking();
    const HqTexts hero = splitHq(text(record, "hqInfo"));
    get<Button>("Button_other_pos").setTitle(splitHq(text(record, "enemyHqInfo"))[2]);
    get<Button>("Button_self_pos").setTitle(hero[2]);
    get<Button>("Button_hero_pos").setTitle(text(record, "heroBirthPosition"));
    get<TextField>("txt_icon_count").setText(hero[3]);
    get<TextField>("txt_hp").setText(hero[4]);
    get<ListView>("ListView_15").clear();
    waves_.clear();
    for (const WaveTexts& wave : splitWaves(text(record, "enemySetting")))
        makeWave(static_cast<int>(waves_.size())).parseData(wave);
}

// The tiles only say where one can walk; what a player sees lies below them.
void MapEditor::showMap(const std::string& name)
{
    constexpr int drawingOrder = 100;
    const std::string file = "scene/quest/" + name + ".tmx";
    // A missing file still leaves an empty node, so lookAt and the touch handlers have a map_ to
    // move. The rectangle's corners belong to the old map and go with it.
    if (map_) map_->remove();
    origin_.reset();
    end_.reset();
    map_ = make<Node>();
    get("Panel_map").add(map_);
    if (!loop().files.exists(file)) return say("找不到 " + file);
    auto& tiles = map_->add(make<TileMap>(file));
    if (Node* const meta = tiles.find("meta")) {
        meta->setVisible(true);
        meta->setOpacity(0.3f);
    }
    const auto inFront = make<Node>(); // would only hide the ground
    Scenery(name, tiles, *inFront);
    map_->add(make<PickedRect>(origin_, end_), drawingOrder);
}

// place counts from 0 and may equal the number of waves, which appends. The list view and waves_
// must stay in step, so both insert at the same place. The handlers can keep a reference to the
// wave because a std::list doesn't move its elements. Waves behind the new one have old numbers
// until renumber runs.
UIEnemySetting& MapEditor::makeWave(int place)
{
    Widget& row = get<ListView>("ListView_15").insert(copy(*wave_), place);
    UIEnemySetting& wave = *waves_.emplace(std::next(waves_.begin(), place), row, kind_, place + 1);
    wave.place().onTap([this, &wave] { pick(wave.place()); });
    row.get<Button>("btn_wave").onTap([this, &wave] {
        stopPicking();
        // The tapped button sits in the row that goes, so the removal waits a frame.
        afterFrames(1, [this, &wave] { removeWave(wave); });
    });
    return wave;
}

void MapEditor::addWave()
{
    auto& field = get<TextField>("wave_pos");
    const int count = static_cast<int>(waves_.size());
    const int wanted = kind_.old ? 0 : wholeNumber(field.text()).value_or(0);
    // The field counts from 1. With four waves, 2 makes the new one the second and pushes the
    // others back; 0, 5 or text that is no number puts it at the end.
    const UIEnemySetting& wave = makeWave(wanted >= 1 && wanted <= count ? wanted - 1 : count);
    renumber();
    field.setText("0");
    auto& list = get<ListView>("ListView_15");
    list.scrollTo(list.offsetToShow(wave.widget()));
}

void MapEditor::removeWave(UIEnemySetting& wave)
{
    // Only addresses are compared, since the wave may be gone by the time the delayed call
    // arrives.
    const auto found = std::ranges::find(waves_, &wave, [](const auto& one) { return &one; });
    if (found == waves_.end()) return; // tapped twice
    wave.widget().remove();
    waves_.erase(found);
    renumber();
}

void MapEditor::renumber()
{
    int number = 0;
    for (UIEnemySetting& wave : waves_) wave.setWave(++number);
}

// --- What the designer was at the last time

void MapEditor::restoreStatus()
{
    if (const auto file = loop().files.readWritten(statusFile)) {
        const std::vector<std::string> lines = split(*file, '\n');
        selectSection(wholeNumber(lines.front()).value_or(-1));
        if (selected_ >= 0) get<TableView>("lst_sections").scrollToCell(selected_);
        // keepStatus ends each line with a newline, so a whole file splits into five parts, the
        // last one empty. Asking for i + 2 leaves that last part out.
        for (std::size_t i = 0; i < std::size(statusFields) && i + 2 < lines.size(); ++i)
            get<TextField>(statusFields[i]).setText(lines[i + 1]);
    }
    every(1, [this] { keepStatus(); });
}

void MapEditor::keepStatus()
{
    std::string status = std::to_string(selected_) + "\n";
    for (const char* const name : statusFields) status += get<TextField>(name).text() + "\n";
    // status_ moves on only when the write succeeded, so a failed one is tried again a second
    // later and an unchanged screen costs no write.
    if (status != status_ && loop().files.write(statusFile, status)) status_ = status;
}

// --- Rectangles on the map

void MapEditor::stopPicking()
{
    if (target_) target_->setTint(white);
    target_ = nullptr;
}

// One button at a time waits for a rectangle. The one it has, if any, is drawn and brought into
// view; the end of the next touch on the map also ends the picking.
void MapEditor::pick(Button& target)
{
    stopPicking();
    target_ = &target;
    target.setTint(chosenColor);
    origin_.reset();
    end_.reset();
    const auto place = rectIn(target.title());
    if (!place) return;
    origin_ = {place->x, place->y};
    end_ = {place->x + place->width, place->y + place->height};
    lookAt(*place);
}

// Brings the middle of place to the middle of the panel: for a panel of 800 by 600 and a middle of
// (500, 100) the map goes to (-100, 200).
void MapEditor::lookAt(const Rect& place)
{
    const Size view = get("Panel_map").size();
    map_->setPosition(Vec2{view.width / 2, view.height / 2} - place.middle());
}

void MapEditor::listenToMap()
{
    const auto began = [this](const Touch& touch) {
        if (target_) origin_ = map_->fromScreen(touch.at);
        return Claim::swallow;
    };
    const auto moved = [this](const Touch& touch) {
        if (target_)
            end_ = map_->fromScreen(touch.at);
        else
            map_->setPosition(map_->position() + touch.at - touch.previous);
    };
    const auto ended = [this](const Touch&) {
        // A drag may go in any direction, so the smaller coordinates become the corner: (120.4,
        // 300) to (80, 260.2) gives "80,260,40,40".
        if (target_ && origin_ && end_)
            target_->setTitle(fmt::format("{},{},{},{}", std::lround(std::min(origin_->x, end_->x)),
                                          std::lround(std::min(origin_->y, end_->y)),
                                          std::lround(std::abs(origin_->x - end_->x)),
                                          std::lround(std::abs(origin_->y - end_->y))));
        stopPicking();
    };
    get("Panel_map").listen({.began = began, .moved = moved, .ended = ended});
}

// --- Test battles

int MapEditor::number(const char* field, int otherwise) const
{
    return wholeNumber(get<TextField>(field).text()).value_or(otherwise);
}

// Runs the same screen requested_ times. A batch calls this for each entry, so three entries with
// 100 tests each make 300 fights.
void MapEditor::startSeries()
{
    get<Label>("Label_ended").setText("");
    done_ = 0;
    requested_ = kind_.old ? 1 : number("test_times_num", 100);
    startTest();
}

// Whoever goes along exists only for the fight; their card types are in the order of their places.
Party MapEditor::meetHeroes(TestRun& run) const
{
    PlayerInfo& player = app.GameSession->getPlayerInfo();
    Party party;
    const auto meet = [&](int role) {
        app.GameData->cards.get(role); // or the fight is refused, with its number
        pb::CardPB card;
        card.set_id("1");
        // A role packs two numbers: 61001 is star 6 and card type 1001.
        card.set_star(role / 10000);
        card.set_card_type(role % 10000);
        card.set_level(run.level);
        party.cards.push_back({.card_type = role % 10000,
                               .star = role / 10000,
                               .level = run.level,
                               .id = "1",
                               .current_hp = 0,
                               .total_hp = 0});
        return card;
    };
    player.setMainCard(CardInfo(meet(run.hero)));
    player.level = run.level;
    for (const std::string& entry : split(run.slaves, '|')) {
        if (entry.empty()) continue;
        const int role = wholeNumber(split(entry, ',').front()).value_or(0);
        player.addSlaveCard(meet(role));
        party.slaves.push_back(role % 10000);
    }
    return party;
}

void MapEditor::startTest()
{
    if (selected_ < 0) return endSeries("先选一个关卡");
    const Record record = readScreen();
    const std::string id = text(record, "section_id");
    if (const std::string unread = this->unread(); !unread.empty()) return endSeries(unread);
    speed_ = std::clamp(kind_.old ? 1 : number("game_speed_num", 5), 1, 100);
    TestRun run{.number = ++done_,
                .batch = batch_,
                .requested = requested_,
                .speed = speed_,
                .stage_id = id,
                .my_base = text(record, "hqInfo"),
                .enemy_base = text(record, "enemyHqInfo"),
                .enemy_army = text(record, "enemySetting"),
                .rout = text(record, "enemyLine"),
                .hero = number("txt_hero", 10001),
                .level = std::clamp(number("txt_level", 1), 1, highestLevel),
                .slaves = get<CheckBox>("CheckBox_has_slave").ticked()
                              ? get<TextField>("txt_slaves").text()
                              : ""};
    // ended_ tells goOn a finished fight from one that broke off. A problem arrives while
    // fighting_ still holds, so endSeries keeps it for the way back.
    const auto ended = [this](const std::string& problem) {
        ended_ = true;
        if (!problem.empty()) endSeries(problem);
    };
    // Refers to locals of startTest, so it may be called only before that returns. begins and
    // ended hold nothing but the editor and can run later.
    const auto make = [&]() -> std::unique_ptr<Stage> {
        // One that the workbook has first is made of its columns alone.
        const auto* const known = app.GameData->sections.find(id);
        // A copy, stored under testSection, so the game's own entry for this stage stays as it
        // was. A value that setColumn refuses stops the fight with the column's title in the
        // error.
        PlayerSectionInfo section = known ? *known : PlayerSectionInfo();
        for (const Column& column : kind_.columns)
            if (const std::string value = text(record, column.field);
                setColumn(section, column.field, value) == Taken::no)
                throw Error(fmt::format("{}: {}", column.title, value));
        app.GameData->sections[testSection] = section;
        Party party = meetHeroes(run);
        return std::make_unique<TestStage>(std::move(party), run,
                                           kind_.old ? TestStage::Ended() : ended);
    };
    const auto begins = [this](bool yes) {
        if (!yes) { // and the toast says why
            const auto* const toast = shownOn<ErrorMessageBox>(*loop().scenes.current());
            return endSeries(toast ? toast->text() : "");
        }
        fighting_ = true;
        ended_ = false;
        loop().scenes.push(engine::make<GameScene>("Test")); // the fight takes its place
    };
    startBattle(make, {this, begins});
}

// The return from the card editor must not go on with a series, only the return from a fight. With
// fighting_ cleared, endSeries shows later problems at once.
void MapEditor::onEnter()
{
    if (std::exchange(fighting_, false)) afterFrames(1, [this] { goOn(); });
}

// Decides what follows a fight. A kept problem comes first, because endSeries has by then emptied
// the counters and entries; then come the next run, the next entry and the end.
void MapEditor::goOn()
{
    if (!problem_.empty()) return PublicApi::setErrorNoticeMessage(std::exchange(problem_, ""));
    if (!ended_) // the older editor has no series, and in the newer one nobody leaves a fight
        return endSeries(kind_.old ? "" : "战斗无法显示，原因见控制台");
    if (done_ < requested_) return startTest();
    if (entries_.empty()) return endSeries("");
    // Copied, since startEntry can reach endSeries, which clears entries_ and would leave a
    // reference dangling.
    const Entry next = entries_.front();
    entries_.erase(entries_.begin());
    startEntry(next);
}

// The reason is shown where the designer is next.
void MapEditor::endSeries(const std::string& problem)
{
    // Nobody watches a series all night, so this stays until the next one.
    if (!problem.empty()) get<Label>("Label_ended").setText(problem);
    done_ = requested_ = 0;
    entries_.clear();
    // Only a batch sets own_; showing it brings back the screen as it was, unsaved edits included.
    if (own_) showSection(*std::exchange(own_, {}));
    if (fighting_)
        problem_ = problem;
    else if (!problem.empty())
        PublicApi::setErrorNoticeMessage(problem);
}

// Expects a list of objects with hero_id, slave_id and enemy_id in a file named after the section.
// A missing key throws like broken text does, and endSeries then drops the entries already read.
void MapEditor::startBatch()
{
    if (selected_ < 0) return endSeries("先选一个关卡");
    const std::string name =
        text(sections_[static_cast<std::size_t>(selected_)].record, "section_id") + ".json";
    const auto file = readFile(shelf_.folder() / name);
    if (!file) return endSeries("找不到 " + name);
    entries_.clear();
    try {
        const auto texts = [](const define::Json& list) {
            std::vector<std::string> all;
            for (const define::Json& one : list) all.push_back(define::readText(one));
            return all;
        };
        for (const define::Json& one : define::Json::parse(*file))
            entries_.push_back({define::readText(one.at("hero_id")), texts(one.at("slave_id")),
                                texts(one.at("enemy_id"))});
    } catch (const std::exception& error) {
        fmt::print("{}: {}\n", name, error.what());
        return endSeries("无法读取 " + name);
    }
    batch_ = 0;
    if (entries_.empty()) return endSeries(name + " 是空的");
    own_ = readScreen();
    const Entry first = entries_.front();
    entries_.erase(entries_.begin());
    startEntry(first);
}

// Swaps only the ids in the section's waves, so types, delays and counts stay. The shorter list
// decides: five waves and three enemies give three waves. The result goes to the screen because
// startTest fights what the screen shows.
void MapEditor::startEntry(const Entry& entry)
{
    get<TextField>("txt_hero").setText(entry.hero);
    get<TextField>("txt_slaves").setText(join(entry.slaves, "|"));
    Record record = sections_[static_cast<std::size_t>(selected_)].record;
    std::vector<WaveTexts> waves = splitWaves(text(record, "enemySetting"));
    waves.resize(std::min(waves.size(), entry.enemies.size()));
    for (std::size_t i = 0; i < waves.size(); ++i) waves[i][2] = entry.enemies[i];
    record["enemySetting"] = joinWaves(waves);
    showSection(record);
    ++batch_;
    startSeries();
}
