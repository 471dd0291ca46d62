#pragma once

#include <string>

class PlayerSectionInfo;

// Which stage this is, as mark-up: its chapter and number, or its floor in hell.
std::string stageTitle(const PlayerSectionInfo& section);
