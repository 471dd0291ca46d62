#pragma once

#include "rules/definitions/Date.hpp"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace define {

// A line of what an activity gives.
struct ActivityReward
{
    int type = 0; // pb::DefineRewardItem::Type
    int id = 0;
    std::vector<int> num; // one amount, or one for each VIP level from 1 on

    int amount(int vip = 1) const
    {
        if (num.empty()) return 0;
        return num[std::min<std::size_t>(std::max(vip, 1) - 1, num.size() - 1)];
    }

    static void columns(auto& row, auto&& column)
    {
        column("type", row.type);
        column("id", row.id, 0);
        column("num", row.num);
    }
};

// A step of an activity: what is given for reaching a value.
struct Activity
{
    int type = 0;
    int value = 0;
    std::optional<Date> start_date;
    std::optional<Date> end_date; // the day after its last
    std::string title;
    std::string reward_description;
    std::vector<ActivityReward> reward_list;
    int reward_times = 0;

    static void columns(auto& row, auto&& column)
    {
        column("type", row.type);
        column("value", row.value, 0);
        column("start_date", row.start_date);
        column("end_date", row.end_date);
        column("title", row.title);
        column("reward_description", row.reward_description);
        column("reward_list", row.reward_list);
        column("reward_times", row.reward_times, 0);
    }
};

} // namespace define
