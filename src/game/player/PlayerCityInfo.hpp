#pragma once

#include "game/player/RewardRow.hpp"
#include "rules/definitions/City.hpp"
#include "rules/definitions/Floor.hpp"
#include "rules/definitions/Table.hpp"

#include <vector>

// A city of the hell dungeon, as its screens ask about it. Empty if there is no such city.
class PlayerCityInfo : public define::City
{
public:
    explicit PlayerCityInfo(const define::Key& id);

    int getCityId() const { return city_id; }
    int getType() const { return type; }
    int getPriority() const { return priority; }
    const std::string& getName() const { return name; }
    const std::string& getImg() const { return img; }
    int getLvRequire() const { return lvRequire; }
    int getUnLockStar() const { return unlockStar; }
    const std::string& getRemark() const { return remark; }
    const std::string& getDisplayRewards() const { return displayReward; }
    int getEnergyRequire() const { return energyRequire; }

    // The items and equipment among the rewards, in their order.
    std::vector<RewardRow> getDisplayRewardItems() const;
};

// A floor of such a city.
class PlayerFloorInfo : public define::Floor
{
public:
    PlayerFloorInfo(int city, int floor);

    int getFloorId() const { return floor_id; }
    int getCityId() const { return city_id; }
    int getPriority() const { return priority; }
    int getLvRequire() const { return lvRequire; }
    const std::string& getName() const { return name; }
    const std::string& getImg() const { return img; }
    int getUnLockStar() const { return unlockStar; }
    const std::string& getRemark() const { return remark; }
    const std::string& getDisplayRewards() const { return displayReward; }
};
