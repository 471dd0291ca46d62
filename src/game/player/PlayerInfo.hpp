#pragma once

#include "game/common/TimeLeft.hpp"
#include "game/player/CardInfo.hpp"
#include "game/player/FightCard.hpp"
#include "game/player/GoddessInfo.hpp"
#include "game/player/ItemInfo.hpp"
#include "game/player/LineUp.hpp"
#include "game/player/RuneInfo.hpp"
#include "rules/Goods.hpp"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace pb {
class ActivityPB;
class PetPB;
class PlayerInfo;
} // namespace pb
class PetInfo;

// A hero that the player does not own yet, and how near it is.
struct MissingHero
{
    const define::Card* row = nullptr; // with the stars that it will arrive with
    int soul_item = 0;
    int soul_total = 64; // souls that it takes
    int soul_num = 0;    // souls that the player has

    int id() const { return define::Card::id(row->star, row->card_type); }
    bool canJoin() const { return soul_num >= soul_total; }
    double progress() const { return canJoin() ? 100 : 100. * soul_num / soul_total; }
    std::string progressText() const
    {
        return std::to_string(soul_num) + "/" + std::to_string(soul_total);
    }
};

// How far the player is in one activity.
struct ActivityProgress
{
    struct Times
    {
        int value = 0;    // the threshold
        int times = 0;    // rewards claimed
        int allTimes = 0; // rewards earned
    };
    int type = 0;
    int value = 0;
    std::vector<int> complete; // by reward step: 0 taken, else still to be taken
    std::vector<Times> times;
};

// Which activities have something to be taken.
struct CompleteActivity
{
    struct
    {
        bool lxdl = false;
        bool ljdl = false;
        bool vipdl = false;
        bool any() const { return lxdl || ljdl || vipdl; }
    } dljl; // rewards for logging in
    struct
    {
        bool zxlb = false;
        bool cjlb = false;
        bool any() const { return zxlb || cjlb; }
    } tjhf; // gifts for time online and for levels
};

// The player's account as the client knows it. Replies of the server fill it; in between, rewards
// and prices change it at once, so that screens need not ask again. The server has the last word.
class PlayerInfo
{
public:
    // --- The profile
    std::int64_t user_id = 0;
    std::int64_t player_id = 0;
    int coin = 0;
    int cash = 0; // diamonds
    int level = 0;
    std::optional<int> now_level; // up to which the city has celebrated
    int exp = 0;
    std::string nickname;
    int energy = 0;
    int package_limit = 0;
    int energy_update_time = 0;
    int default_max_energy = 0; // up to here it recovers by itself
    TimeLeft recover_energy_next_time;
    int vip = 0;
    bool have_new_mail = false;
    int accumulatedRecharge = 0;
    int create_time = 0;

    int tutorialStep = 0;
    std::vector<int> guideRecord; // guides of features that the player has seen

    // Takes over the whole record. One of another role than before replaces all that is known.
    void setPlayerInfo(const pb::PlayerInfo& message);
    // Takes over the profile alone.
    void updatePlayerInfo(const pb::PlayerInfo& message);
    void setPlayer(const pb::PlayerInfo& message) { updatePlayerInfo(message); }

