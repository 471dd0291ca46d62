/*
 * Builds the marked-up title of a stage. Hell stages go to floorTitle, which cuts the section's
 * name into three pieces to colour them apart; the others show kind, chapter, number and name.
 */
#include "game/battle/StageTitle.hpp"

#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

// The road's number stands out: "第", the number and "路" are one character each, but for the
// number.
static std::string floorTitle(const PlayerSectionInfo& section)
{
    // In UTF-8 these characters take three bytes each, so "第12路" is cut into 3, 2 and 3 bytes.
    constexpr std::size_t character = 3; // bytes
    const define::Floor& floor = app.GameData->floors.get(section.floor_id);
    const std::string& name = section.getName();
    // Without this, the length of the middle piece would wrap around below zero.
    if (name.size() < 2 * character) return name;
    return fmt::format(
        "<battlegreen>地狱-{}  第</><battleyellow>{}</><battlegreen>层 {}</>"
        "<battleyellow>{}</><battlegreen>{}</>",
        app.GameData->cities.get(floor.city_id).name, floor.priority, name.substr(0, character),
        name.substr(character, name.size() - 2 * character), name.substr(name.size() - character));
}

std::string stageTitle(const PlayerSectionInfo& section)
{
    if (section.type == Consts::ChapterType::HELL) return floorTitle(section);
    const auto* const chapter = app.GameData->chapters.find(section.chapter_id);
    const char* const kind = section.type == Consts::ChapterType::NORMAL  ? "普通-"
                             : section.type == Consts::ChapterType::ELITE ? "精英-"
                                                                          : "";
    // The last two digits of the id are shown as the number: 10119 gives 19. A chapter that isn't
    // found leaves its name empty.
    return fmt::format("<battlegreen>{}{}  第</><battleyellow>{}</><battlegreen>关 {}</>", kind,
                       chapter ? chapter->chapter_name : "", section.getID() % 100,
                       section.getName());
}
