/*
 * Lists the main hero and all others, and is where a new hero is called. Opening the screen first
 * asks the server for stars and souls; then parseCardInfo fixes the order in slaveList_ and builds
 * one row for each entry. Later changes only refill the same rows through updateSlaveList, so a
 * row's index and its entry in slaveList_ must keep belonging together. Activations, whether from
 * a row's button or from the star screen, go through sendCardStarSoulCompose, which checks the
 * purse, sends the request and ends in the congratulations.
 */
#include "game/heroes/UISlaveStar.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/heroes/UISlaveStarCongratulations.hpp"
#include "game/heroes/UISlaveUpStar.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Bars.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCard.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Paging.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"

#include <algorithm>

static constexpr const char* feature = "main_star_icon";
static constexpr int lines = 2;
static constexpr Size heroStep{222, 260};
static constexpr Color affordable{255, 233, 69};
static constexpr Color tooDear{255, 0, 0};

void openSlaveStar(Screen& opener, const Errand& errand)
{
    openOver(
        opener, make<UISlaveStar>(errand.target),
        [](Then<bool> then) { PublicApi::Send_CardStar_List(std::move(then)); },
        &UISlaveStar::parseCardInfo);
}

// guide_slave_id_ is kept only while the guide for this feature is on. 0 means that there is no
// hero to point at.
UISlaveStar::UISlaveStar(int guideHero)
    : Screen("UISlaveStar.ExportJson"),
      rows_(get<ScrollView>("ScrollView_11"), takeTemplate<Widget>("slave_tx"), lines, heroStep),
      guide_slave_id_(getStatesByName(feature) ? guideHero : 0)
{
    add(make<MoneyBar>()).setPosition(540, 682);
    get<Button>("close").onTap([this] { exit(); });
    get<Button>("informations").onTap([this] { openHelp(*this, "stars"); });
    addScrollArrows(get<ScrollView>("ScrollView_11"), get<Widget>("star_left"),
                    get<Widget>("star_right"));
}

// --- What there is

// Heroes that could join now come first.
void UISlaveStar::parseCardInfo()
{
    auto missing = app.player().getNilCardListSort();
    // The partition keeps the sorted order within both groups and returns the second one. With A
    // and C far away and B and D ready, the order A B C D becomes B D A C, and others covers A C.
    // It is a view into missing, so missing must stay alive and unchanged until both parts are
    // listed.
    const auto others = std::ranges::stable_partition(missing, &MissingHero::canJoin);
    slaveList_.clear();
    const auto list = [this](const MissingHero& hero) {
        slaveList_.push_back(hero.row->card_type);
    };
    std::for_each(missing.begin(), others.begin(), list);
    for (const CardInfo* const own : app.player().getSlaveListSort())
        slaveList_.push_back(own->card_type);
    std::ranges::for_each(others, list);

    updataHero();
    // The builder finds its hero by index in slaveList_, so the list has to be complete before the
    // rows are built.
    rows_.build(static_cast<int>(slaveList_.size()), [this](Widget& row, int index) {
        updateSlave(row, slaveList_[static_cast<std::size_t>(index)]);
    });
    toGuide(feature, 1, {.Layer = this});
}

void UISlaveStar::updataHero()
{
    const CardInfo& hero = app.player().getMainCard();
    auto& card = get<Widget>("hero_msg");
    showHeroCard(card, hero);
    card.get<Button>("msg").onTap([this, type = hero.card_type] {
        openWay(*this, doors::hero, {.page = {}, .target = type});
    });
    bindFrame(card, hero.card_type);
    if (guide_slave_id_ == hero.card_type) addGuidePanel(card);
}

// In their old order: a hero that has risen stays under the player's finger.
void UISlaveStar::updateSlaveList()
{
    updataHero();
    for (int i = 0; i < rows_.count(); ++i)
        updateSlave(rows_.cell(i), slaveList_[static_cast<std::size_t>(i)]);
}

// Asks the records anew at each refresh, so a row that showed a missing hero turns into an own one
// once that hero has joined, without the list being rebuilt.
void UISlaveStar::updateSlave(Widget& row, int card_type)
{
    if (const CardInfo* const own = app.player().getSlaveCard(card_type))
        showOwn(row, *own);
    else
        showMissing(row, app.player().getNilCard(card_type));
    row.setTag(card_type);
    bindFrame(row, card_type);
    if (guide_slave_id_ == card_type) addGuidePanel(row);
}

void UISlaveStar::showOwn(Widget& row, const CardInfo& hero)
{
    showHero(row.get<Widget>("hero"), hero.getID(), hero.level);
    ExperienceBar(row.get<Widget>("bar_back")).show(hero.getID(), hero.level, hero.exp);
    row.get<Label>("slave_name").setText(hero.define.card_name);
    // The same row may have offered activation before the hero joined, so the button has to be
    // hidden here.
    row.get("man_jiesuo").setVisible(false);
    bindDetails(row, hero.card_type);
}

