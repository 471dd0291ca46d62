/*
 * Draws pictures and plain rectangles as nodes, and turns rows of pictures into animations. cut()
 * divides one texture into pictures, and showPictures() puts them on a sprite or image one after
 * another as a tween runs. A sprite takes on the size of each picture it is given.
 */
#include "engine/Sprite.hpp"

#include "engine/Image.hpp"
#include "engine/Painter.hpp"

#include <algorithm>

namespace engine {

Sprite::Sprite(Picture picture)
{
    setAnchor({0.5f, 0.5f});
    setPicture(std::move(picture));
}

void Sprite::setPicture(Picture picture)
{
    picture_ = std::move(picture);
    setSize(picture_.size());
}

std::shared_ptr<Node> Sprite::clone() const
{
    // make_shared() can't reach the protected copy constructor, hence the plain new.
    return std::shared_ptr<Sprite>(new Sprite(*this));
}

void Sprite::draw(Painter& painter)
{
    if (picture_.area.width <= 0) return;
    const auto before = painter.state();
    if (additive_) painter.setBlend(Painter::Blend::additive);
    painter.picture(picture_, {0, 0, size().width, size().height}, tint());
    // Brings back the earlier state, so additive blending doesn't spread to what is drawn next.
    painter.leave(before);
}

std::vector<Picture> cut(const Picture& sheet, Size each, int count)
{
    // A sheet 100 wide with cells 30 wide has 3 columns, so picture 4 lies in column 1 of row 1.
    // The height isn't checked: count must fit the sheet.
    const int columns = std::max(1, static_cast<int>(sheet.area.width / each.width));
    std::vector<Picture> pictures;
    for (int i = 0; i < count; ++i) {
        const auto column = static_cast<float>(i % columns);
        const auto row = static_cast<float>(i / columns);
        const Rect area{sheet.area.x + column * each.width, sheet.area.y + row * each.height,
                        each.width, each.height};
        pictures.push_back({sheet.texture, area, {}});
    }
    return pictures;
}

TweenAction showPictures(double secondsEach, std::vector<Picture> pictures)
{
    // Counted before the move below empties the list.
    const std::size_t count = pictures.size();
    const auto show = [pictures = std::move(pictures)](Node& node, float way) {
        if (pictures.empty()) return;
        const auto reached = static_cast<std::size_t>(way * static_cast<float>(pictures.size()));
        // With 4 pictures, way 0.6 gives 2, and way 1 gives 4, which is held to the last, 3.
        const Picture& picture = pictures[std::min(reached, pictures.size() - 1)];
        if (auto* const sprite = dynamic_cast<Sprite*>(&node))
            sprite->setPicture(picture);
        else if (auto* const image = dynamic_cast<Image*>(&node))
            image->setPicture(picture);
    };
    return std::make_unique<Tween>(secondsEach * static_cast<double>(count),
                                   [show](Node&) -> Tween::Step { return show; });
}

ColorLayer::ColorLayer(Color color, Size size)
{
    setTint(color);
    setSize(size);
}

std::shared_ptr<Node> ColorLayer::clone() const
{
    return std::shared_ptr<ColorLayer>(new ColorLayer(*this));
}

void ColorLayer::draw(Painter& painter)
{
    painter.fill({0, 0, size().width, size().height}, tint());
}

} // namespace engine
