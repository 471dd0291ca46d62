/*
 * Turns the player's cards into views for the screens, one for each card type. setSlave builds
 * them all, setCard builds one, and setSlaveCardInfo and updateSkillInfo refresh parts of a view
 * that exists already. Views are copies, so a change to a card shows only after one of these
 * calls. Roles that the player may not own are described from the card and skill definitions
 * instead.
 */
#include "game/player/SlaveManager.hpp"

#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/CardInfo.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"

#include <fmt/format.h>

void SlaveManager::setSlave()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    // Drops views of cards that are gone; pointers from getMSG must not be used after this.
    cardList.clear();
    // A main card without a star gets no view.
    if (player.getMainCard().star) setCard(player.getMainCard());
    // A card of which only the star is known yet is shown once it has come whole.
    for (const auto& [type, card] : player.getSlaveList())
        if (card.card_type) setCard(card);
}

static SkillView viewOf(const SkillData& skill)
{
    SkillView view;
    view.level = skill.level;
    view.name = skill.getSkillName();
    view.icon = skill.skillIconPath();
    view.icon_unlock = skill.skillunlockIconPath();
    view.skill_id = skill.skill_id;
    view.is_unlocked = skill.is_unlocked;
    view.index = skill.index;
    return view;
}

void SlaveManager::setCard(const CardInfo& card)
{
    // Makes the entry if the hero has none yet.
    CardView& view = cardList[card.card_type];
    // Emptied first, because the skills are appended below and would otherwise double when a card
    // is set again.
    view = {};
    view.card_type = card.card_type;
    view.name = card.define.card_name;
    view.type = card.define.role_type;
    view.description = card.define.description;
    view.model_icon = modelOf(card.define);
    const auto show = [](const auto& skills, std::vector<SkillView>& views) {
        for (const auto& skill : skills) views.push_back(viewOf(*skill));
    };
    // For other heroes slots 1 to 4 stay empty, so updateSkillInfo passes over their active
    // skills.
    if (card.isMain()) show(card.active_skills, view.skill.active_skills);
    show(card.auto_skills, view.skill.auto_skills);
    show(card.passive_skills, view.skill.passive_skills);
    // Comes last, as it fills only a view that is already in the list.
    setSlaveCardInfo(card);
}

void SlaveManager::setSlaveCardInfo(const CardInfo& card)
{
    CardView* const view = findIn(cardList, card.card_type);
    if (!view) return;
    view->star = card.star;
    view->level = card.level;
    view->exp = card.exp;
    // Assigns just the base part with the seven numbers; name, skills and the rest of the view
    // stay.
    static_cast<HeroAttributes&>(*view) = getAttshuzhi(card);
}

HeroAttributes SlaveManager::getAttshuzhi(const CardInfo& card)
{
    const AttributeTotals all = card.getAllAttibutesValues();
    const bool magic = card.define.role_type == Consts::Occupation::Magic;
    // Health, attack and defence are end values, the other four base values. The names must stand
    // in the order in which HeroAttributes declares them.
    return {.hp = all.end_hp,
            .atk = magic ? all.end_ma : all.end_pa,
            .def = all.endDef,
            .crt = all.base_cs,
            .hit = all.base_hit,
            .tgs = all.base_tgs,
            .avo = all.base_avo};
}

void SlaveManager::updateSkillInfo(int card_type, const SkillData& skill)
{
    CardView* const card = findIn(cardList, card_type);
    // The skill's index picks both list and place: 6 is the second automatic skill. An unknown
    // hero or an empty slot is passed over.
    if (SkillView* const view = card ? card->skill.slot(skill.index) : nullptr)
        *view = viewOf(skill);
}

int SlaveManager::getRoleType(int role) const
{
    const define::Card* const row = app.GameData->cards.find(role);
    return row ? row->role_type : 0;
}

std::string SlaveManager::getCardName(int role) const
{
    const define::Card* const row = app.GameData->cards.find(role);
    return row ? row->card_name : "";
}

std::string SlaveManager::getSlaveIcon(int role) const
{
    const define::Card* const row = app.GameData->cards.find(role);
    if (!row) {
        fmt::print("no hero is defined as {}\n", role);
        // An undefined role is shown as figure 002, whereas modelOf gives 003 to a defined one
        // without a model.
        return "002";
    }
    return modelOf(*row);
}

std::string SlaveManager::getHeroModelID() const
{
    return getSlaveIcon(app.GameSession->getPlayerInfo().getMainCard().getID());
}

int SlaveManager::getLeadType(int star, int card_type) const
{
    const define::Card* const row = app.GameData->cards.find(define::Card::id(star, card_type));
    return row ? row->lead_type : 0;
}

const CardView* SlaveManager::getMSG(int role) const
{
    // The star in the role id does not matter: 30012 and 50012 both find the view of card type 12.
    return findIn(cardList, getCardType(role));
}

CardView SlaveManager::getNullMSG(int role) const
{
    CardView view;
    view.card_type = getCardType(role);
    // The whole part is the star: 30012 gives star 3, and card type 12 above.
    view.star = role / 10000;
    view.model_icon = getSlaveIcon(role);
    view.name = getCardName(role);
    view.type = getRoleType(role);
    // Shown as what it can become.
    const define::Card* const best = app.GameData->cards.find(define::Card::id(6, view.card_type));
    // Without a definition at six stars the view goes out with no description and no skills.
    if (!best) return view;
    view.description = best->description;
    // Only name and icon are filled in; level and is_unlocked stay 0, as the player does not have
    // these skills.
    for (const std::string& skill : best->auto_skills) {
        SkillView one;
        one.name = getSkillName(skill);
        one.icon = getSkillIcon(skill);
        view.skill.auto_skills.push_back(std::move(one));
    }
    return view;
}

static const define::Skill* firstLevel(const std::string& skill)
{
    const auto* const levels = app.GameData->skills.find(skill);
    // The player's level plays no part here: name and icon are those of level 1.
    return levels ? levels->find(1) : nullptr;
}

std::string SlaveManager::getSkillIcon(const std::string& skill) const
{
    const define::Skill* const row = firstLevel(skill);
    if (!row || row->skill_icon.empty()) return "";
    // Whatever the ending was, it becomes ".png": "a.jpg" gives "a.png", and so does "a".
    return row->skill_icon.substr(0, row->skill_icon.rfind('.')) + ".png";
}

std::string SlaveManager::getSkillName(const std::string& skill) const
{
    const define::Skill* const row = firstLevel(skill);
    return row ? row->cname : "";
}
