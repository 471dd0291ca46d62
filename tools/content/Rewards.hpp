#pragma once

#include "Content.hpp"

// One line of what a player gets, in the numbers that the game's tables use.
struct Reward
{
    int kind; // 1 coins, 2 experience, 3 diamonds, 4 item, 5 equipment, 7 energy and so on
    int id;   // of an item or a piece of equipment, else 0
    std::string num;
    std::string name;
};

// Sources name rewards the way players do: "金币 500", "抽奖券 2", "不服来战短剑". An unknown name
// ends the run.
Reward reward(Content&, const std::string& text);

// The same as the rows of a reward list: type, id, num and name of each.
Json rewards(Content&, const Json& texts);

// The first few of what lies in a pack, from the rows of its rewards.
std::string namesOf(const Json& rewardRows);

// The same with the chance of each in percent, from texts with their chances.
Json prizes(Content&, const Json& chanceByText);

// "🧪 小瓶经验水" is a picture and a name; the picture as the code points that picture files
// are named by.
std::string nameOf(const std::string& labelled);
std::string pictureOf(const std::string& labelled);
