/*
 * Builds three boxes for one rune: buying missing pieces, raising its level and breaking it up.
 * Each constructor reads the rune and its step once, fills the box from them and leaves a confirm
 * action that sends the request. The rune must exist when a box opens, since find() is
 * dereferenced unchecked. Only its place is kept for the tap, not a reference to the rune.
 */
#include "game/goddess/RuneBoxes.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/pieces/Purse.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <cmath>

static std::string shardIcon(int star)
{
    // The number picks the picture file: 3 gives "rune_shard_3.png".
    return fmt::format("rune_shard_{}.png", star);
}
static std::string shardName(int star)
{
    return fmt::format("{}星碎片", star);
}

// --- Pieces that are missing

UIRuneAuto::UIRuneAuto(const RunePlace& rune) : GoddessBox("goddess_bqsp.png")
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    std::vector<Thing> things;
    double sum = 0;
    for (const auto& piece : stepOf(*rune.find()).upgrade_piece) {
        // Pieces held in excess give a negative number and are skipped, so they do not lower the
        // price of others.
        const int missing = piece.num - player.runePieceNum(piece.id);
        if (missing <= 0) continue;
        things.push_back(
            {shardIcon(piece.id), shardName(piece.id), std::to_string(missing), piece.id});
        sum += missing * app.GameData->getPieceCash(piece.id);
    }
    // Rounded once over the sum, not per piece: two kinds at 1.5 each make 3, where rounding each
    // would make 4.
    const int price = static_cast<int>(std::lround(sum));
    showThings(things);
    say("这一级还缺这些碎片", fmt::format("是否花费钻石X{}补齐符文碎片？", price));
    showPrice(price, "common_cash.png");

    auto& confirm = get<Button>("button_confirm");
    const auto yellow = [](int look) {
        return loop().pictures.frame(fmt::format("common_btn_y_{}.png", look));
    };
    confirm.setPictures(yellow(1), yellow(2), yellow(3));
    // Grey reflects the diamonds held when the box opens; the tap checks again, since they may
    // have changed by then.
    confirm.setLook(price <= player.cash ? Look::plain : Look::grey);
    onConfirm([this, rune, price] {
        if (affords(diamonds(price), "钻石不足"))
            PublicApi::autoPiece(rune.sid, rune.goddess, price, answer());
    });
}

// --- The next level

static void showGrade(Widget& grade, const RuneInfo& rune, int level)
{
    // Both grades show the same rune and stars; only the level passed in differs.
    grade.get<Image>("image_rune").setPicture(loop().pictures.frame(runeIcon(rune)));
    grade.get<Label>("label_level").setText(fmt::format("Lv {}", level));
    lightStars(grade, rune.star);
}

UIRuneUpgrade::UIRuneUpgrade(const RunePlace& place) : GoddessBox("goddess_fwsj.png")
{
    const RuneInfo& rune = *place.find();
    const int price = stepOf(rune).upgrade_coin;
    // An empty list clears the shelf, and the panel with the two grades is shown in its stead.
    showThings({});
    get("panel_upgrade").setVisible(true);
    showGrade(get<Widget>("rune_before"), rune, rune.level);
    showGrade(get<Widget>("rune_after"), rune, rune.level + 1);
    say("您已攒齐所需符文碎片", fmt::format("是否花费金币X{}升级符文？", price));
    showPrice(price, "common_coin.png");
    // The place is captured by value because the box outlives the constructor's argument.
    onConfirm([this, place] { PublicApi::upgradeRune(place.sid, place.goddess, answer()); });
}

// --- Back into pieces

UIRuneResolve::UIRuneResolve(const RunePlace& rune) : GoddessBox("goddess_fj-h.png")
{
    const define::RuneUpgrade& step = stepOf(*rune.find());
    std::vector<Thing> things;
    // What comes out is read from the rune's present step, so it depends on its level as well as
    // its kind.
    for (const auto& piece : step.decompose_piece)
        things.push_back(
            {shardIcon(piece.id), shardName(piece.id), std::to_string(piece.num), piece.id});
    // Energy has no grade: its stars stay at the default 0, which hides the row.
    things.push_back({"rune_energy.png", "符文能量", std::to_string(step.decompose_energy)});
    showThings(things);
    get("image_title_2").setVisible(true);
    say("分解以后，这枚符文就没有了", "");
    // No price is shown here, so the button keeps its word, with a picture of its own.
    get<Image>("image_confirm").setPicture(loop().pictures.frame("goddess_fj.png"));
    onConfirm([this, rune] { PublicApi::resolveRune(rune.sid, answer()); });
}
