/*
 * Reads rewards as the sources write them, a name and perhaps an amount, into the kinds and ids of
 * the game's tables. A name is looked for among the currencies first and then among the goods, and
 * the rows for the tables are built from what was found. The last functions make short texts and
 * picture names for display.
 */
#include "Rewards.hpp"

#include <fmt/format.h>

#include <map>
#include <stdexcept>

static const std::map<std::string, int> currencies = {{"金币", 1},     {"经验", 2}, {"钻石", 3},
                                                      {"团队经验", 6}, {"体力", 7}, {"心情", 8},
                                                      {"挑战", 10},    {"好感", 11}};

// Every item and piece of equipment by its name. Names are unique, or a reward could mean two
// things.
static const std::map<std::string, Reward>& goods(Content& content)
{
    // Filled at the first need and kept for the whole run, so defineItem and defineEquip have to
    // be complete by then: goods added later are not found.
    static std::map<std::string, Reward> byName;
    if (!byName.empty()) return byName;
    for (const auto& [table, kind] : {std::pair{"defineItem", 4}, std::pair{"defineEquip", 5}})
        for (const auto& [id, row] : content.table(table).items()) {
            const std::string name = row["name"];
            if (!byName.emplace(name, Reward{kind, std::stoi(id), "1", name}).second)
                throw std::runtime_error(fmt::format("two goods are called {}", name));
        }
    return byName;
}

Reward reward(Content& content, const std::string& text)
{
    // The last space parts name and amount, so a name with a space in it needs its amount written
    // out. Without any space the whole text is the name and the amount is 1.
    const std::size_t space = text.rfind(' ');
    const std::string name = text.substr(0, space);
    const std::string num = space == std::string::npos ? "1" : text.substr(space + 1);
    if (const auto currency = currencies.find(name); currency != currencies.end())
        return {currency->second, 0, num, name};
    const auto found = goods(content).find(name);
    if (found == goods(content).end())
        throw std::runtime_error(fmt::format("no goods called {}", name));
    Reward result = found->second;
    result.num = num;
    return result;
}

// Amounts are numbers, except for those that differ by VIP level: "10,20,30".
static Json amount(const std::string& num)
{
    return num.find(',') == std::string::npos ? Json(std::stoi(num)) : Json(num);
}

Json rewards(Content& content, const Json& texts)
{
    Json rows = Json::array();
    for (const auto& text : texts) {
        const Reward line = reward(content, text);
        rows.push_back(
            {{"type", line.kind}, {"id", line.id}, {"num", amount(line.num)}, {"name", line.name}});
    }
    return rows;
}

Json prizes(Content& content, const Json& chanceByText)
{
    Json rows = Json::array();
    for (const auto& [text, chance] : chanceByText.items()) {
        rows.push_back(rewards(content, Json::array({text}))[0]);
        rows.back()["chance"] = chance;
    }
    return rows;
}

std::string namesOf(const Json& lines)
{
    // Five rows give three names and 等, three rows just their names, and no rows an empty text.
    constexpr std::size_t shown = 3;
    std::string names;
    for (std::size_t i = 0; i < std::min(lines.size(), shown); ++i)
        names += (i ? "、" : "") + lines[i]["name"].get<std::string>();
    return names + (lines.size() > shown ? "等" : "");
}

std::string nameOf(const std::string& labelled)
{
    // Without a space find gives npos, and adding 1 wraps to 0, so the whole text comes back.
    return labelled.substr(labelled.find(' ') + 1);
}

std::string pictureOf(const std::string& labelled)
{
    std::string name;
    for (std::size_t i = 0; i < labelled.size() && labelled[i] != ' ';) {
        const unsigned char first = static_cast<unsigned char>(labelled[i]);
        // The first byte of a UTF-8 sequence tells its length, and the mask below keeps its share
        // of the code, three bits if there are four bytes. 🧪 is f0 9f a7 aa, which gives 1f9ea.
        const int length = first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
        unsigned code = length == 1 ? first : first & (0xff >> (length + 1));
        for (int k = 1; k < length; ++k)
            code = code << 6 | (labelled[i + static_cast<std::size_t>(k)] & 0x3f);
        name += fmt::format("{}{:04x}", name.empty() ? "" : "-", code);
        i += static_cast<std::size_t>(length);
    }
    return name;
}
