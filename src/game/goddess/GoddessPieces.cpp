/*
 * Gathers what several goddess screens draw and ask: portraits, stars, effects, a shelf of cells
 * and the toys something costs. Records and counts are read from the player at each call, and the
 * definition tables supply names, models and prices. Toys go through the shelf, which copies one
 * template cell per entry and lets a callback fill it.
 */
#include "game/goddess/GoddessPieces.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Particles.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/guide/Guides.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Paging.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>

GoddessInfo& goddessOf(int type)
{
    // The record is dereferenced unchecked, so the type must be one the player's data has. Keep
    // the reference short: a new log-in replaces the records.
    return *app.GameSession->getPlayerInfo().getGoddess(type);
}

const define::Goddess& rowOf(const GoddessInfo& goddess)
{
    return app.GameData->getGoddessDefine().get(goddess.getGoddessId());
}

static std::string modelOf(const GoddessInfo& goddess)
{
    // Padded to three digits to match the picture files: model 7 becomes "007".
    return fmt::format("{:03}", rowOf(goddess).model);
}

Picture formOf(const GoddessInfo& goddess)
{
    return loop().pictures.file("hero/goddess_form/hero_" + modelOf(goddess) + "_goddess.png");
}

void showPortrait(Image& portrait, const GoddessInfo& goddess, heroIconType kind)
{
    // Lack shows the secret shape, Lock the usual icon in grey, and any other state the icon in
    // plain colours.
    const bool known = goddess.states != pb::GoddessInfo::Lack;
    if (!known) { // her shape is square, however tall her card
        // The shorter side is used so that the square stays within the space the card had: 120 by
        // 200 becomes 120 by 120.
        const float side = std::min(portrait.size().width, portrait.size().height);
        portrait.setSize({side, side});
    }
    portrait.setPicture(
        loop().pictures.file(known ? getHeroIconPath(modelOf(goddess), kind)
                                   : "hero/secret/hero_" + modelOf(goddess) + ".png"));
    portrait.setLook(goddess.states == pb::GoddessInfo::Lock ? Look::grey : Look::plain);
}

void showGoddess(Widget& page, int type)
{
    const GoddessInfo& goddess = goddessOf(type);
    showPortrait(page.get<Image>("image_goddess"), goddess, heroIconType::vertical);
    page.get<Label>("label_goddess").setText(rowOf(goddess).name);
    page.get<Label>("label_level").setText(std::to_string(goddess.level));
    page.get<ProgressBar>("progressbar").setPercent(goddess.love);
}

void lightStars(const Widget& row, int stars)
{
    // Both kinds of star are set each time, so a row that is filled again loses its old lights.
    // With 3, stars 1 to 3 are yellow and 4 and 5 are not; 0 lights none.
    for (int star = 1; star <= 5; ++star)
        row.get<Image>(fmt::format("image_star_{}", star))
            .setPicture(
                loop().pictures.frame(star <= stars ? "goddess_Ystar.png" : "goddess_Bstar.png"));
}

Color runeColor(int star)
{
    static constexpr std::array<Color, 5> colors{{{255, 255, 255, 255},
                                                  {0, 255, 0, 255},
                                                  {0, 170, 255, 255},
                                                  {170, 0, 255, 255},
                                                  {255, 170, 0, 255}}};
    // Out-of-range stars take the nearest colour instead of making at() throw: 0 gets the first, 7
    // the fifth.
    return colors.at(static_cast<std::size_t>(std::clamp(star, 1, 5) - 1));
}

void onGuidedTap(Widget& control, Node& host, std::function<void()> tapped)
{
    // The host is held by reference and must live as long as the control can be pressed. The guide
    // moves on at the press, before the tap is known to be completed.
    control.onPress([&host](Press press, const Touch&) {
        if (press == Press::began) QuestGuideDo(host);
    });
    control.onTap(std::move(tapped));
}

