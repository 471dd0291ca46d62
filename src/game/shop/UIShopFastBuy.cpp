/*
 * Shows strips of goods that the player buys one at a time or uses on the spot. addFastBuy asks
 * the server for the goods of one type and opens the window over its opener; the constructor sorts
 * them and arrange makes a cell for each. The handlers of the buttons hold references into cells_,
 * so cells must stay where they are once they are wired. Replies to buy and use refresh all cells.
 * useEnergy stands apart from the window and uses up an energy item for whoever calls it.
 */
#include "game/shop/UIShopFastBuy.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/ScrollView.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/Belongings.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/QuestManager.hpp"
#include "game/quest/QuestReports.hpp"
#include "game/quest/QuestRequests.hpp"
#include "game/scenes/Opening.hpp"
#include "game/shop/ShopRequests.hpp"
#include "rules/Limits.hpp"
#include "rules/Tasks.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace Type = Consts::FastGoodsTypeDefine;

static constexpr int guide = 113;       // that leads quests here
static constexpr int monthCard = 70017; // is shown, but sold elsewhere
static constexpr float gap = 45;
// Beyond this many strips the window stops growing and the rest are scrolled to.
static constexpr std::size_t inView = 4;
static constexpr Size windowForOne{450, 394};

static void say(const std::string& text)
{
    PublicApi::setErrorNoticeMessage(text, "#WHEAT");
}

// How to read what one piece is worth.
static std::string valueOf(const define::Item& item)
{
    static const std::map<int, const char*> prefixes{
        {Type::TYPE_LOTTERY, "抽奖券x"},  {Type::TYPE_TOKEN, "挑战令x"},
        {Type::TYPE_ENERGY, "体力+"},     {Type::TYPE_SWEEP, "扫荡券x"},
        {Type::TYPE_MATERIAL, "强化石x"}, {Type::TYPE_14, "心情+"}};
    const auto prefix = prefixes.find(item.type);
    // An item without a use setting counts as one: a TYPE_SWEEP item then reads "扫荡券x1". A type
    // without a prefix shows the bare number.
    const int value = item.use_setting.empty() ? 1 : item.use_setting.front().effect_value;
    return fmt::format("{}{}", prefix == prefixes.end() ? "" : prefix->second, value);
}

// The tasks that ask for buying these goods.
static std::vector<QuestManager::RunningTask> purchaseTasks(int goods)
{
    std::vector<QuestManager::RunningTask> tasks =
        app.GameSession->getQuest().getRunningQuestTask();
    std::erase_if(tasks, [goods](const QuestManager::RunningTask& task) {
        return task.task != task::buy || task.id != goods;
    });
    return tasks;
}

// Some quests only want the player to see what there is.
static void tellVisit()
{
    for (const QuestManager::RunningTask& running :
         app.GameSession->getQuest().getRunningQuestTask())
        if (running.task == task::visit && running.id == guide)
            sendTaskDo(running.quest, running.task, 1);
}

UIShopFastBuy::UIShopFastBuy(std::vector<shopMessage> goods, FastBuy how)
    : Screen("Fast.ExportJson"),
      how_(std::move(how))
{
    for (const char* const way : {"veil", "ExitBtn"}) get<Widget>(way).onTap([this] { exit(); });
    // The dearest come first. cells_ keeps this order, and addGuidePanel judges by the first of
    // them.
    std::ranges::sort(goods, std::greater(), &shopMessage::originPrice);
    // The cells have to exist before the guide can point at one. There must be at least one of the
    // goods, which addFastBuy sees to.
    arrange(std::move(goods));
    addGuidePanel();
}

// The first strip with goods that are used from the bag is explained. After that a quest may point
// at what it wants.
void UIShopFastBuy::addGuidePanel()
{
    const auto cell = std::ranges::find(cells_, how_.guideGoods,
                                        [](const Cell& one) { return one.goods.goods->id; });
    const bool usable =
        !app.GameData->items.get(cells_.front().goods.goods->id).use_setting.empty();
    if (usable && !getStatesByName("Fast_Buy")) {
        // This is the last strip in view without scrolling: index 3 of six goods, index 1 of two.
        const Rect last =
            placeOn(*this, cells_.at(std::min(cells_.size(), inView) - 1).widget->get("buyBtn"));
        const Vec2 besidePrice{last.x + last.width - 12, last.middle().y};
        toGuide("Fast_Buy", 1, {.Layer = this, .pos = besidePrice});
    } else if (cell != cells_.end()) {
        TOQUESTGUIDE(cell->widget->get("buyBtn"), *this, 1);
    }
}

