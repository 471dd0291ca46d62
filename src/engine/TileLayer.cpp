/*
 * Draws a grid of tile numbers with the pictures of a shared tile set. Rows are counted from the
 * top while the node's y goes upwards, so each step from row to y subtracts from the height.
 * draw() works out which cells can touch the visible part and passes them to drawTile(), which
 * looks up the picture and turns it as the upper bits say. tile() and property() give the same
 * numbers without those bits.
 */
#include "engine/TileLayer.hpp"

#include "engine/Painter.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

// How a tile is turned stands in the upper bits of its number.
static constexpr std::uint32_t mirrored = 1u << 31;
static constexpr std::uint32_t upsideDown = 1u << 30;
static constexpr std::uint32_t transposed = 1u << 29;
// Bit 28 belongs neither to the number nor to the three marks; it is masked off and turns nothing.
static constexpr std::uint32_t numberBits = (1u << 28) - 1;

TileLayer::TileLayer(std::shared_ptr<const TileSet> set, int columns, int rows,
                     std::vector<std::uint32_t> tiles)
    : set_(std::move(set)),
      columns_(columns),
      rows_(rows),
      tiles_(std::move(tiles))
{
    setSize({static_cast<float>(columns) * set_->cell.width,
             static_cast<float>(rows) * set_->cell.height});
}

std::shared_ptr<Node> TileLayer::clone() const
{
    return std::shared_ptr<TileLayer>(new TileLayer(*this));
}

// Row by row from the top: column 3 of row 2 in 10 columns is 23. Nothing is checked here, so
// callers must keep to the grid.
std::size_t TileLayer::index(TileCoord at) const
{
    return static_cast<std::size_t>(at.y) * static_cast<std::size_t>(columns_) +
           static_cast<std::size_t>(at.x);
}

std::uint32_t TileLayer::tile(TileCoord at) const
{
    return has(at) ? tiles_[index(at)] & numberBits : 0;
}

std::string TileLayer::property(TileCoord at, const std::string& name) const
{
    const TileSet::Tile* const found = set_->find(tile(at));
    if (!found) return {};
    const auto value = found->properties.find(name);
    return value == found->properties.end() ? std::string() : value->second;
}

void TileLayer::draw(Painter& painter)
{
    const Size cell = set_->cell;
    const Rect seen = painter.seen();
    // Clamped while still a float, as casting a value that an int can't hold is undefined.
    const auto clamp = [](float value, int most) {
        return static_cast<int>(std::clamp(value, 0.f, static_cast<float>(most)));
    };
    // Large tiles reach into the cells to their right and above.
    const int left = clamp((seen.x - set_->largest.width) / cell.width, columns_);
    const int right = clamp((seen.x + seen.width) / cell.width + 1, columns_);
    const float top = size().height;
    // With a height of 320, cells and largest tiles of 16, and 100 to 200 in view, first is 7.5,
    // cut to 7, and last is 15.75, cut to 15, so rows 7 to 14 are drawn.
    const int first = clamp((top - seen.y - seen.height) / cell.height, rows_);
    const int last = clamp((top - seen.y + set_->largest.height) / cell.height + 1, rows_);
    for (int y = first; y < last; ++y)
        for (int x = left; x < right; ++x) drawTile(painter, {x, y});
}

void TileLayer::drawTile(Painter& painter, TileCoord at) const
{
    const std::uint32_t number = tiles_[index(at)];
    const TileSet::Tile* const tile = set_->find(number & numberBits);
    // Numbers that no picture was read for may still have an entry in the set.
    if (!tile || tile->picture.area.width <= 0) return;
    const Picture& picture = tile->picture;
    const Size extent = picture.size();
    const float x = static_cast<float>(at.x) * set_->cell.width;
    const float y = size().height - static_cast<float>(at.y + 1) * set_->cell.height;
    if (number <= numberBits)
        return painter.picture(picture, {x, y, extent.width, extent.height}, tint());

    // Turned around its middle.
    const float across = number & mirrored ? -1 : 1;
    const float up = number & upsideDown ? -1 : 1;
    const Vec2 middle{x + extent.width / 2, y + extent.height / 2};
    // Transposing swaps the axes. Both signs are negative because y goes up: the upper left corner
    // stays and the upper right one goes to the lower left.
    const Affine turn = number & transposed ? Affine{0, -up, -across, 0, middle.x, middle.y}
                                            : Affine{across, 0, 0, up, middle.x, middle.y};
    const auto before = painter.enter(turn, 1);
    painter.picture(picture, {-extent.width / 2, -extent.height / 2, extent.width, extent.height},
                    tint());
    painter.leave(before);
}

} // namespace engine