    // --- Heroes. A mercenary of whom only the star and level were told yet has no card type in its
    // record, and takes part in nothing until its card has come whole.
    void setMainCard(CardInfo card);
    const CardInfo& getMainCard() const { return mainCard; }
    CardInfo& getMainCard() { return mainCard; }
    void setMainCardInfo(int star, int level, int exp);
    template <class Cards>
    void setCardList(const Cards& cards)
    {
        for (const auto& card : cards) addSlaveCard(card.cardinfo());
        dropMissingFromTroupes();
    }
    template <class Cards>
    void updateSlaveList(const Cards& cards)
    {
        slaveList.clear();
        for (const auto& card : cards) addSlaveCard(card.cardinfo());
    }
    void addSlaveCard(const pb::CardPB& card);
    void setSlaveCardInfo(int card_type, int star, int level, int exp);
    // Either of the two, as the card says: a pb::CardPB, or a pb::FightCardPB after its fight.
    template <class Card>
    void takeProgress(const Card& card)
    {
        setProgress(card.card_type(), card.star(), card.level(), card.exp());
    }
    void setSlaveCardUpStar(int card_type, int soul_capcity, int soul_slot);
    void updateSkillInfo(int card_type, const pb::SkillPB& skill);
    const std::map<int, CardInfo>& getSlaveList() const { return slaveList; }
    CardInfo* getSlaveCard(int card_type);
    const CardInfo* getSlaveCard(int card_type) const;
    // The main hero or a mercenary.
    CardInfo* cardOf(int card_type);
    const CardInfo* cardOf(int card_type) const
    {
        return const_cast<PlayerInfo*>(this)->cardOf(card_type);
    }
    std::vector<const CardInfo*> getSlaveListSort() const;
    std::vector<MissingHero> getNilCardListSort() const;
    // Of a card type that the player can still win.
    MissingHero getNilCard(int card_type) const;

    // --- What lies in the bag
    template <class Items>
    void setItemList(const Items& items)
    {
        logFilling("道具");
        itemList.clear();
        for (const auto& item : items) itemList[item.item_id()].update(item);
    }
    const std::map<int, ItemInfo>& getItemList() const { return itemList; }
    ItemInfo* getItem(int item);
    void addItem(const ItemInfo& item);
    int itemNum(int item) const;
    int lotteryNum() const { return itemNum(item::lotteryTicket); }
    struct PetFood
    {
        int x = 0; // small
        int z = 0; // middle
        int d = 0; // large
    };
    PetFood getPetFeiNum() const { return {itemNum(140001), itemNum(140002), itemNum(140003)}; }
    void removeItem(int item) { itemList.erase(item); }
    void decItem(int item, int num);
    int getItemListNum() const { return static_cast<int>(itemList.size()); }

    template <class Equips>
    void setEquipList(const Equips& equips)
    {
        equipList.clear();
        for (const auto& equip : equips) addEquip(EquipInfo(equip));
    }
    const std::map<std::string, EquipInfo>& getEquipList() const { return equipList; }
    void addEquip(const EquipInfo& equip);
    EquipInfo* getEquip(const std::string& sid);
    void removeEquip(const std::string& sid) { equipList.erase(sid); }
    int getEquipListNum() const { return static_cast<int>(equipList.size()); }
    std::vector<const EquipInfo*> getEquipListSort() const;

    template <class Books>
    void setSkillBookList(const Books& books)
    {
        for (const auto& book : books) skillBookList[book.item_id()].update(book);
    }
    void clearSkillBooks() { skillBookList.clear(); }
    void addSkillBook(const SkillBookInfo& book);
    bool removeSkillBookItem(int item, int num = 1);
    void removeSkillItem(int item) { skillBookList.erase(item); }
    SkillBookInfo* getSkillBookItem(int item);
    const std::map<int, SkillBookInfo>& getSkillBookList() const { return skillBookList; }

    // --- Goddesses, their materials and runes
    template <class Goddesses>
    void setGoddessList(const Goddesses& goddesses)
    {
        logFilling("女神");
        for (const auto& goddess : goddesses) goddessList[goddess.type()].update(goddess);
    }
    void clearGoddesses() // with all runes
    {
        goddessList.clear();
        runeList.clear();
    }
    const std::map<int, GoddessInfo>& getGoddessList() const { return goddessList; }
    GoddessInfo* getGoddess(int type);
    std::vector<const GoddessInfo*> getGoddessListSort() const;
    template <class Materials>
    void setMaterialList(const Materials& materials)
    {
        logFilling("材料");
        for (const auto& material : materials) materialList[material.id()] = material.num();
    }
    int materialNum(int material) const;
    template <class Runes>
    void setRuneList(const Runes& runes)
    {
        logFilling("符文");
        for (const auto& rune : runes) runeList[rune.sid()].update(rune);
    }
    const RuneMap& getRuneList() const { return runeList; }
    void addRune(const RuneInfo& rune) { runeList.try_emplace(rune.sid, rune); }
    std::optional<RuneInfo> removeRune(const std::string& sid);
    std::vector<const RuneInfo*> getRuneListSort() const;
    template <class Pieces>
    void setRunePieceList(const Pieces& pieces)
    {
        logFilling("符文碎片");
        for (const auto& piece : pieces) runePieceList[piece.star()] = piece.num();
    }
    int runePieceNum(int star) const;
    void setRuneEnergy(int value) { rune_energy = value; }
    int getRuneEnergy() const { return rune_energy; }

