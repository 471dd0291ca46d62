/*
 * Small helpers for how buttons, locked things and page dots look. They change the nodes they are
 * given and keep no state.
 */
#include "game/pieces/Looks.hpp"

#include "engine/Loop.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

void PublicApi::setButtonState(Widget& button, bool enabled)
{
    button.setEnabled(enabled);
    button.setTouchEnabled(enabled);
    button.setLook(enabled ? Look::plain : Look::grey);
}

void PublicApi::hidePrice(Widget& button, const char* caption)
{
    button.get("price").setVisible(false);
    button.get("price_icon").setVisible(false);
    // The caption moves to the middle of the button's width but keeps its height; the anchor must
    // be central for that.
    Node& text = button.get(caption);
    text.setAnchor({0.5f, 0.5f});
    text.setPosition(button.size().width / 2, text.y());
}

std::string PublicApi::levelMessage(int level, const std::string& feature)
{
    return fmt::format("{}级可解锁{}，请亲再努力一下呦", level, feature);
}

std::vector<float> PublicApi::getPageNumPosition(int pages, float spacing)
{
    std::vector<float> places;
    // The row is centred on the design width: three pages at 45 lie at the middle minus 45, the
    // middle, and the middle plus 45. Zero or fewer pages count as one.
    const float first = design.width / 2 - static_cast<float>(std::max(pages, 1) - 1) * spacing / 2;
    for (int i = 0; i < std::max(pages, 1); ++i)
        places.push_back(first + static_cast<float>(i) * spacing);
    return places;
}

std::shared_ptr<Sprite> PublicApi::getUnlockPic()
{
    auto picture = make<Sprite>(loop().pictures.file("ui/common_mengban.png"));
    picture->setAnchor({});
    return picture;
}

// Grey and shadow share the widget's single look, so the later call wins, and switching either off
// clears the other.
void PublicApi::makeImageGray(Widget& widget, bool gray)
{
    widget.setLook(gray ? Look::grey : Look::plain);
}
void PublicApi::makeImageShadow(Widget& widget, bool on)
{
    widget.setLook(on ? Look::shadow : Look::plain);
}

// Uses tint and opacity instead of a look, so it works on plain nodes; touches are not affected.
void PublicApi::setGrayButton(Node& node, bool gray)
{
    node.setTint(gray ? Color{100, 100, 100, 255} : white);
    node.setOpacity(gray ? 100 / 255.f : 1);
}
