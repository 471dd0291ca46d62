/*
 * Fills the tables of activities, rank rewards and broadcasts from their sources. Rewards start as
 * short texts: scaled multiplies the number in braces, then rewards makes rows of them, and for
 * activities listed turns those rows into a description. Scaling has to come first, since it works
 * on text.
 */
#include "Rewards.hpp"

#include <fmt/format.h>

// What is given away and what is told to everybody: activities, ranks and the marquee.

// "金币 {2000}" is so many times that number; texts without braces stay as they are.
static Json scaled(const Json& texts, int factor)
{
    Json result = Json::array();
    for (std::string text : texts) {
        // Only the first pair of braces counts: "{2000}" at factor 3 becomes "6000", braces and
        // all.
        const std::size_t from = text.find('{'), to = text.find('}');
        if (from != text.npos)
            text.replace(from, to - from + 1,
                         std::to_string(std::stoi(text.substr(from + 1)) * factor));
        result.push_back(text);
    }
    return result;
}

static std::string listed(const Json& rows)
{
    std::string text;
    for (const Json& row : rows) {
        // An amount given as text has no number to show, so the reader is told "some".
        const std::string num =
            row["num"].is_string() ? "若干" : std::to_string(row["num"].get<int>());
        text +=
            fmt::format("{}{}×{}", text.empty() ? "" : "，", row["name"].get<std::string>(), num);
    }
    return text;
}

static void makeActivities(Content& content)
{
    for (const auto& [name, activity] : content.source("activities").items()) {
        // Steps written by hand come first; "every" then adds 1, 2, 3 and so on with rewards times
        // that number, replacing a step of the same key.
        Json steps = activity.value("steps", Json::object());
        for (int i = 1; i <= activity.value("every", 0); ++i)
            steps[std::to_string(i)] = scaled(activity["rewards"], i);
        // Titles are taken in the order of the steps, so "titles" needs one for each.
        std::size_t number = 0;
        for (const auto& [value, texts] : steps.items()) {
            const Json gifts = rewards(content, texts);
            Json& row = content.table(
                "defineActivity")[fmt::format("{}|{}", activity["type"].get<int>(), value)];
            row = {{"type", activity["type"]},
                   {"value", std::stoi(value)},
                   {"title", activity.contains("titles") ? activity["titles"][number++]
                                                         : activity.value("title", Json(""))},
                   {"reward_description", listed(gifts)},
                   {"reward_list", gifts},
                   {"reward_times", activity.value("times", 1)}};
            if (activity.contains("dates"))
                row.update(
                    {{"start_date", dateOf(activity["dates"][0])}, {"end_date", dateOf(activity["dates"][1])}});
        }
    }
}

static void makeRanks(Content& content)
{
    // The first rank gets ten times the written number, the tenth just once: "{100}" runs from
    // 1000 down to 100.
    constexpr int ranks = 10;
    for (const auto& [name, ranking] : content.source("ranks").items())
        for (int rank = 1; rank <= ranks; ++rank)
            content.table(
                "defineRankReward")[fmt::format("{}|{}", ranking["key"].get<int>(), rank)] = {
                {"reward_list", rewards(content, scaled(ranking["rewards"], ranks + 1 - rank))}};
}

// In the game's mark-up: plain runs in white, what goes in at "|" in a warmer colour.
static std::string markup(const std::string& text)
{
    std::string result;
    std::size_t from = 0;
    while (from <= text.size()) {
        // Without a further gap this is the end of the text, so the last run is written and the
        // step of two below ends the loop. "Hi {}!" becomes "<white>Hi </><wheat>|</><white>!</>".
        const std::size_t gap = std::min(text.find("{}", from), text.size());
        if (gap > from) result += fmt::format("<white>{}</>", text.substr(from, gap - from));
        if (gap < text.size()) result += "<wheat>|</>";
        from = gap + 2;
    }
    return result;
}

static void makeBulletins(Content& content)
{
    // The source's own keys become the row ids; a bulletin without "priority" gets 5.
    for (const auto& [id, bulletin] : content.source("bulletins").items())
        content.table("defineBroadCast")[id] = {{"content", markup(bulletin["text"])},
                                                {"parameter", bulletin.value("at", Json::array())},
                                                {"priority", bulletin.value("priority", 5)},
                                                {"type", bulletin.value("game", false) ? 1 : 2}};
}

void makeEvents(Content& content)
{
    makeActivities(content);
    makeRanks(content);
    makeBulletins(content);
}
