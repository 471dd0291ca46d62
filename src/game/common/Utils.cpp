/*
 * Cuts and tests texts, and offers a random roll and console output for diagnosis. The helpers
 * keep no state of their own and do not build on each other.
 */
#include "game/common/Utils.hpp"

#include "engine/Guard.hpp"
#include "game/common/Random.hpp"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <ctime>

bool startswith(std::string_view text, std::string_view prefix)
{
    return text.starts_with(prefix);
}

bool startswith(std::string_view text, std::initializer_list<std::string_view> prefixes)
{
    return std::ranges::any_of(prefixes, [text](auto prefix) { return text.starts_with(prefix); });
}

bool endswith(std::string_view text, std::string_view suffix)
{
    return text.ends_with(suffix);
}

std::string capitalize(std::string text)
{
    if (!text.empty() && text[0] >= 'a' && text[0] <= 'z')
        text[0] = static_cast<char>(text[0] - 'a' + 'A');
    return text;
}

std::vector<std::string> split(std::string_view text, std::string_view separator,
                               std::optional<int> cuts)
{
    // An empty separator would be found at the start again and again without moving on, so it is
    // refused before the loop.
    if (separator.empty() || (cuts && *cuts < 1))
        throw engine::Error("a text is cut at a separator, at least once");
    std::vector<std::string> pieces;
    if (text.empty()) return pieces;
    std::size_t start = 0;
    for (int cut = 0; !cuts || cut < *cuts; ++cut) {
        // "a||b" cut at "|" gives "a", "" and "b"; with one cut it gives "a" and "|b", since the
        // rest is added whole after the loop.
        const std::size_t end = text.find(separator, start);
        if (end == std::string_view::npos) break;
        pieces.emplace_back(text.substr(start, end - start));
        start = end + separator.size();
    }
    pieces.emplace_back(text.substr(start));
    return pieces;
}

void dump(const nlohmann::json& value)
{
    // Text that is not valid UTF-8 is printed with replacement characters, where the default
    // handler would throw.
    fmt::print("{}\n", value.dump(4, ' ', false, nlohmann::json::error_handler_t::replace));
}

bool roll(double chance)
{
    // Strictly less, so a chance of 0 fails even when 0 is drawn.
    return Random::uniform() < chance;
}

void profile(const std::function<void()>& operation, std::source_location caller)
{
    const std::clock_t start = std::clock();
    if (operation) operation();
    fmt::print("{}:{} {} costs time: {}\n", caller.file_name(), caller.line(),
               caller.function_name(), static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
}
