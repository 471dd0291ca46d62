#pragma once

#include <nlohmann/json.hpp>

#include <string>
#include <vector>

using json = nlohmann::ordered_json;

// Recipes name alike pictures once. {"button_#.png": {"each": {"red": {...}}}} is button_red.png,
// with what is said for red; {"star_{1,2}.png": ...} is the same picture twice; {"burst_#.png":
// {"frames": 8,
// ...}} is a movement in numbered pictures.
json spreadNames(const json& pictures);
// A moving picture at a share of its time: its layers give "from" and "to" as pairs of numbers.
json momentOf(const json& picture, double share);

std::string replaced(std::string text, const std::string& what, const std::string& with);

// The emoji of a text, one by one.
std::vector<std::string> splitEmoji(const std::string& text);