void UISlaveStar::showMissing(Widget& row, const MissingHero& hero)
{
    showHero(row.get<Widget>("hero"), hero.id(), 0);
    row.get<Widget>("hero_icon").setLook(Look::grey);
    showBar(row.get<Widget>("bar_back"), hero.progressText(), hero.progress());
    // A hero that can join shows the button with its price and no name. Any other shows its name
    // and no button.
    row.get<Label>("slave_name").setText(hero.canJoin() ? "" : hero.row->card_name);

    const define::Item& soul = app.GameData->items.get(hero.soul_item);
    const int price = soul.compose_setting->cost_num;
    auto& activate = row.get<Button>("man_jiesuo");
    activate.setVisible(hero.canJoin());
    activate.get<Label>("coin_num").setText(getnumformat(price));
    // Having exactly the price is enough: with 5000 coins and a price of 5000 the number stays in
    // the affordable colour. The check before sending uses the same comparison.
    activate.get<Label>("coin_num").setColor(app.player().coin < price ? tooDear : affordable);
    releaseGuide(activate);
    // The handler keeps its own copy of hero, because the reference passed in need only live as
    // long as this call, and the tap comes later.
    activate.onTap([this, hero, price] {
        sendCardStarSoulCompose({hero.soul_item, StarManager::Coin, hero.soul_total, price}, {});
    });
    // There is nothing to tell yet of somebody who is far away.
    row.get<Widget>("att").setBright(hero.canJoin());
    if (hero.canJoin())
        bindDetails(row, hero.id());
    else
        row.get<Widget>("att").onTap([this, &row] {
            // Worked out at the tap and not when the row is filled, since the list may have been
            // scrolled in between.
            const Rect place = placeOn(*this, row);
            toGuide(feature, 2, {.Layer = this, .pos = Vec2{place.x, place.y}});
        });
}

void UISlaveStar::bindDetails(Widget& row, int hero)
{
    row.get<Widget>("att").onTap(
        [this, hero] { openWay(*this, doors::hero, {.page = {}, .target = hero}); });
}

// A touch takes the pointer away that a quest may have put there.
void UISlaveStar::releaseGuide(Widget& target)
{
    target.onPress([this](Press press, const Touch&) {
        if (press == Press::began) QuestGuideDo(*this);
    });
}

void UISlaveStar::bindFrame(Widget& frame, int card_type)
{
    releaseGuide(frame);
    frame.onTap([this, card_type] { loadSlaveUpStar(card_type); });
}

// Points at the quest's hero once. The id is cleared first, so later refreshes of the same row
// don't bring the pointer back.
void UISlaveStar::addGuidePanel(const Widget& target)
{
    guide_slave_id_ = 0;
    // The main hero's card is not one of the rows, so only other targets are scrolled to. This
    // happens before the pointer is set, so that its target is already in view.
    if (&target != &get("hero_msg")) {
        auto& view = get<ScrollView>("ScrollView_11");
        view.setOffset(view.offsetToShow(target));
    }
    TOQUESTGUIDE(target, *this);
}

// --- What the player does

void UISlaveStar::loadSlaveUpStar(int card_type)
{
    // The star screen doesn't send activations itself. It hands them back here, so that both
    // routes share the same checks, request and welcome.
    const auto activate = [this](const Activation& what, Then<> joined) {
        sendCardStarSoulCompose(what, std::move(joined));
    };
    auto& screen = openOver(
        *this, make<UISlaveUpStar>(card_type,
                                   UISlaveUpStar::Handlers{.changed = [this] { updateSlaveList(); },
                                                           .activate = activate}));
    // Souls can be placed only for those who are here.
    if (app.player().cardOf(card_type)) toGuide(feature, 3, {.Layer = &screen});
}

// Checks the purse that what.pay names and refuses with a notice if it holds too little, so no
// request is sent. Otherwise the rest waits for the server's answer, and a refusal leaves
// everything as it was.
void UISlaveStar::sendCardStarSoulCompose(const Activation& what, Then<> joined)
{
    if (what.pay == StarManager::Coin && app.player().coin < what.spend)
        return PublicApi::setErrorNoticeMessage("金币不足");
    if (what.pay == StarManager::Cash && app.player().cash < what.spend)
        return PublicApi::setErrorNoticeMessage("钻石不足");
    const auto answered = [this, joined](bool agreed) {
        if (!agreed) return;
        // The star screen closes itself in joined(), so this must run before welcome. The
        // congratulations then open over this list and not over a screen that is going away.
        joined();
        // The activation names a soul item and not a hero, so the card type of the one who joined
        // is taken from the star manager.
        welcome(app.GameSession->getStarManager().soulComposeCard_Type);
    };
    PublicApi::Send_CardStar_SoulCompose(what.item_id, what.pay, what.total, what.spend,
                                         {this, answered});
}

// From the feast the player goes back to the city, where somebody may wait for the news.
void UISlaveStar::welcome(int card_type)
{
    // The card is dereferenced, so the new hero must already be in the player's records when this
    // is called.
    openOver(*this, make<UISlaveStarCongratulations>(*app.player().getSlaveCard(card_type),
                                                     UISlaveStarCongratulations::Feat::joined,
                                                     Then<>{this, [this] { exit(); }}));
}
