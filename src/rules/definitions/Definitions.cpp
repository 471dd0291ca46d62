/*
 * Fills the definition tables from JSON files, whose texts come from a function that the caller
 * hands in. Most tables are read straight into their member; a few are read flat first and then
 * filed under other keys. Any flaw leaves the constructor as an exception, so no half-filled
 * object remains.
 */
#include "rules/definitions/Definitions.hpp"

#include "rules/definitions/Columns.hpp"
#include "rules/definitions/Upgrade.hpp"

#include <fmt/format.h>

using namespace define;

static Json parseFile(const Definitions::ReadFile& readFile, const std::string& file)
{
    // An absent file and a malformed one both end as a Flaw that names the file, so callers have
    // one kind of error to handle.
    const std::optional<std::string> text = readFile(file);
    if (!text) throw Flaw("missing", file);
    try {
        return Json::parse(*text);
    } catch (const Json::parse_error& error) {
        throw Flaw(error.what(), file);
    }
}

template <class Row>
static void load(const Definitions::ReadFile& readFile, const std::string& file, Table<Row>& table)
{
    // The table is named after its file before any row is read; regroup later builds the names of
    // the groups from it.
    table.name = file;
    const Json json = parseFile(readFile, file);
    try {
        read(json, table);
    } catch (const Flaw& flaw) {
        // The flaw knows only row and column by now. With the file in front it reads like:
        // defineCity.json, row "7", column "type": missing.
        throw flaw.within(file);
    }
}

// Moves the rows of a flat table to where they are looked up: a table in a table.
template <class Row, class To>
static void regroup(Table<Row>&& flat, Table<Table<To>>& groups, auto&& file)
{
    groups.name = flat.name;
    for (auto& [key, row] : flat) file(key, row);
    // The groups come into being while the rows are filed, so they can be named only afterwards,
    // for example "defineSkill.json 301".
    for (auto& [key, group] : groups) group.name = flat.name + " " + key;
}

static void loadSkills(const Definitions::ReadFile& readFile, Table<Table<Skill>>& skills)
{
    Table<Skill> levels;
    load(readFile, "defineSkill.json", levels);
    // std::move is only a cast here, since regroup takes a reference. That is why the callback can
    // still use levels.name.
    regroup(std::move(levels), skills, [&](const std::string& key, Skill& row) {
        const std::size_t comma = key.find(','); // "301,10" is skill 301 at level 10
        // This runs outside the try block of load, so the flaw has to spell out file and row
        // itself.
        if (comma == key.npos)
            throw Flaw("the key lacks the level", fmt::format("{}, row \"{}\"", levels.name, key));
        skills[key.substr(0, comma)][key.substr(comma + 1)] = std::move(row);
    });
}

Definitions::Definitions(const ReadFile& readFile)
{
    // No load uses the result of another; their order only decides which flaw is reported first.
    load(readFile, "defineSection.json", sections);
    load(readFile, "defineChapter.json", chapters);
    load(readFile, "defineCard.json", cards);
    loadSkills(readFile, skills);
    load(readFile, "defineEffect.json", effects);
    load(readFile, "defineItem.json", items);

    Table<Upgrade> levels;
    load(readFile, "defineUpgrade.json", levels);
    // The file's own key is ignored: lead type and level come from the row's columns, and only the
    // experience is kept.
    regroup(std::move(levels), upgrades, [&](const std::string&, const Upgrade& row) {
        upgrades[row.lead_type][row.level] = row.exp;
    });

    load(readFile, "defineSkillUpgrade.json", skillUpgrades);
    load(readFile, "defineSceneNpc.json", sceneNpcs);
    load(readFile, "defineEquip.json", equips);
    load(readFile, "defineEquipStrengthen.json", equipStrengthens);
    load(readFile, "defineStarUpgrade.json", starUpgrades);
    load(readFile, "defineQuest.json", quests);
    load(readFile, "definePet.json", pets);
    load(readFile, "defineBroadCast.json", broadCasts);
    load(readFile, "defineCity.json", cities);
    load(readFile, "defineFloor.json", floors);
    load(readFile, "defineWorldBoss.json", worldBosses);
    load(readFile, "defineStore.json", store);
    load(readFile, "defineIap.json", iaps);

    Table<Vip> vipRows;
    load(readFile, "defineVip.json", vipRows);
    vips.name = vipRows.name;
    // Rows are looked up by their level column, whatever key the file gives them. This table stays
    // flat, so regroup doesn't fit and the name is copied by hand.
    for (const auto& [key, row] : vipRows) vips[row.level] = row;

    load(readFile, "defineRankReward.json", rankRewards);
    load(readFile, "defineScoreReward.json", scoreRewards);
    load(readFile, "honourGoods.json", honourGoods);
    load(readFile, "stagePlaces.json", stagePlaces);
    load(readFile, "definePos.json", positions);
    load(readFile, "LotteryIcon.json", lotteryIcons);
    load(readFile, "defineHeroEffectAudio.json", heroEffectAudio);
    load(readFile, "defineLottery.json", lotteries);
    load(readFile, "lotteryPools.json", lotteryPools);
    load(readFile, "defineActivity.json", activities);
    load(readFile, "defineGoddess.json", goddesses);
    load(readFile, "defineRune.json", runes);

    Table<RuneUpgrade> runeLevels;
    load(readFile, "defineRuneUpgrade.json", runeLevels);
    // Filed by the row's star, then its level. Unlike the upgrades above, the whole row is kept.
    regroup(std::move(runeLevels), runeUpgrades, [&](const std::string&, const RuneUpgrade& row) {
        runeUpgrades[row.star][row.level] = row;
    });
}
