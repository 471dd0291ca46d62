#pragma once

#include "engine/Geometry.hpp"

#include <array>
#include <string_view>

// The fixed vocabulary that the whole game shares. Many of these numbers stand in the definition
// tables or travel to the server, so none of them is free to change.
namespace Consts {

// Sections with a part of their own.
inline constexpr int goddess_palace_id = 60103;
inline constexpr int moon_section_id = 60106; // the endless challenge

// Seconds until a fallen mercenary of the hell dungeon is back.
inline constexpr int slaveRebornTime = 3600;

// A pet's mood: what it needs to fight, where recovery ends, and what it can never exceed.
inline constexpr int petMinMood = 20;
inline constexpr int petMaxMood = 100;
inline constexpr int petItemMaxMood = 200;

inline constexpr int MaxLevel = 50;

inline constexpr engine::Color OutlineColor{67, 34, 1, 255}; // of name labels over figures
inline constexpr engine::Color colorLayer{6, 9, 11, 120}; // dims what lies under guides and screens

inline constexpr const char* DefaultFont = "font/huakang.ttf";
inline constexpr const char* FangzhengFont = "font/fangzheng.ttf";
inline constexpr const char* BgImage = "ui/pureBg.png";

// How a role in battle decides. Definitions name it in `mst_type`.
namespace AIType {
enum Value
{
    Passive = 1,
    Active = 2,
    Invisible = 3,
    PassiveBoss = 4,
    ActiveBoss = 5,
    PVEMonster = 6,
    BonusMonster = 7,
    PVPMonster = 8,
    Player = 10,
    Slave = 11,
    MonsterHQ = 21,
    HeroHQ = 22,
    PlayerNPC = 31
};
}

namespace SkillType {
enum Value
{
    Normal = 0,
    Manual = 1,
    Auto = 2,
    Passive = 3
};
}
namespace SkillAimType {
enum Value
{
    Point = 1,
    Direction = 2,
    CircleArea = 3
};
}
namespace SkillTargetType {
enum Value
{
    Self = 0,
    Enemies = 1,
    Alies = 2
};
}
namespace SkillEffectApplyType {
enum Value
{
    Acute = 1,
    Chronic = 2
};
}
namespace Direction {
enum Value
{
    LEFT = 1,
    RIGHT = 2,
    UP = 3,
    DOWN = 4
};
}
namespace LeadType {
enum Value
{
    Main = 1,
    Slave = 2,
    Monster = 3,
    Pet = 4
};
}
namespace RoleType {
enum Value
{
    Hero = 1,
    Monster = 2,
    Slave = 3,
    Boss = 4,
    Neutral = 5
};
}
namespace Occupation {
enum Value
{
    Warrior = 1,
    Hunter = 2,
    Magic = 3
};
}

// What the city does when it is entered again.
namespace BackToMainScene {
enum Value
{
    Back = 1,
    WorldBoss = 2,
    PVP = 3,
    NextSection = 4,
    MainScenEnterStage = 5,
    EQUIPSTRENGTHEN = 6,
    SKILLSTRENGTHEN = 7,
    HEROSTRENGTHEN = 8,
    PETSTRENGTHEN = 9,
    HeavenGate = 10
};
}

namespace ActiveDefineType {
enum Value
{
    ContinuousLanding = 1,
    MoonLanding = 2,
    VipLanding = 3,
    SvipLanding = 4,
    JodePool = 5,
    JodeVipPool = 6,
    Online = 7,
    LevelUp = 8
};
}
namespace BagItemScene {
enum Value
{
    Normal = 0,
    Arena = 1,
    Hell = 2
};
}
namespace RewardType {
enum Value
{
    COIN = 1,
    EXP = 2,
    CASH = 3,
    PROP = 4,
    EQPT = 5,
    TEAM_EXP = 6,
    ENERGY = 7,
    RUNE = 8
};
}
namespace StageDrawType {
enum Value
{
    MINI = 1,
    BONUS = 2,
    PRIMARY = 3,
    BOSS = 4
};
}
namespace StageWinType {
enum Value
{
    Normal = 0,
    Attack = 1,
    Defense = 2
};
}
namespace StagePlayStyle {
enum Value
{
    PVE = 0,
    HELL = 1,
    HEAVEN = 2,
    WORLDBOSS = 3,
    PVP = 4
};
}
namespace SceneStyle {
enum Value
{
    MAINSCENE = 0,
    PVESCENE = 1,
    WORLDBOSSSCENE = 2
};
}
namespace PVEEnterStageType {
enum Value
{
    MAINSCENE = 1,
    BACK = 2,
    NEXTSECTION = 3
};
}
namespace PlayStyle {
enum Value
{
    NextSection = 0,
    ThisSection = 1
};
}
namespace GETORSAVETRP {
enum Value
{
    GET = 0,
    SAVE = 1
};
}
namespace TROPTYPE {
enum Value
{
    PVENormal = 1,
    PVEElite = 2,
    HELL = 3,
    PVP = 4
};
}
namespace ChapterType {
enum Value
{
    NORMAL = 1,
    ELITE = 2,
    HELL = 3,
    HEAVEN = 6
};
}
namespace FightStyle {
enum Value
{
    FIGHT = 1,
    SWEEP = 2
};
}

// 21 to 24 are won, 34 to 36 lost, 37 is a draw.
namespace BattleResult {
enum Value
{
    InProgress = 1,
    WinMonsterAllDead = 21,
    WinMonsterHQDestroyed = 22,
    WinBonus = 23,
    WinBossDead = 24,
    LoseMyHpZero = 34,
    LoseHeroDead = 35,
    LoseTimesUp = 36,
    DrawTimesUp = 37
};
}
namespace PVPBattleResult {
enum Value
{
    WinEnemyDead = 1,
    LoseAllMyRolesDead = 2,
    WinTimeUp = 3,
    LoseTimeUp = 4,
    WinDefenderHQDestroyed = 5,
    LoseAttackerHQDestroyed = 6
};
}
namespace BulletType {
enum Value
{
    FlyingBullet = 1,
    ShockWave = 2,
    Thunder = 3,
    Special = 4,
    Pointed = 5
};
}
namespace WordSize {
enum Value
{
    SMALLWORDSIZE = 18,
    MIDWORDSIZE = 20,
    BIGWORDSIZE = 25
};
}
namespace ShopGoodsType {
enum Value
{
    Equip = 1,
    SkillBook = 2,
    Item = 3,
    VIPGift = 4
};
}
namespace EquipType {
enum Value
{
    Weapon = 1,
    Clothes = 2,
    Shoes = 3,
    Belt = 4,
    Ring = 5,
    Nicklace = 6,
    Fashion = 7
};
}
namespace FastGoodsTypeDefine {
enum Value
{
    TYPE_POTION = 1,
    TYPE_LOTTERY = 2,
    TYPE_TOKEN = 3,
    TYPE_ENERGY = 4,
    TYPE_MATERIAL = 5,
    TYPE_TREASUREBOX = 6,
    TYPE_GIFT = 7,
    TYPE_SKILLBOOK_FRAG = 8,
    TYPE_SKILLBOOK = 9,
    TYPE_CARD_FRAG = 10,
    TYPE_EQUIP_FRAG = 11,
    TYPE_EQUIP_QUALITY_POWDER = 12,
    TYPE_PET_ELF = 13,
    TYPE_14 = 14,
    TYPE_SWEEP = 15,
    TYPE_ITEM = 1000,
    TYPE_EQUIP = 1001,
    TYPE_CARD = 1002,
    TYPE_PET = 1003
};
}
// How a rune's popup shows its wear button: not at all, to wear it, or for one that is worn.
namespace Runes {
enum Value
{
    NONE = 1,
    FREE = 2,
    EQUIP = 3
};
}
// The distribution channel of a build: accounts of our own, or one of three partners.
namespace PlatformType {
enum Value
{
    OWN = 1,
    Kesh = 2,
    Tumo = 3,
    Rilv = 4
};
}

// The groups of pictures that are loaded and released together.
namespace SceneType {
inline constexpr const char* Base = "base";
inline constexpr const char* Battle = "battle";
inline constexpr const char* Login = "login";
inline constexpr const char* Main = "main";
} // namespace SceneType

namespace Tags {
inline constexpr int Blur = 21001; // the blurred backdrop below a screen
}

// The player's level from which a feature is open.
namespace LevelToOpenSystem {
inline constexpr int equip_basic = 1;
inline constexpr int lottery = 1;
inline constexpr int main_quest = 1;
inline constexpr int normal_dungeon = 1;
inline constexpr int normal_quest = 1;
inline constexpr int card_skill_unlock = 5;
inline constexpr int shop = 5;
inline constexpr int PVE_sweep = 10;
inline constexpr int card_skill_upgrade = 10;
inline constexpr int daily_quest = 10;
inline constexpr int equip_strengthen = 10;
inline constexpr int pet_basic = 10;
inline constexpr int pet_skill_unlock = 10;
inline constexpr int arena = 15;
inline constexpr int elite_dungeon = 15;
inline constexpr int pet_skill_upgrade = 15;
inline constexpr int card_star_upgrade = 25;
inline constexpr int world_boss = 35;
inline constexpr int pet_star_upgrade = 45;
} // namespace LevelToOpenSystem

// How full an attribute's bar is, in percent. A hero beyond the reference fills it more than whole.
namespace AttPercent {
// Of a whole line-up.
constexpr double atk(double value)
{
    return value / 35000 * 100;
}
constexpr double def(double value)
{
    return value / 16000 * 100;
}
constexpr double hp(double value)
{
    return value / 360000 * 100;
}
// Of a single card.
constexpr double one_atk(double value)
{
    return value / 5500 * 100;
}
constexpr double one_def(double value)
{
    return value / 3000 * 100;
}
constexpr double one_hp(double value)
{
    return value / 80000 * 100;
}
} // namespace AttPercent

// The figures whose skills have an animation of their own.
inline constexpr std::array<std::string_view, 9> SkillAnimation{"hero003", "hero006", "hero008",
                                                                "hero014", "hero044", "hero045",
                                                                "hero047", "hero048", "hero049"};

} // namespace Consts
