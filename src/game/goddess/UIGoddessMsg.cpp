/*
 * Shows one goddess of the garden, before and after she is summoned. updateView chooses by her
 * state between the shelf of toys and the shelf of forms, and runs again after a summon, so the
 * page changes while it stays open. Forms are unlocked in order through a box over this page. Once
 * she is there, a tap on her card shows an enlarged copy.
 */
#include "game/goddess/UIGoddessMsg.hpp"

#include "GoddessRecords.pb.h"
#include "engine/Actions.hpp"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddess.hpp"
#include "game/goddess/UIGoddessUnlock.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/Goddess.hpp"

static constexpr double cardSeconds = 0.5;

UIGoddessMsg::UIGoddessMsg(int type)
    : Screen("UIGoddessMsg.ExportJson"),
      type_(type),
      toys_(get<Widget>("panel_toy"), "listview_toy", takeTemplate<Widget>("item_toy")),
      forms_(get<Widget>("panel_form_unlock"), "listview_form", takeTemplate<Widget>("item_form"))
{
    addPetals(get("garden"));
    get<Button>("back").onTap([this] { exit(); });
    get<Button>("close_all").onTap([this] { exitAll(); });
    onGuidedTap(get<Button>("button_summon"), *this, [this] { summon(); });
    get<Image>("image_goddess_bg").onTap([this] { showCard(); });
}

void UIGoddessMsg::updateView()
{
    const GoddessInfo& goddess = goddessOf(type_);
    const define::Goddess& row = rowOf(goddess);
    // Lock is known but not there, and that is when the summon button shows.
    const bool known = goddess.states != pb::GoddessInfo::Lack;
    const bool there = goddess.states == pb::GoddessInfo::Unlock;

    showPortrait(get<Image>("goddess_img"), goddess, heroIconType::vertical);
    auto& card = get<Image>("image_goddess_bg");
    card.setLook(there ? Look::plain : Look::grey);
    // Only the card of a goddess who has come takes taps, so showCard is not reached before.
    card.setTouchEnabled(there);
    get<Label>("label_goddess").setText(known ? row.name : "？？？");
    get<Label>("label_des_unlock").setText(row.description);
    for (const char* const name : {"label_des_unlock", "panel_prop_unlock"})
        get(name).setVisible(known);
    for (const char* const name : {"label_des_lack", "label_prop_lack"})
        get(name).setVisible(!known);
    get("panel_toy_lack").setVisible(!there);
    get("panel_form_unlock").setVisible(there);
    get("button_summon").setVisible(known && !there);
    if (there)
        showForms();
    else
        showToys(toys_, *this, row.material);
}

void UIGoddessMsg::show()
{
    Screen::show();
    // The guide's next step is the summon button, which only a goddess in this state has.
    if (goddessOf(type_).states != pb::GoddessInfo::Lock) return;
    QuestGuideDo(callGuide, 3, *this);
    toGuide("Goddess", 2, {.Layer = this});
}

void UIGoddessMsg::summon()
{
    const auto come = [this](bool yes) {
        if (!yes) return;
        // The cards of the garden below were drawn before she came and are built anew. The cast
        // gives null if another screen opened this page.
        if (auto* const garden = dynamic_cast<UIGoddess*>(opener())) garden->updateViewData();
        updateView();
        addHearts(get("image_goddess_bg"));
        QuestGuideDo(callGuide, 4, *this);
        toGuide("Goddess", 3, {.Layer = this});
    };
    PublicApi::summonGoddess(std::stoi(goddessOf(type_).getGoddessId()), {this, come});
}

// --- Her forms

void UIGoddessMsg::showForms()
{
    // Form 1 has no entry in form_material, hence one more: 3 entries make 4 forms.
    const int forms = static_cast<int>(rowOf(goddessOf(type_)).form_material.size()) + 1;
    // Cells count from 0, forms from 1.
    forms_.show(forms, [this](Widget& cell, int index) { showForm(cell, index + 1); });
}

void UIGoddessMsg::showForm(Widget& cell, int form)
{
    // Her record holds the highest form reached: at 2, forms 1 and 2 are open and 3 is locked.
    const bool open = form <= goddessOf(type_).form;
    cell.get<Image>("image_toy").setPicture(formOf(goddessOf(type_)));
    cell.get("image_form").setVisible(!open);
    cell.get("image_lock").setVisible(!open);
    auto& frame = cell.get<Image>("image_kuang");
    frame.setPicture(loop().pictures.frame(form == chosen_ ? "goddess_xq.png" : "goddess_dq.png"));
    frame.setTouchEnabled(open);
    frame.onTap([this, form] {
        chosen_ = form;
        // The whole shelf is drawn again, so that the form chosen before loses its frame. The
        // choice lives on this page only.
        showForms();
    });
    cell.get<Widget>("image_lock").onTap([this, form] { unlock(form); });
}

void UIGoddessMsg::unlock(int form)
{
    const GoddessInfo& goddess = goddessOf(type_);
    // Only the next form may be unlocked. At form 1, form 2 passes, since 1 + 1 < 2 is false, and
    // form 3 is refused.
    if (goddess.form + 1 < form) return PublicApi::setErrorNoticeMessage("请先解锁之前的形态");
    const auto askForToys = [key = std::stoi(goddess.getGoddessId())](const Then<bool>& then) {
        constexpr int beforeForm = 2;
        PublicApi::getGoddessInfo(key, beforeForm, then);
    };
    const auto box = make<UIGoddessUnlock>(type_);
    // Her form may have grown, so the locks are drawn again.
    box->setCallback({this, [this] { showForms(); }});
    openOver(*this, box, askForToys, &UIGoddessUnlock::updateToys, {.hidesOpener = false});
}

// --- Her card, as large as the screen: it turns on its side and grows, and a tap sends it away.

void UIGoddessMsg::showCard()
{
    const auto& card = get<Image>("image_goddess_bg");
    auto& night = get<Widget>("night");
    // A copy takes the flight; the card on the page stays where it is.
    auto& large = night.add(copy(card));
    large.get("label_goddess").setVisible(false);
    large.setTouchEnabled(false);
    large.setOpacity(0);
    // The last showing ended with night faded out, so its opacity must be restored.
    night.setOpacity(1);
    night.setVisible(true);
    // No tap counts during the flight; the call at its end sets away, so the card cannot be sent
    // off halfway.
    night.onTap({});
    const auto away = [&night, &large] {
        night.onTap({}); // once
        night.run(sequence(fadeOut(cardSeconds), call([&night, &large] {
                               large.remove();
                               night.setVisible(false);
                           })));
    };
    constexpr float lying = 270, twice = 2;
    // The four actions run together for half a second, and the call follows when they are done.
    large.run(sequence(spawn(moveTo(cardSeconds, {design.width / 2, design.height / 2}),
                             fadeIn(cardSeconds), rotateTo(cardSeconds, lying),
                             scaleTo(cardSeconds, twice)),
                       call([&night, away] { night.onTap(away); })));
}
