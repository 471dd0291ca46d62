#pragma once

#include "game/player/EquipInfo.hpp"
#include "game/player/SkillData.hpp"
#include "game/player/SkillSlots.hpp"
#include "rules/definitions/Card.hpp"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace pb {
class CardAttributesPB;
class CardPB;
class FightCardPB;
} // namespace pb

// What a card is worth at its level, with all that it wears.
struct AttributeTotals
{
    double end_hp = 0, end_pa = 0, end_ma = 0, end_arm = 0, end_mr = 0;
    double endDef = 0; // the mean of armour and magic resistance
    double base_cs = 0, base_tgs = 0, base_hit = 0, base_avo = 0, base_arp = 0, base_mrp = 0;
    double base_hp5 = 0, base_ld = 0, base_pdr = 0, base_mdr = 0, base_pdrp = 0, base_mdrp = 0;
    double base_csb = 0, base_csr = 0, base_as = 0, base_ms = 0;
};

// The same under the names that a role has in battle.
struct BattleAttributes
{
    double HP = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pPDef = 0, mPDef = 0;
    double rHit = 0, rEva = 0, rCrt = 0, rTgs = 0, kil = 0, grd = 0;
    double pImu = 0, mImu = 0, pPnt = 0, mPnt = 0, hpRcv = 0, hpAsb = 0, atkSpd = 0, movSpd = 0;
};

// What equipment adds to its wearer.
struct EquipBonus
{
    double endPa = 0, endMa = 0, endHp = 0, end_arm = 0, end_mr = 0, endDef = 0;
    double base_cs = 0, base_tgs = 0, base_hit = 0, base_avo = 0;
};

// What one more star adds.
struct StarBonus
{
    double endPa = 0, endMa = 0, endHp = 0;
    double endDef = 0; // armour and magic resistance together
    double base_cs = 0, base_tgs = 0, base_hit = 0, base_avo = 0;
};

// One card: the player's main hero, a mercenary, someone else's hero in the arena, or a monster. It
// joins the row of its role with what the server knows of this very card.
class CardInfo : public SkillSlots<std::shared_ptr<SkillData>>
{
public:
    CardInfo() = default;
    // A hero of the player's. Its skills are shared with the skill manager, so that they change
    // together.
    explicit CardInfo(const pb::CardPB& card);
    // Someone else's. Only the row says what skills it has.
    explicit CardInfo(const pb::FightCardPB& card);
    static CardInfo newByMonster(const define::Card& row, int level = 0, int exp = 0);

    std::string id; // this very card
    int star = 0;
    int card_type = 0;
    int level = 0;
    int exp = 0;
    int level_up_time = 0;
    std::map<std::string, EquipInfo> card_equip; // by their sids
    // The fragments that its next star takes, as the server says.
    struct
    {
        int soul_capcity = 0;
        int soul_slot = 0;
    } star_upgrade;

    // A copy of the role's row.
    define::Card define;

    // The row's key.
    int getID() const { return define::Card::id(star, card_type); }
    // The main hero's card types have a single digit.
    bool isMain() const { return card_type < 10; }
    // With other stars it follows another row of its role.
    void setProgress(int star, int level, int exp);

    const std::map<std::string, EquipInfo>& getWearEquips() const { return card_equip; }
    std::vector<EquipInfo> getWornByType() const;
    // In place of all that it wore.
    template <class Equips>
    void setWornEquips(const Equips& equips)
    {
        card_equip.clear();
        for (const auto& equip : equips) card_equip[equip.sid()].update(equip);
    }
    void wearAnEquip(const EquipInfo& equip) { card_equip.try_emplace(equip.sid, equip); }
    void removeEquip(const std::string& sid) { card_equip.erase(sid); }
    void updateAnEquipLevel(const std::string& sid, int level);

    // 1 small, 2 middle, 3 large.
    std::string getThumbnail(int size) const;
    std::string getThumbnailS() const { return getThumbnail(1); }
    std::string getThumbnailM() const { return getThumbnail(2); }
    std::string getThumbnailL() const { return getThumbnail(3); }

    // Ranges draw anew each time these are asked for.
    AttributeTotals getAllAttibutesValues() const;
    BattleAttributes setAllAttibutesValuesForFormula() const;
    // Without equipment, and ranges by their lower ends: what screens show.
    AttributeTotals getSlavesAttibutesValues() const;
    EquipBonus getEquipAttributeValues() const;
    StarBonus getUpStarAttributeValues() const;

    // A boss may be stronger than its kind, for as long as it is fought.
    void updateAttributes(const pb::CardAttributesPB& own);
    void restoreAttributes();

private:
    void takeDefine();
    void parseSkills();

    std::optional<define::Attributes> ofItsKind; // while it has others
};
