/*
 * Shows who a goddess is and leads to her ring, presents, waking and runes. The constructor writes
 * the texts of her define row, which stay the same, while show redraws what may have changed
 * meanwhile. The screens opened here are given her type and not her record.
 */
#include "game/goddess/UIGoddessInfo.hpp"

#include "Goddess.pb.h"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddessLove.hpp"
#include "game/goddess/UIGoddessRing.hpp"
#include "game/goddess/UIGoddessRune.hpp"
#include "game/goddess/UIGoddessWake.hpp"
#include "game/guide/Guides.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/Goddess.hpp"

UIGoddessInfo::UIGoddessInfo(int type) : Screen("UIGoddessInfo.ExportJson"), type_(type)
{
    addPetals(get("chamber"));
    const define::Goddess& row = rowOf(goddessOf(type_));
    get<Label>("label_description").setText(row.description);
    get<Label>("label_name").setText(row.name);
    get<Label>("label_xz").setText(row.xz);
    get<Label>("label_xx").setText(row.xx);
    get<Label>("label_nl").setText(row.nl);
    get<Label>("label_sr").setText(row.sr);
    get<Label>("label_sgtz").setText(row.sgtz);

    get<Button>("button_back").onTap([this] { exit(); });
    get<Button>("button_close").onTap([this] { exitAll(); });
    get<Button>("button_love").onTap([this] { openRing(*this, type_); });
    get<Button>("button_gift").onTap([this] { openGifts(); });
    // Guides lead to waking and runes, hence onGuidedTap for these two.
    onGuidedTap(get<Button>("button_wake"), *this, [this] { openWake(); });
    onGuidedTap(get<Button>("button_rune"), *this, [this] { openRunes(); });
}

// The screens over this one may have woken the goddess or given her presents.
void UIGoddessInfo::show()
{
    Screen::show();
    showGoddess(*this, type_);
}

void UIGoddessInfo::openWake()
{
    const auto page = make<UIGoddessWake>(type_);
    // The guide needs the wake page on display, so it waits for shown. The reference keeps the
    // callback from owning the page.
    openOver(*this, page, {.shown = [&wake = *page] {
        QuestGuideDo(wakeGuide, 4, wake);
        toGuide("GoddessWake", 1, {.Layer = &wake});
    }});
}

void UIGoddessInfo::openRunes()
{
    const auto page = make<UIGoddessRune>(type_);
    // Step 4 of wearGuide: the palace plays 2 and 3, the list of runes goes on with 5.
    openOver(*this, page, {.shown = [&runes = *page] {
        QuestGuideDo(wearGuide, 4, runes);
        toGuide("WearRune", 1, {.Layer = &runes});
    }});
}

void UIGoddessInfo::openGifts()
{
    // Until updateGifts has the reply, the page shows the goddess but no presents.
    openOver(
        *this, make<UIGoddessLove>(type_), [](auto then) { PublicApi::goddessLoveList(then); },
        &UIGoddessLove::updateGifts);
}
