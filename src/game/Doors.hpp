#pragma once

#include <compare>
#include <string_view>

// A screen that others lead to: buttons of the city, quests, guides, the navigator. It bears the
// name of the screen's class. What is behind a door stands in Ways.cpp.
struct Door
{
    std::string_view screen;

    auto operator<=>(const Door&) const = default;
};

namespace doors {

// Heroes
inline constexpr Door lineUp{"UITroupe"};
inline constexpr Door hero{"UISlaveMsg"};
inline constexpr Door stars{"UISlaveStar"};
inline constexpr Door skills{"UISkill"};

// Bag and equipment
inline constexpr Door bag{"UIBag"};
inline constexpr Door equipment{"UIEquipIntensify"};

// Campaign
inline constexpr Door map{"UIStageSelect"};
inline constexpr Door endlessNight{"UIMoonPlace"};

// Arena, world boss, camp, tower
inline constexpr Door arena{"UIArenaSelection"};
inline constexpr Door worldBoss{"WorldBoss"};
inline constexpr Door camp{"HeavenGateMain"};
inline constexpr Door tower{"HeavenRushTowerMain"};

// Goddesses and pets
inline constexpr Door goddesses{"UIGoddess"};
inline constexpr Door palace{"UIGoddessPalace"};
inline constexpr Door runes{"UIGoddessRunes"};
inline constexpr Door pets{"UIPet"};
inline constexpr Door pet{"UIPetDetaile"};

// Quests
inline constexpr Door bounties{"UIPostReward"};

// Shop
inline constexpr Door shop{"UIShopMenu"};
inline constexpr Door recharge{"UIShopRachargeDiamond"};
inline constexpr Door vip{"UIVip"};

// Lottery, activities, mail
inline constexpr Door lottery{"UILottery"};
inline constexpr Door activities{"UIFtue"};
inline constexpr Door giftPack{"UIFtueLB"};
inline constexpr Door rewardPool{"UIFtuePool"};
inline constexpr Door mail{"UIMail"};
inline constexpr Door giftCode{"CDkey"};

// City
inline constexpr Door navigator{"FastGo"};
inline constexpr Door profile{"UIPlayerMessage"};

// All of them.
inline constexpr Door all[]{lineUp,     hero,         stars,    skills,    bag,        equipment,
                            map,        endlessNight, arena,    worldBoss, camp,       tower,
                            goddesses,  palace,       runes,    pets,      pet,        bounties,
                            shop,       recharge,     vip,      lottery,   activities, giftPack,
                            rewardPool, mail,         giftCode, navigator, profile};

} // namespace doors
