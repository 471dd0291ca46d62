/*
 * Loads the definition tables and builds the lookups that screens need on top of them. The
 * constructor makes tables of stages and chapters with room for progress, then groups items by
 * type and activities by what they reward. These groups hold pointers into the tables, so the rows
 * must stay where they are. The questions about roles, items and rewards go through the groups or
 * find a row by its key, and answer with null, zero or something empty when there is none. The
 * rest plays movement sounds, lays a backdrop behind a screen and writes the editors' tables to
 * files.
 */
#include "game/player/GameData.hpp"

#include "ItemRecords.pb.h"
#include "QuestRecords.pb.h"
#include "engine/Blur.hpp"
#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"
#include "game/player/Portraits.hpp"
#include "rules/definitions/Columns.hpp"

#include <fmt/format.h>

using namespace engine;

// The same rows with room for the player's progress on them.
template <class Player, class Row>
static define::Table<Player> withProgress(const define::Table<Row>& rows)
{
    define::Table<Player> table;
    // The keys stay the same, so a row is found in the new table just as in the old one.
    table.name = rows.name;
    for (const auto& [key, row] : rows) table[key] = Player{row};
    return table;
}

// Files are read while the object is being built, so the engine's loop must exist before it.
GameData::GameData() : GameData([](const std::string& name) { return loop().files.read(name); }) {}

// The base is built first, so its tables are already read when those of the same name here are
// made from them.
GameData::GameData(const ReadFile& readFile)
    : Definitions(readFile),
      sections(withProgress<PlayerSectionInfo>(Definitions::sections)),
      chapters(withProgress<PlayerChapterInfo>(Definitions::chapters))
{
    // The base's chapters stay, since getTotalChaptersDefine still hands them out.
    Definitions::sections = {}; // so that nobody reads those by mistake
    for (const auto& [key, item] : items) itemsByType[item.type][item.item_id] = &item;
    groupRewards();
}

// The landing types get maps of their own, filled from every round. Of the other types, pools
// aside, only rows with the latest start stay: starts of 1 May, 8 May, 8 May and 1 May, each with
// its own value, leave the two of 8 May.
void GameData::groupRewards()
{
    std::map<int, std::optional<define::Date>> newest;
    for (const auto& [key, row] : activities) {
        switch (row.type) {
        case Consts::ActiveDefineType::ContinuousLanding:
            defineDLReward[row.value] = &row;
            continue;
        case Consts::ActiveDefineType::MoonLanding: defineLDLReward[row.value] = &row; continue;
        case Consts::ActiveDefineType::VipLanding: defineVIPReward[row.value] = &row; continue;
        case Consts::ActiveDefineType::SvipLanding: defineSVIPReward[row.value] = &row; continue;
        case Consts::ActiveDefineType::JodePool:
            // A later pool row replaces the earlier one both here and in defineReward, so the two
            // agree.
            definePoolReward = &row;
            defineReward[row.type] = {{row.value, &row}};
            continue;
        case Consts::ActiveDefineType::JodeVipPool:
            definePoolVIPReward = &row;
            defineReward[row.type] = {{row.value, &row}};
            continue;
        }
        Rewards& group = defineReward[row.type];
        const auto& start = row.start_date;
        auto& latest = newest[row.type];
        if (group.empty()) latest = start;
        // A row without a start date is compared with nothing: it joins the round held so far, and
        // goes with it when a newer one clears the group. If the type's first row has no date,
        // latest stays empty and no later row is dropped for its date.
        if (latest && start && *start < *latest) continue;
        if (latest && start && *latest < *start) {
            group.clear();
            latest = start;
        }
        group[row.value] = &row;
    }
}

const GameData::Rewards& GameData::getDLRewardDefine(int type) const
{
    // Static because a reference to it is returned and has to outlive the call.
    static const Rewards none;
    switch (type) {
    case Consts::ActiveDefineType::ContinuousLanding: return defineDLReward;
    case Consts::ActiveDefineType::MoonLanding: return defineLDLReward;
    case Consts::ActiveDefineType::VipLanding: return defineVIPReward;
    case Consts::ActiveDefineType::SvipLanding: return defineSVIPReward;
    }
    const auto found = defineReward.find(type);
    return found == defineReward.end() ? none : found->second;
}

const GameData::Items& GameData::getItemsDefineByType(int type) const
{
    static const Items none;
    const auto found = itemsByType.find(type);
    return found == itemsByType.end() ? none : found->second;
}

const GameData::Items& GameData::getMaterialsDefine() const
{
    return getItemsDefineByType(pb::DefineItemPB::TYPE_TOY);
}
const GameData::Items& GameData::getGoddessLoveDefine() const
{
    return getItemsDefineByType(pb::DefineItemPB::TYPE_LOVE);
}

// Arena and world boss ranks are kept in one table, each under a key of its own made from the
// rank.
const define::RankReward* GameData::getPVPRankReward(int rank) const
{
    return rankRewards.find(define::RankReward::arenaKey(rank));
}

const define::RankReward* GameData::getWBRankReward(int rank) const
{
    return rankRewards.find(define::RankReward::worldBossKey(rank));
}

double GameData::getPieceCash(int star) const
{
    const auto* const levels = runeUpgrades.find(star);
    // Only the first row of the star is asked for the price; a star without rows gives 0.
    return levels && !levels->empty() ? levels->begin()->second.piece_cash : 0;
}

