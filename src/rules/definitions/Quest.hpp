#pragma once

#include "rules/definitions/Date.hpp"
#include "rules/definitions/Table.hpp"
#include "rules/definitions/Values.hpp"

#include <optional>
#include <string>
#include <vector>

namespace define {

// What has to be done for a quest.
struct QuestTask
{
    std::string task_id; // "TASK_45"
    int id = 0;          // whom, what or where
    int total = 0;       // how often

    static void columns(auto& row, auto&& column)
    {
        column("task_id", row.task_id);
        column("id", row.id, 0);
        column("total", row.total);
    }
};

struct Quest
{
    int quest_id = 0;
    int type = 0; // pb::DefineQuestItem::Type
    std::string name;
    std::string remark;
    std::optional<int> instance_type;
    std::optional<int> passed_quest_id;
    std::optional<Date> start_time; // from this hour on, on every later day as well
    std::optional<Date> end_time;
    std::string peak_schedule;
    int cash = 0;        // diamonds that finish it at once
    int unlock_cash = 0; // diamonds that unlock it
    int accept_lv = 0;
    std::string accept_dialog; // each line in brackets: (first)(second)
    std::optional<int> accept_type;
    std::string accept_npc;
    std::string reward_dialog;
    std::optional<int> reward_type;
    std::string reward_npc;
    int star = 0; // on the bounty board, as is its picture
    int picture = 0;
    std::vector<Reward> reward_list;
    Table<QuestTask> complete_tasks; // by their numbers
    std::string quest_event;         // where the guide leads, by the state of the quest

    static void columns(auto& row, auto&& column)
    {
        column("quest_id", row.quest_id);
        column("type", row.type);
        column("name", row.name);
        column("remark", row.remark);
        column("instance_type", row.instance_type);
        column("passed_quest_id", row.passed_quest_id);
        column("start_time", row.start_time);
        column("end_time", row.end_time);
        column("peak_schedule", row.peak_schedule);
        column("cash", row.cash, 0);
        column("unlock_cash", row.unlock_cash, 0);
        column("accept_lv", row.accept_lv, 0);
        column("accept_dialog", row.accept_dialog);
        column("accept_type", row.accept_type);
        column("accept_npc", row.accept_npc);
        column("reward_dialog", row.reward_dialog);
        column("reward_type", row.reward_type);
        column("reward_npc", row.reward_npc);
        column("star", row.star, 0);
        column("picture", row.picture, 0);
        column("reward_list", row.reward_list);
        column("complete_tasks", row.complete_tasks);
        column("quest_event", row.quest_event);
    }
};

} // namespace define