void closeToMap(Screen& screen, const GuideEnd& guide)
{
    // The guide is copied because its steps run after the screens have closed. The current scene
    // is looked up only then, so the pointer lands on what is in view at that time.
    screen.exitDownTo(Screen::Ground::map, [guide] {
        QuestGuideDo(guide.quest, guide.questStep, *loop().scenes.current());
        toGuide(guide.feature, guide.step);
    });
}

void addPetals(Node& picture)
{
    // Starts 40 above the top edge, at the middle of the design width, so the petals fall into
    // view.
    picture.add(make<Particles>("effect/petals.plist"))
        .setPosition(design.width / 2, design.height + 40);
}

void addHearts(Node& place)
{
    auto& hearts = place.add(make<Particles>("effect/hearts.plist"));
    hearts.setPosition(place.size().width / 2, place.size().height / 2);
    constexpr double longestLife = 2;
    // The delay hangs on the particles themselves, which take themselves out after two seconds, so
    // repeated gifts do not pile up nodes.
    hearts.after(longestLife, [&hearts] { hearts.remove(); });
}

GoddessShelf::GoddessShelf(Widget& panel, const char* view, std::shared_ptr<Widget> cell)
    : view_(panel.get<ScrollView>(view)),
      cell_(std::move(cell))
{
    // The view and both arrows must be in the panel under these names; the shelf keeps a reference
    // to the view and so must not outlive it.
    addScrollArrows(view_, panel.get<Widget>("button_left"), panel.get<Widget>("button_right"));
}

void GoddessShelf::show(int count, const Fill& fill)
{
    constexpr int fewest = 3, most = 6; // in view at once
    // The width is shared by three to six cells. In a view 600 wide, 2 things get steps of 200, 6
    // get 100, and 8 also get 100 and scroll over 800.
    const float step = view_.size().width / static_cast<float>(std::clamp(count, fewest, most));
    // Old cells go first, so show can be called again with other things; the offset then returns
    // to the start.
    view_.content().removeAllChildren();
    view_.setInnerSize({step * static_cast<float>(count), view_.size().height});
    view_.setOffset({});
    // Only fewer than three leave a margin. Two steps of 200 in 600 leave 100 on the left, which
    // puts the centres at 200 and 400.
    const float left = std::max(0.f, (view_.size().width - step * static_cast<float>(count)) / 2);
    for (int i = 0; i < count; ++i) {
        auto& cell = view_.add(copy(*cell_));
        cell.setAnchor({0.5f, 0.5f});
        cell.setPosition(left + (static_cast<float>(i) + 0.5f) * step, view_.size().height / 2);
        // The template may be hidden in its layout, so each copy is shown explicitly.
        cell.setVisible(true);
        fill(cell, i);
    }
}

void showToys(GoddessShelf& shelf, Screen& screen, const define::Amounts& toys)
{
    // The counts are those at the time of the call; after materials change, the shelf has to be
    // shown again.
    shelf.show(static_cast<int>(toys.size()), [&screen, toys](Widget& cell, int index) {
        const auto& toy = toys.at(static_cast<std::size_t>(index));
        const int held = app.player().materialNum(toy.id);
        showIcon(cell.get<Image>("image_toy"), Goods::item(toy.id));
        auto& count = cell.get<Label>("Label_47");
        count.setText(fmt::format("{}/{}", held, toy.num));
        count.setColor(held < toy.num ? Color{255, 210, 200, 255} : Color{190, 255, 160, 255});
        // The id is copied into the tap, which outlives this call, while the screen is only
        // referenced and must outlive the cells.
        cell.onTap([&screen, id = toy.id] { openWay(screen, doors::navigator, {.target = id}); });
    });
}

int priceOfMissing(const define::Amounts& toys)
{
    int price = 0;
    for (const auto& toy : toys)
        price += std::max(0, toy.num - app.player().materialNum(toy.id)) *
                 app.GameData->items.get(toy.id).buy_cash;
    return price;
}

bool hasToys(const define::Amounts& toys)
{
    // An empty list counts as satisfied.
    return std::ranges::all_of(
        toys, [](const auto& toy) { return app.player().materialNum(toy.id) >= toy.num; });
}
