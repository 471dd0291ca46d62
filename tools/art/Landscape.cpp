#include "Landscape.hpp"

#include "Names.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

static const Color black{0.05, 0.03, 0.1, 1};
static const Color white{1, 1, 1, 1};

static std::string text(const Color& color, double alpha = 1)
{
    const auto part = [](double share) {
        return int(std::lround(std::clamp(share, 0.0, 1.0) * 255));
    };
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", part(color.red), part(color.green),
                       part(color.blue), part(alpha));
}

Landscape::Landscape(const Artist& artist, const json& common, const json& theme,
                     const std::vector<Line>& roads, int width, int height, int seed)
    : artist_(artist),
      canvas_(width, height),
      width_(width),
      height_(height),
      size_(width_ * height_ / 4800 / 1440),
      ground_(parseColor(theme["ground"])),
      road_(parseColor(theme["road"])),
      dark_(ground_.red + ground_.green + ground_.blue < 1.4),
      random_(unsigned(seed) * 7919 + 3),
      lines_(roads)
{
    const auto big = splitEmoji(common["big"]);
    for (const std::string& thing : splitEmoji(theme["things"])) {
        const bool tall = std::ranges::find(big, thing) != big.end();
        (tall ? tall_ : small_).push_back(thing);
    }
    if (tall_.empty()) tall_ = splitEmoji(common["trees"]);
}

Canvas Landscape::paint()
{
    paintLand();
    paintGrass();
    paintRoads();
    paintThings();
    return canvas_;
}

// What stands so near that it hides the feet of those behind it: the lowest row of cells.
Canvas Landscape::paintFront(int front)
{
    Canvas canvas(int(width_), front);
    const auto low = text(ground_.mixed(black, 0.22)), high = text(ground_.mixed(white, 0.1));
    artist_.paintLayer(canvas, {{"hills", {front - 22, 10}},
                                {"wave", 420},
                                {"seed", seed_++},
                                {"fill", {high, low}},
                                {"edge", {text(ground_.mixed(white, 0.4)), 3}}});
    artist_.paintLayer(canvas, {{"scatter", small_},
                                {"area", {0, front - 16, width_, 12}},
                                {"count", std::ceil(width_ / 104)},
                                {"size", {54, 76}},
                                {"seed", seed_++}});
    return canvas;
}

void Landscape::paintLand()
{
    const Color air = dark_ ? parseColor("#252a58") : parseColor("#7cc4f0");
    const Color haze = ground_.mixed(dark_ ? parseColor("#6a5a9c") : white, 0.62);
    add({{"box", "flat"},
         {"area", {0, 0, width_, horizon_ + 40}},
         {"fill", {text(air), text(haze)}}});
    add({{"scatter", {"☁️"}},
         {"area", {0, 34, width_, 60}},
         {"count", std::ceil(width_ / 300)},
         {"size", {90, 170}},
         {"alpha", dark_ ? 0.25 : 0.85},
         {"stand", false},
         {"seed", seed_++}});
    add({{"hills", {horizon_ - 54, 34}},
         {"wave", 700},
         {"seed", seed_++},
         {"fill", {text(haze.mixed(air, 0.35)), text(haze)}}});
    add({{"hills", {horizon_ - 18, 20}},
         {"wave", 460},
         {"seed", seed_++},
         {"fill", {text(ground_.mixed(haze, 0.55)), text(ground_)}},
         {"bottom", horizon_ + 120}});
    add({{"hills", {horizon_ + 14, 8}},
         {"wave", 900},
         {"seed", seed_++},
         {"fill",
          {text(ground_.mixed(white, 0.2)), text(ground_), text(ground_.mixed(black, 0.16))}},
         {"edge", {text(ground_.mixed(white, 0.45)), 3}}});
    add({{"scatter", tall_},
         {"area", {0, horizon_ - 4, width_, 56}},
         {"count", std::ceil(width_ / 65)},
         {"mirror", false},
         {"size", {84, 128}},
         {"seed", seed_++}});
}

