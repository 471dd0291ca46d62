/*
 * Edits the line-ups for PVE and PVP as working copies in trpList, with state telling which one is
 * being changed. A touch on a candidate or on a filled place alters trpList[state], and redraw
 * then brings pages, candidates and totals into line with it. Nothing is sent while the player
 * edits: exit compares the copies with the stored line-ups and sends those that differ. saved
 * counts the answers, and the last one decides whether the screen stays or finish closes it.
 */
#include "game/heroes/UITroupe.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/common/PublicApi.hpp"
#include "game/guide/Guides.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/LineUpGroup.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/PetInfo.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"
#include "game/scenes/Opening.hpp"

#include <cmath>

static LineUp storedLineUp(UITroupe::Kind kind)
{
    const FormationData& stored = app.GameSession->getFormationData();
    return kind == UITroupe::PVE ? stored.getNormalFormation() : stored.getArenaFormation();
}

void openTroupe(Screen& opener, const Errand& errand)
{
    // Any page other than "PVP", an empty one included, opens the PVE line-up.
    const auto screen = make<UITroupe>(errand.page == "PVP" ? UITroupe::PVP : UITroupe::PVE);
    const bool fromCity = opener.ground() == Screen::Ground::city;
    if (!fromCity) screen->setReturnBtn();
    openOver(opener, screen, {.shown = [fromCity, &troupe = *screen] {
                 if (!fromCity) return;
                 TOGUIDEBYTOUCH(GuidePhase::arrived);
                 QuestGuideDo(lineUpGuide, 2, troupe);
             }});
}

// The line-ups and the pages are both indexed by Kind, so the order in trpList has to match the
// enum.
UITroupe::UITroupe(Kind first)
    : Screen("UITroupe.ExportJson"),
      trpList{storedLineUp(PVE), storedLineUp(PVP)},
      state(first),
      grid_(*this, {.chosen = [this](const Candidate& one) { addTrpListDate(one); },
                    .asked = [this](const Candidate& one) { lockAttribute(one); }})
{
    // A line-up that loses a member here differs from the stored one, so it is sent on leaving
    // even if the player has touched nothing.
    for (LineUp& lineUp : trpList) normalise(lineUp);
    get<Button>("close").onTap([this] {
        TOGUIDEBYTOUCH(GuidePhase::tapped);
        exitAll();
    });
    get<Button>("returnBtn").onTap([this] { exit(); });
    get<Button>("informations").onTap([this] { openHelp(*this, "lineUp"); });
    get<Button>("btn_gj").onTap([this] { turnTo(PVE); });
    get<Button>("btn_fy").onTap([this] { turnTo(PVP); });

    const CardInfo& hero = app.GameSession->getMainRole();
    get<Image>("hero_tx").setPicture(loop().pictures.file(hero.getThumbnailM()));
    get<Label>("hero_name").setText(app.GameSession->getPlayerInfo().nickname);

    auto& pages = get<PageView>("PageView_9");
    // The PVP page is a copy of the PVE page, made before the touches are bound so that each page
    // gets its own handler.
    pages.push(copy(pages.item(PVE)));
    for (const Kind kind : {PVE, PVP})
        onPlaceTap(
            pages.item(kind), [this](int place) { removeTrpListDate(place); }, true);
    pages.onTurn([this, &pages] { turnTo(static_cast<Kind>(pages.currentPage())); });
    listenForGuides();
    updateTroupeState();
}

void UITroupe::setReturnBtn()
{
    get("close").setVisible(false);
    get("returnBtn").setVisible(true);
}

// Drops mercenaries that the player no longer has.
void UITroupe::normalise(LineUp& lineUp) const
{
    std::erase_if(lineUp.slave_type, [](const auto& member) {
        return !app.GameSession->getSlaves().contains(member.first);
    });
    if (lineUp.pet_id && !app.GameSession->getPetInfo().getPet(*lineUp.pet_id))
        lineUp.pet_id.reset();
}

// A touch on any hero takes the pointer away that a quest may have put there.
void UITroupe::listenForGuides()
{
    auto& ear = add(make<Node>(), 1);
    ear.listen({.began = [this](const Touch& touch) {
        if (get<Widget>("candidates").takes(touch.at) || get<Widget>("PageView_9").takes(touch.at))
            QuestGuideDo(*this);
        // The touch is only overheard. Not claiming it lets it go on to the hero under the finger.
        return Claim::no;
    }});
}

// --- The two line-ups

void UITroupe::turnTo(Kind kind)
{
    // Buttons and page turns both come through here. Returning for the line-up already shown also
    // ends any echo from the setPage calls below.
    if (kind == state) return;
    if (kind == PVP && !gates::arenaLineUp.passes())
        get<PageView>("PageView_9").setPage(state);
    else {
        state = kind;
        updateTroupeState();
    }
}

void UITroupe::updateTroupeState()
{
    get<PageView>("PageView_9").setPage(state);
    get("btn_gj").setVisible(state == PVP);
    get("btn_fy").setVisible(state == PVE);
    get<Label>("troupe_name").setText(state == PVE ? "PVE阵型" : "PVP阵型");
    grid_.showFirstPage();
    redraw();
}

