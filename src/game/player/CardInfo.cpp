/*
 * Builds heroes from the server's records or from a defined row, and works out their values. Star
 * and card type select the row, which takeDefine() copies into define; everything later reads that
 * copy. totals() gives the hero's own values at a level, getAllAttibutesValues() adds what is
 * worn, and setAllAttibutesValuesForFormula() hands the sum on under the names of the battle.
 * updateAttributes() lays other values over the copy until restoreAttributes() takes them off.
 */
#include "game/player/CardInfo.hpp"

#include "BagRecords.pb.h"
#include "CardRecords.pb.h"
#include "FightRecords.pb.h"
#include "game/App.hpp"
#include "game/common/Random.hpp"
#include "game/player/GameData.hpp"
#include "game/player/Portraits.hpp"
#include "game/player/SkillManager.hpp"
#include "rules/Limits.hpp"
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

#include <algorithm>

CardInfo::CardInfo(const pb::CardPB& card)
    : id(card.id()),
      star(card.star()),
      card_type(card.card_type()),
      level(card.level()),
      exp(card.exp()),
      level_up_time(card.level_up_time())
{
    // Has to come before the skills, as parseSkills() reads their ids from define.
    takeDefine();
    // The editor takes the skills from the row alone and leaves here, before the game session is
    // touched and without equipment.
    if (app.MapEditor) {
        parseSkills();
        return;
    }
    SkillManager& skills = app.GameSession->getSkillManager();
    // The manager has to know the card before it is asked for the skills of that type.
    skills.setSkillCard(card);
    // Assigns only the SkillSlots part of the hero; all other fields keep what the card gave.
    static_cast<SkillSlots&>(*this) = skills.getSkillInfo(card_type);
    setWornEquips(card.card_equip());
}

CardInfo::CardInfo(const pb::FightCardPB& card)
    : id(card.id()),
      star(card.star()),
      card_type(card.card_type()),
      level(card.level()),
      exp(card.exp())
{
    // A hero of a fight gets its row and equipment, but no skills are filled in here.
    takeDefine();
    setWornEquips(card.card_equip());
}

CardInfo CardInfo::newByMonster(const define::Card& row, int level, int exp)
{
    CardInfo card;
    card.star = row.star;
    card.card_type = row.card_type;
    card.level = level;
    card.exp = exp;
    // Made from star and type, so those have to be set above; monsters of the same row share this
    // id.
    card.id = std::to_string(card.getID());
    // Uses the row that was handed in, without a lookup.
    card.define = row;
    return card;
}

void CardInfo::setProgress(int stars, int to, int experience)
{
    // Compared before star is overwritten. A new level alone needs no other row, since growth is
    // multiplied by the level whenever values are worked out. Without a card type there is no row
    // to look for.
    const bool otherRow = card_type && star != stars;
    star = stars;
    level = to;
    exp = experience;
    if (otherRow) takeDefine();
}

void CardInfo::takeDefine()
{
    // If the lookup fails, define keeps what it had and only a message is printed.
    if (const define::Card* const row = app.GameData->cards.find(getID()))
        define = *row;
    else
        fmt::print("no hero is defined as {}\n", getID());
}

std::vector<EquipInfo> CardInfo::getWornByType() const
{
    std::vector<EquipInfo> worn;
    // These are copies, so changing them doesn't change what the hero wears.
    for (const auto& [sid, equip] : card_equip) worn.push_back(equip);
    // Stable, so pieces of the same type keep their order from card_equip.
    std::ranges::stable_sort(worn, {}, &EquipInfo::type);
    return worn;
}

void CardInfo::parseSkills()
{
    // Numbers the skills by their place in the row, from 1 on: the third id gets 3.
    const auto parse = [](const std::vector<std::string>& ids) {
        std::vector<std::shared_ptr<SkillData>> skills;
        for (const std::string& skill : ids)
            skills.push_back(
                std::make_shared<SkillData>(skill, static_cast<int>(skills.size()) + 1));
        return skills;
    };
    active_skills = parse(define.active_skills);
    auto_skills = parse(define.auto_skills);
    passive_skills = parse(define.passive_skills);
}

