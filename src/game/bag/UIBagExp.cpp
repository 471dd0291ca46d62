/*
 * Feeds pieces of one experience item to a chosen hero and shows the result beforehand. The
 * constructor fills and sorts the list of card types, then updateSlave draws a page of it. Drawing
 * ends in select, and select ends in calExpAndLevel, which writes the preview over the chosen
 * cell. A hero is found from page_index_ and selected_ together, so both must point inside the
 * list. After each accepted use the same path runs again with the new numbers.
 */
#include "game/bag/UIBagExp.hpp"

#include "engine/Button.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <tuple>

static constexpr int cellsOnPage = 12;
static constexpr int leastPercent = 12; // less of a bar can't be seen

UIBagExp::UIBagExp(int item, Then<> used)
    : Screen("UIBagExp.ExportJson"),
      item_id_(item),
      effect_value_(app.GameData->items.get(item).use_setting.at(0).effect_value),
      used_(std::move(used)),
      exp_num_(get<Widget>("exp_num"))
{
    get<Label>("label_title").setText(app.GameData->items.get(item).name);
    get<Button>("Button_item_close").onTap([this] { exitAll(); });
    get<Button>("Button_item_back").onTap([this] { exit(); });
    get<Button>("button_left").onTap([this] { turnPage(-1); });
    get<Button>("button_right").onTap([this] { turnPage(1); });
    get<Button>("button_sort").onTap([this] { changeOrder(); });
    get<Button>("button_use").onTap([this] { use(); });
    exp_num_.onChange([this](int) { calExpAndLevel(); });
    // The list must be filled before it is sorted, and both must be done before updateSlave, whose
    // preview needs a hero in the first cell.
    initSlave();
    sortSlave();
    updateSlave();
}

Widget& UIBagExp::cell(int place) const
{
    return get<Widget>(fmt::format("hero_bg_{}", place));
}

// Page 1 and place 3 give index 15. Places behind the end of the list give null, which showCell
// uses to hide the cell.
const CardInfo* UIBagExp::heroAt(int place) const
{
    const auto index = static_cast<std::size_t>(page_index_ * cellsOnPage + place);
    return index < slave_list_.size() ? app.player().cardOf(slave_list_[index]) : nullptr;
}

// Taps are bound to places and not to heroes, so neither sorting nor turning the page has to bind
// them again.
void UIBagExp::initSlave()
{
    slave_list_ = {app.player().getMainCard().card_type};
    for (const auto& [card_type, hero] : app.player().getSlaveList())
        if (hero.card_type) slave_list_.push_back(card_type);
    for (int place = 0; place < cellsOnPage; ++place)
        cell(place).onTap([this, place] { select(place); });
}

// Levels and stars are negated to bring the highest first: by level, a hero of level 30 with 2
// stars precedes one of level 28 with 5. The card type settles ties, so equal heroes keep a fixed
// order.
void UIBagExp::sortSlave()
{
    const auto rank = [this](int card_type) {
        const CardInfo& hero = *app.player().cardOf(card_type);
        return states_ == Order::level ? std::tuple(-hero.level, -hero.star, card_type)
                                       : std::tuple(-hero.star, -hero.level, card_type);
    };
    // The main hero stays in front in either order, as sorting starts behind it.
    std::ranges::sort(slave_list_.begin() + 1, slave_list_.end(), {}, rank);
    get<Button>("button_sort").setTitle(states_ == Order::level ? "按等级" : "按星级");
}

void UIBagExp::changeOrder()
{
    states_ = states_ == Order::level ? Order::star : Order::level;
    sortSlave();
    updateSlave();
}

// The range isn't checked here. It holds because updateSlave hides the arrow that would lead
// beyond either end.
void UIBagExp::turnPage(int way)
{
    page_index_ += way;
    updateSlave();
}

