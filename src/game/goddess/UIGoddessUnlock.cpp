/*
 * Shows what a goddess's next form costs in toys and asks the server for it. updateToys() finds
 * the cost by her present form, lists held against needed and sets the confirm button. Confirming
 * reads her record anew, so the form sent is the one she has at that moment.
 */
#include "game/goddess/UIGoddessUnlock.hpp"

#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rules/definitions/Goddess.hpp"

#include <fmt/format.h>

UIGoddessUnlock::UIGoddessUnlock(int type) : GoddessBox("goddess_jsxt.png"), type_(type)
{
    onConfirm([this] {
        const GoddessInfo& goddess = goddessOf(type_);
        PublicApi::formGoddess(std::stoi(goddess.getGoddessId()), goddess.form, answer());
    });
}

void UIGoddessUnlock::updateToys()
{
    const GoddessInfo& goddess = goddessOf(type_);
    const auto& forms = rowOf(goddess).form_material;
    // Forms count from 1, so form 2 reads forms[1]. Past the end of the row the cost stays empty,
    // which also turns the button off below.
    const auto next = static_cast<std::size_t>(goddess.form - 1);
    const define::Amounts toys = next < forms.size() ? forms[next] : define::Amounts();
    std::vector<Thing> things;
    for (const auto& toy : toys) {
        const Goods goods = Goods::item(toy.id);
        const int held = app.GameSession->getPlayerInfo().materialNum(toy.id);
        things.push_back(
            {goods.icon, goods.name, fmt::format("{}/{}", held, toy.num), 0,
             [this, id = toy.id] { openWay(*this, doors::navigator, {.target = id}); }});
    }
    showThings(things);
    say("凑齐这些玩具，她就换个样子给你看", "");
    PublicApi::setButtonState(get<Button>("button_confirm"), !toys.empty() && hasToys(toys));
}
