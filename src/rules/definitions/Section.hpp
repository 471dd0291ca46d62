#pragma once

#include "rules/definitions/Values.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// A stage: where it lies in the campaign, what it costs and gives, and how its fight goes.
struct Section
{
    int section_id = 0;
    std::string section_name;
    int chapter_id = 0;
    int type = 0;     // of its chapter
    int floor_id = 0; // in the hell dungeon only
    int twin_id = 0;  // of an elite stage: the normal one that has to be won with all stars
    std::string remark;

    int timesPerDay = 0;
    int lvRequire = 0;
    int energyRequire = 0;

    int starRule = 0;   // what the stars are given for
    int winType = 0;    // 0 normal, 1 attack, 2 defence
    int drawType = 0;   // 1 small, 2 bonus, 3 great, 4 boss
    int playSecond = 0; // how long the fight may last
    std::string dialog;
    std::string tmx_id; // of the tile map
    std::string map;    // of the scenery
    std::string hqInfo;
    std::string enemyHqInfo;
    std::string heroBirthPosition;
    std::string enemyLine;
    std::string enemySetting; // the waves
    int goddess_id = 0;       // who stands as headquarters; 0 for none

    int xpReward = 0;
    int coinReward = 0;
    int cashReward = 0;
    std::vector<Reward> displayReward;
    std::optional<std::vector<Reward>> sweep_reward; // what a sweep can give, where it differs

    const std::vector<Reward>& sweepReward() const
    {
        return sweep_reward ? *sweep_reward : displayReward;
    }

    // Such stages are entered through a screen of their own, and won by its rules: an ordinary
    // fight there brings nothing.
    bool hasOwnScreen() const { return xpReward == 0; }

    // The key of the hell dungeon's stages.
    static int hellId(int floor_id, int number) { return 1000000 + floor_id * 100 + number; }

    static void columns(auto& row, auto&& column)
    {
        column("section_id", row.section_id);
        column("section_name", row.section_name);
        column("chapter_id", row.chapter_id);
        column("type", row.type);
        column("floor_id", row.floor_id, 0);
        column("twin_id", row.twin_id, 0);
        column("remark", row.remark);
        column("timesPerDay", row.timesPerDay, 0);
        column("lvRequire", row.lvRequire, 0);
        column("energyRequire", row.energyRequire, 0);
        column("starRule", row.starRule);
        column("winType", row.winType);
        column("drawType", row.drawType);
        column("playSecond", row.playSecond);
        column("dialog", row.dialog);
        column("tmx_id", row.tmx_id);
        column("map", row.map);
        column("hqInfo", row.hqInfo);
        column("enemyHqInfo", row.enemyHqInfo);
        column("heroBirthPosition", row.heroBirthPosition);
        column("enemyLine", row.enemyLine);
        column("enemySetting", row.enemySetting);
        column("goddess_id", row.goddess_id, 0);
        column("xpReward", row.xpReward, 0);
        column("coinReward", row.coinReward, 0);
        column("cashReward", row.cashReward, 0);
        column("displayReward", row.displayReward);
        column("sweep_reward", row.sweep_reward);
    }
};

} // namespace define
