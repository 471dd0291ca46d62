// What the player gets reaches its records here, whatever it is and wherever it comes from. The
// server has given it already.

#include "game/common/Rewards.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/arena/arenaPlayer.hpp"
#include "game/battle/PveManager.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerEquipManage.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerItemManager.hpp"
#include "game/player/StarManager.hpp"
#include "game/scenes/GameScene.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

using namespace engine;
namespace Kind = Consts::RewardType;

// The client has its own names for what the server sends.
static_assert(int(Kind::RUNE) == int(pb::DefineRewardItem::RUNE));

static constexpr int rewardBoxTag = 100004;
static constexpr int announced = 2; // definitions say so of what everybody shall hear about

static PlayerInfo& player()
{
    return app.GameSession->getPlayerInfo();
}

// Toys lie with the goddesses.
static void addToy(int id, int count)
{
    pb::MaterialInfo toy;
    toy.set_id(id);
    // The record is given the new total, not the gain: with 3 there and 2 more, num is 5.
    toy.set_num(player().materialNum(id) + count);
    player().setMaterialList(std::array{toy});
}

// Souls are added to the list of souls. One that has to be fetched first counts them already.
static void addSoul(int id, int count)
{
    StarManager& stars = app.GameSession->getStarManager();
    const StarManager::Debri soul{0, {id, Consts::FastGoodsTypeDefine::TYPE_CARD_FRAG, count, 1}};
    // With a list at hand the souls are simply added. An empty one may just not have been fetched
    // yet, so the server is asked for it.
    if (!stars.getDebriLists().empty()) return stars.addDebriNum(soul);
    // Runs when the answer is there, long after this function has returned, so it holds its own
    // copy of the soul. Adding only what the list lacks keeps the gift from being counted twice.
    const auto addMissing = [&stars, soul](bool listed) {
        if (listed && !stars.getDebriList(soul.item.item_id)) stars.addDebriNum(soul);
    };
    app.PublicApi->Send_CardStar_List({forever, addMissing});
}

// A piece that came without its own id is brought by the bag, and so are all others of that reply.
void PublicApi::fetchEquipment()
{
    // The first piece sets the flag and posts the request; further pieces find the flag set and
    // return. Three pieces in one reply thus cost one request.
    if (std::exchange(fetchesEquipment_, true)) return;
    loop().post([this] {
        // Cleared before sending, so that a piece arriving after this asks for the bag again.
        fetchesEquipment_ = false;
        Send_Player_Info_Bag();
    });
}

// Sorts one reward into the record that keeps its kind. It shows nothing; messages are made
// separately by setRewardMessage.
void PublicApi::addRewardData(int kind, int id, int count, const std::string& sid)
{
    switch (kind) {
    case Kind::COIN: return player().addPlayerCoin(count);
    case Kind::EXP: return player().addMainCardEXP(count);
    case Kind::CASH: return player().addPlayerCash(count);
    case Kind::ENERGY: player().addPlayerEnergy(count); return;
    // One sid names one piece. Two pieces under one sid, or a piece without any, make the client
    // fetch the bag instead.
    case Kind::EQPT:
        // Which pieces these are, only the bag can say.
        if (sid.empty() || count != 1) return fetchEquipment();
        return app.PlayerEquipManager->addEquipById(id, sid, count);
    // Props lie in three places: souls of heroes, toys, and the bag for the rest. An id without a
    // definition goes to the bag as well.
    case Kind::PROP: {
        const define::Item* const item = app.GameData->items.find(id);
        if (item && item->type == Consts::FastGoodsTypeDefine::TYPE_CARD_FRAG)
            addSoul(id, count);
        else if (item && item->type == pb::DefineItemPB::TYPE_TOY)
            addToy(id, count);
        else
            app.PlayerItemManager->addItem(id, count);
        return;
    }
    default: return; // all else is the server's alone
    }
}

std::string PublicApi::getRewardName(int kind, int id) const
{
    switch (kind) {
    case Kind::COIN: return "金币";
    case Kind::EXP: return "经验";
    case Kind::CASH: return "钻石";
    case Kind::ENERGY: return "体力";
    case Kind::RUNE: return "宠物心情";
    default: break;
    }
    // Other kinds take their name from the definitions; without a row the name is empty, and
    // setRewardMessageById then shows nothing.
    const auto row = app.GameData->findRewardRow(kind, id);
    return row ? row->name : "";
}