void UIShopFastBuy::exit()
{
    // The callback is copied first, so that it can run after the screen has exited without reading
    // how_ again.
    const auto closed = how_.closed;
    Screen::exit();
    if (closed) closed();
}

void UIShopFastBuy::arrange(std::vector<shopMessage> goods)
{
    auto& view = get<ScrollView>("ScrollView");
    const auto panel = takeTemplate<Widget>("ItemPanel");
    const float step = panel->size().width + gap;
    // The last strip has no gap after it. With panels 200 wide a step is 245, and three strips
    // take 690.
    const auto widthOf = [step](std::size_t cells) {
        return static_cast<float>(cells) * step - gap;
    };
    const std::size_t seen = std::min(goods.size(), inView);

    auto& window = get<Widget>("Image_39");
    const float middle = window.x();
    // One strip fits the basic width, and each further one in view adds a panel: three of 200 make
    // 850. With no goods at all, seen - 1 would wrap around.
    const float width = windowForOne.width + static_cast<float>(seen - 1) * panel->size().width;
    window.setSize({width, windowForOne.height});
    get("ribbon").setPosition(width / 2, get("ribbon").y());
    get("ExitBtn").setPosition(width - 26, get("ExitBtn").y());
    view.setSize({widthOf(seen), view.size().height});
    view.setPosition(middle - widthOf(seen) / 2, view.y());
    // The inner width counts all goods, not just those in view: six panels of 200 scroll over 1425
    // in a view of 935.
    view.setInnerSize({widthOf(goods.size()), view.size().height});

    for (shopMessage& one : goods) {
        auto& widget = view.add(copy(*panel));
        // Before the cell is added, the number of cells is the index of this strip, giving 0, 245,
        // 490 for panels of 200.
        widget.setPosition(static_cast<float>(cells_.size()) * step, 0);
        // This is read before the goods are moved into their cell, and keeps its value for as long
        // as the window is open.
        const bool wanted = !purchaseTasks(one.goods->id).empty();
        cells_.push_back({std::move(one), &widget, wanted});
    }
    // The wiring waits until all cells are there, since adding another could move those whose
    // goods the handlers refer to.
    for (Cell& cell : cells_) setupItemPanel(cell);
}

void UIShopFastBuy::setupItemPanel(Cell& cell)
{
    Widget& panel = *cell.widget;
    const shopMessage& goods = cell.goods;
    showGoods(panel.get<Widget>("itemIcon"), Goods::item(goods.goods->id));
    panel.get<Label>("goodsName").setText(goods.goods->name + "×1");
    panel.get<Label>("goodsValue").setText(valueOf(app.GameData->items.get(goods.goods->id)));
    panel.get<Label>("diamondAmount").setText(std::to_string(goods.originPrice));
    panel.get<Button>("buyBtn").onTap([this, &goods] { buy(goods); });
    panel.get<Button>("useBtn").onTap([this, &goods] { use(goods); });
    updateItem(cell);
}

void UIShopFastBuy::updateAllItem()
{
    for (const Cell& cell : cells_) updateItem(cell);
}

void UIShopFastBuy::updateItem(const Cell& cell)
{
    const int id = cell.goods.goods->id;
    const int owned = held(id);
    // Goods that a quest wants bought keep their buy button even if the player owns some;
    // otherwise owned goods with a use setting offer to be used.
    const bool usable =
        owned > 0 && !cell.wanted && !app.GameData->items.get(id).use_setting.empty();
    cell.widget->get<Label>("label_num").setText(fmt::format("拥有：{}", owned));
    // The two buttons exclude each other, so a strip shows exactly one of them.
    cell.widget->get("useBtn").setVisible(usable);
    cell.widget->get("buyBtn").setVisible(!usable);
}

