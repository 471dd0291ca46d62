#pragma once

#include "rules/definitions/EquipStrengthen.hpp"
#include "rules/definitions/Store.hpp"

#include <cstdint>
#include <string>

namespace pb {
class StoreEquipPB;
class StoreItemPB;
} // namespace pb

// Which players may buy goods: all, or those of a certain level or VIP level.
namespace RestrictWay {
enum Value
{
    NOLIMIT,
    LEVELLIMIT,
    VIPLMIT
};
}

// Goods of the shop as its screens show them: what the definitions say, and what the server says of
// this player. For a while they may be cheaper.
class shopMessage
{
public:
    static bool isKnown(int goods);
    // An item, for whoever sells just this one.
    explicit shopMessage(int goods);
    explicit shopMessage(const pb::StoreItemPB& offer);
    explicit shopMessage(const pb::StoreEquipPB& offer);

    const define::Store* goods; // name, icon, description, and who may buy them

    int originPrice = 0;
    int currentPrice = 0; // between these two, both included
    std::int64_t startTime = 0;
    std::int64_t endTime = 0;

    // Of what is sold in limited numbers, as gifts for VIPs are.
    int buyMaxNum = 0;
    bool isSoldOut() const;
    void countPurchase(int num);

    int canBuy = -1;
    int canBuyMore = -1;
    int bagItemType = 0; // see Consts::FastGoodsTypeDefine

    // Of equipment: where it is worn, and what it adds to its wearer.
    int type = -1;
    const define::Table<double>* attributeDecription = nullptr;

    bool isNotInProtomation() const;
    std::int64_t remainingTime() const; // seconds for which they are cheaper still
    // Whether to count down: an offer that holds for months needs no hurry.
    bool isEnding() const;
    int price() const { return isNotInProtomation() ? originPrice : currentPrice; }

    // How long an offer still holds, in the two largest units that count.
    static std::string translateTimesampToTime(std::int64_t seconds);

private:
    void takeFlags(const auto& offer);
};
