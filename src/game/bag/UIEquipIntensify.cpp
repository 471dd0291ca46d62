/*
 * Shows one hero's equipment at a time and changes it. Which hero and which piece are shown is
 * kept in the session's card bag, reached through lastCard and lastPiece, so it outlasts the
 * screen. Turning a page or moving the focus writes there, and initEqpOfBody or showFocus then
 * draws from it. Changes on the server end in initEqpOfBody too, so an answer draws whichever hero
 * is current by then.
 */
#include "game/bag/UIEquipIntensify.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/bag/UIEquipWear.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/Portraits.hpp"
#include "game/scenes/Opening.hpp"

#include <algorithm>
#include <tuple>

// Where the screen was left.
static int& lastCard()
{
    // This is a reference into the session, so assigning to the result stores the choice. A card
    // that the player doesn't have is replaced by the main hero's.
    int& card_type = app.GameSession->getcardBag().lastcardType;
    if (!app.player().cardOf(card_type)) card_type = app.player().getMainCard().card_type;
    return card_type;
}
// Counts from 1 in the order of getWornByType. It may be out of range for another hero until
// showFocus corrects it.
static int& lastPiece()
{
    return app.GameSession->getcardBag().lastequpIndex;
}

// Only the fixed parts are set up here. The pages and the hero's equipment come with enter.
UIEquipIntensify::UIEquipIntensify()
    : Screen("EquipUI.ExportJson"),
      pageview_(get<PageView>("PageView_170")),
      Panel_hero_base_(takeTemplate<Widget>("Panel_hero_base")),
      slots_(*this, {.piece = [this](const std::string& sid) { focus(sid); },
                     .takeOff = [this](const std::string& sid) { takeOff(sid); },
                     .add = [this](int type) { addPiece(type); }}),
      strengthening_(*this, [this] { initEqpOfBody(); })
{
    add(make<MoneyBar>()).setPosition(540, 682);
    get<Button>("Button_close").onTap([this] { exitAll(); });
    get<Button>("informations").onTap([this] { openHelp(*this, "equipment"); });
    get<Button>("Button_HL").onTap([this] { turnPage(-1); });
    get<Button>("Button_HR").onTap([this] { turnPage(1); });
    get<Button>("Button_EL").onTap([this] { moveFocus(-1); });
    get<Button>("Button_ER").onTap([this] { moveFocus(1); });
    pageview_.onTurn([this] { showPage(); });
}

// Asks for the hero's equipment first and for the bag after that. If the first fails, the bag
// isn't asked for and the caller gets false.
void UIEquipIntensify::request(Then<bool> then)
{
    const auto fetchBag = [then](bool yes) {
        if (yes)
            PublicApi::Send_Bag_Equip(then);
        else
            then(false);
    };
    PublicApi::Send_Quest_eqpDetile(lastCard(), {engine::forever, fetchBag});
}

// The pages must exist before initEqpOfBody, which reads the current page and the page count for
// the arrows.
void UIEquipIntensify::enter()
{
    addCard();
    initEqpOfBody();
    toGuide("main_equip_icon", 1, {.Layer = this});
}

void UIEquipIntensify::exit()
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    Screen::exit();
}

// --- Heroes

// The main hero comes first, then those who fight beside it, then the best.
void UIEquipIntensify::addCard()
{
    const auto places = app.GameSession->getFormationData().getNormalFormation().slave_type;
    // Heroes in the formation rank by their place and the others share rank 5, so one with 1 star
    // at place 2 comes before one with 5 stars who isn't placed. Among the others stars count
    // first, then level, then card type.
    const auto rank = [&places](const CardInfo* hero) {
        constexpr int behindAll = 5;
        const auto place = places.find(hero->card_type);
        return std::tuple(place == places.end() ? behindAll : place->second, -hero->star,
                          -hero->level, hero->card_type);
    };
    auto heroes = app.player().getSlaveListSort();
    std::ranges::sort(heroes, {}, rank);
    addPage(app.player().getMainCard());
    for (const CardInfo* const hero : heroes) addPage(*hero);
    // If this reports a turned page, showPage does nothing, because the card found there is
    // already the last one.
    pageview_.setPage(static_cast<int>(std::ranges::find(cards_, lastCard()) - cards_.begin()));
}

