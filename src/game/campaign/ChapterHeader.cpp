#include "game/campaign/ChapterHeader.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/campaign/Places.hpp"
#include "game/common/Gates.hpp"
#include "game/overlay/networkconnections.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <map>

using namespace engine;
using namespace Consts::ChapterType;
namespace DrawType = Consts::StageDrawType;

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
    PlayerChapterInfo* chapter = app.PlayerStageManager->getFirstChapterOfType(type);
    for (; chapter && number > 1; --number)
        chapter =
            chapter->next_id ? app.PlayerStageManager->getChapter(type, chapter->next_id) : nullptr;
    if (!chapter) return;
    for (const int id : chapter->getSectionIds()) {
        const PlayerSectionInfo& stage = *chapter->getSection(id);
        if (stage.drawType != DrawType::PRIMARY && stage.drawType != DrawType::BOSS) continue;
        stars.won += stage.star;
        stars.total += 3;
    }
}

// A chapter counts together with its twin. Hell is paid with the stars of both, chapter by chapter.
void ChapterHeader::showStarsInfo(const PlayerChapterInfo& chapter, int hellStars)
{
    frame_.get("panel_star").setVisible(chapter.type != HEAVEN);
    Stars stars;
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
    const Look& look = !open ? locked : type == ELITE ? toNormal : toElite;
    auto& button = frame_.get<Button>("btn_playmode");
    button.setVisible(!open || type == NORMAL || type == ELITE);
    const auto frame = [](const char* name) { return loop().pictures.frame(name); };
    button.setPictures(frame(look.normal), frame(look.held));
    button.get<Image>("Ima_playmode").setPicture(frame(look.word));
}

// --- What it is about

struct Introduction
{
    const char* title;
    const char* text;
};
static const std::map<int, Introduction> introductions{
    {NORMAL,
     {"普通副本",
      "<white>    "
      "普通副本是推进主线剧情所必须通过的战斗</><white>关卡哦！关卡按照玩法类型的不同，将分为</>"
      "<stageyellow>守塔、冲塔、宝箱、BOSS关卡</>"
      "<white>，难度与奖励也各有差异，勇士们赶紧前去挑战吧!</>"}},
    {ELITE,
     {"精英副本", "<white>"
                  "通过符合要求的普通副本之后，才能开启相应的精英副本。精英副本的玩法与普通副本相同"
                  "。不过精英副本的</>"
                  "<stageyellow>敌人</><white>将比普通副本</><stageyellow>更强大</><white>当然</>"
                  "<stageyellow>奖励</><white>也是会</><stageyellow>更丰厚</><white>的哦！</>"}},
    {HELL,
     {"地狱副本",
      "<white>    地狱副本依据玩法模式的不同，将包含六个</><white>不同类型的</>"
      "<stageyellow>无尽深渊</>"
      "<white>关卡，不同类型的关卡奖励也各有侧重，勇士们要想获得每关的最终豪华奖励，需要</>"
      "<stageyellow>成功通过本关的所有层与路</>"
      "<white>才行哦！是不是跃跃欲试了？赶紧行动吧！</>"}},
    {HEAVEN,
     {"天堂副本",
      "<white>    在天堂副本里，你将有机会挑战多个</><stageyellow>玩法新颖</><white>并且</>"
      "<stageyellow>十分有趣</><white>的拓展关卡！快来亲身体验下吧！</>"}}};

void openChapterInfo(Screen& map, int type)
{
    const Introduction& about = introductions.at(type);
    openOver(map, networkconnections::information(about.title, about.text), {.hidesOpener = false});
}
