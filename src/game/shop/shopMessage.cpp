/*
 * Joins a definition from the game's data with the server's flags for this player, and works out
 * price, offer and stock from both. The constructors for server offers first build from the id,
 * then add flags and, for equipment, type and attributes. The id must be known: shopMain asks
 * isKnown before it constructs.
 */
#include "game/shop/shopMessage.hpp"

#include "StoreRecords.pb.h"
#include "game/App.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

#include <algorithm>

// Without a date, long ago.
static std::int64_t momentOf(const std::optional<define::Date>& date)
{
    return date ? app.GameSession->momentOf(*date) : 0;
}

bool shopMessage::isKnown(int id)
{
    return app.GameData->getShopGoodsDefine().contains(id);
}

shopMessage::shopMessage(int id)
    : goods(&app.GameData->getShopGoodsDefine().get(id)),
      startTime(momentOf(goods->discount_start_time)),
      endTime(momentOf(goods->discount_end_time)),
      buyMaxNum(goods->buy_max_num)
{
    // Goods with a cash price use the cash pair, others the coin pair, so a discount is never
    // taken from the other currency.
    const bool forDiamonds = goods->cash != 0;
    originPrice = forDiamonds ? goods->cash : goods->coin;
    currentPrice = forDiamonds ? goods->cash_discount_price : goods->coin_discount_price;
    if (originPrice == 0 && goods->rmb == 0) fmt::print("错误，商品免费或者没有配置价格\n");
}

shopMessage::shopMessage(const pb::StoreItemPB& offer) : shopMessage(offer.item_id())
{
    takeFlags(offer);
}

shopMessage::shopMessage(const pb::StoreEquipPB& offer) : shopMessage(offer.equip_id())
{
    takeFlags(offer);
    if (const auto* const equip = app.GameData->equips.find(offer.equip_id())) type = equip->type;
    const auto key = define::EquipStrengthen::key(offer.equip_id(), offer.level());
    if (const auto* const row = app.GameData->equipStrengthens.find(key))
        attributeDecription = &row->attributes;
}

void shopMessage::takeFlags(const auto& offer)
{
    canBuy = offer.can_buy();
    canBuyMore = offer.can_buy_more();
    bagItemType = offer.bag_item_type();
}

bool shopMessage::isSoldOut() const
{
    // The flags start at -1, so goods made from an id alone aren't sold out until a purchase is
    // counted.
    return goods->restrict_way == RestrictWay::VIPLMIT && canBuyMore == 0 &&
           (buyMaxNum <= 0 || canBuy == 0);
}

void shopMessage::countPurchase(int num)
{
    buyMaxNum -= num;
    if (buyMaxNum <= 0) canBuyMore = 0;
}

bool shopMessage::isNotInProtomation() const
{
    const std::int64_t now = app.GameSession->serverTime();
    // Without dates both moments are 0, which is before now, so the original price holds.
    return now < startTime || endTime < now;
}

std::int64_t shopMessage::remainingTime() const
{
    return std::max<std::int64_t>(0, endTime - app.GameSession->serverTime());
}

bool shopMessage::isEnding() const
{
    constexpr std::int64_t hundredDays = 100 * 24 * 60 * 60;
    return !isNotInProtomation() && remainingTime() < hundredDays;
}

std::string shopMessage::translateTimesampToTime(std::int64_t seconds)
{
    constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
    if (seconds >= day) return fmt::format("{}天{}小时", seconds / day, seconds % day / hour);
    if (seconds >= hour)
        return fmt::format("{}小时{}分钟", seconds / hour, seconds % hour / minute);
    // 90000 seconds read 1天1小时. The last 59 seconds still read as one minute, not as zero.
    if (seconds > 0) return fmt::format("{}分钟", std::max<std::int64_t>(1, seconds / minute));
    return "0天0小时0分0秒";
}
