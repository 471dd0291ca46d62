/*
 * Lays out a guide's words and shapes the box around them. say() builds the text first, because
 * fit() needs its measured size to choose the box's size, its edge and the places of its parts.
 * showSpeaker() narrows the text panel, and say() hands that panel's size to the text, hence the
 * order of the two.
 */
#include "game/guide/GuideHint.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/scenes/UIRichText.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr int fontSize = 23;
static constexpr float lineGap = 4;
static constexpr float speakerWidth = 176;
static constexpr Size rim{30, 22};           // between the box and its text
static constexpr Size smallest{220, 78};     // of the box
static constexpr Size withSpeaker{420, 150}; // who is as tall as that
static constexpr float arrowWidth = 40;

GuideHint::GuideHint()
{
    add(loop().layouts.load("UIGuide.ExportJson"));
}

void GuideHint::say(const std::vector<std::string>& lines, bool goesOnByTap, Vec2 target)
{
    setVisible(true);
    get<Image>("Image_6").setVisible(goesOnByTap);
    std::string text;
    for (const std::string& line : lines) text += fmt::format("<white>{}</><newline/>", line);
    auto& place = get<Widget>("Panel_tex");
    place.removeAllChildren();
    auto& words = place.add(make<UIRichText>(text, fontSize, place.size(), lineGap));
    words.setPosition(place.size().width / 2, place.size().height / 2);
    // The target is turned into the hint's own coordinates, in which fit() works.
    fit({words.textWidth(), words.textHeight()}, target - position());
}

void GuideHint::fit(Size text, Vec2 target)
{
    auto& box = get<Image>("Image_1");
    auto& arrow = get<Image>("Image_6");
    auto& place = get<Widget>("Panel_tex");
    const bool speaks = get<Image>("Image_3").visible();
    const Rect room{0, 42, 692, 150};
    const Size least = speaks ? withSpeaker : smallest;
    // Without a speaker but with the arrow, a text of 200 by 50 needs 200 + 60 + 40 = 300 by 50 +
    // 44 = 94.
    const float taken = (speaks ? speakerWidth : 0) + (arrow.visible() ? arrowWidth : 0);
    const Size size{std::clamp(text.width + 2 * rim.width + taken, least.width, room.width),
                    std::clamp(text.height + 2 * rim.height, least.height, room.height)};
    // The room's middle is at y 117. A target at 200 puts a box 94 high at the upper edge, low =
    // 42 + 150 - 94 = 98; a target at 100 leaves it at 42.
    const bool isUnder = target.y > room.middle().y;
    // Centred on the target until it meets a side. The width was held to the room's, so the upper
    // limit can't fall below 0.
    const float left = std::clamp(target.x - size.width / 2, 0.f, room.width - size.width);
    const float low = isUnder ? room.y + room.height - size.height : room.y;

    box.setSize(size);
    box.setPosition(left + size.width / 2, low + size.height / 2);
    // Brings the panel's top level with that of a text centred in the box: for heights 94 and 50
    // it is 72 above low, with 22 left over it.
    place.setPosition(left + rim.width + (speaks ? speakerWidth : 0),
                      low + (size.height + text.height) / 2 - place.size().height);
    arrow.setPosition(left + size.width - arrowWidth, low + arrowWidth - 6);
    get<Image>("Image_3").setPosition(left + 96, low + 6);
    get<Image>("Image_5").setPosition(left + 96, low + 16);
}

void GuideHint::showSpeaker(const std::string& speaker)
{
    auto& portrait = get<Image>("Image_3");
    auto& name = get<Image>("Image_5");
    portrait.setPicture(loop().pictures.frame(fmt::format("common_guide_{}.png", speaker)));
    name.setPicture(loop().pictures.frame(fmt::format("common_guide_{}_name.png", speaker)));
    // Only the first appearance takes room from the panel; otherwise each further call would
    // narrow it by another 176.
    if (!portrait.visible()) {
        auto& place = get<Widget>("Panel_tex");
        place.setSize({place.size().width - speakerWidth, place.size().height});
    }
    portrait.setVisible(true);
    name.setVisible(true);
}
