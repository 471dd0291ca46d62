/*
 * Reads a TMX map into child nodes and lists of marked objects. The constructor calls read(),
 * which sets the grid first, since layers need its size and objects its height, and then takes the
 * tile sets, layers and object groups in the file's order. All tile sets fill one TileSet that the
 * layers share. Errors are thrown with a short text and caught at two levels: around each part, so
 * that the rest is still read, and around the whole map. The file's y goes down and the node's
 * goes up, so places are flipped on reading and again in tileAt() and middleOf().
 */
#include "engine/TileMap.hpp"

#include "engine/Guard.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <pugixml.hpp>

#include <charconv>
#include <cmath>
#include <cstring>
#include <zlib.h>

namespace engine {

// --- The tiles of a layer, as numbers in text, or packed

static std::string decodeBase64(std::string text)
{
    // Map files may break and indent the text. The size below and the test for padding at the end
    // need it without spaces.
    std::erase_if(text, [](unsigned char letter) { return std::isspace(letter); });
    std::string data(text.size() / 4 * 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()),
                                     reinterpret_cast<const unsigned char*>(text.data()),
                                     static_cast<int>(text.size()));
    if (size < 0) throw Error("it is no base64");
    // EVP_DecodeBlock writes three bytes for every four letters and counts padding as zero bytes,
    // which have to go again: "AQAAAA==" gives 6 bytes, of which 4 are real.
    const auto padding = static_cast<std::size_t>(text.ends_with("==")  ? 2
                                                  : text.ends_with("=") ? 1
                                                                        : 0);
    data.resize(data.size() - padding);
    return data;
}

static std::string unpack(std::string packed, std::size_t size)
{
    // 15 is the largest window, and adding 32 lets zlib tell by the header which of the two
    // formats it is.
    constexpr int zlibOrGzip = 15 + 32;
    std::string data(size, '\0');
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(data.data());
    stream.avail_out = static_cast<uInt>(size);
    if (inflateInit2(&stream, zlibOrGzip) != Z_OK) throw Error("it can't be unpacked");
    // No more than size bytes are written. The result isn't looked at: data that breaks off early
    // leaves fewer bytes, and the count in readTileNumbers() then refuses the layer.
    inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    data.resize(stream.total_out);
    return data;
}

static std::vector<std::uint32_t> readNumbers(const char* text)
{
    std::vector<std::uint32_t> numbers;
    for (const char* const end = text + std::strlen(text); text < end;) {
        std::uint32_t number = 0;
        const auto [next, error] = std::from_chars(text, end, number);
        if (error == std::errc{}) numbers.push_back(number);
        // from_chars skips nothing, so commas and line ends are stepped over one by one. In "12,7"
        // it reads 12, fails at the comma, moves on by one and reads 7.
        text = next == text || error != std::errc{} ? text + 1 : next;
    }
    return numbers;
}

static std::vector<std::uint32_t> readTileNumbers(const pugi::xml_node& data, std::size_t count)
{
    const std::string encoding = data.attribute("encoding").value();
    const std::string compression = data.attribute("compression").value();
    std::vector<std::uint32_t> tiles;
    if (encoding == "csv") {
        tiles = readNumbers(data.text().get());
    } else if (encoding == "base64") {
        if (!compression.empty() && compression != "zlib" && compression != "gzip")
            throw Error(fmt::format("it is packed with '{}'", compression));
        std::string bytes = decodeBase64(data.text().get());
        if (!compression.empty()) bytes = unpack(std::move(bytes), count * 4);
        // Each number is four bytes, lowest first, put together by hand so that the machine's own
        // byte order doesn't matter: 2C 01 00 00 is 300. The marks for turned tiles are in the
        // last byte.
        for (std::size_t i = 0; i + 3 < bytes.size(); i += 4) {
            const auto byte = [&](std::size_t at) {
                return static_cast<std::uint32_t>(static_cast<unsigned char>(bytes[i + at]))
                       << (8 * at);
            };
            tiles.push_back(byte(0) | byte(1) | byte(2) | byte(3));
        }
    } else if (encoding.empty()) {
        for (const auto tile : data.children("tile"))
            tiles.push_back(tile.attribute("gid").as_uint());
    } else {
        throw Error(fmt::format("it is written as '{}'", encoding));
    }
    // TileLayer looks tiles up by column and row without checking the length, so there must be
    // exactly one number for each cell.
    if (tiles.size() != count)
        throw Error(fmt::format("it has {} tiles instead of {}", tiles.size(), count));
    return tiles;
}

// --- The map

static Properties readProperties(const pugi::xml_node& from)
{
    Properties properties;
    for (const auto one : from.child("properties").children("property")) {
        const auto value = one.attribute("value");
        // A property of several lines has its value as text inside the element instead of in the
        // attribute. An attribute that is there but empty still counts. Of two with the same name,
        // the later one stays.
        properties[one.attribute("name").value()] = value ? value.value() : one.text().get();
    }
    return properties;
}

