#pragma once

#include "engine/PageView.hpp"
#include "game/campaign/ChapterHeader.hpp"
#include "game/campaign/ChapterPage.hpp"
#include "game/common/Consts.hpp"
#include "game/pieces/NewDay.hpp"
#include "game/scenes/Screen.hpp"

#include <map>

struct Errand;
class PlayerSectionInfo;
namespace pb {
class CityListResponse;
}

// The map of the campaign, where the player chooses what to fight for next. It shows one chapter at
// a time. The chapters lie in three rows, with heaven above and hell below; elite chapters are the
// other side of the normal ones.
class UIStageSelect : public Screen
{
public:
    UIStageSelect();

    void show() override;
    void exit() override;
    Ground ground() const override { return Ground::map; }

    // Shows a chapter, or with 0 the one of that type where the player is. It is drawn once the
    // server has told how far the player has come in it.
    void loadData(int chapter, int type, Then<bool> after = {});
    // To heaven (1), to the normal or elite chapters (2), to hell (3).
    void hardshipshow(int step);

    // What a tap on a stage opens: its popup, the screen that it is the door to, or for a road of
    // hell the city where it lies.
    // With a pointer at how it is swept, if that is what the player comes for.
    void openSection(PlayerSectionInfo& stage, bool toSweep = false);

    // A pointer leads the player to a stage, or to the furthest city of hell.
    void pointAt(const PlayerSectionInfo* stage);
    // Keeps a new player on the first chapter: the others are taken out, or put back.
    void swallowPageView(bool swallow);

    // Heaven and hell are explained to whoever comes there for the first time.
    void introduce();
    bool isToExplain() const;

    int type() const { return _chapter_type; }
    ChapterPage& getCurrentPage() const;

private:
    void addRows();
    void addSlider();
    void travel(int chapter, int type);
    void pageTurned();
    int chapterOnSamePage(int type) const;
    void refreshTwin(int chapter, int type) const;
    void drawSections(PlayerChapterInfo& chapter);
    void drawCities(PlayerChapterInfo& chapter, const pb::CityListResponse& reply);
    void draw(PlayerChapterInfo& chapter, const std::vector<MapPlace>& places,
              const ChapterPage::Pressed& pressed, int hellStars = 0);
    void showNeighbours();
    void showStep();
    void pressSection(PlayerSectionInfo& stage, Button& button, Press press);
    void pressCity(int city, bool open, Button& button, Press press);
    void openCity(int city, int section = 0);
    void switchElite();

    ChapterHeader header_;
    std::map<int, PageView*> _chapters_pageview; // by the chapters' types
    int _chapter_type;
    int side_ = Consts::ChapterType::NORMAL; // of the two that share the middle row
    int chapter_id = 0;
    int level_ = 0; // of the player when it was drawn
    bool firstIsOpen_ = false;
    std::vector<std::shared_ptr<Widget>> swallowed_; // chapters that a new player doesn't see yet
    int asked_ = 0;                                  // which request for a chapter was the last
    bool asking_ = false;                            // and whether it is still on its way
    TimerHandle longPress_;
    bool long_press_flag = false;
    NewDay newDay_; // which has new challenges in hell
};

// Opens the map over the city, for a stage or a row ("elite", "heaven", "hell") if there is one in
// the errand, or where the fight before has sent the player. With "guide" a pointer shows the stage
// instead of opening it; with "sweep" it shows how the stage is swept.
void openMap(Screen& city, const Errand& errand);