// Both pages are redrawn, but candidates and totals follow the active line-up only. The
// candidates' page is left as it is, so callers that need the first one ask for it beforehand.
void UITroupe::redraw()
{
    for (const Kind kind : {PVE, PVP})
        showLineUp(get<PageView>("PageView_9").item(kind), trpList[kind]);
    grid_.showAllBut(trpList[state]);
    updateTrpAttUI();
}

void UITroupe::updateTrpAttUI()
{
    const LineUp& lineUp = trpList[state];
    double atk = 0, def = 0, hp = 0;
    const auto add = [&](double attack, double defence, double health) {
        // Each member's values are rounded down before they are added: two heroes with 10.6 attack
        // give 20, not 21.
        atk += std::floor(attack);
        def += std::floor(defence);
        hp += std::floor(health);
    };
    const auto addHero = [&add](const CardInfo& hero) {
        const HeroAttributes own = SlaveManager::getAttshuzhi(hero);
        add(own.atk, own.def, own.hp);
    };
    addHero(app.GameSession->getMainRole());
    // Relies on normalise having dropped the members without a record, since neither the heroes
    // nor the pet are checked again here.
    for (const auto& [type, place] : lineUp.slave_type)
        addHero(app.GameSession->getSlaves().at(type));
    if (lineUp.pet_id) {
        const PlayerPetInfo& pet = *app.GameSession->getPetInfo().getPet(*lineUp.pet_id);
        const auto own = pet.getPetAtt(pet.level);
        add(own.attack, own.armour, own.hp);
    }

    const auto show = [this](const char* bar, double percent, const char* label, double value) {
        get<ProgressBar>(bar).setPercent(static_cast<float>(percent));
        get<Label>(label).setText(addStringSpace(static_cast<std::int64_t>(value)));
    };
    show("pb_fg_1", Consts::AttPercent::atk(atk), "text_gj", atk);
    show("pb_fg_2", Consts::AttPercent::def(def), "text_fy", def);
    show("pb_fg_3", Consts::AttPercent::hp(hp), "text_xl", hp);
    get<Label>("number").setText(getnumformat(lineUpPower(lineUp)));
}

// --- Who comes and who goes

void UITroupe::addTrpListDate(const Candidate& one)
{
    LineUp& lineUp = trpList[state];
    const auto refuse = [](const char* why) { PublicApi::setErrorNoticeMessage(why); };
    if (one.isPet) {
        if (lineUp.pet_id) return refuse("宠物阵型已满，不可以继续添加了");
        lineUp.pet_id = one.id;
    } else {
        const int place = freePlace(lineUp);
        // Places count from 1, so 0 means that none is free. Returning here skips the redraw, as
        // nothing has changed.
        if (place == 0) return refuse("佣兵阵型已满，不可以继续添加了");
        lineUp.slave_type[one.id] = place;
    }
    redraw();
}

void UITroupe::removeTrpListDate(int place)
{
    // The copy shows whether anything was taken out. A touch on an empty place leaves the line-up
    // equal, and the candidates then stay on the page where they were.
    const LineUp before = trpList[state];
    takeOut(trpList[state], place);
    if (trpList[state] == before) return;
    grid_.showFirstPage();
    redraw();
}

void UITroupe::lockAttribute(const Candidate& one)
{
    openWay(*this, one.isPet ? doors::pet : doors::hero, {.target = one.id});
}

// --- The end

// The screen stays until the server has both, so that whoever opened it finds them in the records.
void UITroupe::exit()
{
    // While answers are awaited, further taps do nothing, so the same line-ups aren't sent twice.
    if (unanswered_ > 0) return;
    refused_ = false;
    std::vector<Kind> changed;
    for (const Kind kind : {PVE, PVP})
        if (trpList[kind] != storedLineUp(kind)) changed.push_back(kind);
    if (changed.empty()) return finish();
    // Set before the first request goes out, because each answer counts it down. With both
    // line-ups changed it starts at 2: the first answer leaves 1 and waits, the second reaches 0
    // and decides.
    unanswered_ = static_cast<int>(changed.size());
    for (const Kind kind : changed)
        PublicApi::sendTroupList(Consts::GETORSAVETRP::SAVE,
                                 kind == PVE ? Consts::TROPTYPE::PVENormal : Consts::TROPTYPE::PVP,
                                 trpList[kind],
                                 {this, [this, kind](bool agreed) { saved(kind, agreed); }});
}

// A line-up for the arena that was refused can be mended; a campaign never waits for one.
void UITroupe::saved(Kind kind, bool agreed)
{
    // Only remembered here, because the other answer may still be on its way. The decision falls
    // with the last one, in whatever order they arrive.
    if (kind == PVP && !agreed) refused_ = true;
    if (--unanswered_ > 0) return;
    if (refused_)
        stay();
    else
        finish();
}

// Takes the pet from the stored formation and not from trpList, so a change that was refused
// doesn't reach the fight. No stored pet clears it.
void UITroupe::finish()
{
    const std::optional<int> pet = app.GameSession->getFormationData().getNormalPetID();
    app.GameSession->setPVEFightPet(pet ? app.GameSession->getPetInfo().getPet(*pet) : nullptr);
    // Calls the base directly, since this class's own exit() would compare again and send a
    // refused PVE line-up once more.
    Screen::exit();
}
