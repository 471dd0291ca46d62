#pragma once

#include "rules/definitions/Activity.hpp"
#include "rules/definitions/BroadCast.hpp"
#include "rules/definitions/Card.hpp"
#include "rules/definitions/Chapter.hpp"
#include "rules/definitions/City.hpp"
#include "rules/definitions/Effect.hpp"
#include "rules/definitions/Equip.hpp"
#include "rules/definitions/EquipStrengthen.hpp"
#include "rules/definitions/Floor.hpp"
#include "rules/definitions/Goddess.hpp"
#include "rules/definitions/HeroEffectAudio.hpp"
#include "rules/definitions/Iap.hpp"
#include "rules/definitions/Item.hpp"
#include "rules/definitions/Lottery.hpp"
#include "rules/definitions/LotteryIcon.hpp"
#include "rules/definitions/Pet.hpp"
#include "rules/definitions/Quest.hpp"
#include "rules/definitions/RankReward.hpp"
#include "rules/definitions/Rune.hpp"
#include "rules/definitions/RuneUpgrade.hpp"
#include "rules/definitions/SceneNpc.hpp"
#include "rules/definitions/Section.hpp"
#include "rules/definitions/Skill.hpp"
#include "rules/definitions/SkillUpgrade.hpp"
#include "rules/definitions/StarUpgrade.hpp"
#include "rules/definitions/Store.hpp"
#include "rules/definitions/Table.hpp"
#include "rules/definitions/Vip.hpp"
#include "rules/definitions/WorldBoss.hpp"

#include <functional>
#include <optional>
#include <string>
#include <vector>

// Everything that the game is made of, as its definition files say: one table a file. Client and
// server each hold their own, so that neither hides the other's mistakes.
class Definitions
{
public:
    // The text of a file by its bare name, or nothing.
    using ReadFile = std::function<std::optional<std::string>(const std::string& name)>;

    // Reads all tables. The first flaw ends it, with a message that names file, row and column.
    explicit Definitions(const ReadFile& readFile);

    template <class Row>
    using Table = define::Table<Row>;

    Table<define::Section> sections;
    Table<define::Chapter> chapters;
    Table<define::Card> cards;          // by define::Card::id
    Table<Table<define::Skill>> skills; // by skill, then level
    Table<define::Effect> effects;
    Table<define::Item> items;
    Table<Table<int>> upgrades;                // experience by lead type, then level
    Table<define::SkillUpgrade> skillUpgrades; // by define::SkillUpgrade::key
    Table<Table<define::SceneNpc>> sceneNpcs;  // by scene, then number
    Table<define::Equip> equips;
    Table<define::EquipStrengthen> equipStrengthens; // by define::EquipStrengthen::key
    Table<define::StarUpgrade> starUpgrades;
    Table<define::Quest> quests;
    Table<define::Pet> pets; // by define::Pet::key
    Table<define::BroadCast> broadCasts;
    Table<define::City> cities;
    Table<define::Floor> floors;
    Table<define::WorldBoss> worldBosses;
    Table<define::Store> store;
    Table<define::Iap> iaps;
    Table<define::Vip> vips;                 // by level
    Table<define::RankReward> rankRewards;   // by define::RankReward::arenaKey and worldBossKey
    Table<define::ScoreReward> scoreRewards; // for the arena's points
    Table<define::ScoreReward> honourGoods;  // for the tower's honour
    Table<std::vector<define::Point>> stagePlaces;            // of a chapter's stages on its map
    Table<std::vector<std::vector<define::Point>>> positions; // paths between them
    Table<define::LotteryIcon> lotteryIcons;
    Table<Table<define::HeroEffectAudio>> heroEffectAudio; // by model "012", then movement
    Table<define::Lottery> lotteries;
    Table<define::LotteryPool> lotteryPools; // "coin" and "ticket"
    Table<define::Activity> activities;
    Table<define::Goddess> goddesses; // by define::Goddess::key
    Table<define::Rune> runes;
    Table<Table<define::RuneUpgrade>> runeUpgrades; // by star, then level
};
