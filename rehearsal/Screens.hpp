#pragma once

#include "rehearsal/Client.hpp"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

// A screen of the game and how a player gets there, so that its picture can be taken.
struct ScreenPath
{
    std::string name;
    std::function<void(Client&)> open;
    double settle = 1; // seconds until everything on it has come to rest
    // Goes on to the next picture of a row, and names it. Nothing ends the row.
    std::function<std::string(Client&)> next = {};
};

// Every screen there is. Whoever builds one adds it to its feature's in rehearsal/screens.
const std::vector<ScreenPath>& screenPaths();

// Saves a picture of each named screen, or of all; "Sampler" also stands for "SamplerTexts".
// Returns how many could not be taken.
int savePictures(const std::filesystem::path& folder, const std::vector<std::string>& names);
