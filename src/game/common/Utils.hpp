#pragma once

#include <fmt/format.h>
#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <initializer_list>
#include <optional>
#include <ranges>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

// Small helpers with exact manners: the packed texts of the definition tables are taken apart with
// them.

bool startswith(std::string_view text, std::string_view prefix);
bool startswith(std::string_view text, std::initializer_list<std::string_view> prefixes);
bool endswith(std::string_view text, std::string_view suffix);
// Only a first letter from a to z changes.
std::string capitalize(std::string text);

// The pieces between the separators, empty ones included; no text at all has no pieces. `cuts`
// limits how often the text is cut.
std::vector<std::string> split(std::string_view text, std::string_view separator,
                               std::optional<int> cuts = {});

// The keys of a table, in its order.
template <class Table>
std::string getKeyStringConnectBy(const Table& table, std::string_view separator = "|")
{
    return fmt::format("{}", fmt::join(std::views::keys(table), separator));
}

// Prints any value to the console, laid out to be read.
void dump(const nlohmann::json& value);

// True with this chance: never for 0, always for 1.
bool roll(double chance);

// Runs something and prints how much processor time it cost, and who asked.
void profile(const std::function<void()>& operation = {},
             std::source_location caller = std::source_location::current());
