#pragma once

#include "game/App.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

#include <map>
#include <string>

// All that the player owns, as one list to be compared.
inline std::map<std::string, int> belongings()
{
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    std::map<std::string, int> all{{"coin", me.coin}, {"cash", me.cash}, {"energy", me.energy}};
    for (const auto& [id, item] : me.getItemList()) all["item " + std::to_string(id)] = item.num;
    for (const auto& [id, book] : me.getSkillBookList())
        all["book " + std::to_string(id)] = book.num;
    for (const auto& [id, soul] : app.GameSession->getStarManager().getDebriLists())
        all["soul " + std::to_string(id)] = soul.item.num;
    for (const auto& [sid, piece] : me.getEquipList()) all["piece " + sid] = piece.level;
    const auto add = [&all](const CardInfo& hero) {
        const std::string name = "hero " + std::to_string(hero.card_type);
        all[name + " star"] = hero.star;
        all[name + " level"] = hero.level;
        all[name + " exp"] = hero.exp;
        const CardView* const view = app.SlaveManager->getMSG(hero.card_type);
        all[name + " attack"] = view ? static_cast<int>(view->atk) : 0;
        all[name + " health"] = view ? static_cast<int>(view->hp) : 0;
        for (const auto& [sid, piece] : hero.getWearEquips()) all[name + " " + sid] = piece.level;
    };
    add(me.getMainCard());
    for (const auto& [card_type, hero] : me.getSlaveList()) add(hero);
    return all;
}

// What the client has worked out is what the server tells when it is asked for everything.
inline void expectWhatTheServerHolds(Client& client)
{
    const auto here = belongings();
    app.GameSession->getStarManager().clearDebriLists();
    for (const auto request : {&PublicApi::Send_Player_Info, &PublicApi::Send_Player_Info_Ext,
                               &PublicApi::Send_CardStar_List}) {
        bool loaded = false;
        (*app.PublicApi.*request)({engine::forever, [&](bool yes) { loaded = yes; }});
        client.passUntil([&] { return loaded; });
    }
    EXPECT_EQ(here, belongings());
}
