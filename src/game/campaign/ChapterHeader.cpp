/*
 * Fills the header over the map of a chapter: its name and picture, the stars won and possible,
 * the arrows to its neighbours and the switch between normal and elite. updateStageSelect sets all
 * of it from one chapter, and needs to be called again when another is shown. The stars are
 * counted afresh each time from the chapters that PlayerStageManager holds. openChapterInfo stands
 * apart and only picks the help topic for a type.
 */
#include "game/campaign/ChapterHeader.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/campaign/Places.hpp"
#include "game/pieces/Help.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Gates.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <map>

using namespace engine;
using namespace Consts::ChapterType;
namespace DrawType = Consts::StageDrawType;

// Chapters share pictures in pairs, as 3 and 4 do. For an id that is not listed, such as 9, the
// header keeps the picture it had.
static const std::map<int, const char*> titles{
    {1, "1"}, {2, "1"},     {3, "2"},     {4, "2"},        {5, "3"},
    {6, "3"}, {7, "Hell1"}, {8, "Hell2"}, {11, "Heaven1"}, {12, "Heaven2"}};

void ChapterHeader::updateStageSelect(const PlayerChapterInfo& chapter, int hellStars)
{
    frame_.get<Label>("txt_chapter")
        .setText(getChpterNumWords(chapter) + " " + chapter.chapter_name);
    if (const auto title = titles.find(chapter.chapter_id); title != titles.end())
        frame_.get<Image>("chapterImg")
            .setPicture(loop().pictures.frame(fmt::format("ss_Chapter{}.png", title->second)));
    showStarsInfo(chapter, hellStars);
    checkIfEliteBtnShow(chapter.type);
    // An id of 0 means that there is no neighbour on that side.
    frame_.get("btn_prev").setVisible(chapter.prev_id != 0);
    frame_.get("btn_next").setVisible(chapter.next_id != 0);
}

// --- Stars

struct Stars
{
    int won = 0;
    int total = 0;
};

// Only great fights give some.
static void addStars(Stars& stars, int type, int number)
{
    // Follows next_id from the first chapter of the type, number - 1 steps far, so number 3 takes
    // two steps. If the chain ends sooner, there is no such chapter and nothing is added.
    PlayerChapterInfo* chapter = app.PlayerStageManager->getFirstChapterOfType(type);
    for (; chapter && number > 1; --number)
        chapter =
            chapter->next_id ? app.PlayerStageManager->getChapter(type, chapter->next_id) : nullptr;
    if (!chapter) return;
    for (const int id : chapter->getSectionIds()) {
        const PlayerSectionInfo& stage = *chapter->getSection(id);
        if (stage.drawType != DrawType::PRIMARY && stage.drawType != DrawType::BOSS) continue;
        stars.won += stage.star;
        // Each counted stage can give three. Four of them won with 3, 3, 2 and 0 stars add 8 to
        // won and 12 to total.
        stars.total += 3;
    }
}

// A chapter counts together with its twin. Hell is paid with the stars of both, chapter by chapter.
void ChapterHeader::showStarsInfo(const PlayerChapterInfo& chapter, int hellStars)
{
    frame_.get("panel_star").setVisible(chapter.type != HEAVEN);
    Stars stars;
    // Chapters of both types are matched by their number in the row, not by id. For hell the same
    // sum serves as the total, while the stars in hand are the hellStars of the caller.
    for (const int type : {NORMAL, ELITE}) addStars(stars, type, chapterNumber(chapter));
    const int got = chapter.type == HELL ? hellStars : stars.won;
    frame_.get<Label>("gotstarlabel").setText(std::to_string(got));
    frame_.get<Label>("totalstarlabel").setText(fmt::format("/{}", stars.total));
}

// --- Normal or elite

void ChapterHeader::checkIfEliteBtnShow(int type)
{
    struct Look
    {
        const char* word;
        const char* normal;
        const char* held;
    };
    static constexpr Look locked{"stage_btn_jyfb2.png", "ss_pve_hilight_3.png",
                                 "ss_pve_hilight_3.png"};
    static constexpr Look toNormal{"stage_btn_ptfb.png", "ss_pve_hilight4.png",
                                   "ss_pve_hilight5.png"};
    static constexpr Look toElite{"stage_btn_jyfb1.png", "ss_pve_hilight.png",
                                  "ss_pve_hilight_2.png"};
    const bool open = gates::eliteStages.isOpen();
    // While elite stages are closed, the locked look goes before everything else. Once they are
    // open, the button shows where it leads: from an elite chapter to normal, otherwise to elite.
    const Look& look = !open ? locked : type == ELITE ? toNormal : toElite;
    auto& button = frame_.get<Button>("btn_playmode");
    // With elite stages open, hell and heaven have no button, as there is nothing to switch to.
    // The locked one is shown over chapters of every type.
    button.setVisible(!open || type == NORMAL || type == ELITE);
    const auto frame = [](const char* name) { return loop().pictures.frame(name); };
    button.setPictures(frame(look.normal), frame(look.held));
    button.get<Image>("Ima_playmode").setPicture(frame(look.word));
}

// --- What it is about

void openChapterInfo(Screen& map, int type)
{
    static const std::map<int, const char*> topics{
        {NORMAL, "normalStages"}, {ELITE, "eliteStages"}, {HELL, "hell"}, {HEAVEN, "heaven"}};
    // at throws for a type that is not in the map, so a new type of chapter needs its topic here.
    openHelp(map, topics.at(type));
}
