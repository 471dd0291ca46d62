#pragma once

#include <filesystem>

class GameData;

// Writes the designers' workbooks from the game's definitions, but none over a file that is there.
// The older level editor's lies in a folder of its own. Tells whether all went well.
bool writeWorkbooks(const GameData& data, const std::filesystem::path& folder);