void PublicApi::setRewardMessageById(int kind, int id, int count)
{
    const std::string name = getRewardName(kind, id);
    if (!name.empty()) setRewardMessage({{name, count}});
}

void PublicApi::setRewardMessage(const std::vector<RewardLine>& lines)
{
    Scene* const scene = loop().scenes.current();
    if (lines.empty() || !scene) return;
    std::vector<RewardLine> merged;
    // Lines of the same name become one, at the place of the first: 100 coins, a potion and 50
    // coins are shown as 150 coins and a potion.
    for (const RewardLine& line : lines) {
        const auto known = std::ranges::find(merged, line.name, &RewardLine::name);
        if (known == merged.end())
            merged.push_back(line);
        else
            known->count += line.count;
    }
    std::vector<std::string> texts;
    for (const RewardLine& line : merged)
        texts.push_back(fmt::format("{}x{}", line.name, line.count));
    // A box left from an earlier message is used again, so two never scroll over each other.
    auto* box = dynamic_cast<RewardMessageBox*>(scene->childByTag(rewardBoxTag));
    if (!box) box = &scene->add(make<RewardMessageBox>(), GameScene::messageOrder, rewardBoxTag);
    box->updateRewardMessage(texts);
}

std::vector<RewardLine> rewardLines(const RewardList& rewards)
{
    std::vector<RewardLine> lines;
    // Ids arrive as text. Text that is no number becomes 0, which does no harm to kinds like
    // coins, whose name does not depend on the id.
    for (const pb::DefineRewardItem& reward : rewards)
        lines.push_back(
            {app.PublicApi->getRewardName(reward.type(), std::atoi(reward.id().c_str())),
             reward.num()});
    return lines;
}

void takeRewards(const RewardList& rewards)
{
    for (const pb::DefineRewardItem& reward : rewards)
        app.PublicApi->addRewardData(reward.type(), std::atoi(reward.id().c_str()), reward.num(),
                                     reward.sid());
}

void takeGoods(const ItemList& goods)
{
    // Heroes and pets are not added here but fetched from the server. The flag makes that happen
    // once after the loop, however many there are.
    bool someone = false;
    for (const pb::DeltaItemPB& one : goods) switch (one.type()) {
        case pb::DefineItemPB::TYPE_CARD:
        case pb::DefineItemPB::TYPE_PET: someone = true; break;
        case pb::DefineItemPB::TYPE_EQUIP:
            app.PublicApi->addRewardData(Kind::EQPT, one.item_id(), one.num(), one.sid());
            break;
        default: app.PublicApi->addRewardData(Kind::PROP, one.item_id(), one.num());
        }
    if (!someone) return;
    // Whoever was there already has left souls instead.
    app.PublicApi->Send_Player_Info_Player();
    app.PublicApi->Send_CardStar_List({});
}

void spendItem(int id, int num)
{
    namespace Type = Consts::FastGoodsTypeDefine;
    const define::Item* const row = app.GameData->items.find(id);
    // Unknown items and counts of zero or less change nothing.
    if (!row || num <= 0) return;
    // Souls and skill books, with their fragments, have lists of their own; everything else is
    // taken from the common one.
    if (row->type == Type::TYPE_CARD_FRAG)
        app.GameSession->getStarManager().removeDebriNum(id, num);
    else if (row->type == Type::TYPE_SKILLBOOK || row->type == Type::TYPE_SKILLBOOK_FRAG)
        player().removeSkillBookItem(id, num);
    else
        player().decItem(id, num);
}

void spendItems(const ItemList& items)
{
    for (const pb::DeltaItemPB& item : items) spendItem(item.item_id(), item.num());
}

// Some items give more tries, in the arena or in hell.
static void addTries(const define::Item& item, int num, std::optional<int> scene)
{
    const auto gives = [](const define::UseSetting& gift) {
        return gift.effect_type == pb::DefineItemPB::CHALLENGE_TIMES_EFFECT;
    };
    // One setting with this effect is enough. The tries then grow by the number of items used, so
    // three items add 3.
    if (std::ranges::none_of(item.use_setting, gives)) return;
    // Without a scene neither comparison holds, and no tries are added.
    if (scene == Consts::BagItemScene::Arena) app.GameSession->getArenaPlayers().remainTimes += num;
    if (scene == Consts::BagItemScene::Hell) app.PveManager->addChallengeTimes(num);
}