std::vector<define::Point> GameData::getPosListByChapterId(int chapter_id) const
{
    std::vector<define::Point> all;
    if (const auto* const lists = positions.find(chapter_id))
        for (const auto& points : *lists) all.insert(all.end(), points.begin(), points.end());
    return all;
}

double GameData::getRoleTotalHp(int role, int level) const
{
    const define::Card* const card = cards.find(role);
    // Grows evenly with the level: a base of 100 and 20 per level make 200 at level 5.
    return card ? card->base_hp + card->multi_hp * level : 0;
}

std::string GameData::thumbnail(int role) const
{
    const define::Card* const card = cards.find(role);
    return card ? thumbnailOf(*card, 'm') : "";
}

std::string GameData::getHeroIconRoot(int star, int card_type) const
{
    return thumbnail(define::Card::id(star, card_type));
}

// The way to the hero leads through what the soul composes: product_id is the key of a card.
std::string GameData::getDebriHeadIcon(int item) const
{
    const define::Item* const soul = items.find(item);
    return soul && soul->compose_setting ? thumbnail(soul->compose_setting->product_id) : "";
}

std::optional<int> GameData::monsterType(int role) const
{
    const define::Card* const card = cards.find(role);
    // An unknown role and a card without monster data both give nothing, which equals no AI type,
    // so the boss tests below turn out false.
    return card && card->extra_monster ? card->extra_monster->mst_type : std::nullopt;
}

bool GameData::ifIsxBoss(int role) const
{
    const auto type = monsterType(role);
    return type == Consts::AIType::PassiveBoss || type == Consts::AIType::ActiveBoss;
}

bool GameData::ifIsDaBoss(int role) const
{
    return monsterType(role) == Consts::AIType::PVEMonster;
}

bool GameData::ifIsBoss(int role) const
{
    return ifIsxBoss(role) || ifIsDaBoss(role);
}

// Same answer as ifIsxBoss: a PVEMonster is no boss here, though it is one for ifIsBoss.
bool GameData::judgeIsBoss(int role) const
{
    return ifIsxBoss(role);
}

std::optional<RewardRow> GameData::findRewardRow(int type, int id) const
{
    if (type == Consts::RewardType::PROP) {
        // Items have 0 in the place where equipment gives its quality.
        if (const define::Item* const item = items.find(id))
            return RewardRow{id, 0, item->name, item->icon, item->description};
    } else if (type == Consts::RewardType::EQPT) {
        if (const define::Equip* const equip = equips.find(id))
            return RewardRow{id, equip->quality, equip->name, equip->icon, equip->description};
    }
    return {};
}

void GameData::playEffectAudio(int model, const std::string& action, int frame) const
{
    if (action == "run" || action == "idle") return;
    // Models are looked up by at least three digits, so 7 becomes 007.
    const auto* const actions = heroEffectAudio.find(fmt::format("{:03}", model));
    const define::HeroEffectAudio* const sound = actions ? actions->find(action) : nullptr;
    // The frame must match exactly; if the caller skips it, the sound is not played.
    if (!sound || sound->frameNum != frame) return;
    loop().sound.playEffect("audio/effectaudio/" + sound->music + ".wav");
}

static void addBackdrop(Node& screen, std::shared_ptr<Node> view)
{
    screen.removeChild(Consts::Tags::Blur); // of the last time
    const auto veil = make<ColorLayer>(Consts::colorLayer, design);
    // Without a picture the veil itself carries the tag. Otherwise it is the picture's child, so
    // that removing the tagged node takes both away.
    if (!view) {
        screen.add(veil, -1, Consts::Tags::Blur);
        return;
    }
    view->setAnchor({0, 0});
    view->add(veil);
    screen.add(view, -1, Consts::Tags::Blur);
}

void GameData::addCapBlurEffect(Node& screen, std::function<void()> then, bool withShot)
{
    // Here the follow-up runs before this call returns, but with a shot only two frames later, so
    // callers must cope with either.
    if (!withShot) {
        addBackdrop(screen, nullptr);
        if (then) then();
        return;
    }
    constexpr float radius = 11;
    // The picture is taken on the next frame and the follow-up waits one more, so that it finds
    // the backdrop in place.
    screen.afterFrames(1, [&screen] { addBackdrop(screen, blurredView(radius)); });
    if (then) screen.afterFrames(2, std::move(then));
}

// The editors keep every value as a text, as they have always done.
static define::Json asTexts(define::Json row)
{
    // Only numbers at the top level change: 12 becomes "12", while lists and nested objects stay
    // as they are.
    for (define::Json& value : row)
        if (value.is_number()) value = value.dump();
    return row;
}

// A failed write is thrown, so callers have no result to check.
static void save(const char* name, const define::Json& file)
{
    if (!loop().files.write(name, file.dump())) throw Error(std::string(name) + " 无法写入");
}

void GameData::saveRoleDefine() const
{
    define::Json file = define::Json::object();
    for (const auto& [key, card] : cards) file[key] = asTexts(define::write(card));
    save("defineCardNew.json", file);
}

void GameData::saveSkillDefine() const
{
    define::Json file = define::Json::object();
    // Both levels of the table go into one key: skill 1001 at level 3 is saved as "1001,3". The
    // rows do not pass through asTexts as cards do.
    for (const auto& [skill, levels] : skills)
        for (const auto& [level, row] : levels) file[skill + "," + level] = define::write(row);
    save("defineSkillNew.json", file);
}
