/*
 * Shows a running count beside the picture for one kind of bonus monster.
 */
#include "game/hud/UIBonusShowLayer.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>

#include <map>

UIBonusShowLayer::UIBonusShowLayer(int model) : Screen("BonusShowLayer.ExportJson"), _model(model)
{
    // A model without an entry makes at() throw.
    static const std::map<int, int> pictures{{47, 1}, {48, 3}, {49, 2}};
    get<Image>("EneryTypePic")
        .setPicture(loop().pictures.frame(fmt::format("qb_bx{}.png", pictures.at(model))));
}

// The number jumps at the player's eye.
void UIBonusShowLayer::addNum(int num)
{
    countnum += num;
    auto& label = get<Label>("killnumLabel");
    const auto write = [&label, count = countnum] { label.setText(fmt::format("x{}", count)); };
    // Drops a jump still under way; its number isn't lost, since countnum already holds it.
    label.stopActions();
    label.run(sequence(scaleTo(0.1, 2), call(write), delay(0.1), scaleTo(0.1, 1)));
}