TileMap::TileMap(const std::string& file)
{
    // Nothing gets out of the constructor as an exception derived from std::exception. If the file
    // is missing, the map has no columns or rows, and the first set_ with cells of 1 x 1 keeps
    // tileAt() from dividing by zero.
    try {
        read(file);
    } catch (const std::exception& error) {
        complain(fmt::format("{}: {}", file, error.what()));
    }
}

std::shared_ptr<Node> TileMap::clone() const
{
    return std::shared_ptr<TileMap>(new TileMap(*this));
}

static pugi::xml_document parse(const std::string& file)
{
    const auto text = loop().files.read(file);
    if (!text) throw Error(fmt::format("there is no '{}'", file));
    pugi::xml_document document;
    if (const auto result = document.load_string(text->c_str()); !result)
        throw Error(fmt::format("{} at byte {}", result.description(), result.offset));
    return document;
}

void TileMap::read(const std::string& file)
{
    const auto document = parse(file);
    const auto map = document.child("map");
    const std::string orientation = map.attribute("orientation").value();
    if (orientation != "orthogonal")
        throw Error(fmt::format("it is '{}', not orthogonal", orientation));
    columns_ = map.attribute("width").as_int();
    rows_ = map.attribute("height").as_int();
    // Keeps the memory for a layer within bounds: at most 4096 * 4096 tiles, or 67,108,864 bytes
    // to unpack, which fits zlib's 32-bit counts.
    constexpr int most = 4096;
    if (columns_ <= 0 || rows_ <= 0 || columns_ > most || rows_ > most)
        throw Error(fmt::format("a map can't be {} x {} tiles", columns_, rows_));

    auto set = std::make_shared<TileSet>();
    // At least 1, as drawing and tileAt() divide by the cell's size.
    set->cell = {std::max(1.f, map.attribute("tilewidth").as_float()),
                 std::max(1.f, map.attribute("tileheight").as_float())};
    set->largest = set->cell;
    // set_ and set are the same object, read-only through set_. A layer made before a later tile
    // set is read therefore still finds its tiles.
    set_ = set;
    setSize({static_cast<float>(columns_) * set->cell.width,
             static_cast<float>(rows_) * set->cell.height});
    properties_ = readProperties(map);

    // One broken layer or group doesn't take the others with it.
    const auto attempt = [&](const pugi::xml_node& part, auto&& reading) {
        try {
            reading();
        } catch (const std::exception& error) {
            complain(fmt::format("{}: {} '{}': {}", file, part.name(),
                                 part.attribute("name").value(), error.what()));
        }
    };
    // "maps/cave.tmx" gives "maps/". Without a slash, rfind returns npos, which wraps to 0 when 1
    // is added, and the folder is empty.
    const std::string folder = file.substr(0, file.rfind('/') + 1);
    for (const auto part : map.children()) {
        const std::string kind = part.name();
        if (kind == "tileset") attempt(part, [&] { readTiles(part, folder, *set); });
        if (kind == "layer") attempt(part, [&] { readLayer(part); });
        if (kind == "objectgroup") attempt(part, [&] { readObjects(part); });
    }
}

// Files that a map names lie beside it, or, beginning with a slash, anywhere in the resources.
static std::string beside(const std::string& folder, const std::string& file)
{
    return file.starts_with('/') ? file.substr(1) : folder + file;
}

// The tiles lie side by side in one picture, or each has a file of its own.
void TileMap::readTiles(const pugi::xml_node& from, const std::string& folder, TileSet& set)
{
    // The set's tiles are numbered from 0 within it and moved up by this on the map. It stands in
    // the map itself, even when the rest of the set is in a file of its own.
    const auto first = from.attribute("firstgid").as_uint(1);
    // Makes room as needed; numbers in between stay without a picture. The reference holds only
    // until the next call, which may move the tiles.
    const auto at = [&](std::uint32_t number) -> TileSet::Tile& {
        constexpr std::uint32_t most = 100'000;
        if (number >= most) throw Error(fmt::format("a tile can't have the number {}", number));
        if (number >= set.tiles.size()) set.tiles.resize(number + 1);
        return set.tiles[number];
    };
    // Declared out here because tiles points into it until the end of the method.
    pugi::xml_document outside;
    const std::string source = from.attribute("source").value();
    if (!source.empty()) outside = parse(beside(folder, source));
    const pugi::xml_node tiles = source.empty() ? from : outside.child("tileset");

    if (const std::string image = tiles.child("image").attribute("source").value();
        !image.empty()) {
        const Picture sheet = loop().pictures.file(beside(folder, image));
        const float width = tiles.attribute("tilewidth").as_float();
        const float height = tiles.attribute("tileheight").as_float();
        // With no width and no gap, x would stay where it is in the loop below.
        if (width <= 0 || height <= 0) throw Error("its tiles have no size");
        const float gap = tiles.attribute("spacing").as_float();
        const float margin = tiles.attribute("margin").as_float();
        std::uint32_t number = first;
        // Only whole tiles count, numbered row by row. With a margin of 1, a gap of 2 and a width
        // of 16, a sheet 53 wide has tiles at 1, 19 and 37; the last ends exactly at 53.
        for (float y = margin; y + height <= sheet.area.height; y += height + gap)
            for (float x = margin; x + width <= sheet.area.width; x += width + gap)
                at(number++).picture = {sheet.texture, {x, y, width, height}, {}};
    }
    // Adds to what the sheet gave: with a first number of 65, id 3 is tile 68. A picture of its
    // own replaces the one cut from the sheet.
    for (const auto tile : tiles.children("tile")) {
        auto& known = at(first + tile.attribute("id").as_uint());
        known.properties = readProperties(tile);
        if (const std::string image = tile.child("image").attribute("source").value();
            !image.empty())
            known.picture = loop().pictures.file(beside(folder, image));
    }
    // Goes through the tiles of all sets read so far and starts from the cell's size, so largest
    // is never smaller than a cell. TileLayer::draw() widens its range by it.
    for (const TileSet::Tile& tile : set.tiles)
        set.largest = {std::max(set.largest.width, tile.picture.area.width),
                       std::max(set.largest.height, tile.picture.area.height)};
}

