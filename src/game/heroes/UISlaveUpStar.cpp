/*
 * Runs the star screen of one hero in one of two modes, chosen by updateUpStarAtt. For an own hero
 * the player fills slots with souls and pays for the next star; for a missing one only activation
 * with diamonds is offered, and the opener carries it out. Each change to the slots goes into
 * souls_, and showSlots then redraws places, picker and prices from it. An upgrade passes the
 * checks, closes a lock in the star manager and is sent; judge opens the lock and reads the
 * outcome.
 */
#include "game/heroes/UISlaveUpStar.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/heroes/UISlaveStarCongratulations.hpp"
#include "game/heroes/UISlaveUpExp.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCard.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <set>

// The places that the layout has, counted from 1 in its names. How many of them are open is told
// by souls_.slots().
static constexpr int slotPlaces = 8;

static StarManager& stars()
{
    return app.GameSession->getStarManager();
}
static void refuse(const char* why)
{
    PublicApi::setErrorNoticeMessage(why);
}

UISlaveUpStar::UISlaveUpStar(int card_type, Handlers handlers)
    : Screen("UISlaveUpStar.ExportJson"),
      card_type_(card_type),
      handlers_(std::move(handlers)),
      picker_(*this, [this](const PlacedSouls::Soul& soul) { choose(soul); })
{
    add(make<MoneyBar>()).setPosition(540, 682);
    get<Button>("back").onTap([this] { exit(); });
    get<Button>("close_all").onTap([this] { exitAll(); });
    get<Button>("informations").onTap([this] { openHelp(*this, "stars"); });
    get<Button>("button_upexp").onTap([this] { drinkPotions(); });
    get<Button>("slave_debri_close").onTap([this] { showPicker(false); });
    get<Button>("btn_slave_debri_add").onTap([this] {
        souls_.akeyFill();
        showSlots();
    });
    get<Button>("upstar_coin").onTap([this] { sendCardStarUpgrade(StarManager::Coin); });
    for (int i = 0; i < slotPlaces; ++i) bindSlot(i);
    updateUpStarAtt();
}

// --- The hero

void UISlaveUpStar::updateUpStarAtt()
{
    if (const CardInfo* const own = app.player().cardOf(card_type_))
        showOwn(*own);
    else
        showMissing(app.player().getNilCard(card_type_));
    // The picker is hidden before the slots are drawn, because showSlots refreshes the picker as
    // long as it is visible.
    showPicker(false);
    showSlots();
}

void UISlaveUpStar::showOwn(const CardInfo& hero)
{
    // Starts with empty slots for the hero's present star, dropping whatever was placed before. No
    // slots at all means that there is no further star to buy, so the buttons go off and the
    // prices are hidden.
    souls_ = PlacedSouls(hero.star);
    const bool canRise = souls_.slots() > 0;
    showProgress(hero);
    for (const char* const name : {"btn_slave_debri_add", "upstar_coin", "upstar_cash"})
        PublicApi::setButtonState(get<Button>(name), canRise);
    if (!canRise)
        for (const char* const name : {"upstar_coin", "upstar_cash"})
            PublicApi::hidePrice(get<Button>(name));
    // Bound here and not in the constructor, because the same button means activation for a hero
    // that is still missing.
    get<Button>("upstar_cash").onTap([this] { sendCardStarUpgrade(StarManager::Cash); });
    get("Image_get_fragment").setVisible(!hero.isMain());
    if (!hero.isMain()) leadToSouls(hero.define.decompose_setting->item_id);
}

// Kept apart from showOwn so that drinking potions can redraw level and attributes without
// emptying the slots.
void UISlaveUpStar::showProgress(const CardInfo& hero)
{
    auto& page = get<Widget>("Image_411");
    showHeroCard(page, hero);
    showAttributes(page, ownAndWornAttributes(hero), nextStarAttributes(hero));
    PublicApi::setButtonState(get<Button>("button_upexp"), hero.level < Consts::MaxLevel);
}

void UISlaveUpStar::showMissing(const MissingHero& hero)
{
    auto& page = get<Widget>("Image_411");
    showHeroCard(page, hero);
    showUnknownAttributes(page);
    for (const char* const button : {"button_upexp", "btn_slave_debri_add", "upstar_coin"})
        get(button).setVisible(false);
    auto& call = get<Button>("upstar_cash");
    call.get<Label>("price_caption").setText("快速激活");
    call.onTap([this] { activate(); });
    leadToSouls(hero.soul_item);
}

void UISlaveUpStar::leadToSouls(int item)
{
    get<Button>("Image_get_fragment").onTap([this, item] {
        openWay(*this, doors::navigator, {.page = {}, .target = item});
    });
}

void UISlaveUpStar::drinkPotions()
{
    openOver(*this,
             make<UISlaveUpExp>(card_type_, Then<>{this,
                                                   [this] {
                                                       showProgress(
                                                           *app.player().cardOf(card_type_));
                                                       handlers_.changed();
                                                   }}),
             {.hidesOpener = false});
}

// --- The souls

void UISlaveUpStar::bindSlot(int slot)
{
    auto& place = get<Widget>(fmt::format("slave_debri_add_{}", slot + 1));
    auto& add = place.get<Button>("Button_584");
    Node& light = place.get("Image_selected");
    // The light is on only from the start of a press; whatever phase follows puts it out.
    add.onPress([&light](Press press, const Touch&) { light.setVisible(press == Press::began); });
    add.onTap([this] { showPicker(true); });
    place.get<Button>("slave_debri_del").onTap([this, slot] {
        souls_.takeOut(slot);
        showSlots();
    });
}

