#pragma once

#include "game/Doors.hpp"

#include <functional>
#include <memory>
#include <string_view>

struct Errand;

// What the city does to bring the player on with a quest, for those who know where it leads: the
// guides, the bounty board.
struct QuestWays
{
    // Leads on with it from wherever it is.
    std::function<void(int quest)> progressQuest;
    // To one of the city's people, who speaks about it when the player is there.
    std::function<void(int npc)> moveToNPC;
    // To a building, whose icon is pressed then: "main_operation_icon". If it unfolds a fan, the
    // button of the second name is pointed at.
    std::function<void(std::string_view building, std::string_view button,
                       std::function<void()> there)>
        getBuildingPosition;
    // Into a screen, see Ways.hpp.
    std::function<void(Door door, const Errand& errand)> toPage;
    // To where goods of a type are sold, see FastBuy. Some of them may be pointed at.
    std::function<void(int type, int goods)> toGoods;
};

// Every new city says so. Before there is one nobody is led anywhere.
void setQuestWays(std::weak_ptr<const QuestWays> ways);
std::shared_ptr<const QuestWays> questWays();
