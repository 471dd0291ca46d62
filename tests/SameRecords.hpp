/*
 * Writes down a player's belongings as a set of text lines and compares the lines before and after
 * a reload from the server. The tests play first, so that the client has changed its own records,
 * and then call the expectation. It asks for one part after another, each only when the last has
 * arrived, and takes the second set at the end. Both sets come from the same function, so a
 * mismatch names the very line that differs.
 */
#pragma once

#include "QuestRecords.pb.h"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/player/GameData.hpp"
#include "game/player/GoddessInfo.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestRequests.hpp"
#include "rehearsal/Client.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>
#include <string>

inline constexpr int hellChapter = 7;
inline constexpr int questTypes[]{pb::DefineQuestItem::TYPE_THROWAWAY,
                                  pb::DefineQuestItem::TYPE_DAILY,
                                  pb::DefineQuestItem::TYPE_PERIOD};

// Takes the line writer as a parameter, so that the main hero and the others are written alike.
// The strength is cut to whole numbers, which keeps fractions out of the comparison, and is left
// out where no view of the card exists.
inline void addHero(const auto& add, const CardInfo& hero)
{
    add("hero", hero.card_type, hero.star, hero.level, hero.exp);
    if (const CardView* const view = app.SlaveManager->getMSG(hero.card_type))
        add("strength", hero.card_type, static_cast<int>(view->atk), static_cast<int>(view->hp));
    for (const auto& [sid, equip] : hero.card_equip)
        add("worn", hero.card_type, sid, equip.equip_id, equip.level);
    for (const auto* const skills : {&hero.active_skills, &hero.auto_skills, &hero.passive_skills})
        for (const auto& skill : *skills)
            add("skill", hero.card_type, skill->skill_id, skill->level, skill->is_unlocked);
}

// What a player would miss, line by line.
inline std::set<std::string> belongings()
{
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    // Being a set, it doesn't depend on the order of the lists, but equal lines fall together.
    // That is why the lines carry a word for their kind and mostly an id.
    std::set<std::string> lines;
    const auto add = [&lines](const char* what, const auto&... parts) {
        // The parts are appended one by one with a space before each: add("money", 5, 7) gives
        // "money 5 7".
        std::string line = what;
        ((line += fmt::format(" {}", parts)), ...);
        lines.insert(line);
    };
    add("money", me.coin, me.cash);
    add("energy", me.energy, "level", me.level, "mail", me.have_new_mail);
    addHero(add, me.getMainCard());
    for (const auto& [type, hero] : me.getSlaveList()) addHero(add, hero);
    for (const auto& [id, item] : me.getItemList()) add("item", id, item.num);
    for (const auto& [id, book] : me.getSkillBookList()) add("book", id, book.num);
    for (const auto& [sid, equip] : me.getEquipList())
        add("piece", sid, equip.equip_id, equip.level, equip.num);
    for (const auto& [id, soul] : app.GameSession->getStarManager().getDebriLists())
        add("soul", id, soul.item.num);
    for (const auto& [id, one] : app.GameSession->getPetInfo().ownPetList) {
        add("pet", id, one.star, one.level, one.exp, one.mood, one.active_skill.level);
        for (const auto& [skill, data] : one.passive_skills) add("pet's", id, skill, data.level);
    }
    for (const auto& [type, one] : me.getGoddessList()) {
        add("goddess", type, one.level, one.states, one.form, one.love);
        for (const auto& [sid, rune] : one.getRuneList())
            add("her rune", type, sid, rune.star, rune.level);
    }
    for (const auto& [sid, rune] : me.getRuneList()) add("rune", sid, rune.star, rune.level);
    for (int star = 1; star <= 5; ++star) add("pieces", star, me.runePieceNum(star));
    // Goes through the defined materials, not the held ones, so a material of which the player has
    // none still gets its line.
    for (const auto& [id, row] : app.GameData->getMaterialsDefine())
        add("toy", id, me.materialNum(id));
    add("rune energy", me.getRuneEnergy());
    for (const auto& [type, one] : app.GameSession->getPlayerInfo().getActivityData()) {
        // The value for being online moves on with the clock while the reload is under way. It is
        // written as 0 on both sides; the gifts taken are still compared.
        const bool counts = type != Consts::ActiveDefineType::Online; // that one by itself
        add("activity", type, counts ? one.value : 0,
            fmt::format("{}", fmt::join(one.complete, ",")));
        for (const auto& step : one.times)
            add("activity", type, "from", step.value, step.times, step.allTimes);
    }
    const CompleteActivity& dots = me.getCompleteActivity();
    add("dots", dots.dljl.lxdl, dots.dljl.ljdl, dots.dljl.vipdl, dots.tjhf.cjlb);
    add("recharged", me.accumulatedRecharge, me.vip);
    const arenaPlayer& arena = app.GameSession->getArenaPlayers();
    add("arena", arena.arenaScore, arena.remainTimes, arena.resetCash);
    // Minus one stands for a number that has not been loaded, apart from a real 0.
    add("hell", app.PveManager->getChallengeTimes().value_or(-1));
    for (const int type : questTypes)
        for (const auto& [id, quest] : app.GameSession->getQuest().getQuestList(type)) {
            add("quest", id, static_cast<int>(quest.getState()));
            for (const auto& [number, task] : quest.tasks) add("task", id, number, task.num());
        }
    return lines;
}

// What the client has worked out is what the server tells when it is asked for everything again.
inline void expectWhatTheServerHolds(Client& client)
{
    const auto here = belongings();
    // Runs the game until the answer has come with true. A refusal leaves the flag false, so the
    // wait goes on. The flag lives on this stack frame, which is why the wait has to end before
    // the function returns.
    const auto load = [&client](const std::function<void(engine::Then<bool>)>& ask) {
        bool loaded = false;
        ask({engine::forever, [&loaded](bool yes) { loaded = yes; }});
        client.passUntil([&loaded] { return loaded; });
    };
    StarManager& stars = app.GameSession->getStarManager();
    const bool hellIsKnown = app.PveManager->getChallengeTimes().has_value();
    load([](auto then) { PublicApi::Send_Player_Info(then); });
    load([](auto then) { PublicApi::Send_Player_Info_Ext(then); });
    if (!stars.getDebriLists().empty()) {
        // Emptied first, so that souls which the server no longer lists can't linger from before
        // and hide a difference.
        stars.clearDebriLists();
        load([](auto then) { PublicApi::Send_CardStar_List(then); });
    }
    // Asked for only if it was known when the first set was taken. Otherwise the reload would turn
    // the -1 of that set into a number, and the sets would differ without any mistake.
    if (hellIsKnown)
        load([](auto then) {
            app.PveManager->loadHellChapter(
                hellChapter,
                {engine::forever, [then](const pb::CityListResponse&) { then(true); }});
        });
    for (const int type : questTypes)
        if (!app.GameSession->getQuest().getQuestList(type).empty())
            load([type](auto then) { PublicApi::Send_Quest_List(type, then); });
    EXPECT_EQ(here, belongings());
}
