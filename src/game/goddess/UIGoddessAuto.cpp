/*
 * Fills a dialog layout with the question and the price. Cancel closes it, while the other button
 * just runs the act of the opener, who must also close the dialog if it should go.
 */
#include "game/goddess/UIGoddessAuto.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>

UIGoddessAuto::UIGoddessAuto(int diamonds, std::function<void()> buy)
    : Screen("StageEnergyUI.ExportJson")
{
    get<Label>("notice").setText(fmt::format("是否消耗{}颗钻石补齐所缺物品", diamonds));
    auto& cancel = get<Button>("btnNoEnergyExit");
    cancel.setTitle("取消");
    cancel.onTap([this] { exit(); });
    auto& btnAddMaterial = get<Button>("btnAddEnergy");
    btnAddMaterial.setTitle("补齐");
    btnAddMaterial.setPictures(loop().pictures.frame("button_diamond.png"));
    btnAddMaterial.onTap(std::move(buy));
}
