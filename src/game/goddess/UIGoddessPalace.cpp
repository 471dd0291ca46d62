/*
 * Puts the goddesses who have come on their places in the palace and opens the page of the one
 * tapped. whoHasCome picks them by state, both for updateGoddesses, which fills the places, and
 * for show, which runs the guides. Each call of updateGoddesses adds a figure to a place without
 * removing an older one, so it belongs once to a screen.
 */
#include "game/goddess/UIGoddessPalace.hpp"

#include "GoddessRecords.pb.h"
#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/UIGoddessInfo.hpp"
#include "game/guide/Guides.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Help.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/Goddess.hpp"

#include <fmt/format.h>

UIGoddessPalace::UIGoddessPalace() : Screen("UIGoddessPalace.ExportJson")
{
    addPetals(get("palace"));
    get<Button>("button_mes").onTap([this] { openHelp(*this, "goddess"); });
    get<Button>("button_close").onTap([this] { exit(); });
}

static std::vector<int> whoHasCome()
{
    std::vector<int> types;
    for (const auto& [type, goddess] : app.GameSession->getPlayerInfo().getGoddessList())
        if (goddess.states == pb::GoddessInfo::Unlock) types.push_back(type);
    return types;
}

void UIGoddessPalace::updateGoddesses()
{
    const auto goddesses = whoHasCome();
    for (const int type : goddesses) showGoddess(type);
    if (goddesses.empty())
        PublicApi::setErrorNoticeMessage("您没有召唤任何女神，请到女神图鉴中召唤");
}

void UIGoddessPalace::show()
{
    Screen::show();
    const auto goddesses = whoHasCome();
    // The guides need a goddess to point at, and front() needs a list that is not empty.
    if (goddesses.empty()) return;
    const Rect first = placeOn(*this, get(fmt::format("goddess_{}", goddesses.front())));
    // Waking and wearing share the way to her page: step 2 here, step 3 in visit.
    for (const int guide : {wakeGuide, wearGuide}) QuestGuideDo(guide, 2, *this, first);
}

void UIGoddessPalace::showGoddess(int type)
{
    Widget* const place = find<Widget>(fmt::format("goddess_{}", type));
    // A goddess without a place in the layout is passed over.
    if (!place) return;
    place->setVisible(true);
    place->get<Label>("goddess_name").setText(rowOf(goddessOf(type)).name);
    // Loaded before the next line makes an armature by that name; type 3 reads
    // goddess/3/goddess_3.ExportJson.
    loop().armatures.load(fmt::format("goddess/{0}/goddess_{0}.ExportJson", type));
    place->get("goddess_figure").add(make<Armature>(fmt::format("goddess_{}", type))).play("idle");
    onGuidedTap(*place, *this, [this, type] { visit(type); });
}

void UIGoddessPalace::visit(int type)
{
    const auto page = make<UIGoddessInfo>(type);
    openOver(*this, page, {.shown = [&goddess = *page] {
        for (const int guide : {wakeGuide, wearGuide}) QuestGuideDo(guide, 3, goddess);
    }});
}