void Landscape::paintGrass()
{
    for (int i = 0; i < 130 * size_; ++i) { // the ground is not even
        const bool light = share() < 0.6;
        const Color shade = ground_.mixed(light ? white : black, 0.25);
        add({{"glow", text(shade, light ? 0.45 : 0.28)},
             {"at", {width_ * share(), horizon_ + 90 + (height_ - horizon_) * share()}},
             {"radius", 90 + 190 * share()},
             {"flat", 0.4}});
    }
    cairo_t* pen = canvas_.pen();
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_width(pen, 3);
    for (int i = 0; i < 900 * size_; ++i) {
        const Color blade = ground_.mixed(share() < 0.6 ? black : white, 0.3);
        cairo_set_source_rgba(pen, blade.red, blade.green, blade.blue, 0.55);
        const double x = width_ * share(), y = horizon_ + 80 + (height_ - horizon_ - 80) * share();
        for (const double lean : {-6.0, 0.0, 6.0}) {
            cairo_move_to(pen, x + lean * 0.3, y);
            cairo_line_to(pen, x + lean, y - 8 - 3 * share());
        }
        cairo_stroke(pen);
    }
}

void Landscape::paintRoads()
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
    stroke(roadWidth_ + 22, ground_.mixed(black, 0.4), 0.35, 6);
    stroke(roadWidth_ + 10, road_.mixed(black, 0.34), 1, 3);
    stroke(roadWidth_, road_, 1, 0);
    stroke(roadWidth_ * 0.66, road_.mixed(white, 0.3), 0.5, -4);
    for (const auto& line : lines_) // stones lie about
        for (int i = 0; i < 60; ++i) {
            const auto [x, y] = line[size_t(share() * double(line.size() - 1))];
            const auto [u, v] =
                line[std::min(line.size() - 1, size_t(share() * double(line.size())))];
            const double along = share(), px = x + (u - x) * along,
                         py = height_ - (y + (v - y) * along);
            if (clear(px, height_ - py) > roadWidth_ * 0.4) continue;
            cairo_t* pen = canvas_.pen();
            const Color stone = road_.mixed(share() < 0.5 ? black : white, 0.3);
            cairo_set_source_rgba(pen, stone.red, stone.green, stone.blue, 0.6);
            cairo_save(pen);
            cairo_translate(pen, px, py + roadWidth_ * 0.35 * (share() - 0.5));
            cairo_scale(pen, 1, 0.55);
            cairo_arc(pen, 0, 0, 3 + 5 * share(), 0, 7);
            cairo_restore(pen);
            cairo_fill(pen);
        }
}

// A road bends where its points are, and has no corners.
void Landscape::trace(const Line& line, double down)
{
    cairo_t* pen = canvas_.pen();
    const auto at = [&](size_t i) { return line[std::min(i, line.size() - 1)]; };
    cairo_move_to(pen, line[0].first, height_ - line[0].second + down);
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const auto [ax, ay] = at(i == 0 ? 0 : i - 1);
        const auto [bx, by] = at(i);
        const auto [cx, cy] = at(i + 1);
        const auto [dx, dy] = at(i + 2);
        cairo_curve_to(pen, bx + (cx - ax) / 6, height_ - (by + (cy - ay) / 6) + down,
                       cx - (dx - bx) / 6, height_ - (cy - (dy - by) / 6) + down, cx,
                       height_ - cy + down);
    }
}

void Landscape::paintThings()
{
    struct Thing
    {
        double x, y;
    };
    std::vector<Thing> places;
    for (int tries = 0; tries < 4000 && double(places.size()) < 120 * size_; ++tries) {
        const Thing place{60 + (width_ - 120) * share(),
                          horizon_ + 120 + (height_ - horizon_ - 170) * share()};
        const bool crowded = std::ranges::any_of(places, [&](const Thing& other) {
            return std::hypot(other.x - place.x, 2 * (other.y - place.y)) < 120;
        });
        if (!crowded && clear(place.x, height_ - place.y) > roadWidth_ / 2 + 28)
            places.push_back(place);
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
double Landscape::clear(double x, double y) const
{
    double nearest = 1e9;
    for (const auto& line : lines_)
        for (size_t i = 1; i < line.size(); ++i)
            for (double along = 0; along <= 1; along += 0.05) {
                const double px = line[i - 1].first + (line[i].first - line[i - 1].first) * along;
                const double py =
                    line[i - 1].second + (line[i].second - line[i - 1].second) * along;
                nearest = std::min(nearest, std::hypot(px - x, py - y));
            }
    return nearest;
}
