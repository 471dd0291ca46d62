/*
 * Builds the dimmed layer with its hole and the pulsing frame, each from a picture stretched over
 * a rectangle.
 */
#include "game/guide/GuideMask.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

using namespace engine;

static constexpr float frameRim = 15; // of the frame, on each side

static std::shared_ptr<Image> stretched(const char* picture, const Rect& over)
{
    // The frames are taken by name, so their sheet is loaded first.
    loop().pictures.loadSheet("ui/frames.plist");
    auto image = make<Image>(loop().pictures.frame(picture));
    image->setSize({over.width, over.height});
    image->setStretched(true);
    image->setPosition(over.middle());
    return image;
}

GuideMask::GuideMask(const Rect& hole, const char* shape, Color dim)
    : Clipper(stretched(shape, hole), true)
{
    add(make<ColorLayer>(dim, design));
}

std::shared_ptr<Image> guideFrame(const Rect& target, const char* picture)
{
    // A target of 100 by 40 gets a frame of 130 by 70; moving the corner by 15 as well keeps the
    // middle.
    auto frame = stretched(picture, {target.x - frameRim, target.y - frameRim,
                                     target.width + 2 * frameRim, target.height + 2 * frameRim});
    frame->run(repeatForever(sequence(fadeOut(1), fadeIn(1))));
    return frame;
}
