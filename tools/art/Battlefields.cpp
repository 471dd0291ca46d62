#include "Battlefields.hpp"

#include "Ground.hpp"
#include "Names.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <random>

namespace {

constexpr int columns = 100, rows = 30, tile = 48;
constexpr double width = columns * tile, height = rows * tile;
constexpr double horizon = 190; // from the top; nobody walks beyond it

const Color black{0.05, 0.03, 0.1, 1};
const Color white{1, 1, 1, 1};

std::string text(const Color& color, double alpha = 1)
{
    const auto part = [](double share) {
        return int(std::lround(std::clamp(share, 0.0, 1.0) * 255));
    };
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", part(color.red), part(color.green),
                       part(color.blue), part(alpha));
}

class Battlefield
{
public:
    Battlefield(const Artist& artist, const json& recipe, const json& theme, const json& field,
                int seed)
        : artist_(artist),
          canvas_(int(width), int(height)),
          ground_(parseColor(theme["ground"])),
          road_(parseColor(theme["road"])),
          dark_(ground_.red + ground_.green + ground_.blue < 1.4),
          random_(unsigned(seed) * 7919 + 3)
    {
        const auto big = splitEmoji(recipe["big"]);
        for (const std::string& thing : splitEmoji(theme["things"])) {
            const bool tall = std::ranges::find(big, thing) != big.end();
            (tall ? tall_ : small_).push_back(thing);
        }
        if (tall_.empty()) tall_ = splitEmoji(recipe["trees"]);
        lines_ = roads(field);
        for (auto& line : lines_) { // roads come from beyond the field and lead on
            line.insert(line.begin(), {width + 200, line.front().second});
            line.emplace_back(-200, line.back().second);
        }
    }

    static std::vector<TileMap::Line> roads(const json& field)
    {
        std::vector<TileMap::Line> lines;
        for (const json& road : field["roads"]) {
            auto& line = lines.emplace_back();
            for (const json& at : road)
                line.emplace_back((double(at[0]) + 0.5) * tile, (double(at[1]) + 0.5) * tile);
        }
        return lines;
    }

    Canvas paint()
    {
        paintLand();
        paintGrass();
        paintRoads();
        paintThings();
        return canvas_;
    }

    // What stands so near that it hides the feet of those behind it: the lowest row of cells.
    Canvas paintFront()
    {
        Canvas front(int(width), int(height / 10));
        const auto low = text(ground_.mixed(black, 0.22)), high = text(ground_.mixed(white, 0.1));
        artist_.paintLayer(front, {{"hills", {height / 10 - 22, 10}},
                                   {"wave", 420},
                                   {"seed", seed_++},
                                   {"fill", {high, low}},
                                   {"edge", {text(ground_.mixed(white, 0.4)), 3}}});
        artist_.paintLayer(front, {{"scatter", small_},
                                   {"area", {0, height / 10 - 16, width, 12}},
                                   {"count", 46},
                                   {"size", {54, 76}},
                                   {"seed", seed_++}});
        return front;
    }

private:
    void paintLand()
    {
        const Color air = dark_ ? parseColor("#252a58") : parseColor("#7cc4f0");
        const Color haze = ground_.mixed(dark_ ? parseColor("#6a5a9c") : white, 0.62);
        add({{"box", "flat"},
             {"area", {0, 0, width, horizon + 40}},
             {"fill", {text(air), text(haze)}}});
        add({{"scatter", {"☁️"}},
             {"area", {0, 34, width, 60}},
             {"count", 16},
             {"size", {90, 170}},
             {"alpha", dark_ ? 0.25 : 0.85},
             {"stand", false},
             {"seed", seed_++}});
        add({{"hills", {horizon - 54, 34}},
             {"wave", 700},
             {"seed", seed_++},
             {"fill", {text(haze.mixed(air, 0.35)), text(haze)}}});
        add({{"hills", {horizon - 18, 20}},
             {"wave", 460},
             {"seed", seed_++},
             {"fill", {text(ground_.mixed(haze, 0.55)), text(ground_)}},
             {"bottom", horizon + 120}});
        add({{"hills", {horizon + 14, 8}},
             {"wave", 900},
             {"seed", seed_++},
             {"fill",
              {text(ground_.mixed(white, 0.2)), text(ground_), text(ground_.mixed(black, 0.16))}},
             {"edge", {text(ground_.mixed(white, 0.45)), 3}}});
        add({{"scatter", tall_},
             {"area", {0, horizon - 4, width, 56}},
             {"count", 74},
             {"mirror", false},
             {"size", {84, 128}},
             {"seed", seed_++}});
    }

    void paintGrass()
    {
        for (int i = 0; i < 130; ++i) { // the ground is not even
            const Color shade = ground_.mixed(share() < 0.5 ? white : black, 0.25);
            add({{"glow", text(shade, 0.5)},
                 {"at", {width * share(), horizon + 90 + (height - horizon) * share()}},
                 {"radius", 90 + 190 * share()},
                 {"flat", 0.4}});
        }
        cairo_t* pen = canvas_.pen();
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_width(pen, 3);
        for (int i = 0; i < 900; ++i) {
            const Color blade = ground_.mixed(share() < 0.6 ? black : white, 0.3);
            cairo_set_source_rgba(pen, blade.red, blade.green, blade.blue, 0.55);
            const double x = width * share(), y = horizon + 80 + (height - horizon - 80) * share();
            for (const double lean : {-6.0, 0.0, 6.0}) {
                cairo_move_to(pen, x + lean * 0.3, y);
                cairo_line_to(pen, x + lean, y - 8 - 3 * share());
            }
            cairo_stroke(pen);
        }
    }

