/*
 * Shows one rune and starts its upgrade or its resolving. The rune is kept as a place and looked
 * up anew in updateRune and upgrade, so a redraw reads the current record. updateRune draws the
 * rune and leaves the cost to showPieces. The boxes go through openBox, whose callback either
 * redraws the page or leaves it. What the instead button does comes from the opener through
 * setInsteadCallback; the mode only decides its look.
 */
#include "game/goddess/UIBagRune.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/RuneBoxes.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/Purse.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "rules/Goddess.hpp"
#include "rules/definitions/RuneUpgrade.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

UIBagRune::UIBagRune(RunePlace rune, int mode)
    : Screen("UIBagRune.ExportJson"),
      rune_(std::move(rune)),
      mode_(mode)
{
    get<Button>("button_back").onTap([this] { exit(); });
    get<Button>("button_close").onTap([this] { exitAll(); });
    get<Button>("button_upgrade").onTap([this] { upgrade(); });
    auto& instead = get<Button>("button_instead");
    auto& resolve = get<Button>("button_resolve");
    resolve.onTap([this] { openBox(make<UIRuneResolve>(rune_), [this] { exit(); }); });
    if (mode_ == Consts::Runes::NONE) {
        // With nothing to offer instead, resolve moves into the column of the hidden button.
        resolve.setPosition(instead.x(), resolve.y());
        instead.setVisible(false);
    }
    if (mode_ == Consts::Runes::FREE)
        get<Image>("image_instead").setPicture(loop().pictures.frame("goddess_zb.png"));
    // A worn rune is opened with EQUIP and cannot be resolved from here.
    PublicApi::setButtonState(resolve, mode_ != Consts::Runes::EQUIP);
    updateRune();
}

void UIBagRune::setInsteadCallback(std::function<void()> act)
{
    get<Button>("button_instead").onTap(std::move(act));
}

void UIBagRune::updateRune()
{
    const RuneInfo* const rune = rune_.find();
    // Without a record the page keeps what it drew last.
    if (!rune) return;
    static constexpr std::array qualities{"普通", "优秀", "稀有", "史诗", "传说"};
    get<Image>("image_rune_big").setPicture(loop().pictures.frame(runeIcon(*rune)));
    get<Label>("label_name").setText(runeName(*rune));
    get<Label>("label_level").setText(std::to_string(rune->level));
    auto& quality = get<Label>("label_quality");
    // Stars count from 1 and the array from 0: 3 stars give index 2, 稀有. at() throws outside 1 to
    // 5.
    quality.setText(qualities.at(static_cast<std::size_t>(rune->star - 1)));
    quality.setColor(runeColor(rune->star));

    lightStars(*this, rune->level);
    for (int n = 1; n <= goddess::highestRune; ++n) {
        auto& star = get(fmt::format("image_star_big_{}", n));
        star.setVisible(n <= rune->star);
        // Centres the row of visible stars. With 4 stars the middle is 2.5, so star 1 stands 1.5
        // widths to the left and star 4 as far to the right.
        const float fromMiddle = static_cast<float>(n) - static_cast<float>(rune->star + 1) / 2;
        star.setPosition(design.width / 2 + fromMiddle * star.size().width, star.y());
        get<Label>(fmt::format("label_add_{}", n))
            .setColor(n <= rune->level ? Color{255, 255, 0, 255} : Color{255, 255, 255, 255});
    }
    const bool canRise = rune->level < goddess::highestRune;
    get("label_max_level").setVisible(!canRise);
    PublicApi::setButtonState(get<Button>("button_upgrade"), canRise);
    showPieces(*rune);
}

// Only the kinds of pieces that the next level takes, one below the other.
void UIBagRune::showPieces(const RuneInfo& rune)
{
    constexpr Vec2 first{1094, 500};
    constexpr float step = 110;
    // Hidden first, since a redraw after an upgrade may need other kinds than before.
    for (int star = 1; star <= goddess::highestRune; ++star)
        get(fmt::format("piece_{}", star)).setVisible(false);
    // At the highest level stepOf must not be asked for a next step.
    if (rune.level >= goddess::highestRune) return;
    float y = first.y;
    for (const auto& piece : stepOf(rune).upgrade_piece) {
        Node* const row = find(fmt::format("piece_{}", piece.id));
        if (!row) continue;
        row->setVisible(true);
        row->setPosition(first.x, y);
        // Moves on only for rows that were found, so a missing one leaves no gap: 500, 390, 280.
        y -= step;
        const int held = app.GameSession->getPlayerInfo().runePieceNum(piece.id);
        row->get("image_lock").setVisible(false);
        auto& count = row->get<Label>(fmt::format("label_rune_{}", piece.id));
        count.setText(fmt::format("{}/{}", held, piece.num));
    }
}

void UIBagRune::upgrade()
{
    const RuneInfo* const rune = rune_.find();
    if (!rune) return;
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const define::RuneUpgrade& step = stepOf(*rune);
    // Coins are tested before pieces; too few end the upgrade with no box opened.
    if (!affords(coins(step.upgrade_coin), "金币不足")) return;
    // One kind that falls short is enough for UIRuneAuto: 3 held of 5 fails, whatever the others
    // are.
    const bool complete = std::ranges::all_of(step.upgrade_piece, [&player](const auto& piece) {
        return player.runePieceNum(piece.id) >= piece.num;
    });
    const auto redraw = [this] { updateRune(); };
    if (complete)
        openBox(make<UIRuneUpgrade>(rune_), redraw);
    else
        openBox(make<UIRuneAuto>(rune_), redraw);
}

void UIBagRune::openBox(std::shared_ptr<GoddessBox> box, std::function<void()> done)
{
    // Set before the box is moved away in the next line.
    box->setCallback({this, std::move(done)});
    openOver(*this, std::move(box), {.hidesOpener = false});
}
