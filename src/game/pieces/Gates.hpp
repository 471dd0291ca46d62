#pragma once

#include "game/common/Consts.hpp"

// A feature that opens at a certain level of the player. Buttons ask `passes`, which tells the
// player when it will; lists that only mark what is closed ask `isOpen`. Code that leads somewhere
// asks neither.
struct Gate
{
    int level;
    const char* feature;

    bool isOpen() const;
    bool passes() const;
};

namespace gates {
namespace level = Consts::LevelToOpenSystem;
inline constexpr Gate stages{level::normal_quest, "副本"}; // of heaven and hell as well
inline constexpr Gate eliteStages{level::elite_dungeon, "精英副本"};
inline constexpr Gate lottery{level::lottery, "抽奖功能"};
inline constexpr Gate shop{level::shop, "商城"};
inline constexpr Gate stars{level::card_star_upgrade, "星级功能"}; // of heroes
inline constexpr Gate strengthening{level::equip_strengthen, "装备强化"};
inline constexpr Gate pets{level::pet_basic, "宠物功能"};
inline constexpr Gate bounties{level::daily_quest, "江湖悬赏令"};
inline constexpr Gate arena{level::arena, "竞技场"};
inline constexpr Gate arenaLineUp{level::arena, "PVP"};
inline constexpr Gate skillUnlock{level::card_skill_unlock, "技能解锁"};
inline constexpr Gate skillUpgrade{level::card_skill_upgrade, "技能升级"};
inline constexpr Gate worldBoss{level::world_boss, "世界BOSS"};
} // namespace gates