    void paintRoads()
    {
        const auto stroke = [this](double size, const Color& color, double alpha, double down) {
            cairo_t* pen = canvas_.pen();
            cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
            cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
            for (const auto& line : lines_) trace(line, down);
            cairo_set_source_rgba(pen, color.red, color.green, color.blue, alpha);
            cairo_set_line_width(pen, size);
            cairo_stroke(pen);
        };
        stroke(150, ground_.mixed(black, 0.4), 0.35, 6);
        stroke(138, road_.mixed(black, 0.34), 1, 3);
        stroke(128, road_, 1, 0);
        stroke(84, road_.mixed(white, 0.3), 0.5, -4);
        for (const auto& line : lines_) // stones lie about
            for (int i = 0; i < 60; ++i) {
                const auto [x, y] = line[size_t(share() * double(line.size() - 1))];
                const auto [u, v] =
                    line[std::min(line.size() - 1, size_t(share() * double(line.size())))];
                const double along = share(), px = x + (u - x) * along,
                             py = height - (y + (v - y) * along);
                if (clear(px, height - py) > 52) continue;
                cairo_t* pen = canvas_.pen();
                const Color stone = road_.mixed(share() < 0.5 ? black : white, 0.3);
                cairo_set_source_rgba(pen, stone.red, stone.green, stone.blue, 0.6);
                cairo_save(pen);
                cairo_translate(pen, px, py + 44 * (share() - 0.5));
                cairo_scale(pen, 1, 0.55);
                cairo_arc(pen, 0, 0, 3 + 5 * share(), 0, 7);
                cairo_restore(pen);
                cairo_fill(pen);
            }
    }

    // A road bends where its points are, and has no corners.
    void trace(const TileMap::Line& line, double down)
    {
        cairo_t* pen = canvas_.pen();
        const auto at = [&](size_t i) { return line[std::min(i, line.size() - 1)]; };
        cairo_move_to(pen, line[0].first, height - line[0].second + down);
        for (size_t i = 0; i + 1 < line.size(); ++i) {
            const auto [ax, ay] = at(i == 0 ? 0 : i - 1);
            const auto [bx, by] = at(i);
            const auto [cx, cy] = at(i + 1);
            const auto [dx, dy] = at(i + 2);
            cairo_curve_to(pen, bx + (cx - ax) / 6, height - (by + (cy - ay) / 6) + down,
                           cx - (dx - bx) / 6, height - (cy - (dy - by) / 6) + down, cx,
                           height - cy + down);
        }
    }

    void paintThings()
    {
        struct Thing
        {
            double x, y;
        };
        std::vector<Thing> places;
        for (int tries = 0; tries < 4000 && places.size() < 120; ++tries) {
            const Thing place{60 + (width - 120) * share(),
                              horizon + 120 + (height - horizon - 170) * share()};
            const bool crowded = std::ranges::any_of(places, [&](const Thing& other) {
                return std::hypot(other.x - place.x, 2 * (other.y - place.y)) < 120;
            });
            if (!crowded && clear(place.x, height - place.y) > 92) places.push_back(place);
        }
        std::ranges::sort(places, {}, &Thing::y);
        for (const Thing& place : places) { // the frequent ones come first in the list
            const size_t kind = size_t(share() * share() * double(small_.size()));
            add({{"icon", small_.empty() ? tall_[0] : small_[kind]},
                 {"at", {place.x, place.y}},
                 {"size", 40 + 26 * share()},
                 {"stand", true},
                 {"mirror", share() < 0.5}});
        }
    }

    // How far the nearest road is.
    double clear(double x, double y) const
    {
        double nearest = 1e9;
        for (const auto& line : lines_)
            for (size_t i = 1; i < line.size(); ++i)
                for (double along = 0; along <= 1; along += 0.05) {
                    const double px =
                        line[i - 1].first + (line[i].first - line[i - 1].first) * along;
                    const double py =
                        line[i - 1].second + (line[i].second - line[i - 1].second) * along;
                    nearest = std::min(nearest, std::hypot(px - x, py - y));
                }
        return nearest;
    }

    void add(const json& layer) { artist_.paintLayer(canvas_, layer); }
    double share() { return double(random_() % 100000) / 100000; }

    const Artist& artist_;
    Canvas canvas_;
    Color ground_;
    Color road_;
    bool dark_;
    std::minstd_rand random_;
    int seed_ = 1;
    std::vector<std::string> tall_;
    std::vector<std::string> small_;
    std::vector<TileMap::Line> lines_;
};

} // namespace

static void saveFront(const Canvas& front, const std::filesystem::path& stem, const std::string& id)
{
    front.save(stem.string() + ".png");
    json list{{"image", stem.filename().string() + ".png"}};
    const int cell = front.width() / 25;
    for (int column = 0; column < 25; ++column)
        list["frames"][fmt::format("{}fg_{}.png", id, 226 + column)] = {column * cell, 0, cell,
                                                                        front.height()};
    std::ofstream(stem.string() + ".plist") << list.dump() << '\n';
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
                Battlefield battlefield(workshop.artist(), recipe, theme, plan, std::stoi(id));
                const Canvas ground = battlefield.paint();
                const std::string stem = folder + "bg/" + id + "_";
                Cells{25, 10, {stem + "1", stem + "2", stem + "3"}, id + "bg_{:02}.jpg"}.save(
                    ground, workshop.target());
                saveFront(battlefield.paintFront(),
                          workshop.target() / (folder + "fg/" + id + "fg"), id);
            });
        TileMap map(columns, rows, tile);
        map.lines = Battlefield::roads(field);
        map.roadWidth = 128;
        map.block(0, height - horizon - 50, width, horizon + 50);
        workshop.addText("scene/quest/" + id + ".tmx", map.text());
    }
}
