#pragma once

#include "game/player/ItemInfo.hpp"

#include <map>
#include <optional>
#include <vector>

namespace pb {
class CardPB;
class CardStarListResponse;
class CardStarUpgradeResponse;
class NpcCardPB;
class SoulComposeRequest;
class SoulComposeResponse;
class SoulItemPB;
class StarUpgradePB;
} // namespace pb

// How heroes gain stars, and how new ones are won: what the next star takes, the souls the player
// has gathered, and how the last attempt went.
class StarManager
{
public:
    struct UpgradeStar
    {
        int soul_capcity = 0;
        int soul_slot = 0;
    };
    struct SoulCompose // of a hero that can still be won
    {
        int star = 0;
        int card_type = 0;
        int item_id = 0;
        int total = 0;
    };
    struct Debri
    {
        int init_star = 0; // of the hero whose souls these are
        ItemInfo item;
    };

    void setCardList(const pb::CardStarListResponse& reply);
    template <class Cards>
    void setNullCardList(const Cards& cards)
    {
        for (const pb::NpcCardPB& card : cards) setNullCard(card);
    }
    void setNullCard(const pb::NpcCardPB& card);
    template <class Items>
    void setItemList(const Items& items)
    {
        for (const pb::SoulItemPB& item : items) setItem(item);
    }
    void setItem(const pb::SoulItemPB& item);

    // Souls of heroes, by their item ids.
    void addDebriNum(const Debri& debri);
    bool removeDebriNum(int item, int num); // true when none are left
    void clearDebriLists() { debriList.clear(); }
    const std::map<int, Debri>& getDebriLists() const { return debriList; }
    const Debri* getDebriList(int item) const;

    const std::map<int, UpgradeStar>& getUpgradeStarList() const { return upgradeStarList; }
    const UpgradeStar* getUpgradeStarCard(int card_type) const;
    const std::map<int, SoulCompose>& getSoulComposeList() const { return soulComposeList; }
    const SoulCompose* getSoulComposeCard(int card_type) const;
    void updateUpStarCard(const pb::CardPB& card);
    void delSoulComposeCard(int card_type) { soulComposeList.erase(card_type); }

    // Whether the server did what it was asked for. The price it names is paid here.
    enum PayType
    {
        Coin = 1,
        Cash = 2
    };
    bool judgementCardUpStar(int pay, int card_type, int cost, const std::vector<ItemInfo>& souls,
                             const pb::CardStarUpgradeResponse& reply);
    bool cardStarUpgrade(int card_type, const pb::CardStarUpgradeResponse& reply);
    void setCardStarUpgrade(bool same, bool risen)
    {
        dataComparison = same;
        resultUpgradeStar = risen;
    }
    void setSoulCompose(const pb::SoulComposeRequest& request,
                        const pb::SoulComposeResponse& reply);
    void addUpStarCard(const pb::NpcCardPB& card);

    bool getSoulComposeSucceed() const { return SoulComposeSucceed; }
    // False while the server is busy with an attempt.
    void setCanUpStar(bool can) { canUpStar = can; }
    bool getCanUpStar() const { return canUpStar; }

    static double round(double value);

    // How the last attempts went.
    std::optional<bool> dataComparison;
    std::optional<bool> resultUpgradeStar;
    bool SoulComposeSucceed = false;
    int soulComposeStar = 0;
    int soulComposeCard_Type = 0;

private:
    std::map<int, UpgradeStar> upgradeStarList;
    std::map<int, SoulCompose> soulComposeList;
    std::map<int, Debri> debriList;
    bool canUpStar = true;
};
