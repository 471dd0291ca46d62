/*
 * Shows the slots of a goddess and the runes in them. updateRune reads her record anew and makes
 * each slot locked, worn or empty. A worn one opens the page of its rune, an empty one the list to
 * choose from. show calls it each time, so the slots are right again after those pages have
 * changed something.
 */
#include "game/goddess/UIGoddessRune.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIBagRune.hpp"
#include "game/goddess/UIGoddessRing.hpp"
#include "game/goddess/UIGoddessRunes.hpp"
#include "game/guide/Guides.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Goddess.hpp"

#include <fmt/format.h>

#include <array>

UIGoddessRune::UIGoddessRune(int type) : Screen("UIGoddessRune.ExportJson"), type_(type)
{
    addPetals(get("chamber"));
    get<Button>("button_back").onTap([this] { exit(); });
    onGuidedTap(get<Button>("button_close"), *this, [this] {
        closeToMap(*this, {129, 8, "WearRune", 6});
    });
    get<Button>("button_love").onTap([this] { openRing(*this, type_); });
    get<Button>("button_auto").onTap([this] {
        PublicApi::autoWearRune(type_, {this, [this](bool yes) {
                                            // The page stays on display during this request, so it
                                            // has to redraw itself.
                                            if (yes) updateRune();
                                        }});
    });
}

void UIGoddessRune::show()
{
    Screen::show();
    updateRune();
}

// The finest rune is in the first slot, whichever slot it was put on through.
void UIGoddessRune::updateRune()
{
    showGoddess(*this, type_);
    const GoddessInfo& goddess = goddessOf(type_);
    const auto sids = goddess.getRuneKeys();
    // slotOpens gives the level at which each slot opens, and its size the number of slots. The
    // layout counts from 1: index 0 is slot_1.
    for (std::size_t i = 0; i < goddess::slotOpens.size(); ++i) {
        auto& slot = get<Widget>(fmt::format("slot_{}", i + 1));
        const bool open = goddess::slotOpens[i] <= goddess.level;
        auto& button = slot.get<Button>("button_slot");
        button.setTouchEnabled(open);
        button.setLook(open ? Look::plain : Look::grey);
        slot.get("image_lock").setVisible(!open);
        // Cleared on each pass, so a rune taken off leaves no picture; showWorn brings it back
        // where needed.
        slot.get("image_rune").setVisible(false);
        auto& caption = slot.get<Label>("label_slot");
        caption.setText(open ? "" : fmt::format("{}级开启", goddess::slotOpens[i]));
        // A locked button takes no touch and needs no handler.
        if (!open) continue;
        // Runes fill the slots in the order of their keys: with 2 runes and 4 open slots, the last
        // two of these open the list.
        if (i < sids.size())
            showWorn(slot, sids[i]);
        else
            button.onTap([this] {
                openOver(*this, make<UIGoddessRunes>(type_), PublicApi::getRuneList,
                         &UIGoddessRunes::updateRunes);
            });
    }
}

void UIGoddessRune::showWorn(Widget& slot, const std::string& sid)
{
    // The sid must be one of her current keys, as updateRune passes it, because the result is
    // dereferenced at once.
    const RuneInfo& rune = *goddessOf(type_).getRune(sid);
    auto& icon = slot.get<Image>("image_rune");
    icon.setPicture(loop().pictures.frame(runeIcon(rune)));
    icon.setVisible(true);
    slot.get<Label>("label_slot").setText(runeName(rune));
    slot.get<Button>("button_slot").onTap([this, sid] { openWorn(sid); });
}

void UIGoddessRune::openWorn(const std::string& sid)
{
    const auto page = make<UIBagRune>(RunePlace{sid, type_}, Consts::Runes::EQUIP);
    auto& rune = openOver(*this, page);
    // For a worn rune, instead means taking it off: nothing in the list to put on, sid in the one
    // to take off. Its page closes only after a yes.
    rune.setInsteadCallback([this, sid, &rune] {
        PublicApi::wearRune(type_, {}, {sid}, {&rune, [&rune](bool yes) {
                                                   if (yes) rune.exit();
                                               }});
    });
}