void CardInfo::updateAnEquipLevel(const std::string& sid, int to)
{
    // A piece that this hero doesn't wear is passed over silently.
    if (const auto worn = card_equip.find(sid); worn != card_equip.end()) worn->second.level = to;
}

std::string CardInfo::getThumbnail(int size) const
{
    // 2 is medium and 3 is large; any other size gives the small picture.
    return thumbnailOf(define, size == 2 ? 'm' : size == 3 ? 'l' : 's');
}

void CardInfo::updateAttributes(const pb::CardAttributesPB& own)
{
    // Kept only the first time. A second update would otherwise save values that were already
    // changed, and the row's own would be lost.
    if (!ofItsKind) ofItsKind = define;
    define::update<define::Attributes>(define, own);
}

void CardInfo::restoreAttributes()
{
    // Puts back the attributes only; the rest of define stays. Without an update before it,
    // nothing happens.
    if (ofItsKind) static_cast<define::Attributes&>(define) = *ofItsKind;
    // Emptied, so that the next update saves the attributes afresh.
    ofItsKind.reset();
}

// The values of a row at a level. `read` decides what a range counts for.
template <class Read>
static AttributeTotals totals(const define::Card& row, int level, Read read)
{
    AttributeTotals values;
    // Grows with the level from a base: a growth of 20 at level 10 with a base read as 100 gives
    // 300.
    values.end_hp = row.multi_hp * level + read(row.base_hp);
    values.end_pa = row.multi_pa * level + read(row.base_pa);
    values.end_ma = row.multi_ma * level + read(row.base_ma);
    values.end_arm = row.multi_arm * level + read(row.base_arm);
    values.end_mr = row.multi_mr * level + read(row.base_mr);
    // The mean of both defences, taken from the results above: reading the ranges again could give
    // other numbers than those shown for each.
    values.endDef = (values.end_arm + values.end_mr) / 2;
    values.base_as = read(row.base_as);
    values.base_cs = read(row.base_cs);
    values.base_tgs = read(row.base_tgs);
    values.base_avo = read(row.base_avo);
    values.base_hit = read(row.base_hit);
    values.base_arp = read(row.base_arp);
    values.base_mrp = read(row.base_mrp);
    values.base_hp5 = read(row.base_hp5);
    values.base_ld = read(row.base_ld);
    values.base_pdr = read(row.base_pdr);
    values.base_mdr = read(row.base_mdr);
    values.base_pdrp = read(row.base_pdrp);
    values.base_mdrp = read(row.base_mdrp);
    values.base_csb = read(row.base_csb);
    values.base_csr = read(row.base_csr);
    values.base_ms = read(row.base_ms);
    return values;
}

AttributeTotals CardInfo::getAllAttibutesValues() const
{
    // Ranges are drawn here, so two calls for the same hero may differ.
    AttributeTotals values = totals(define, level, Random::draw);
    const EquipBonus worn = getEquipAttributeValues();
    values.end_hp += worn.endHp;
    values.end_pa += worn.endPa;
    values.end_ma += worn.endMa;
    values.end_arm += worn.end_arm;
    values.end_mr += worn.end_mr;
    values.endDef += worn.endDef;
    values.base_cs += worn.base_cs;
    values.base_tgs += worn.base_tgs;
    values.base_avo += worn.base_avo;
    values.base_hit += worn.base_hit;
    return values;
}

AttributeTotals CardInfo::getSlavesAttibutesValues() const
{
    // Takes the low end of each range and leaves out equipment, so the same hero and level give
    // the same values each time.
    return totals(define, level, [](const define::Range& value) { return value.low(); });
}

