#pragma once

#include "engine/Node.hpp"
#include "engine/Pictures.hpp"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A tile by its column and row, counted from the map's upper left corner.
struct TileCoord
{
    int x = 0;
    int y = 0;

    friend constexpr bool operator==(TileCoord, TileCoord) = default;
};

using Properties = std::map<std::string, std::string>;

// What the tiles of a map look like. Tiles have numbers from 1 on; 0 is no tile.
struct TileSet
{
    struct Tile
    {
        Picture picture;
        Properties properties;
    };

    Size cell; // of the map's grid; a tile's picture may be larger and stands on the cell's corner
    Size largest;
    std::vector<Tile> tiles; // by their numbers

    const Tile* find(std::uint32_t number) const
    {
        return number > 0 && number < tiles.size() ? &tiles[number] : nullptr;
    }
};

// One layer of a map, a node as any other: it can be hidden, or taken out and put elsewhere. Only
// the tiles on the screen are drawn, however large the map is.
class TileLayer : public Node
{
public:
    TileLayer(std::shared_ptr<const TileSet> set, int columns, int rows,
              std::vector<std::uint32_t> tiles);

    int columns() const { return columns_; }
    int rows() const { return rows_; }
    // The tile's number, 0 for none or beyond the map's edge.
    std::uint32_t tile(TileCoord at) const;
    // What the map's maker has written on this tile, or nothing.
    std::string property(TileCoord at, const std::string& name) const;

protected:
    TileLayer(const TileLayer&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    bool has(TileCoord at) const
    {
        return at.x >= 0 && at.y >= 0 && at.x < columns_ && at.y < rows_;
    }
    std::size_t index(TileCoord at) const;
    void drawTile(Painter& painter, TileCoord at) const;

    std::shared_ptr<const TileSet> set_;
    int columns_;
    int rows_;
    std::vector<std::uint32_t> tiles_; // with the marks of mirrored ones
};

} // namespace engine
