/*
 * Turns chapters and stages into the numbers players read, and maps special sections to the
 * screens they open. The texts all rest on chapterNumber(), so a chapter is counted alike in each
 * of them.
 */
#include "game/campaign/Places.hpp"

#include "game/App.hpp"
#include "game/common/Consts.hpp"
#include "game/player/GameData.hpp"
#include "rules/Camp.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

static bool hasTwin(int type)
{
    return type == Consts::ChapterType::NORMAL || type == Consts::ChapterType::ELITE;
}

int chapterNumber(const PlayerChapterInfo& chapter)
{
    // Twins have neighbouring ids, the odd one first: 5 gives 6 / 2 = 3, and 6 gives 7 / 2 = 3 as
    // well.
    if (hasTwin(chapter.type)) return (chapter.chapter_id + 1) / 2;
    int number = 1;
    // Walks back along the previous chapters and adds one for each link. The first chapter has
    // none and stays 1.
    for (const PlayerChapterInfo* one = &chapter; one && one->prev_id; ++number)
        one = app.PlayerStageManager->getChapter(one->type, one->prev_id);
    return number;
}

static std::string numberWords(int number)
{
    // Zero is an empty word, so that 20 reads 二十 with nothing after it, while 23 reads 二十三.
    static constexpr std::array digits{"", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    const auto word = [](int digit) { return digits.at(static_cast<std::size_t>(digit)); };
    if (number < 10) return word(number);
    if (number < 100) return fmt::format("{}十{}", word(number / 10), word(number % 10));
    const int tens = number / 10 % 10;
    return fmt::format("{}百{}十{}", word(number / 100), tens ? word(tens) : "零",
                       word(number % 10));
}

std::string getChpterNumWords(const PlayerChapterInfo& chapter)
{
    return "第" + numberWords(chapterNumber(chapter)) + "章";
}

std::string stageNumber(const PlayerSectionInfo& stage)
{
    PlayerChapterInfo* const chapter =
        app.PlayerStageManager->getChapter(stage.type, stage.chapter_id);
    if (!chapter) return "";
    const auto& ids = chapter->getSectionIds();
    // Counted from 1 in the order of the chapter's list, not taken from the section's id.
    const auto place = std::ranges::find(ids, stage.section_id) - ids.begin() + 1;
    return fmt::format("{}-{}", chapterNumber(*chapter), place);
}

std::optional<Door> ownScreen(int section)
{
    switch (section) {
    case camp::section: return doors::camp;
    case 60102: return doors::tower;
    case Consts::goddess_palace_id: return doors::palace;
    case 60104: return doors::rewardPool;
    case Consts::moon_section_id: return doors::endlessNight;
    default: return {};
    }
}
