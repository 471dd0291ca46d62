/*
 * Lists the presents and gives them to the goddess one at a time. updateGifts joins the counts of
 * the reply with the define table, and item_list then ties each item id to its row and count. It
 * has to run first, because the other methods read item_list with at(). give sends a request, and
 * only a yes lowers the local count and redraws the row and the goddess.
 */
#include "game/goddess/UIGoddessLove.hpp"

#include "Goddess.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIGoddessRing.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/GameData.hpp"
#include "rules/Goddess.hpp"

#include <fmt/format.h>

UIGoddessLove::UIGoddessLove(int type) : Screen("UIGoddessLove.ExportJson"), type_(type)
{
    showGoddess(*this, type_);
    addPetals(get("chamber"));
    get<Button>("button_back").onTap([this] { exit(); });
    get<Button>("button_close").onTap([this] { exitAll(); });
    get<Button>("button_love").onTap([this] { openRing(*this, type_); });
}

// What the player has stands first.
void UIGoddessLove::updateGifts(const pb::GoddessLoveListResponse& reply)
{
    // Counts go in first, because the order of the rows below depends on them.
    for (const auto& stack : reply.itemlist()) item_list[stack.item_id()].item_num = stack.num();
    const auto row = takeTemplate<Widget>("image_item");
    auto& list = get<ListView>("ListView_36");
    for (const bool held : {true, false})
        for (const auto& [id, item] : app.GameData->getGoddessLoveDefine()) {
            // A present that the reply did not name gets its entry here, with a count of 0.
            Gift& gift = item_list[item->item_id];
            if ((gift.item_num > 0) != held) continue;
            // The list holds the row; the pointer is only borrowed.
            gift.row = &list.push(copy(*row));
            gift.row->setVisible(true);
            addGift(*item);
        }
}

void UIGoddessLove::addGift(const define::Item& item)
{
    Widget& row = *item_list.at(item.item_id).row;
    row.get<Image>("image_toy").setPicture(loop().pictures.frame(item.icon));
    // Only the first setting counts; a present with none shows +0.
    const int love = item.use_setting.empty() ? 0 : item.use_setting.front().effect_value;
    row.get<Label>("label_love").setText(fmt::format("好感度+{}", love));
    row.get<Button>("button_use").onTap([this, id = item.item_id] { give(id); });
    showGift(item.item_id);
}

void UIGoddessLove::showGift(int item)
{
    const Gift& gift = item_list.at(item);
    const std::string& name = app.GameData->items.get(item).name;
    gift.row->get<Label>("label_item").setText(fmt::format("{} x {}", name, gift.item_num));
    PublicApi::setButtonState(gift.row->get<Button>("button_use"), gift.item_num > 0);
}

void UIGoddessLove::give(int item)
{
    if (item_list.at(item).item_num <= 0) return PublicApi::setErrorNoticeMessage("礼物数量不足");
    // Tested before the request, so no present is spent once her love is full.
    if (goddessOf(type_).love >= goddess::mostLove)
        return PublicApi::setErrorNoticeMessage("好感度已达到最大值");
    const auto given = [this, item](bool yes) {
        if (!yes) return;
        --item_list.at(item).item_num;
        // The row keeps its place even at 0, where its button is switched off.
        showGift(item);
        showGoddess(*this, type_);
        addHearts(get("image_goddess"));
    };
    PublicApi::addGoddessLove(type_, item, {this, given});
}
