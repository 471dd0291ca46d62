#pragma once

#include "game/Doors.hpp"

#include <optional>
#include <string>

class PlayerChapterInfo;
class PlayerSectionInfo;

// How players call the places of the campaign, and which of them are doors to other screens.

// A normal chapter and its elite twin share a number; those of hell and heaven count from 1 again.
int chapterNumber(const PlayerChapterInfo& chapter);
// 第三章
std::string getChpterNumWords(const PlayerChapterInfo& chapter);
// 3-12
std::string stageNumber(const PlayerSectionInfo& stage);

// The screen that a stage opens in place of its popup, or nothing.
std::optional<Door> ownScreen(int section);
