/*
 * Cuts a tagged string into pieces from front to back and lays them out as child labels and images
 * at a pen. The pen starts in the top left corner; text and images move it to where they end, and
 * `breakLine` takes it back to the left, one line down. `setStringText` removes the earlier
 * children and resets the pen and `widest_`, so it can be called again. `textHeight` reads where
 * the last layout left the pen.
 */
#include "game/scenes/UIRichText.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <utility>

using namespace engine;

static constexpr std::string_view lineBreak = "<newline/>";
static constexpr std::string_view closing = "</>";

static constexpr std::array<std::pair<std::string_view, Color>, 15> colors{{
    {"red", {216, 40, 48, 255}},
    {"blue", {37, 222, 255, 255}},
    {"cyan", {109, 219, 51, 255}},
    {"white", {255, 255, 255, 255}},
    {"wheat", {240, 204, 30, 255}},
    {"yellow", {255, 255, 0, 255}},
    {"black", {0, 0, 0, 255}},
    {"purple", {199, 61, 250, 255}},
    {"orange", {255, 104, 22, 255}},
    {"battleyellow", {254, 232, 46, 255}},
    {"stageyellow", {247, 255, 28, 255}},
    {"noticeyellow", {254, 241, 107, 255}},
    {"noticewhite", {255, 255, 255, 255}},
    {"battlegreen", {187, 237, 53, 255}},
    {"guildorange", {255, 186, 65, 255}},
}};
static constexpr std::array<std::string_view, 3> images{"bulletin_time", "bulletin_type_gm",
                                                        "bulletin_type_play"};

UIRichText::UIRichText(std::string_view text, int fontSize, Size size, float verticalSpace)
    : fontSize_(fontSize),
      verticalSpace_(verticalSpace),
      lineHeight_(loop().fonts.get(Consts::DefaultFont, fontSize).height() + verticalSpace)
{
    setAnchor({0.5f, 0.5f});
    setSize(size);
    setStringText(text);
}

void UIRichText::setStringText(std::string_view text)
{
    removeAllChildren();
    pen_ = {0, size().height};
    widest_ = 0;
    while (!text.empty()) {
        if (text.starts_with(lineBreak)) {
            breakLine();
            text.remove_prefix(lineBreak.size());
            continue;
        }
        // A run that nobody closed ends with its line.
        const std::size_t end = std::min(text.find(closing), text.find(lineBreak));
        addSegment(text.substr(0, end));
        if (end == text.npos) return;
        text.remove_prefix(end);
        text.remove_prefix(text.find('>') + 1);
    }
}

// With a height of 100, a line height of 24 and text on the second line, the pen is at y 76, which
// gives 100 - 76 + 24 = 48. At x 0 the pen's line is still empty and adds nothing.
float UIRichText::textHeight() const
{
    const float lastLine = pen_.x > 0 ? lineHeight_ : 0;
    return size().height - pen_.y + lastLine;
}

// What stands before a closing tag: a run in a colour, or the key of an image.
void UIRichText::addSegment(std::string_view segment)
{
    for (const auto& [name, color] : colors) {
        // The brackets belong to what is searched for, so "yellow" isn't found inside
        // "<battleyellow>".
        const std::string tag = fmt::format("<{}>", name);
        const std::size_t at = segment.find(tag);
        if (at == segment.npos) continue;
        addText(segment.substr(at + tag.size()), color);
        return;
    }
    // Without a '>' `rfind` gives npos, and npos + 1 wraps to 0, so the whole segment is the key.
    // A key that isn't listed draws nothing.
    const std::string_view key = segment.substr(segment.rfind('>') + 1);
    if (std::ranges::find(images, key) != images.end()) addImage(key);
}

void UIRichText::breakLine()
{
    pen_ = {0, pen_.y - lineHeight_};
}

void UIRichText::addText(std::string_view text, Color color)
{
    // The label begins at the left edge even if the pen is at x 40; the indent of 40 keeps its
    // text clear of what stands there already.
    const TextStyle style{.font = Consts::DefaultFont,
                          .size = fontSize_,
                          .color = color,
                          .box = {size().width, 0},
                          .lineGap = verticalSpace_,
                          .indent = pen_.x};
    auto& label = add(make<Label>(std::string(text), style));
    label.setAnchor({0, 1});
    label.setPosition(0, pen_.y);
    // An end below the first line means that the text has wrapped, which counts as the full width.
    widest_ = std::max(widest_, label.end().y > 0 ? size().width : label.end().x);
    pen_ = {label.end().x, pen_.y - label.end().y};
}

void UIRichText::addImage(std::string_view key)
{
    auto image = make<Image>(loop().pictures.file(fmt::format("icon/richimg/{}.png", key)));
    // Shrinks to the line but doesn't enlarge: at a line height of 30, an image 60 high gets a
    // scale of 0.5.
    const float scale = std::min(1.f, lineHeight_ / image->size().height);
    const float width = scale * image->size().width;
    // At the start of a line even an image that is too wide stays, as a new line would give it no
    // more room.
    if (pen_.x > 0 && pen_.x + width > size().width) breakLine();
    image->setScale(scale);
    image->setAnchor({0, 0.5f});
    image->setPosition(pen_.x, pen_.y - lineHeight_ / 2);
    add(image);
    pen_.x += width;
    widest_ = std::max(widest_, pen_.x);
}
