/*
 * Copies the matching row of a city or floor from the game's tables into the object, which keeps
 * its defaults if there is none. The display rewards stay as text and are parsed at each call.
 */
#include "game/player/PlayerCityInfo.hpp"

#include "game/App.hpp"
#include "game/common/Utils.hpp"
#include "game/player/GameData.hpp"

PlayerCityInfo::PlayerCityInfo(const define::Key& id)
{
    if (const define::City* const row = app.GameData->cities.find(id)) City::operator=(*row);
}

std::vector<RewardRow> PlayerCityInfo::getDisplayRewardItems() const
{
    std::vector<RewardRow> rows;
    for (const std::string& reward : split(displayReward, "&")) {
        int kind = 0, id = 0;
        // In "3|120&x" the first part gives kind 3 and id 120, while the second yields no two
        // numbers and is skipped.
        if (std::sscanf(reward.c_str(), "%d|%d", &kind, &id) != 2) continue;
        if (auto row = app.GameData->findRewardRow(kind, id)) rows.push_back(std::move(*row));
    }
    return rows;
}

PlayerFloorInfo::PlayerFloorInfo(int city, int floor)
{
    // The search runs through the whole table, so the last matching row would win.
    for (const auto& [key, row] : app.GameData->floors)
        if (row.city_id == city && row.floor_id == floor) Floor::operator=(row);
}
