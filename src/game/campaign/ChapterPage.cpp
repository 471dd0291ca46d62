/*
 * Draws one chapter of the campaign map and keeps its buttons up to date. draw() is the way in: it
 * brings the map picture if it isn't there yet, makes a button for each place that has none,
 * dresses each one to fit its place, and at last animates the furthest open one. The buttons stay
 * from one drawing to the next, so whatever show() and setBtnStates() add to them must first clear
 * away what an earlier drawing left.
 */
#include "game/campaign/ChapterPage.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/pieces/HeroCell.hpp"
#include "game/pieces/Looks.hpp"
#include "game/player/GameData.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>

using namespace engine;
using Kind = MapPlace::Kind;
namespace ChapterType = Consts::ChapterType;

// What a button shows: to be pressed, held, and not open yet.
struct ButtonLook
{
    const char* open;
    const char* held;
    const char* locked;
};
static const std::map<Kind, ButtonLook> looks{
    {Kind::mini, {"stage_PVE-dd-01.png", "stage_PVE-dd-02.png", "stage_PVE-dd-01s.png"}},
    {Kind::bonus,
     {"stage_pve_baoxiang3.png", "stage_pve_baoxiang4.png", "stage_pve_baoxiang1.png"}},
    {Kind::main, {"stage_pve_btn1.png", "stage_pve_btn2.png", "stage_pve_btn3.png"}},
    {Kind::boss, {"st1_PVEboss_01.png", "st1_PVEboss_02.png", "st1_PVEboss_03.png"}}};

// Six frames lie side by side in the strip, each 148 wide, so frame 2 starts at x = 296.
static constexpr const char* markerStrip = "ui/stagebtn.png";
static constexpr int markerFrames = 6;
static constexpr Size markerSize{148, 156};
static constexpr double markerPace = 0.1;

// The members are made in the order the header declares them, and that order matters: the sample
// place is taken out of the layout before the layout joins the page, so only its copies are ever
// seen.
ChapterPage::ChapterPage(PlayerChapterInfo& chapter)
    : chapter_(chapter),
      layout_(loop().layouts.load("StagePageUI_1.ExportJson")),
      place_(std::static_pointer_cast<Widget>(layout_->get<Widget>("place").remove())),
      map_(add(layout_).get<Image>("img_chapter_map"))
{
    setSize(layout_->size());
}

void ChapterPage::showMap()
{
    // The picture doubles as the mark that all this was done. Without the check, each drawing
    // would lay another veil and another row of dots over the map.
    if (map_.picture().texture) return;
    const std::string picture =
        "ui/stage/" + (chapter_.img.empty() ? std::string("st1_mapMid.png") : chapter_.img);
    map_.setPicture(loop().pictures.file(picture));
    loop().pictures.forget(picture); // nobody but this page shows it
    if (chapter_.type == ChapterType::ELITE) {
        auto& veil = map_.add(make<Image>(loop().pictures.file("ui/stage/st3_elite.png")));
        veil.setSize(map_.size());
        veil.setAnchor({});
    }
    addDots();
}

// Foot by foot along the road.
void ChapterPage::addDots()
{
    if (chapter_.type == ChapterType::HEAVEN) return;
    const Picture dot =
        loop().pictures.file(chapter_.chapter_id <= 4 ? "ui/stage/pos1.png" : "ui/stage/pos2.png");
    for (const define::Point& point : app.GameData->getPosListByChapterId(chapter_.chapter_id)) {
        auto& step = layout_->add(make<Image>(dot));
        step.setScale(0.6f);
        step.setPosition(static_cast<float>(point.x), static_cast<float>(point.y));
    }
}

void ChapterPage::addPlace()
{
    // The number of buttons so far is the index of the next place. With two made, this reads
    // position 2, and the new button is named btn_stage3 because the name is set after it joins
    // the list.
    const define::Point& point =
        app.GameData->stagePlaces.get(chapter_.chapter_id).at(buttons_.size());
    auto& place = layout_->add(copy(*place_), 1);
    place.setPosition(static_cast<float>(point.x), static_cast<float>(point.y));
    auto& button = place.get<Button>("btn_stage");
    buttons_.push_back(&button);
    button.setName(fmt::format("btn_stage{}", buttons_.size()));
}

