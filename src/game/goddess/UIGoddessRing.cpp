/*
 * Shows a goddess's love in a box, with the opener still visible behind it. Both buttons only
 * close it, and confirm is enabled from mostLove on. The number is read once, on opening.
 */
#include "game/goddess/UIGoddessRing.hpp"

#include "engine/Button.hpp"
#include "engine/Label.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/pieces/Looks.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Goddess.hpp"

#include <fmt/format.h>

UIGoddessRing::UIGoddessRing(int type) : Screen("UIGoddessRing.ExportJson")
{
    const int love = goddessOf(type).love;
    get<Label>("label_love").setText(fmt::format("x{}", love));
    get<Button>("button_close").onTap([this] { exit(); });
    auto& confirm = get<Button>("button_confirm");
    confirm.onTap([this] { exit(); });
    PublicApi::setButtonState(confirm, love >= goddess::mostLove);
}

void openRing(Screen& opener, int type)
{
    openOver(opener, make<UIGoddessRing>(type), {.hidesOpener = false});
}