void UIShopFastBuy::buy(const shopMessage& goods)
{
    const int id = goods.goods->id;
    if (id == monthCard) return;
    QuestGuideDo(guide, 2, *this, placeOn(*this, get("ExitBtn")));
    if (app.player().cash < goods.price())
        return PublicApi::setErrorNoticeMessage("对不起，您的钻石数量不够");
    const auto bought = [this, id, &goods](const pb::StorePurchaseResponse& reply) {
        if (!agreed(reply)) return;
        say(goods.goods->name + "商品购买成功");
        // The tasks are looked up again when the reply comes, instead of trusting the cell's mark,
        // as quests may have moved on since the window opened. Each one found is told of a single
        // purchase.
        for (const QuestManager::RunningTask& running : purchaseTasks(id)) {
            pb::QuestTaskItemPB task;
            task.set_task_id(running.task);
            task.set_id(id);
            PublicApi::Send_Task_Do(task, running.quest, 1, {});
        }
        updateAllItem();
    };
    // One piece is bought, so its price is also the total that the request expects.
    PublicApi::sendToBuyGoods(id, 1, goods.price(), {this, bought}, true);
}

void UIShopFastBuy::use(const shopMessage& goods)
{
    const define::Item& item = app.GameData->items.get(goods.goods->id);
    // The first use setting decides. There is one, because updateItem shows the use button only
    // for items that have any.
    const define::UseSetting& effect = item.use_setting.front();
    if (effect.effect_type != Consts::RewardType::PROP) {
        // Effects that don't yield an item are left to the opener, which gets a callback to
        // refresh the counts. Without a handler the tap does nothing.
        if (how_.use) how_.use(item.item_id, {this, [this] { updateAllItem(); }});
        return;
    }
    const auto used = [this, &item, made = effect.effect_id](const pb::BagItemUseResponse& reply) {
        if (!agreed(reply)) return;
        const auto isMade = [made](const Cell& cell) { return cell.goods.goods->id == made; };
        // Using one item may add to the count of another strip, so all are refreshed. Success is
        // announced only if what was made is among the goods shown here.
        updateAllItem();
        if (std::ranges::any_of(cells_, isMade)) say("使用" + item.name + "成功");
    };
    PublicApi::fastUse(item.item_id, 1, {}, {this, used}, false);
}

void addFastBuy(Screen& opener, FastBuy how)
{
    const int type = how.type;
    // The reply comes after this function has returned, so `how` is copied into the handler.
    const auto open = [&opener, how](const pb::QuickPurchaseListResponse& reply) {
        if (!agreed(reply)) return;
        std::vector<shopMessage> goods;
        for (const pb::StoreItemPB& offer : reply.item_list())
            if (shopMessage::isKnown(offer.item_id())) goods.emplace_back(offer);
        // No window opens for an empty list, since both its layout and its guide rely on a first
        // strip.
        if (goods.empty()) return;
        openOver(opener, make<UIShopFastBuy>(std::move(goods), how), {.hidesOpener = false});
        // The visit is reported only once the window is really open, and only for energy.
        if (how.type == Type::TYPE_ENERGY) tellVisit();
    };
    PublicApi::sendToFastBuy(type, {&opener, open});
}

void useEnergy(int item, Then<> used)
{
    // The check comes before the request, so that no item is used up on a player who is already
    // full.
    if (app.player().energy >= limit::energy)
        return PublicApi::setErrorNoticeMessage("当前体力达到最大值,暂时无法使用");
    const auto tell = [item, used](const pb::BagItemUseResponse& reply) {
        if (!agreed(reply)) return;
        // Energy is read when the reply is handled, not when the request was sent. The maximum in
        // the message is default_max_energy, a different value from the limit::energy that refuses
        // above.
        say(fmt::format("使用{}成功，当前体力{}/{}", app.GameData->items.get(item).name,
                        app.player().energy, app.player().default_max_energy));
        // This runs only after a use that the server agreed to; a full or refused player leaves
        // the caller without a call.
        used();
    };
    PublicApi::fastUse(item, 1, {}, {engine::forever, tell}, false);
}