void UIBagExp::updateSlave(int selected)
{
    const int held = app.player().itemNum(item_id_);
    get<Label>("label_tatol_num").setText(std::to_string(held));
    showGoods(get<Widget>("item_icon"), Goods::item(item_id_));
    // The range has to fit what is left before select calculates the preview from the chosen
    // number.
    exp_num_.setRange(1, held);
    for (int place = 0; place < cellsOnPage; ++place) showCell(place);
    // The index of the first hero on the next page: with 12 heroes the right arrow is hidden on
    // page 0, with 13 it shows.
    const auto next = static_cast<std::size_t>((page_index_ + 1) * cellsOnPage);
    get("button_left").setVisible(page_index_ > 0);
    get("button_right").setVisible(next < slave_list_.size());
    // This comes last because showCell has just cleared the mark and the preview in each cell.
    select(selected);
}

// With 600 needed, 150 gives 25, while 6 gives 1 and is raised to 12. The last level has a full
// bar, and so has a level without a positive need, which also avoids dividing by zero.
static int percentOf(const CardInfo& hero, int level, int exp)
{
    const int whole = app.GameSession->getCurrentLevelMaxExp(hero.getID(), level);
    if (level >= Consts::MaxLevel || whole <= 0) return 100;
    return std::clamp(100 * exp / whole, leastPercent, 100);
}

// As the hero is now.
void UIBagExp::showCell(int place)
{
    const CardInfo* const hero = heroAt(place);
    Widget& cell = this->cell(place);
    cell.setVisible(hero);
    if (!hero) return;
    showHero(cell.get<Widget>("hero"), hero->getID(), hero->level);
    cell.get("Image_select").setVisible(false);
    cell.get("exp_pb_0").setVisible(false);
    auto& bar = cell.get<ProgressBar>("exp_pb");
    bar.setVisible(true);
    bar.setPercent(static_cast<float>(percentOf(*hero, hero->level, hero->exp)));
}

// The cell chosen before is drawn anew first, since the preview has overwritten its level and
// bars.
void UIBagExp::select(int place)
{
    showCell(selected_);
    selected_ = place;
    cell(place).get("Image_select").setVisible(true);
    calExpAndLevel();
}

// The server stops at the last level, and for mercenaries at that of the main hero.
void UIBagExp::calExpAndLevel()
{
    const CardInfo& hero = this->hero();
    const int last = hero.isMain() ? Consts::MaxLevel : app.player().getMainCard().level;
    const auto grown = [&](int pieces) {
        return app.player().addCardLevelForExp(hero.getID(), hero.exp + pieces * effect_value_,
                                               hero.level);
    };
    const auto growth = grown(exp_num_.number());
    const int level = hero.level + growth.levels;
    // Never below the present level: a mercenary of level 40 beside a main hero of level 35 still
    // shows 40.
    const int shown = std::max(std::min(level, last), hero.level);

    Widget& cell = this->cell(selected_);
    cell.get<Label>("hero_level").setText(std::to_string(shown));
    // Once a level is gained, the old bar would belong to another level than the preview, so it
    // goes.
    cell.get("exp_pb").setVisible(shown == hero.level);
    auto& preview = cell.get<ProgressBar>("exp_pb_0");
    preview.setVisible(true);
    preview.setPercent(level > last ? 100.f
                                    : static_cast<float>(percentOf(hero, level, growth.exp)));

    // The last piece may reach beyond the end, but it must be worth something.
    const bool wasted =
        hero.level >= Consts::MaxLevel ||
        (hero.isMain() ? hero.level + grown(exp_num_.number() - 1).levels >= last : level > last);
    // The main hero may overshoot with the last piece: three are refused if two already reach the
    // end. A mercenary may fill up the main hero's level but not pass it.
    PublicApi::setButtonState(get<Button>("button_use"), !wasted);
}

// The number is copied into the callback, as the chooser may have changed by the time the answer
// comes.
void UIBagExp::use()
{
    const int num = exp_num_.number();
    const auto fed = [this, num](bool yes) {
        if (!yes) return;
        PublicApi::setErrorNoticeMessage(fmt::format("获得{}经验值", num * effect_value_),
                                         "#WHEAT");
        used_();
        // With nothing left, the range from 1 to the number held would be empty, so the screen
        // closes instead.
        if (app.player().itemNum(item_id_) == 0) return exit();
        exp_num_.set(1);
        // The list isn't sorted again here, so the selected place still holds the hero that was
        // fed.
        updateSlave(selected_);
    };
    PublicApi::useExperience(item_id_, num, hero().card_type, {this, fed});
}
