/*
 * Keeps the skills of heroes in slots by card type, with the details of their next steps where
 * these were received. Card lists replace the slots with new records, while details and single
 * updates write into the records that are there and pass the change on to the player's info. The
 * records are shared with whoever asked for them through getSkillInfo. It also holds the latest
 * unlock and upgrade results and the flag that permits the next request.
 */
#include "game/player/SkillManager.hpp"

#include "CardRecords.pb.h"
#include "Skill.pb.h"
#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

void SkillManager::setSkillCard(const pb::CardPB& card)
{
    const auto slots = [](const auto& skills) {
        std::vector<Slot> list;
        // Each call makes new records without details. Pointers handed out earlier stay valid, but
        // hold the old records and no longer follow updates.
        for (const pb::SkillPB& skill : skills)
            list.push_back({std::make_shared<SkillData>(skill), {}});
        return list;
    };
    Skills& skills = skillList[card.card_type()];
    skills.active_skills = slots(card.active_skills());
    skills.auto_skills = slots(card.auto_skills());
    skills.passive_skills = slots(card.passive_skills());
}

void SkillManager::setSkillList(const pb::CardSkillListResponse& reply)
{
    // Heroes that the new list does not name must not stay from the old one.
    skillList.clear();
    const auto take = [this](const pb::CardPB& card) {
        setSkillCard(card);
        app.GameSession->getPlayerInfo().takeProgress(card);
    };
    take(reply.maincard().cardinfo());
    for (const pb::NpcCardPB& card : reply.ownnpccardlist()) take(card.cardinfo());
}

void SkillManager::setSkillDetail(const pb::CardSkillDetailResponse& reply)
{
    if (reply.response().result() != 1) return;
    const pb::CardPB& main = reply.maincard().cardinfo();
    // Card type 0 means that the reply's main card is not filled, so the details are about the
    // other hero.
    const pb::CardPB& card = main.card_type() != 0 ? main : reply.npccard().cardinfo();
    app.GameSession->getPlayerInfo().takeProgress(card);
    Skills* const known = getSkillDetail(card.card_type());
    if (!known) return;
    for (const auto* const skills :
         {&card.active_skills(), &card.auto_skills(), &card.passive_skills()})
        for (const pb::SkillPB& skill : *skills) {
            // A later detail for the same slot replaces the earlier one.
            if (Slot* const slot = known->slot(skill.index())) slot->define = SkillDetail(skill);
            updateSkillInfo(card.card_type(), skill);
        }
}

void SkillManager::updateSkillInfo(int card_type, const pb::SkillPB& skill)
{
    Skills* const known = getSkillDetail(card_type);
    Slot* const slot = known ? known->slot(skill.index()) : nullptr;
    // Without a known slot the player's info is not told either, so both sides stay alike. Index
    // 5, for example, needs a first entry in auto_skills.
    if (!slot) return;
    slot->info->update(skill);
    app.GameSession->getPlayerInfo().updateSkillInfo(card_type, skill);
}

SkillSlots<std::shared_ptr<SkillData>> SkillManager::getSkillInfo(int card_type) const
{
    SkillSlots<std::shared_ptr<SkillData>> skills;
    const Skills* const known = findIn(skillList, card_type);
    // An unknown hero gives three empty lists.
    if (!known) return skills;
    const auto take = [](const std::vector<Slot>& from, auto& to) {
        // Copies the pointer, not the record, so the receiver sees later updates.
        for (const Slot& slot : from) to.push_back(slot.info);
    };
    take(known->active_skills, skills.active_skills);
    take(known->auto_skills, skills.auto_skills);
    take(known->passive_skills, skills.passive_skills);
    return skills;
}

SkillManager::Skills* SkillManager::getSkillDetail(int card_type)
{
    return findIn(skillList, card_type);
}

int SkillManager::resultOf(int result, int error)
{
    if (result == 1) return 1;
    // A failure allows the next try at once. Success leaves the flag as it is, until
    // setCanSkillUnlock changes it.
    canSkillUnlock = true;
    return error;
}

static constexpr const char* plainBook = "canjuan1_1.png";

std::string SkillManager::skillBookIconPath(int item) const
{
    const define::Item* const row = app.GameData->items.find(item);
    return row && !row->icon.empty() ? row->icon : plainBook;
}

std::string SkillManager::skillBookUnlockIconPath(int item) const
{
    const define::Item* const row = app.GameData->items.find(item);
    // The folder goes only before an item's own icon; the plain book is named without it.
    return row && !row->icon.empty() ? "canjuan_unlock/" + row->icon : plainBook;
}
