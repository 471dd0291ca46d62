#pragma once

#include "rules/definitions/Values.hpp"

#include <string>

namespace define {

// What it takes to bring a hero's skill to a level: coins and books, or diamonds.
struct SkillUpgrade
{
    int coin = 0;
    int cash = 0;
    Amounts books;

    static std::string key(int role_type, int level)
    {
        return std::to_string(role_type) + "|" + std::to_string(level);
    }

    static void columns(auto& row, auto&& column)
    {
        column("coin", row.coin);
        column("cash", row.cash);
        column("books", row.books);
    }
};

} // namespace define
