#pragma once

#include "engine/TileLayer.hpp"

#include <optional>

namespace pugi {
class xml_node;
}

namespace engine {

// Something that was marked on a map: a place, a region or a way.
struct MapObject
{
    std::string name;
    std::string type;
    Rect place;               // from the map's lower left corner
    std::vector<Vec2> points; // of a way or an outline, in the map's space
    Properties properties;
};

// A map in the TMX format, drawn from above. Its layers are child nodes by their names:
// `map.get<TileLayer>("fg")`. A map that is missing or broken says so, and shows what can be read
// of it.
class TileMap : public Node
{
public:
    explicit TileMap(const std::string& file);

    int columns() const { return columns_; }
    int rows() const { return rows_; }
    Size tileSize() const { return set_->cell; }

    // The tile at a point of this node's space, which may lie beyond the map's edge.
    TileCoord tileAt(Vec2 point) const;
    Vec2 middleOf(TileCoord tile) const;
    bool contains(TileCoord tile) const;

    const Properties& properties() const { return properties_; }
    // What a group marks, or nothing if there is no such group.
    const std::vector<MapObject>& objects(const std::string& group) const;

protected:
    TileMap(const TileMap&) = default;
    std::shared_ptr<Node> clone() const override;

private:
    void read(const std::string& file);
    void readTiles(const pugi::xml_node& from, const std::string& folder, TileSet& set);
    void readLayer(const pugi::xml_node& from);
    void readObjects(const pugi::xml_node& from);

    int columns_ = 0;
    int rows_ = 0;
    std::shared_ptr<const TileSet> set_ = std::make_shared<TileSet>(TileSet{{1, 1}, {1, 1}, {}});
    Properties properties_;
    std::map<std::string, std::vector<MapObject>> objects_;
};

} // namespace engine
