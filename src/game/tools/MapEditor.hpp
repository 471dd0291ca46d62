#pragma once

#include "engine/ListView.hpp"
#include "engine/Scene.hpp"
#include "engine/TableView.hpp"
#include "engine/TileMap.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tools/Bookshelf.hpp"
#include "game/tools/TestStage.hpp"
#include "game/tools/UIEnemySetting.hpp"

#include <list>
#include <optional>
#include <vector>

// Where designers lay out a stage: who comes when, and from where, drawn on the battlefield itself.
// What is on the screen can be fought at once, saved or not, as often as it takes to judge it.
class MapEditor : public Screen
{
public:
    static std::shared_ptr<Scene> createScene(Bookshelf& shelf, bool old = false);

    MapEditor(Bookshelf& shelf, const LevelEditorKind& kind);

    // Whether something would be lost if the tool ended now.
    bool changed() const;
    // How many ticks the fight that runs goes on for each picture of it.
    int speed() const { return fighting_ ? speed_ : 1; }

private:
    struct Section
    {
        int row = 0;
        Record record = {};
    };
    // A line of the batch file.
    struct Entry
    {
        std::string hero;
        std::vector<std::string> slaves;
        std::vector<std::string> enemies;
    };

    void onEnter() override;

    // --- The workbook
    Sheet* sheet();
    void loadSections();
    void say(const std::string& problem);
    Record readScreen() const;
    bool sectionChanged() const;
    std::string unread() const;
    void save();

    // --- The screen
    void listen();
    void tapSection(int index);
    void selectSection(int index);
    void showSection(const Record& record);
    void showMap(const std::string& name);
    void addWave();
    UIEnemySetting& makeWave(int place);
    void removeWave(UIEnemySetting& wave);
    void renumber();
    void restoreStatus();
    void keepStatus();

    // --- Rectangles on the map
    void pick(Button& target);
    void stopPicking();
    void lookAt(const Rect& place);
    void listenToMap();

    // --- Test battles
    int number(const char* field, int otherwise) const;
    void startSeries();
    void startTest();
    void startBatch();
    void startEntry(const Entry& entry);
    void goOn();
    void endSeries(const std::string& problem);
    Party meetHeroes(TestRun& run) const;

    Bookshelf& shelf_;
    const LevelEditorKind& kind_;
    std::vector<Section> sections_;
    int selected_ = -1;
    std::optional<std::pair<int, Record>> leaving_; // for which stage, and what that would lose

    std::shared_ptr<Widget> wave_;
    std::list<UIEnemySetting> waves_;

    std::shared_ptr<Node> map_;
    Button* target_ = nullptr; // whose title receives the rectangle
    std::optional<Vec2> origin_;
    std::optional<Vec2> end_;
    std::string status_;

    bool fighting_ = false;
    bool ended_ = false; // the fight, by its own rules
    int speed_ = 1;
    int done_ = 0;
    int requested_ = 0;
    int batch_ = 0;
    std::vector<Entry> entries_; // that are still to come
    std::string problem_;        // that ended the series, to be told on the way back
    std::optional<Record> own_;  // what the screen held before the batch
};
