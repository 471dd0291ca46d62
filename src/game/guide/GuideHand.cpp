/*
 * Draws the hand of a guide and keeps it bobbing. The movement runs on the picture inside the
 * node, so placing or turning the node doesn't disturb it.
 */
#include "game/guide/GuideHand.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"

using namespace engine;

static constexpr Vec2 bob{0, 10};
static constexpr double bobTime = 0.5; // each way

static Picture handPicture()
{
    loop().pictures.loadSheet("ui/frames.plist");
    return loop().pictures.frame("common_zhiyin.png");
}

GuideHand::GuideHand(Vec2 anchor) : picture_(add(make<Sprite>(handPicture())))
{
    picture_.setAnchor(anchor);
    picture_.run(repeatForever(sequence(moveBy(bobTime, bob), moveBy(bobTime, bob * -1))));
}

void GuideHand::pointAt(Vec2 place, bool fromAbove)
{
    setVisible(true);
    setPosition(place);
    picture_.setScale(1, fromAbove ? -1.f : 1.f);
}

void GuideHand::pointLeftAt(Vec2 fingertip)
{
    // With a picture 100 high the wrist stands 110 to the right, so the turned hand reaches the
    // fingertip at the far end of its bob.
    pointAt(fingertip + Vec2{picture_.size().height + bob.y, 0}, false);
    setRotation(-90);
}
