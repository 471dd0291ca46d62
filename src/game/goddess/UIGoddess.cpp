/*
 * Lists the goddesses as a scrolling grid of cards and opens the page of the one tapped.
 * updateViewData fills the grid from the player's sorted list; neither the constructor nor show
 * does so, and UIGoddessMsg calls it again after a summon. Cards are tied to a type, and the
 * record behind it is looked up when a card is drawn or tapped.
 */
#include "game/goddess/UIGoddess.hpp"

#include "GoddessRecords.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddessMsg.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Help.hpp"
#include "game/pieces/Paging.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/definitions/Goddess.hpp"

static constexpr Size cardStep{404, 304};

UIGoddess::UIGoddess()
    : Screen("UIGoddess.ExportJson"),
      cards_(get<ScrollView>("ScrollView_hero"), takeTemplate<Widget>("item_model"), 2, cardStep)
{
    addPetals(get("garden"));
    get<Button>("Button_hero_close").onTap([this] { exitAll(); });
    get<Button>("Button_184").onTap([this] { openHelp(*this, "goddess"); });
    addScrollArrows(get<ScrollView>("ScrollView_hero"), get<Widget>("Button_left"),
                    get<Widget>("Button_right"));
}

void UIGoddess::updateViewData()
{
    std::vector<int> types;
    for (const GoddessInfo* const goddess : app.GameSession->getPlayerInfo().getGoddessListSort())
        types.push_back(goddess->type);
    // The types are copied into the builder, so it depends neither on this local list nor on
    // pointers to records.
    cards_.build(static_cast<int>(types.size()), [this, types](Widget& card, int index) {
        showCard(card, types[static_cast<std::size_t>(index)]);
    });
}

// Goddesses that can be summoned come first.
void UIGoddess::show()
{
    Screen::show();
    const auto goddesses = app.GameSession->getPlayerInfo().getGoddessListSort();
    // The front one alone settles whether the guide has anybody to call.
    if (goddesses.empty() || goddesses.front()->states != pb::GoddessInfo::Lock) return;
    QuestGuideDo(callGuide, 2, *this);
    toGuide("Goddess", 1, {.Layer = this});
}

void UIGoddess::showCard(Widget& card, int type)
{
    const GoddessInfo& goddess = goddessOf(type);
    // Lack hides her name, Lock means that her toys are complete and she can be summoned, Unlock
    // that she has come. Known covers the last two.
    const bool known = goddess.states != pb::GoddessInfo::Lack;
    const bool ready = goddess.states == pb::GoddessInfo::Lock;
    const bool there = goddess.states == pb::GoddessInfo::Unlock;

    showPortrait(card.get<Image>("image_goddess"), goddess, heroIconType::small);
    auto& back = card.get<Image>("image_item");
    back.setLook(there ? Look::plain : Look::grey);
    card.get<Label>("label_goddess").setText(known ? rowOf(goddess).name : "？？？");
    auto& toys = card.get<Label>("label_toy");
    toys.setText(there ? "" : ready ? "女神玩具已集齐" : "女神玩具未集齐");
    toys.setColor(ready ? Color{255, 255, 0, 255} : Color{255, 255, 255, 255});
    card.get("image_select").setVisible(ready);
    card.get("Image_184").setVisible(!there);

    onGuidedTap(back, *this, [this, type] { openPage(type); });
}

void UIGoddess::openPage(int type)
{
    // The id is text and the request takes a number; stoi throws if the text does not begin with
    // one.
    const int key = std::stoi(goddessOf(type).getGoddessId());
    const auto askForToys = [key](const Then<bool>& then) {
        constexpr int fromGallery = 1;
        PublicApi::getGoddessInfo(key, fromGallery, then);
    };
    // The constructor of UIGoddessMsg leaves the page unfilled, so updateView is handed over to
    // draw it.
    openOver(*this, make<UIGoddessMsg>(type), askForToys, &UIGoddessMsg::updateView);
}