void TileMap::readLayer(const pugi::xml_node& from)
{
    const auto count = static_cast<std::size_t>(columns_) * static_cast<std::size_t>(rows_);
    // If the numbers can't be read, this throws before anything is added, so a broken layer is
    // left out as a whole.
    auto layer = make<TileLayer>(set_, columns_, rows_, readTileNumbers(from.child("data"), count));
    layer->setName(from.attribute("name").value());
    layer->setVisible(from.attribute("visible").as_bool(true));
    layer->setOpacity(from.attribute("opacity").as_float(1));
    // The offset counts downwards in the file, hence the minus.
    layer->setPosition(from.attribute("offsetx").as_float(), -from.attribute("offsety").as_float());
    add(layer);
}

void TileMap::readObjects(const pugi::xml_node& from)
{
    // Creates the group even if it has no objects. Groups of the same name run together into one
    // list.
    auto& group = objects_[from.attribute("name").value()];
    for (const auto one : from.children("object")) {
        const float width = one.attribute("width").as_float();
        const float height = one.attribute("height").as_float();
        const Vec2 corner{one.attribute("x").as_float(),
                          size().height - one.attribute("y").as_float()};
        // The file gives the upper left corner, but for an object with a gid, which shows a tile,
        // the lower left. On a map 320 high, y 100 becomes 220; a plain object 40 high then has
        // its lower edge at 180.
        MapObject object{
            one.attribute("name").value(),
            one.attribute("type").value(),
            {corner.x, one.attribute("gid") ? corner.y : corner.y - height, width, height},
            {},
            readProperties(one)};
        const auto way = one.child("polyline") ? one.child("polyline") : one.child("polygon");
        const char* text = way.attribute("points").value();
        // Points count from the object's corner, with y down: "0,0 16,8" at (100, 220) gives (100,
        // 220) and (116, 212). An object without a way has an empty text here and gets no points.
        for (float x = 0, y = 0; std::sscanf(text, "%f,%f", &x, &y) == 2;) {
            object.points.push_back({corner.x + x, corner.y - y});
            text = std::strchr(text, ' ');
            if (!text) break;
            ++text;
        }
        group.push_back(std::move(object));
    }
}

// Rounds down instead of towards zero, so that a point just left of the map is in column -1 and
// not in 0. At a height of 320 and cells of 16, y 200 is 7.5 rows from the top, which is row 7.
TileCoord TileMap::tileAt(Vec2 point) const
{
    return {static_cast<int>(std::floor(point.x / set_->cell.width)),
            static_cast<int>(std::floor((size().height - point.y) / set_->cell.height))};
}

// The way back from tileAt(): row 7 in that map has its middle at 320 - 7.5 * 16 = 200. The tile
// may lie beyond the edge.
Vec2 TileMap::middleOf(TileCoord tile) const
{
    return {(static_cast<float>(tile.x) + 0.5f) * set_->cell.width,
            size().height - (static_cast<float>(tile.y) + 0.5f) * set_->cell.height};
}

bool TileMap::contains(TileCoord tile) const
{
    return tile.x >= 0 && tile.y >= 0 && tile.x < columns_ && tile.y < rows_;
}

const std::vector<MapObject>& TileMap::objects(const std::string& group) const
{
    // Static because a reference is returned, which has to stay valid after the call.
    static const std::vector<MapObject> none;
    const auto found = objects_.find(group);
    return found == objects_.end() ? none : found->second;
}

} // namespace engine
