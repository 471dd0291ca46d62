#pragma once

// What the reports of all fights against waves have in common, though their messages differ.

#include "game/App.hpp"
#include "game/battle/Stage.hpp"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <string>
#include <vector>

template <class Report>
void describe(const Stage& stage, Report& report)
{
    const PlayerSectionInfo& section = stage.section();
    report.set_section_id(section.getID());
    for (const FightCard& card : stage.fighters()) card.copyTo(*report.add_join_cards());
    stage.party().addPet(report);
    report.set_play_second(static_cast<int>(stage.playTime()));
    report.set_timestamp(static_cast<int>(app.time()));

    const Headquarters& ours = stage.heroEntry();
    const Headquarters& theirs = stage.monsterEntry();
    const bool storms = section.getWinType() == Consts::StageWinType::Attack;
    const bool defends = !storms && section.getDrawType() != Consts::StageDrawType::BONUS;
    report.set_hq_current_hp(defends ? ours.hp() : ours.maxHp());
    report.set_hq_total_hp(ours.maxHp());
    report.set_enemy_hq_current_hp(storms ? theirs.hp() : 0);
    report.set_enemy_hq_total_hp(theirs.maxHp());
}

// What a report is signed with, so that only the player who began the fight can end it: the start
// as the server told it, the end, who the player is, and what else counts in this kind of fight.
std::string signatureOf(int started, int ended, int played, const std::string& more);

// The parts of it that most kinds have.
template <class Cards>
std::string typesOf(const Cards& cards)
{
    std::vector<int> types;
    for (const auto& card : cards) types.push_back(card.card_type());
    return fmt::format("{}", fmt::join(types, "|"));
}
template <class Message>
std::string companyOf(const Message& message)
{
    const int pet = message.join_pet().pet_id();
    return typesOf(message.join_cards()) + "&" + (pet ? std::to_string(pet) : "");
}
