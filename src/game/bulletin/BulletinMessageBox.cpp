/*
 * Slides one line at a time through the panel. starRunAction starts a chain: updateRunAction takes
 * a line from BulletinManager, moves it, and has steps_ call it again when the move is over, until
 * no line is left. An active steps_ therefore means that the box is running, and the check on each
 * frame derives the visibility from it.
 */
#include "game/bulletin/BulletinMessageBox.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"
#include "engine/ScrollView.hpp"
#include "game/App.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/UIRichText.hpp"

#include <algorithm>

static constexpr int textSize = 26;
static constexpr Size oneLine{10000, 100};
static constexpr float start = 1150;
// A line takes five seconds for its way. A longer one goes on until its end has been in view for
// about one.
static constexpr float shortestWay = 1022;
static constexpr float pointsPerSecond = shortestWay / 5;
static constexpr float endInView = 200;

// While a screen lies over the city, or somebody there speaks, nobody can read.
static bool isCovered()
{
    const auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current());
    const Screen* const layer = scene ? scene->gameLayer : nullptr;
    return layer && (!layer->visible() || layer->isTalking());
}

BulletinMessageBox::BulletinMessageBox()
    : Screen("ui/UIBulletin/UIBulletin_1.json"),
      panel_(get<ScrollView>("pan"))
{
    setVisible(false);
    everyFrame([this] {
        const bool covered = isCovered();
        panel_.setStill(covered);
        setVisible(steps_.active() && !covered);
    });
}

void BulletinMessageBox::starRunAction()
{
    if (steps_.active()) return;
    updateRunAction();
}

void BulletinMessageBox::closeRunAction()
{
    steps_.cancel();
    setVisible(false);
}

void BulletinMessageBox::updateRunAction()
{
    const auto message = app.BulletinManager->getFirstGongGao();
    if (!message) return closeRunAction();
    setVisible(!isCovered());
    if (text_) text_->remove();
    auto& text = panel_.add(make<UIRichText>(message->str, textSize, oneLine));
    text_ = &text;
    text.setAnchor({0, 0.5f});
    text.setPosition(start, message->posY);
    const float end = start + text.end().x;
    // In a panel 1000 wide, a line of 600 gives 1150 + 600 - 1000 + 200 = 950, so it goes 1022 in
    // 5 seconds; one of 900 goes 1250 in about 6.1.
    const float way = std::max(shortestWay, end - panel_.size().width + endInView);
    text.run(moveBy(way / pointsPerSecond, {-way, 0}));
    // Hangs on panel_ and not on the box, since panel_ is what setStill acts on while the city is
    // covered.
    steps_ = panel_.after(way / pointsPerSecond, [this] { updateRunAction(); });
}
