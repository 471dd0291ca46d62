/*
 * Drives the bag screen: a menu, one grid page shared by equipment, items and skill books, and a
 * page of heroes, of which setPanelType shows one at a time. openShelf asks the server only if its
 * list is empty, and showShelf builds the cells from the entries. A tap on a cell opens the sell
 * board or the window for experience, and both are given a follow-up that leads to update, which
 * redraws or removes the cell and brings the other items up to date.
 */
#include "game/bag/UIBag.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/bag/EquipValues.hpp"
#include "game/bag/UIBagExp.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/Paging.hpp"
#include "game/pieces/TurnedCard.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/player/StarManager.hpp"
#include "game/scenes/Opening.hpp"

#include <algorithm>

using Kind = BagEntry::Kind;

static constexpr int rows = 2;
static constexpr Size cellStep{222, 260};
static constexpr float largeIcon = 1.3f; // where no numbers stand below it
static constexpr Vec2 largeIconPlace{103, 146};

// One of the lists of goods.
struct UIBag::Shelf
{
    Kind kind;
    const char* button;
    const char* title;
    const char* empty;
    void (*request)(Then<bool>);
};
// The order counts: the guide in the constructor and updateItems both take shelves[1] as the shelf
// of items.
const UIBag::Shelf UIBag::shelves[]{
    {Kind::equip, "Button_eqp", "装备", "当前包裹还没有任何装备", &PublicApi::Send_Bag_Equip},
    {Kind::item, "Button_item", "道具", "当前包裹还没有任何道具", &PublicApi::Send_Bag_Item},
    {Kind::skill, "Button_skill", "技能书", "当前包裹还没有任何技能书",
     &PublicApi::Send_skill_Bag}};

UIBag::UIBag(int guideItem)
    : Screen("BagUI.ExportJson"),
      goods_(get<ScrollView>("ScrollView_item"), takeTemplate<Widget>("Image_item_base"), rows,
             cellStep),
      heroes_(*this),
      board_(get<Widget>("Panel_sell"))
{
    add(make<MoneyBar>()).setPosition(540, 682);
    get<Button>("Button_close").onTap([this] { exitAll(); });
    get<Button>("Button_back").onTap([this] { openMenu(); });
    get<Button>("button_mes").onTap([this] { openHelp(*this, "bag"); });
    get<Button>("sell_where").onTap([this] {
        // The entry stays readable after closing, which only hides the board, so its id can still
        // be used for the way.
        board_.close();
        openWay(*this, doors::navigator, {.target = board_.entry().id});
    });
    addScrollArrows(get<ScrollView>("ScrollView_item"), get<Widget>("item_left"),
                    get<Widget>("item_right"));

    // The handlers keep references to the shelves. These are static and outlive every screen.
    for (const Shelf& shelf : shelves)
        bindEntry(shelf.button, [this, &shelf] { openShelf(shelf); });
    bindEntry("Button_hero", [this] { openHeroes(); });
    bindEntry("Button_rune", [this] { openWay(*this, doors::runes); });
    get<Image>("Button_hero")
        .get<Image>("entry_back")
        .setPicture(loop().pictures.file(
            getHeroIconPath(app.player().getMainCard().getID(), heroIconType::tall)));

    // The page of heroes counts their souls.
    if (app.GameSession->getStarManager().getDebriLists().empty())
        PublicApi::Send_CardStar_List({});
    // A guide item of 0 means there is none. One the player doesn't hold leaves the menu open, as
    // there would be no cell to point at.
    if (guideItem && app.player().itemNum(guideItem) > 0) showShelf(shelves[1], guideItem);
}

void UIBag::exit()
{
    Screen::exit();
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

// --- Pages

// An entry lights up under the finger.
void UIBag::bindEntry(const char* button, std::function<void()> open)
{
    auto& entry = get<Widget>(button);
    Node& light = entry.get("entry_on");
    entry.onPress([&light](Press press, const Touch&) {
        // Any other state of the press, such as its end, puts the light out again.
        light.setVisible(press == Press::began || press == Press::moved);
    });
    entry.onTap(std::move(open));
}

void UIBag::setPanelType(const char* panel, const std::string& title)
{
    // Compared as string_view, because two const char* would be compared by address and not by
    // text.
    for (const char* const page : {"Panel_Bag", "Panel_item", "Panel_hero"})
        get(page).setVisible(page == std::string_view(panel));
    get("Button_back").setVisible(panel != std::string_view("Panel_Bag"));
    get<Label>("title").setText(title);
}

// The cells go with their page, and so does what still waits for an answer.
void UIBag::openMenu()
{
    goods_.build(0, {});
    heroes_.stop();
    setPanelType("Panel_Bag", "背包");
}

// The lists are here since the log-in. An empty one may have been filled by now.
void UIBag::openShelf(const Shelf& shelf)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // The answer's result isn't looked at: after a refusal too the shelf is shown, with its text
    // for an empty list.
    if (BagEntry::list(shelf.kind).empty())
        shelf.request({this, [this, &shelf](bool) { showShelf(shelf); }});
    else
        showShelf(shelf);
}

void UIBag::showShelf(const Shelf& shelf, int guideItem)
{
    auto entries = BagEntry::list(shelf.kind);
    // Counted before the entries are moved into the builder below, after which their number can't
    // be relied on here.
    const int count = static_cast<int>(entries.size());
    goods_.sayWhenEmpty(shelf.empty);
    goods_.build(count, [this, entries = std::move(entries), guideItem](Widget& cell, int index) {
        const BagEntry& entry = entries[static_cast<std::size_t>(index)];
        fillCell(cell, entry);
        // The kind is checked as well, so that an entry of another shelf with the same id isn't
        // taken for the guide's item.
        if (entry.kind == Kind::item && entry.id == guideItem) pointAt(cell);
    });
    setPanelType("Panel_item", shelf.title);
    TOGUIDEBYTOUCH(GuidePhase::arrived);
}