void PublicApi::fastUse(int item, int num, std::optional<int> scene,
                        Then<const pb::BagItemUseResponse&> then, bool showReward)
{
    // The scene is sent only when the caller named one.
    const auto fill = [=](pb::BagItemUseRequest& request) {
        request.set_item_id(item);
        request.set_num(num);
        if (scene) request.set_scene(*scene);
    };
    // The reply comes after fastUse has returned, so this holds copies of the arguments. It
    // updates the records first, then shows the message and the news.
    const auto change = [=](const pb::BagItemUseResponse& reply) {
        spendItem(item, num);
        takeRewards(reply.reward_list());
        if (showReward) app.PublicApi->setRewardMessage(rewardLines(reply.reward_list()));
        const define::Item* const row = app.GameData->items.find(item);
        if (row) addTries(*row, num, scene);
        // The client itself puts the news on the bulletin, with the player's nickname and the
        // item's name.
        if (row && row->system_broadcast == announced) {
            pb::ParametersPB parameters;
            parameters.set_nickname(player().nickname);
            parameters.set_item_name(row->name);
            app.BulletinManager->addMessage(1016, parameters);
        }
    };
    ask(api::UseItemRequest, fill, change, then);
}

void PublicApi::Send_cdkey(const std::string& code, Then<const pb::cdkeyResponse&> then)
{
    // Holds `code` by reference, so it must run before Send_cdkey returns. The handler of the
    // reply holds nothing of this call.
    const auto fill = [&code](pb::cdkeyRequest& request) { request.set_cdkey(code); };
    const auto change = [](const pb::cdkeyResponse& reply) {
        takeRewards(reply.reward_list());
        app.PublicApi->setRewardMessage(rewardLines(reply.reward_list()));
    };
    ask(api::Cdkey, fill, change, then);
}

GoodsIcon PublicApi::getItemIcon(int item, const std::string& icon) const
{
    constexpr int firstSoul = 100001;
    constexpr int lastSoul = 100033;
    // Both ends belong to the souls: 100033 shows its hero, 100034 keeps the icon it came with.
    if (item < firstSoul || item > lastSoul) return {icon, false};
    const std::string hero = app.GameData->getDebriHeadIcon(item);
    // A soul whose hero has no head icon falls back to the given icon, without the mark.
    return hero.empty() ? GoodsIcon{icon, false} : GoodsIcon{hero, true};
}

std::optional<GoodsIcon> PublicApi::getItemIconByIdAndType(int id, int kind) const
{
    const auto row = app.GameData->findRewardRow(kind, id);
    if (!row) return {};
    // Equipment skips the test for souls, so its id can't be mistaken for one of theirs.
    return row->isEquip() ? GoodsIcon{row->icon, false} : getItemIcon(id, row->icon);
}

std::string PublicApi::levelMessage(int level, const std::string& feature) const
{
    return fmt::format("{}级可解锁{}，请亲在努力一下呦", level, feature);
}

std::vector<float> PublicApi::getPageNumPosition(int pages, float spacing) const
{
    std::vector<float> places;
    // Centres the row on the screen: three pages 40 apart lie at -40, 0 and 40 from the middle.
    // Zero pages count as one, so there is a place in any case.
    const float first = design.width / 2 - static_cast<float>(std::max(pages, 1) - 1) * spacing / 2;
    for (int i = 0; i < std::max(pages, 1); ++i)
        places.push_back(first + static_cast<float>(i) * spacing);
    return places;
}

std::shared_ptr<Sprite> PublicApi::getUnlockPic() const
{
    auto picture = make<Sprite>(loop().pictures.file("ui/common_mengban.png"));
    picture->setAnchor({});
    return picture;
}

void PublicApi::makeImageGray(Widget& widget, bool gray) const
{
    // Grey and shadow share one look, so the later call wins, and switching either off also ends
    // the other.
    widget.setLook(gray ? Look::grey : Look::plain);
}
void PublicApi::makeImageShadow(Widget& widget, bool on) const
{
    widget.setLook(on ? Look::shadow : Look::plain);
}

void PublicApi::setGrayButton(Node& node, bool gray) const
{
    // Works by tint and opacity, about 0.39 when grey, and leaves alone whether the node takes
    // touches.
    node.setTint(gray ? Color{100, 100, 100, 255} : white);
    node.setOpacity(gray ? 100 / 255.f : 1);
}
