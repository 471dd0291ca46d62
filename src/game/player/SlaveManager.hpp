#pragma once

#include "game/player/SkillSlots.hpp"

#include <map>
#include <string>

class CardInfo;
class SkillData;

// How a skill is shown on a hero's page.
struct SkillView
{
    int level = 0;
    std::string name;
    std::string icon;
    std::string icon_unlock;
    std::string skill_id;
    int is_unlocked = 0;
    int index = 0;
};

// What a hero is able to, in the seven numbers that screens show.
struct HeroAttributes
{
    double hp = 0;
    double atk = 0; // magical for a mage
    double def = 0;
    double crt = 0;
    double hit = 0;
    double tgs = 0;
    double avo = 0;
};

// A hero as the screens show it.
struct CardView : HeroAttributes
{
    int card_type = 0;
    int star = 0;
    int level = 0;
    int exp = 0;
    std::string name;
    int type = 0; // 1 warrior, 2 hunter, 3 mage
    std::string description;
    std::string model_icon; // three digits
    SkillSlots<SkillView> skill;
};

// A view of every hero that the player owns, ready to be shown, and what is known of any role by
// its id.
class SlaveManager
{
public:
    std::map<int, CardView> cardList; // by card type

    // Builds all views anew from the player's records.
    void setSlave();
    void setCard(const CardInfo& card);
    // Follows a hero that has gained experience, levels or stars.
    void setSlaveCardInfo(const CardInfo& card);
    void updateSkillInfo(int card_type, const SkillData& skill);
    static HeroAttributes getAttshuzhi(const CardInfo& card);

    // Role ids are star * 10000 + card type.
    int getRoleType(int role) const;
    std::string getCardName(int role) const;
    std::string getSlaveIcon(int role) const;
    std::string getHeroModelID() const;
    int getLeadType(int star, int card_type) const; // see Consts::LeadType

    // Nothing for a hero that the player does not own.
    const CardView* getMSG(int role) const;
    // How a hero is shown that can still be won.
    CardView getNullMSG(int role) const;

    std::string getSkillIcon(const std::string& skill) const;
    std::string getSkillName(const std::string& skill) const;
    // The card type within a role id.
    int getCardType(int role) const { return role % 10000; }
};
