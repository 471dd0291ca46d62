/*
 * Turns the JSON of fields and chapters into pictures of land, handed to the workshop as jobs, and
 * into tile maps, handed over as text. A field's roads, given in tiles, become lines of pixels
 * that both its picture and its tile map are made from, so that the two agree. Each job paints the
 * land first, then the landmarks over it, and saves after that. The jobs hold copies of their JSON
 * but a reference to the workshop, which has to outlive them.
 */
#include "Battlefields.hpp"

#include "Ground.hpp"
#include "Landscape.hpp"
#include "Shapes.hpp"

#include <fmt/format.h>

#include <fstream>

constexpr int columns = 100, rows = 30, tile = 48;
constexpr int width = columns * tile, height = rows * tile;
constexpr int horizon = 190; // from the top; nobody walks beyond it

// A point lies in the middle of its tile: column 3 becomes (3 + 0.5) * 48 = 168 pixels.
static std::vector<TileMap::Line> roadsOf(const json& field)
{
    std::vector<TileMap::Line> lines;
    for (const json& road : field["roads"]) {
        auto& line = lines.emplace_back();
        for (const json& at : road)
            line.emplace_back((double(at[0]) + 0.5) * tile, (double(at[1]) + 0.5) * tile);
    }
    return lines;
}

static void saveFront(const Canvas& front, const std::filesystem::path& stem, const std::string& id)
{
    // Has to come before the list is written: save() makes the folder, and an ofstream does not.
    front.save(stem.string() + ".png");
    json list{{"image", stem.filename().string() + ".png"}};
    // A front 4800 wide has cells of 192, so column 2 is the frame {384, 0, 192, height} with the
    // number 228.
    const int cell = front.width() / 25;
    for (int column = 0; column < 25; ++column)
        list["frames"][fmt::format("{}fg_{}.png", id, 226 + column)] = {column * cell, 0, cell,
                                                                        front.height()};
    std::ofstream(stem.string() + ".plist") << list.dump() << '\n';
}

// A field with more of its sky above it, in the colour that it has at the upper left, beside all
// clouds.
static Canvas under(int sky, Canvas field)
{
    if (sky == 0) return field;
    Canvas whole(width, height);
    const Color blue = field.mean(0.001, 0.002, 0.004, 0.006);
    useColor(whole.pen(), blue);
    cairo_paint(whole.pen());
    // stamp() takes the centre, so the field's upper edge comes to lie at `sky`: with 240 more
    // above, a field 1200 high is centred at 840 and ends at 1440.
    whole.stamp(field, width / 2.0, sky + field.height() / 2.0, width);
    constexpr int fading = 60; // so that nothing that shines is cut off
    useFill(whole.pen(), {colorText(blue), colorText(blue, 0)}, sky, sky + fading);
    cairo_rectangle(whole.pen(), 0, sky, width, fading);
    cairo_fill(whole.pen());
    return whole;
}

void addBattlefields(Workshop& workshop, const json& recipe, const json& fields)
{
    for (const auto& [name, field] : fields.at("fields").items()) {
        const std::string id = name;
        const json theme = fields["themes"].at(field["theme"].get<std::string>()), plan = field;
        const std::string folder = fmt::format("scene/quest/map{}/", id);
        workshop.add(
            folder + "bg/" + id + "_1.plist", {recipe, theme, plan},
            [&workshop, recipe, theme, plan, id, folder] {
                auto lines = roadsOf(plan);
                for (auto& line : lines) { // roads come from beyond the field and lead on
                    // The new ends, at x = 5000 and x = -200, keep the height of the point next to
                    // them, so a road needs at least one point.
                    line.insert(line.begin(), {width + 200, line.front().second});
                    line.emplace_back(-200, line.back().second);
                }
                const int above = plan.value("above", 0);
                Landscape land(workshop.artist(), recipe, theme, lines, width, height - above,
                               std::stoi(id));
                land.setRoadWidth(lines.size() == 1 ? 128 : lines.size() == 2 ? 100 : 78);
                Canvas ground = under(above, land.paint());
                // Comes after under(), so a landmark's place counts from the top of the whole
                // picture, added sky included.
                for (const json& landmark : plan.value("landmarks", json::array()))
                    workshop.artist().paintLayer(ground, landmark);
                const std::string stem = folder + "bg/" + id + "_";
                Cells{25, 10, {stem + "1", stem + "2", stem + "3"}, id + "bg_{:02}.jpg"}.save(
                    ground, workshop.target());
                saveFront(land.paintFront(height / 10),
                          workshop.target() / (folder + "fg/" + id + "fg"), id);
            });
        TileMap map(columns, rows, tile);
        map.lines = roadsOf(field);
        map.roadWidth = 128;
        const int sky = field.value("above", 0) + horizon + 50;
        // Blocks count from the bottom up: with nothing above, `sky` is 240, and the block goes
        // from 1200 to the upper edge at 1440.
        map.block(0, height - sky, width, sky);
        for (const json& area : field.value("blocked", json::array()))
            map.block(area[0], area[1], area[2], area[3]);
        workshop.addText("scene/quest/" + id + ".tmx", map.text("../"));
    }
}

// The land that a chapter's stages lie on, with a path from one to the next.
void addChapterMaps(Workshop& workshop, const json& recipe, const json& themes, const json& places)
{
    for (const auto& [name, stages] : places.items()) {
        const json theme = themes.at(recipe["chapters"].at(name).get<std::string>()),
                   common = recipe["battlefields"];
        const std::string file = "ui/stage/st" + name + "_mapMid.png";
        TileMap::Line path;
        // Stages are placed in pixels already, and their order is that of the path.
        for (const json& at : stages) path.emplace_back(at["x"], at["y"]);
        const int seed = std::stoi(name);
        const json landmarks = recipe["landmarks"].value(name, json::array());
        workshop.add(file, {theme, common, stages, landmarks}, [=, &workshop] {
            Landscape land(workshop.artist(), common, theme, {path}, 1334, 750, seed);
            land.setRoadWidth(46);
            land.setMargin(70); // for the stages' names
            land.setHorizon(70);
            Canvas map = land.paint();
            for (const json& landmark : landmarks) workshop.artist().paintLayer(map, landmark);
            map.save(workshop.target() / file);
        });
    }
}