void UIBag::openHeroes()
{
    // Heroes already known are shown at once. Otherwise the cards are asked for first, and the
    // page opens whatever the answer is.
    if (!app.player().getSlaveList().empty())
        showHeroes();
    else
        PublicApi::Send_Bag_Card({this, [this](bool) { showHeroes(); }});
}

void UIBag::showHeroes()
{
    heroes_.show();
    setPanelType("Panel_hero", "英雄");
}

// --- Cells

static void showEquipment(Widget& cell, const BagEntry& entry)
{
    // The entry holds only the sid, so level and values are read from the piece itself. If the
    // player no longer has it, the rest of the cell is left as it is.
    const EquipInfo* const piece = app.player().getEquip(entry.sid);
    if (!piece) return;
    cell.get<Label>("cell_count").setText("Lv." + std::to_string(piece->level));
    const int role_type = piece->getEquipRoleType();
    auto& job = cell.get<Image>("Image_job");
    // The job is shown on weapons alone, and only on those made for a certain role; a role type of
    // 0 hides it.
    job.setVisible(piece->type == Consts::EquipType::Weapon && role_type > 0);
    if (job.visible()) showJob(job, role_type);

    // Joins the values with two spaces between them: a ring with rates of 150 and 200 reads 暴击
    // 1.5%  抗暴 2%.
    std::string values;
    for (const EquipValue& one : equipValues(*piece))
        values += (values.empty() ? "" : "  ") + one.caption + " " + one.text();
    cell.get<Label>("values").setText(values);
    // Measured against the main hero's level, whichever hero may wear the piece later.
    showNeededLevel(cell.get<Label>("needed_level"), *piece, app.player().getMainCard().level);
}

void UIBag::fillCell(Widget& cell, const BagEntry& entry)
{
    const Goods goods = entry.goods();
    showGoods(cell.get<Widget>("Image_y"), goods);
    cell.get<Label>("Label_name").setText(goods.name);
    cell.get<Label>("Label_Detile").setText(goods.description);
    if (entry.kind == Kind::equip) {
        showEquipment(cell, entry);
    } else {
        cell.get("Image_y").setScale(largeIcon);
        cell.get("Image_y").setPosition(largeIconPlace);
        cell.get("Label_name").setPosition(largeIconPlace.x, 40);
    }

    Node& light = cell.get("Image_edg");
    cell.onPress([&light](Press press, const Touch&) {
        light.setVisible(press == Press::began || press == Press::moved);
    });
    // The entry is copied into the handler, which runs long after the caller's reference may be
    // gone. The cell can be held by reference, as the handler belongs to it.
    cell.onTap([this, &cell, entry] { touchCell(cell, entry); });
    cell.get<Widget>("Image_status").onTap([&cell] { turnCard(cell, true); });
    // updateItems finds the cell of an item by this tag.
    cell.setTag(entry.id);
}

void UIBag::touchCell(Widget& cell, const BagEntry& entry)
{
    namespace Type = Consts::FastGoodsTypeDefine;
    // Tied to the cell, so that an answer arriving after the cell is gone doesn't reach update
    // with a dead reference.
    const Then<> changed{&cell, [this, &cell, entry] { update(cell, entry); }};
    // Has to be asked first: on a card that shows its back, a tap only turns it round again,
    // whatever the entry's type.
    if (cell.get("back").visible())
        turnCard(cell, false);
    else if (entry.type == Type::TYPE_LOTTERY)
        PublicApi::setErrorNoticeMessage("请到抽奖模块使用此道具");
    else if (entry.type == Type::TYPE_TOKEN)
        PublicApi::setErrorNoticeMessage("请到相应模块中使用此道具");
    else if (entry.type == Type::TYPE_POTION)
        openOver(*this, make<UIBagExp>(entry.id, changed));
    else
        board_.open(entry, changed);
}

// After some of it, or all, was sold or used.
void UIBag::update(Widget& cell, const BagEntry& entry)
{
    // The entry is the copy made when the cell was filled, so what is left has to be asked again
    // here. The cell isn't touched once it is removed.
    if (entry.left() > 0)
        showGoods(cell.get<Widget>("Image_y"), entry.goods());
    else
        goods_.remove(cell);
    // Only items need the wider look, since using one can bring others. Equipment and skill books
    // change in their own cell alone.
    if (entry.kind == Kind::item) updateItems();
}

// What was in a box may lie in the bag already, or be new there.
void UIBag::updateItems()
{
    const auto entries = BagEntry::list(Kind::item);
    // Items that have a cell are redrawn in place. The first one without a cell has the whole
    // shelf built again, which covers the rest too, so the search ends there. With cells for 5
    // items and a sixth from a box, the sixth triggers it.
    for (const BagEntry& entry : entries) {
        Widget* shown = nullptr;
        for (int i = 0; i < goods_.count() && !shown; ++i)
            if (goods_.cell(i).tag() == entry.id) shown = &goods_.cell(i);
        if (!shown) return showShelf(shelves[1]);
        showGoods(shown->get<Widget>("Image_y"), entry.goods());
    }
}

void UIBag::pointAt(const Widget& cell)
{
    auto& view = get<ScrollView>("ScrollView_item");
    // The view is scrolled first, because a cell far along the list may lie out of sight when the
    // guide turns to its icon.
    view.setOffset(view.offsetToShow(cell));
    TOQUESTGUIDE(cell.get("Image_y"), *this);
}
