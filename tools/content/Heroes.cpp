#include "Roles.hpp"

#include <fmt/format.h>

#include <stdexcept>

static const Json& monsterOfRoster(const Json& roster, int id)
{
    for (const char* group : {"monsters", "bosses", "worldBosses", "bonuses"})
        for (const Json& monster : roster[group])
            if (monster["id"] == id) return monster;
    throw std::runtime_error(fmt::format("roster.json: no monster {}", id));
}

int monsterAt(Content& content, int monster, int level, Ai ai)
{
    static const Json roster = content.source("roster");
    const int star = level / 10 + 1;
    const int type = (static_cast<int>(ai) + 2) * 1000 + monster * 10 + level % 10;
    const int id = star * 10000 + type;
    Json& row = content.table("defineCard")[std::to_string(id)];
    if (row.is_null()) {
        const Json& figure = monsterOfRoster(roster, monster);
        row = {{"star", star},
               {"card_type", type},
               {"card_name", figure["name"]},
               {"model_icon", figure["model"]},
               {"lead_type", 3},
               {"extra_monster", {{"mst_type", static_cast<int>(ai)}, {"mst_lv", level}}}};
    }
    return id;
}

void makeHeroes(Content&) {}