// The picker takes the place of the hero's page.
void UISlaveUpStar::showPicker(bool shown)
{
    get("slave_debri_add_list").setVisible(shown);
    get("Image_411").setVisible(!shown);
    if (shown) picker_.show(souls_.left());
}

void UISlaveUpStar::choose(const PlacedSouls::Soul& soul)
{
    // With no slot free a further choice is silently ignored. One soul item can fill only one
    // slot, and a second try is refused with a notice.
    if (souls_.full()) return;
    if (souls_.holds(soul.item.item_id)) return refuse("此魂魄已添加过，不可重复添加");
    souls_.place(soul);
    showSlots();
}

// With what they make of the price.
void UISlaveUpStar::showSlots()
{
    for (int i = 0; i < slotPlaces; ++i) {
        auto& place = get<Widget>(fmt::format("slave_debri_add_{}", i + 1));
        const bool open = i < souls_.slots();
        // The slot is looked into only if it is open. With 3 open slots, places 1 to 3 are asked
        // for their soul, and 4 to 8 show the lock.
        const bool filled = open && souls_.at(i);
        place.get("Button_584").setVisible(open);
        place.get("Image_locked").setVisible(!open);
        place.get("soul").setVisible(filled);
        place.get("slave_debri_del").setVisible(filled);
        if (filled) showSoul(place.get<Widget>("soul"), *souls_.at(i), souls_.soul_capcity());
    }
    // What can still be picked depends on what has been placed, so an open picker has to follow
    // each change.
    if (get("slave_debri_add_list").visible()) picker_.show(souls_.left());
    const auto write = [this](const char* button, int price) {
        get(button).get<Label>("price").setText(getnumformat(price));
    };
    write("upstar_coin", souls_.coinNum());
    write("upstar_cash", app.player().cardOf(card_type_) ? souls_.cashNum() : activationPrice());
}

// --- The next star

const char* UISlaveUpStar::whyNot(StarManager::PayType pay) const
{
    if (pay == StarManager::Cash)
        return app.player().cash < souls_.cashNum() ? "钻石不足" : nullptr;
    if (app.player().coin < souls_.coinNum()) return "金币不足";
    if (!souls_.full()) return "有魂魄槽尚未填充";
    const bool partly = std::ranges::any_of(
        souls_.items(), [this](const ItemInfo& soul) { return soul.num < souls_.soul_capcity(); });
    return partly ? "有魂魄槽尚未补足" : nullptr;
}

// Works only for a hero that the player has, since the card's present star is sent along. The lock
// is closed after the last check, so a refusal here never leaves it closed, and a second tap
// before the answer sends nothing.
void UISlaveUpStar::sendCardStarUpgrade(StarManager::PayType pay)
{
    if (!gates::stars.passes()) return;
    if (!stars().getCanUpStar()) {
        fmt::print("点击太快了\n");
        return;
    }
    if (const char* const why = whyNot(pay)) return refuse(why);
    stars().setCanUpStar(false);
    const int cost = pay == StarManager::Coin ? souls_.coinNum() : souls_.cashNum();
    PublicApi::Send_CardStar_Upgrade({pay, card_type_, app.player().cardOf(card_type_)->star, cost,
                                      souls_.probability(), souls_.items()},
                                     {this, [this](bool) { judge(); }});
}

// What was refused can be sent again. All else has used the souls up.
void UISlaveUpStar::judge()
{
    stars().setCanUpStar(true);
    // A result that isn't there counts as no. In that case the souls stay in their slots for
    // another try.
    if (!stars().dataComparison.value_or(false)) return;
    handlers_.changed();
    // Runs before the outcome is looked at, because a failed upgrade has used up the souls too,
    // and both the opener and the slots must show that.
    updateUpStarAtt();
    if (!stars().resultUpgradeStar.value_or(false))
        return refuse("升星失败！高星级的魂魄能提升升星成功率！");
    openOver(*this, make<UISlaveStarCongratulations>(*app.player().cardOf(card_type_),
                                                     UISlaveStarCongratulations::Feat::risen,
                                                     Then<>{this, [this] { exit(); }}));
}

// --- Heroes who aren't the player's yet

// Diamonds stand for the souls that are missing.
int UISlaveUpStar::activationPrice() const
{
    const MissingHero hero = app.player().getNilCard(card_type_);
    const define::Item& soul = app.GameData->items.get(hero.soul_item);
    // Never below 0, or surplus souls would lower the price.
    const int missing = std::max(hero.soul_total - hero.soul_num, 0);
    // With 30 souls missing at 5 diamonds each and a coin cost of 5005, this is 150 + 500.5,
    // rounded up to 651. Dividing by 10. and not by 10 keeps the half that integer division would
    // drop.
    return static_cast<int>(
        std::ceil(soul.buy_cash * missing + soul.compose_setting->cost_num / 10.));
}

void UISlaveUpStar::activate()
{
    static const std::set<int> onTheirWay{1003, 1006, 1007, 1015, 1017, 1020, 1021,
                                          1022, 1024, 1026, 1028, 1032, 1033};
    if (onTheirWay.contains(card_type_)) return refuse("该英雄正在赶来银河系，现在无法激活");
    const MissingHero hero = app.player().getNilCard(card_type_);
    // Sends the souls that are there, but no more than are needed: 50 of 80 sends 50, and 90 of 80
    // sends 80. The price covers the rest.
    handlers_.activate({hero.soul_item, StarManager::Cash, std::min(hero.soul_num, hero.soul_total),
                        activationPrice()},
                       {this, [this] { exit(); }});
}