    // --- Pets, which have a model of their own
    void addPet(const pb::PetPB& pet);
    void setPetInfo(int pet_id, int level, int exp, int mood);

    // --- Experience, levels and stars
    // What an amount of experience makes of a level, and what is left of it.
    struct Growth
    {
        int exp = 0;
        int levels = 0;
    };
    Growth addCardLevelForExp(int role, int exp, int level) const;
    void addMainCardEXP(int exp);
    void addPlayerEXP(int gained) { addMainCardEXP(gained); }
    void addMainCardLevel(int levels = 1);
    void addPlayerLevel(int levels = 1) { addMainCardLevel(levels); }
    void addMainCardStar();
    void addSlaveCardEXP(int card_type, int exp);
    void addSlaveCardLevel(int card_type, int levels = 1);
    void addSlaveCardStar(int card_type);

    // --- Money and energy. Spending more than there is changes nothing and gives false.
    void addPlayerCoin(int num) { coin += num; }
    bool delPlayerCoin(int num);
    void addPlayerCash(int num) { cash += num; }
    bool delPlayerCash(int num);
    bool addPlayerEnergy(int num);
    void setHaveNewMail(bool has) { have_new_mail = has; }
    void updateEnergyPush() const;

    // --- Who fights
    std::map<int, FightCard> makeFightCards() const;
    std::pair<std::vector<FightCard>, std::optional<int>> makeArenaFightCards() const;
    HellCards makeHellFightCards(const LineUp& lineUp) const;

    // What the channel of some builds wants to be told: 1001 a new role, 1002 a new level, 1003 an
    // entry.
    void setPlayerExtDataRilv(int kind) const;

    // --- Activities
    template <class Activities>
    void updateActivityData(const Activities& activities)
    {
        for (const pb::ActivityPB& one : activities) takeActivity(one);
        updateCompleteActivity();
    }
    void updateCompleteActivity();
    std::map<int, ActivityProgress>& getActivityData() { return activity; }
    const CompleteActivity& getCompleteActivity() const { return completeActivity; }
    // What the player has done since the server told last: money recharged or spent.
    void setActivityValue(int type, int amount);

    // Mail that was not read yet, once the mailbox has been opened: whether something is in it.
    std::map<int, bool>& getNewMail() { return newMail; }

private:
    void setProgress(int card_type, int star, int level, int exp);
    void takeActivity(const pb::ActivityPB& message);
    void dropMissingFromTroupes();
    static void logFilling(const char* what);
    std::vector<FightCard> mercenaries(const LineUp& lineUp) const;

    CardInfo mainCard;
    std::map<int, CardInfo> slaveList; // by card type
    std::map<int, ItemInfo> itemList;
    std::map<std::string, EquipInfo> equipList; // those that nobody wears, by their sids
    std::map<int, SkillBookInfo> skillBookList;
    std::map<int, int> materialList;
    std::map<int, GoddessInfo> goddessList; // by type
    RuneMap runeList;                       // those that nobody wears
    std::map<int, int> runePieceList;       // by star
    int rune_energy = 0;
    std::map<int, ActivityProgress> activity; // by type
    CompleteActivity completeActivity;
    std::map<int, bool> newMail; // by ids
};
