#pragma once

#include "game/player/LineUp.hpp"

#include <nlohmann/json_fwd.hpp>

// Two line-ups that live on this device, apart from the server's: one to attack, one to defend.
class Troupe
{
public:
    struct Group : LineUp
    {
        int defense_power = 0;
    };

    void loadFromFile();
    void setGongjiList(const nlohmann::json& saved);
    void setGongjiList(Group group) { gongjiList = std::move(group); }
    const Group& getGongjiList() const { return gongjiList; }
    const Group& getFangyuList() const { return fangyuList; }
    int getPVPDefensePower() const { return fangyuList.defense_power; }
    // Drops the mercenaries that the player no longer owns.
    void updateListDate();

private:
    Group gongjiList;
    Group fangyuList;
};
