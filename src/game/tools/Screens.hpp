#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace engine {
class Display;
class ManualClock;
} // namespace engine

// A screen of the game and how to get there, so that its picture can be taken.
struct ScreenPath
{
    std::string name;
    std::function<void()> open;
    double settle = 1; // seconds until everything on it has come to rest
};

// Every screen there is. Whoever builds a screen adds it here.
const std::vector<ScreenPath>& screenPaths();

// Saves a picture of each named screen, or of all. Returns how many could not be taken.
int savePictures(engine::Display& display, engine::ManualClock& clock,
                 const std::filesystem::path& folder, const std::vector<std::string>& names);
