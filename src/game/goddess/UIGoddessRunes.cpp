/*
 * Lists the runes of the bag, to put one on a goddess or just to look at them. If goddess_ is set,
 * the page of a rune gets an act that wears it. updateRunes builds the grid from the sorted bag,
 * and show calls it each time. After a successful wear both pages close and the guide goes on with
 * the opener.
 */
#include "game/goddess/UIGoddessRunes.hpp"

#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/goddess/GoddessPieces.hpp"
#include "game/goddess/GoddessRequests.hpp"
#include "game/goddess/UIBagRune.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Paging.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/Shown.hpp"

static constexpr Size runeStep{267, 310};

UIGoddessRunes::UIGoddessRunes(std::optional<int> goddess)
    : Screen("UIGoddessRunes.ExportJson"),
      goddess_(goddess),
      cells_(get<ScrollView>("scrollview"), takeTemplate<Widget>("panel_rune"), 2, runeStep)
{
    if (!goddess_) get<Image>("image_title").setPicture(loop().pictures.frame("goddess_zdfw.png"));
    get<Button>("button_back").onTap([this] { exit(); });
    get<Button>("button_close").onTap([this] { exitAll(); });
    addScrollArrows(get<ScrollView>("scrollview"), get<Widget>("button_left"),
                    get<Widget>("button_right"));
}

// Back from a rune, the player finds the place where he was.
void UIGoddessRunes::updateRunes()
{
    std::vector<std::string> sids;
    for (const RuneInfo* const rune : app.GameSession->getPlayerInfo().getRuneListSort())
        sids.push_back(rune->sid);
    // The same sids in the same order leave the cells and the scroll position alone. The count
    // lets the first call through even with an empty bag, so that panel_empty gets set.
    if (cells_.count() > 0 && sids == sids_) return;
    sids_ = sids;
    get("panel_empty").setVisible(sids.empty());
    auto& view = get<ScrollView>("scrollview");
    const float before = view.offset().x;
    cells_.build(static_cast<int>(sids.size()), [this, sids](Widget& cell, int index) {
        showRune(cell, sids[static_cast<std::size_t>(index)]);
    });
    // Offsets run from 0 down to a negative end. With a view of 800 and 1200 inside, end is -400;
    // if before was -600 and runes have gone since, max gives -400 and the view stops at the last
    // cell.
    const float end = view.size().width - view.innerSize().width;
    view.setOffset({std::max(before, end), 0});
}

void UIGoddessRunes::show()
{
    Screen::show();
    updateRunes();
    if (sids_.empty()) return;
    QuestGuideDo(wearGuide, 5, *this);
    toGuide("WearRune", 2, {.Layer = this});
}

void UIGoddessRunes::showRune(Widget& cell, const std::string& sid)
{
    const RuneInfo* const rune = RunePlace{sid}.find();
    // A rune that has left the bag hides its cell.
    if (!rune) return cell.setVisible(false);
    cell.get<Image>("image_rune").setPicture(loop().pictures.frame(runeIcon(*rune)));
    auto& name = cell.get<Label>("label_rune");
    name.setText(runeName(*rune));
    name.setColor(runeColor(rune->star));
    // The lit stars stand for star here, but for the level on the rune's own page.
    lightStars(cell, rune->star);
    onGuidedTap(cell.get<Widget>("image_rune_bg"), *this, [this, sid] { choose(sid); });
}

void UIGoddessRunes::choose(const std::string& sid)
{
    // No goddess in the place means the bag, even when one is waiting for the rune.
    const auto page =
        make<UIBagRune>(RunePlace{sid}, goddess_ ? Consts::Runes::FREE : Consts::Runes::NONE);
    if (goddess_) page->setInsteadCallback([this, sid] { wear(sid); });
    openOver(*this, page, {.shown = [&rune = *page] {
        QuestGuideDo(wearGuide, 6, rune);
        toGuide("WearRune", 3, {.Layer = &rune});
    }});
}

// The rune's page and this one close, and the goddess is there with her rune.
void UIGoddessRunes::wear(const std::string& sid)
{
    const auto worn = [this](bool yes) {
        if (!yes) return;
        // Read before exit, while this screen still has its opener.
        Screen* const goddess = opener();
        // The rune's page may have been closed before the reply came, so it is looked up.
        if (auto* const rune = shownOn<UIBagRune>(*loop().scenes.current())) rune->exit();
        exit();
        if (!goddess) return;
        QuestGuideDo(wearGuide, 7, *goddess);
        toGuide("WearRune", 5, {.Layer = goddess});
    };
    // goddess_ has a value here, because choose sets this act only then.
    PublicApi::wearRune(*goddess_, {sid}, {}, {this, worn});
}
