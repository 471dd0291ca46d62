#pragma once

#include <filesystem>

namespace engine {
class Display;
class ManualClock;
} // namespace engine

// Loads the game without a log-in and opens the level editor on the workbooks of a folder, until
// the designer closes the window.
void runEditor(engine::Display& display, engine::ManualClock& clock,
               const std::filesystem::path& folder, bool old);