// The page and its card type are added together, since showPage uses the page number as an index
// into cards_.
void UIEquipIntensify::addPage(const CardInfo& hero)
{
    auto& page = pageview_.add(copy(*Panel_hero_base_));
    showHero(page.get<Widget>("hero"), hero.getID(), hero.level);
    cards_.push_back(hero.card_type);
}

// A step beyond either end is ignored, such as from page 0 to -1.
void UIEquipIntensify::turnPage(int way)
{
    const int page = pageview_.currentPage() + way;
    if (page >= 0 && page < pageview_.count()) pageview_.scrollToPage(page);
}

// The hero is drawn at once with what is known, and again when the server has answered, whatever
// the answer is.
void UIEquipIntensify::showPage()
{
    const int card_type = cards_.at(static_cast<std::size_t>(pageview_.currentPage()));
    if (card_type == lastCard()) return;
    lastCard() = card_type;
    initEqpOfBody();
    PublicApi::Send_Quest_eqpDetile(card_type, {this, [this](bool) { initEqpOfBody(); }});
}

// The pointer can be followed because lastCard falls back to a card that the player has.
const CardInfo& UIEquipIntensify::hero() const
{
    return *app.player().cardOf(lastCard());
}

// The whole screen, as the hero is now.
void UIEquipIntensify::initEqpOfBody()
{
    const CardInfo& hero = this->hero();
    const int page = pageview_.currentPage();
    get<Button>("Button_HL").setVisible(page > 0);
    get<Button>("Button_HR").setVisible(page + 1 < pageview_.count());
    get<Image>("Image_half_hero")
        .setPicture(loop().pictures.file(getHeroIconPath(hero.getID(), heroIconType::half)));
    get<Label>("Label_hero_name")
        .setText(hero.isMain() ? app.player().nickname : hero.define.card_name);
    const bool magic = hero.define.role_type == Consts::Occupation::Magic;
    showAttributes(get<Widget>("attributes"), ownAttributes(hero), wornAttributes(hero),
                   magic ? AttackBonus::grouped : AttackBonus::plain);
    showFocus();
}

// --- What it wears

void UIEquipIntensify::showFocus()
{
    const auto worn = hero().getWornByType();
    const int count = static_cast<int>(worn.size());
    // Leaving one hero at piece 4 and turning to another who wears 3 starts again at piece 1. With
    // nothing worn the number is 1 as well, piece is null and both arrows are hidden.
    if (lastPiece() < 1 || lastPiece() > count) lastPiece() = 1;
    // Points into the local list, so it is good only until this method returns.
    const EquipInfo* const piece =
        worn.empty() ? nullptr : &worn[static_cast<std::size_t>(lastPiece() - 1)];
    slots_.show(hero(), piece ? piece->sid : "");
    strengthening_.show(hero(), piece);
    get("Button_EL").setVisible(lastPiece() > 1);
    get("Button_ER").setVisible(lastPiece() < count);
}

// The arrows are hidden at the ends, and showFocus would turn a number out of range into 1.
void UIEquipIntensify::moveFocus(int way)
{
    lastPiece() += way;
    showFocus();
}

// The position found is raised by one to count from 1. A piece that is no longer worn gives one
// more than the count, which showFocus resets to 1.
void UIEquipIntensify::focus(const std::string& sid)
{
    const auto worn = hero().getWornByType();
    lastPiece() =
        static_cast<int>(std::ranges::find(worn, sid, &EquipInfo::sid) - worn.begin()) + 1;
    showFocus();
}

void UIEquipIntensify::takeOff(const std::string& sid)
{
    PublicApi::takeOffEquip(lastCard(), sid, {this, [this](bool) { initEqpOfBody(); }});
}

void UIEquipIntensify::addPiece(int type)
{
    TOGUIDEBYTOUCH(GuidePhase::tapped);
    // The hero is drawn again only after a piece has been put on; closing the choice without one
    // changes nothing here.
    openEquipWear(*this, hero(), type, {this, [this] { initEqpOfBody(); }});
}