void ChapterPage::draw(const std::vector<MapPlace>& places, const Pressed& pressed)
{
    showMap();
    const auto room = app.GameData->stagePlaces.get(chapter_.chapter_id).size();
    bool anyOpen = false;
    furthest_ = 0;
    // Places beyond the known positions are left out: 12 places with 10 positions give 10 buttons.
    for (std::size_t i = 0; i < std::min(places.size(), room); ++i) {
        if (i == buttons_.size()) addPlace();
        Button& button = *buttons_[i];
        show(button, places[i]);
        // The callback is copied, since the draw() that received it is over by the time of a
        // press.
        button.onPress([pressed, &button, index = static_cast<int>(i)](Press press, const Touch&) {
            pressed(index, button, press);
        });
        if (!places[i].open) continue;
        anyOpen = true;
        // The last open place wins, even behind a closed one: open, closed, open gives 2. With
        // none open it stays 0, which is why anyOpen is passed on separately.
        furthest_ = static_cast<int>(i);
    }
    if (chapter_.type != ChapterType::HEAVEN) setBtnStates(anyOpen);
}

void ChapterPage::show(Button& button, const MapPlace& place) const
{
    const ButtonLook& look = looks.at(place.kind);
    const auto frame = [](const char* name) { return loop().pictures.frame(name); };
    const Picture normal = frame(place.open ? look.open : look.locked);
    // A closed place has the same picture held as not, so pressing it changes nothing to the eye.
    button.setPictures(normal, frame(place.open ? look.held : look.locked));
    // The size must be set before the face is, which is measured by the button.
    button.setSize(normal.size());
    showFace(button, place);
    const bool great = place.kind == Kind::main || place.kind == Kind::boss;
    const Node& around = *button.parent();
    around.get("btn_stagelock").setVisible(great && !place.open);
    auto& name = around.get<Label>("btn_stagename");
    // Heaven's small places are doors as well, which need their names.
    name.setText(great || chapter_.type == ChapterType::HEAVEN ? place.name : "");
    name.setOpacity(place.open ? 1 : 0.88f);
    auto& stars = around.get("star_stage");
    stars.setVisible(great && place.open && place.star);
    showStars(stars, place.star.value_or(0));
    around.get("stage_star").setVisible(!place.open && place.price > 0);
    around.get<Label>("num").setText(std::to_string(place.price));
}

void ChapterPage::showFace(Button& button, const MapPlace& place) const
{
    constexpr float share = 0.76f; // of the button, whose rim stays in sight
    const char* const name = "face";
    // The old face goes before the early return below, so a place that no longer has one doesn't
    // keep it.
    if (Node* const before = button.find(name)) before->remove();
    button.setTitle(place.number ? std::to_string(place.number) : "");
    if (place.face.empty()) return;
    auto& face = button.add(make<Image>(loop().pictures.file(place.face)));
    face.setName(name);
    // Both sides come from the width, so the face is square: 76 by 76 on a button 100 wide.
    face.setSize({button.size().width * share, button.size().width * share});
    face.setPosition(button.size().width / 2, button.size().height / 2);
    PublicApi::makeImageGray(face, !place.open);
}

// The furthest place that is open breathes, with a glow behind it.
void ChapterPage::setBtnStates(bool anyOpen)
{
    // Another place may have been the furthest before, and stopping it in mid-breath leaves it at
    // some size between 1 and 1.2.
    for (Button* const button : buttons_) {
        button->stopActions();
        button->setScale(1);
    }
    if (marker_) marker_->remove();
    marker_ = nullptr;
    if (!anyOpen) return;
    Button& furthest = button(furthest_);
    constexpr float larger = 1.2f;
    furthest.run(repeatForever(sequence(scaleTo(1, larger), scaleTo(1, 1))));

    Picture glow = loop().pictures.file(markerStrip);
    glow.area = {0, 0, markerSize.width, markerSize.height};
    marker_ = &furthest.parent()->add(make<Image>(glow), -1);
    // The lambda keeps its own picture and frame count, hence mutable. After frame 5 comes (5 + 1)
    // % 6 = 0, the start of the strip.
    marker_->every(markerPace, [marker = marker_, glow, frame = 0]() mutable {
        frame = (frame + 1) % markerFrames;
        glow.area.x = static_cast<float>(frame) * markerSize.width;
        marker->setPicture(glow);
    });
}
