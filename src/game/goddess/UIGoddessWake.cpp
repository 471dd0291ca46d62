/*
 * Raises a goddess by one level for toys, or lets the player pay diamonds for the toys still
 * missing. updateWake() derives the screen from next(), the definition of her following level, and
 * leaves the price in buy_cash for askToBuy(). wake() and askToBuy() each send a request, and on a
 * yes both call updateWake() again, so the screen follows the player's data and not the tap.
 */
#include "game/goddess/UIGoddessWake.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddessAuto.hpp"
#include "game/goddess/UIGoddessRing.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/Purse.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/Shown.hpp"
#include "rules/definitions/Goddess.hpp"

#include <fmt/format.h>

UIGoddessWake::UIGoddessWake(int type)
    : Screen("UIGoddessWake.ExportJson"),
      type_(type),
      toys_(get<Widget>("panel_toy"), "listview_toy", takeTemplate<Widget>("item_toy"))
{
    addPetals(get("chamber"));
    get<Button>("button_back").onTap([this] { exit(); });
    // Leaving carries on from the guide steps named in wake(): 5 and 4 there, 6 and 5 here.
    onGuidedTap(get<Button>("button_close"), *this, [this] {
        closeToMap(*this, {wakeGuide, 6, "GoddessWake", 5});
    });
    get<Button>("button_love").onTap([this] { openRing(*this, type_); });
    get<Button>("button_auto").onTap([this] { askToBuy(); });
    onGuidedTap(get<Button>("button_wake"), *this, [this] { wake(); });
}

void UIGoddessWake::show()
{
    Screen::show();
    updateWake();
}

// Null when no following level is defined, so callers must check it before they read the material.
const define::Goddess* UIGoddessWake::next() const
{
    return app.GameData->getGoddessDefine().find(goddessOf(type_).getGoddessNextId());
}

void UIGoddessWake::updateWake()
{
    showGoddess(*this, type_);
    for (const char* const name : {"image_before", "image_after"})
        get<Image>(name).setPicture(formOf(goddessOf(type_)));
    const define::Goddess* const level = next();
    // Zero without a next level, which makes askToBuy() return at once.
    buy_cash = level ? priceOfMissing(level->material) : 0;
    // At most one of the two buttons is on: wake when all toys are held, auto when some are
    // missing, and neither at the highest level.
    const bool ready = level && hasToys(level->material);
    PublicApi::setButtonState(get<Button>("button_wake"), ready);
    PublicApi::setButtonState(get<Button>("button_auto"), level && !ready);
    if (level)
        showToys(toys_, *this, level->material);
    else
        showHighest();
}

// There is nothing after this: one picture, in the middle.
void UIGoddessWake::showHighest()
{
    get("label_max").setVisible(true);
    // The arrow's x serves as the middle. Only x changes; each widget keeps its own height.
    const float middle = get("image_arrow").x();
    for (const char* const name : {"frame_before", "image_before"})
        get(name).setPosition(middle, get(name).y());
    for (const char* const name :
         {"frame_after", "image_after", "image_arrow", "label_des", "image_star", "panel_toy"})
        get(name).setVisible(false);
}

// What she has brought with her.
static void showNewRunes(const RuneMap& before)
{
    // Runes are compared by sid and not by kind, so a second one of a kind already owned still
    // counts as new.
    std::vector<RewardLine> lines;
    for (const auto& [sid, rune] : app.GameSession->getPlayerInfo().getRuneList())
        if (!before.contains(sid))
            lines.push_back(
                {fmt::format("{}星符文·{}", rune.star, app.GameData->runes.get(rune.rune_id).name),
                 1});
    if (!lines.empty()) PublicApi::setRewardMessage(lines);
}

void UIGoddessWake::wake()
{
    if (!next()) return PublicApi::setErrorNoticeMessage("已经达到满级");
    // The capture copies the rune list before the request goes out. Read in the answer, it could
    // already hold the new runes, and none would be told of.
    const auto woken = [this, before = app.GameSession->getPlayerInfo().getRuneList()](bool yes) {
        if (!yes) return;
        updateWake();
        showNewRunes(before);
        addHearts(get("image_goddess"));
        QuestGuideDo(wakeGuide, 5, *this);
        toGuide("GoddessWake", 4, {.Layer = this});
    };
    PublicApi::summonGoddess(std::stoi(goddessOf(type_).getGoddessNextId()), {this, woken});
}

void UIGoddessWake::askToBuy()
{
    if (buy_cash == 0) return;
    const auto buy = [this] {
        // The purse is checked inside the callback, not before the box opens, so a player who
        // can't pay still gets to see the price.
        if (!affords(diamonds(buy_cash), "钻石不足")) return;
        const auto bought = [this](bool yes) {
            if (!yes) return;
            updateWake();
            // The box is looked up when the answer comes, because it may have been closed by then.
            if (auto* const box = shownOn<UIGoddessAuto>(*loop().scenes.current())) box->exit();
            PublicApi::setErrorNoticeMessage("成功补齐所需材料", "#WHEAT");
        };
        PublicApi::autoGoddess(std::stoi(goddessOf(type_).getGoddessNextId()), buy_cash,
                               {this, bought});
    };
    openOver(*this, make<UIGoddessAuto>(buy_cash, buy), {.hidesOpener = false});
}