BattleAttributes CardInfo::setAllAttibutesValuesForFormula() const
{
    // Asked once and kept, so that all fields of the role come from the same draw.
    const AttributeTotals all = getAllAttibutesValues();
    BattleAttributes role;
    role.HP = all.end_hp;
    role.pAtk = all.end_pa;
    role.mAtk = all.end_ma;
    role.pDef = all.end_arm;
    role.mDef = all.end_mr;
    role.pPDef = all.base_arp;
    role.mPDef = all.base_mrp;
    role.rHit = all.base_hit;
    role.rEva = all.base_avo;
    role.rCrt = all.base_cs;
    role.rTgs = all.base_tgs;
    role.kil = all.base_csb;
    role.grd = all.base_csr;
    role.pImu = all.base_pdr;
    role.mImu = all.base_mdr;
    role.pPnt = all.base_pdrp;
    role.mPnt = all.base_mdrp;
    role.hpRcv = all.base_hp5;
    role.hpAsb = all.base_ld;
    role.atkSpd = all.base_as;
    role.movSpd = all.base_ms;
    return role;
}

EquipBonus CardInfo::getEquipAttributeValues() const
{
    namespace Type = Consts::EquipType;
    EquipBonus bonus;
    for (const auto& [sid, equip] : card_equip) {
        const define::EquipStrengthen* const row = equip.getDefineStrenthenByID();
        // A piece without a row for its strength adds nothing.
        if (!row) continue;
        // An attribute that the row doesn't name counts as 0.
        const auto value = [row](const char* name) {
            const double* const found = row->attributes.find(name);
            return found ? *found : 0.0;
        };
        switch (equip.type) {
        // A weapon raises one attack only: the magical one for the role Magic, the physical one
        // for all others.
        case Type::Weapon:
            if (equip.getEquipRoleType() == Consts::Occupation::Magic)
                bonus.endMa += value("base_ma");
            else
                bonus.endPa += value("base_pa");
            break;
        case Type::Clothes: bonus.endHp += value("base_hp"); break;
        case Type::Shoes:
            bonus.end_arm = value("base_arm");
            bonus.end_mr = value("base_mr");
            bonus.endDef += (bonus.end_arm + bonus.end_mr) / 2;
            break;
        case Type::Ring:
            bonus.base_tgs += value("base_tgs");
            bonus.base_cs += value("base_cs");
            break;
        case Type::Nicklace:
            bonus.base_hit += value("base_hit");
            bonus.base_avo += value("base_avo");
            break;
        default: break;
        }
    }
    return bonus;
}

StarBonus CardInfo::getUpStarAttributeValues() const
{
    // At the highest star no lookup is made; there, and when no row is found for the next star,
    // the bonus comes back empty.
    const define::Card* const next =
        star < limit::heroStar ? app.GameData->cards.find(define::Card::id(star + 1, card_type))
                               : nullptr;
    if (!next) return {};
    const define::Card& now = define;
    // The gain at the present level, for any pair of growth and base: growth from 10 to 12 at
    // level 20 and a low base from 100 to 130 give 40 + 30 = 70. Low ends are used, so the result
    // doesn't change between calls.
    const auto gain = [&](double define::Attributes::*growth,
                          define::Range define::Attributes::*base) {
        return (next->*growth - now.*growth) * level + (next->*base).low() - (now.*base).low();
    };
    using Row = define::Attributes;
    StarBonus bonus;
    bonus.endPa = gain(&Row::multi_pa, &Row::base_pa);
    bonus.endMa = gain(&Row::multi_ma, &Row::base_ma);
    bonus.endHp = gain(&Row::multi_hp, &Row::base_hp);
    bonus.endDef = gain(&Row::multi_arm, &Row::base_arm) + gain(&Row::multi_mr, &Row::base_mr);
    // These four have no growth by level, so the difference of the bases is all there is.
    bonus.base_cs = next->base_cs.low() - now.base_cs.low();
    bonus.base_tgs = next->base_tgs.low() - now.base_tgs.low();
    bonus.base_hit = next->base_hit.low() - now.base_hit.low();
    bonus.base_avo = next->base_avo.low() - now.base_avo.low();
    return bonus;
}
