#pragma once

#include "game/player/PlayerChapterInfo.hpp"
#include "game/player/PlayerSectionInfo.hpp"
#include "game/player/RewardRow.hpp"
#include "rules/definitions/Definitions.hpp"

#include <map>
#include <optional>

namespace engine {
class Node;
}

// The client's definitions, and the questions about them that many screens ask. The rows are shared
// and live for the run; on chapters and stages the player's progress is written as well.
class GameData : public Definitions
{
public:
    // From the files that ship with the game, or those that an update put before them.
    GameData();
    explicit GameData(const ReadFile& readFile);

    // These stand in for the rows they are made of.
    Table<PlayerSectionInfo> sections;
    Table<PlayerChapterInfo> chapters;

    // --- The tables, by names that have long been in use. New code takes the table itself:
    // app.GameData->items.
    Table<PlayerSectionInfo>& getStagesDefine() { return sections; }
    Table<PlayerChapterInfo>& getChaptersDefine() { return chapters; }
    Table<PlayerChapterInfo>& getWholeChaptersDefine() { return chapters; }
    // As they ship, whatever has been written to them since.
    const Table<define::Chapter>& getTotalChaptersDefine() const { return Definitions::chapters; }
    Table<define::Card>& getRolesDefine() { return cards; }
    Table<Table<define::Skill>>& getSkillsDefine() { return skills; }
    const Table<define::Effect>& getEffectsDefine() const { return effects; }
    const Table<define::Item>& getItemsDefine() const { return items; }
    const Table<Table<int>>& getLevelupDefine() const { return upgrades; }
    const Table<define::SkillUpgrade>& getSkillLevelupDefine() const { return skillUpgrades; }
    const Table<Table<define::SceneNpc>>& getSceneNPCDefine() const { return sceneNpcs; }
    const Table<define::Equip>& getEquipsDefine() const { return equips; }
    const Table<define::EquipStrengthen>& getEquipsStrDefine() const { return equipStrengthens; }
    const Table<define::StarUpgrade>& getStarUpgradeDefine() const { return starUpgrades; }
    const Table<define::Quest>& getQuestDefine() const { return quests; }
    const Table<define::Pet>& getPetDefine() const { return pets; }
    const Table<define::BroadCast>& getBulletindefine() const { return broadCasts; }
    const Table<define::City>& getCityDefine() const { return cities; }
    const Table<define::Floor>& getFloorDefine() const { return floors; }
    const Table<define::WorldBoss>& getWorldBossDefine() const { return worldBosses; }
    const Table<define::Store>& getShopGoodsDefine() const { return store; }
    const Table<define::Iap>& getDiamondGoodsDefine() const { return iaps; }
    const Table<define::Vip>& getVipDefine() const { return vips; }
    const Table<define::RankReward>& getRankReward() const { return rankRewards; }
    const Table<define::ScoreReward>& getScoreRewardDefine() const { return scoreRewards; }
    const Table<std::vector<std::vector<define::Point>>>& getPosDefine() const { return positions; }
    const Table<define::LotteryIcon>& getLotteryIcon() const { return lotteryIcons; }
    const Table<Table<define::HeroEffectAudio>>& getHeroEffectAudio() const
    {
        return heroEffectAudio;
    }
    const Table<define::Lottery>& getDefineLottery() const { return lotteries; }
    const Table<define::Activity>& getActivityDefine() const { return activities; }
    const Table<define::Goddess>& getGoddessDefine() const { return goddesses; }
    const Table<define::Rune>& getRuneDefine() const { return runes; }
    const Table<Table<define::RuneUpgrade>>& getRuneUpgradeDefine() const { return runeUpgrades; }

    // --- Rows by what they are for
    using Items = std::map<int, const define::Item*>;
    const Items& getItemsDefineByType(int type) const;
    const Items& getMaterialsDefine() const; // toys that goddesses ask for
    const Items& getGoddessLoveDefine() const;

    // What activities give, by the values they give it for. Of those that come again and again,
    // only the newest round counts. The pools have a single row.
    using Rewards = std::map<int, const define::Activity*>;
    const Rewards& getDLRewardDefine(int type) const;
    Rewards defineDLReward;  // days in a row
    Rewards defineLDLReward; // days in all
    Rewards defineVIPReward;
    Rewards defineSVIPReward;
    const define::Activity* definePoolReward = nullptr;
    const define::Activity* definePoolVIPReward = nullptr;
    std::map<int, Rewards> defineReward; // all others, by type

    const define::RankReward* getPVPRankReward(int rank) const;
    const define::RankReward* getWBRankReward(int rank) const;
    // Diamonds for a piece of a rune, by its star.
    double getPieceCash(int star) const;
    // All points of the path across a chapter's map.
    std::vector<define::Point> getPosListByChapterId(int chapter_id) const;

    // --- Roles
    double getRoleTotalHp(int role, int level) const;
    std::string getHeroIconRoot(int star, int card_type) const;
    bool judgeIsBoss(int role) const;
    bool ifIsBoss(int role) const;   // those of the campaign as well
    bool ifIsxBoss(int role) const;  // without them
    bool ifIsDaBoss(int role) const; // only them
    int getPetSkillHurtNum() const { return 1200; }

    // --- Rewards. The type is a Consts::RewardType; only items and equipment have rows.
    std::optional<RewardRow> findRewardRow(int type, int id) const;
    // The hero whose soul this item is.
    std::string getDebriHeadIcon(int item) const;

    // The sound that a hero's movement makes on this frame of it, if any.
    void playEffectAudio(int model, const std::string& action, int frame) const;

    // Puts a dark veil behind a screen that opens over others, and runs what is to follow. With a
    // picture of the view, blurred, that takes two frames, for which the screen has to stay hidden.
    static void addCapBlurEffect(engine::Node& screen, std::function<void()> then = {},
                                 bool withShot = true);

    // What the editors have changed, as files in the folder that the game writes to.
    void saveRoleDefine() const;
    void saveSkillDefine() const;

private:
    void groupRewards();
    std::optional<int> monsterType(int role) const;
    std::string thumbnail(int role) const;

    std::map<int, Items> itemsByType;
};
