/*
 * Covers the whole design area with a touchable widget, a spinner turning in its middle, and
 * prints a line for each press that begins on it.
 */
#include "game/scenes/LoadingStatus.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

#include <fmt/format.h>

using namespace engine;

LoadingStatus::LoadingStatus()
    : spinner_(add(make<Sprite>(loop().pictures.file("ui/GUI/Shape1.png"))))
{
    setSize(design);
    spinner_.setPosition(design.width / 2, design.height / 2);
    spinner_.run(repeatForever(rotateBy(10, 3600)));
    setTouchEnabled(true);
    onPress([](Press press, const Touch&) {
        if (press == Press::began)
            fmt::print(
                "LoadingStatus,屏蔽层没有去掉，不要对其进行setVisible(false)操作，要进行self:"
                "hide()\n");
    });
}

void LoadingStatus::hide()
{
    setTag(0); // whoever looks for an overlay now needs a new one
    // The cover holds until the next frame, even if its spinner is out of sight.
    afterFrames(1, [this] { remove(); });
}
