/*
 * Flattens the quests and the purse, level, experience, energy and items that the client holds
 * into a map from label to number, and checks that map against a fresh load. The expectation takes
 * a snapshot, asks the server again for the player and the quest lists, waits, and takes a second
 * one. A mistake in applying an earlier reply thus shows up as a differing entry.
 */
#pragma once

#include "QuestRecords.pb.h"
#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "rehearsal/Client.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <map>
#include <string>

// What the client holds of quests, and of what they pay.
inline std::map<std::string, int> heldRecords()
{
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    std::map<std::string, int> held{{"coin", me.coin},
                                    {"cash", me.cash},
                                    {"level", me.level},
                                    {"exp", app.GameSession->getMainRole().exp},
                                    {"energy", me.energy}};
    for (const auto& [id, item] : me.getItemList()) held[fmt::format("item {}", id)] = item.num;
    for (const int type : {1, 2, 3})
        for (const auto& [id, quest] : app.GameSession->getQuest().getQuestList(type)) {
            held[fmt::format("quest {}", id)] = static_cast<int>(quest.getState());
            for (const auto& [number, task] : quest.tasks)
                held[fmt::format("quest {}, task {}", id, number)] = task.num();
        }
    return held;
}

// A reply changes the records as it changes the server's: asked for anew, they are the same.
inline void expectSameAfterReload(Client& client)
{
    const auto before = heldRecords();
    int answers = 0;
    const engine::Then<bool> count{engine::forever, [&answers](bool) { ++answers; }};
    // One answer comes from the player and one from each of the three quest types. A type whose
    // list is empty isn't asked for and is counted at once, so the total is four either way.
    app.PublicApi->Send_Player_Info(count);
    for (const int type : {1, 2, 3})
        if (!app.GameSession->getQuest().getQuestList(type).empty())
            app.PublicApi->Send_Quest_List(type, count);
        else
            ++answers;
    client.passUntil([&answers] { return answers == 4; });
    EXPECT_EQ(heldRecords(), before);
}
