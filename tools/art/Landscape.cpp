/*
 * Paints a scene on one canvas from back to front: sky, land with its far row, rises, marks,
 * roads, near trees and small things. What is painted later covers what was there, so the order in
 * paint() is the depth. Choices come from one generator and the hills take their seeds from one
 * counter, so equal input gives an equal picture, but one draw more or less changes what follows
 * it. Roads count y from below and the canvas from above, which is why y is flipped wherever the
 * two meet. The setters must come before paint() to have an effect on it.
 */
#include "Landscape.hpp"

#include "Names.hpp"
#include "Shapes.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

// "🌲🌳", or a list where some are in another colour: ["🌲", "🌳 200"].
static std::vector<std::string> things(const json& theme, const char* key)
{
    // A plain string is cut into single letters, so a colour number after an emoji would fall
    // apart there; such entries need the list form, which is taken as it is.
    const json& list = theme[key];
    return list.is_string() ? splitEmoji(list) : list.get<std::vector<std::string>>();
}

// The counts of rises, marks and things grow with size_: a land of 2400 by 1440 gets 0.5 and so
// half of them. It is worked out from width_ and height_, which must stay declared before it. The
// artist is kept by reference and must outlive the landscape.
Landscape::Landscape(const Artist& artist, const json& common, const json& theme,
                     const std::vector<Line>& roads, int width, int height, int seed)
    : artist_(artist),
      canvas_(width, height),
      width_(width),
      height_(height),
      size_(width_ * height_ / 4800 / 1440),
      ground_(parseColor(theme["ground"])),
      road_(parseColor(theme["road"])),
      sky_(common["skies"][theme["sky"].get<std::string>()]),
      surface_(surfaces().at(theme["surface"])),
      random_(unsigned(seed) * 7919 + 3),
      tall_(things(theme, "tall")),
      small_(things(theme, "things")),
      floating_(theme.value("floating", false)),
      lines_(roads)
{}

// Neither the canvas nor the generator is set back, so a second call would paint over the first
// picture with other random places.
Canvas Landscape::paint()
{
    paintSky();
    paintLand();
    paintRises();
    paintMarks();
    paintRoads();
    // The near row comes after the roads, so that a road leading to the horizon passes behind it.
    paintTrees();
    paintThings();
    return canvas_;
}

// What stands so near that it hides the feet of those behind it: the lowest row of cells.
Canvas Landscape::paintFront(int front)
{
    // The strip shares the seed counter with paint(): after a land with haze it starts at 5, after
    // a floor without haze still at 1. Its look thus depends on whether paint() ran before.
    Canvas canvas(int(width_), front);
    const auto low = colorText(ground_.mixed(black, 0.22)),
               high = colorText(ground_.mixed(white, 0.1));
    // The crest swings 10 pixels about its base, between 32 and 12 above the lower edge, so a
    // strip needs to be higher than that.
    artist_.paintLayer(canvas, {{"hills", {front - 22, 10}},
                                {"wave", 420},
                                {"seed", seed_++},
                                {"fill", {high, low}},
                                {"edge", {colorText(ground_.mixed(white, 0.4)), 3}}});
    if (floating_) return canvas; // nothing stands there
    artist_.paintLayer(canvas, {{"scatter", small_},
                                {"area", {0, front - 16, width_, 12}},
                                {"count", std::ceil(width_ / 160)},
                                {"size", {40, 60}},
                                {"seed", seed_++}});
    return canvas;
}

// The sky is a picture that is laid side by side, with its lower edge a little below the horizon.
void Landscape::paintSky()
{
    const Canvas sky = artist_.paint(sky_, 0);
    // The scale brings the sky to the height of the horizon and 60 more, keeping its proportions.
    // With the horizon at 190, a sky of 1000 by 500 becomes 500 by 250 and is repeated every 500
    // pixels until the width is covered.
    const double scale = (horizon_ + 60) / sky.height(), wide = sky.width() * scale;
    for (double x = 0; x < width_; x += wide)
        canvas_.stamp(sky, x + wide / 2, (horizon_ + 60) / 2, wide);
}

void Landscape::paintLand()
{
    const json fill{colorText(ground_.mixed(white, 0.24)), colorText(ground_),
                    colorText(ground_.mixed(black, 0.14))};
    if (!sky_.contains("haze")) { // a floor that ends at a wall
        // The box starts 10 below the horizon with the full remaining height, so it runs 10 past
        // the lower edge and leaves no gap there.
        add({{"box", "flat"},
             {"area", {0, horizon_ + 10, width_, height_ - horizon_}},
             {"fill", fill}});
        return;
    }
    const Color haze = parseColor(sky_["haze"]);
    // The greater `far`, the more of the haze is in the colour, so the calls go from the palest
    // hill to the nearest. A hill need only reach 120 below the horizon, since the last one, in
    // the ground's own colour, fills everything down to the edge.
    const auto hills = [&](double down, double rise, double wave, double far) {
        const Color color = ground_.mixed(haze, far);
        add({{"hills", {horizon_ + down, rise}},
             {"wave", wave},
             {"seed", seed_++},
             {"fill", {colorText(color.mixed(white, 0.12)), colorText(color)}},
             {"bottom", horizon_ + 120}});
    };
    hills(-52, 30, 900, 0.8);
    hills(-30, 18, 620, 0.62);
    // The far row stands between two hills, at half size and tinted by the haze; the next hill
    // then goes over its feet.
    paintRow(-22, 0.5 * horizon_ / 190, {{"tint", colorText(haze)}});
    hills(-8, 12, 480, 0.38);
    add({{"hills", {horizon_ + 14, 8}},
         {"wave", 900},
         {"seed", seed_++},
         {"fill", fill},
         {"edge", {colorText(ground_.mixed(white, 0.45)), 3}}});
}

// Groups with gaps between them, through which one sees far.
void Landscape::paintRow(double down, double scale, const json& look)
{
    struct Tree
    {
        double x, y;
    };
    std::vector<Tree> trees;
    // A group has 2 to 5 trees, 34 to 86 apart, and the outer step adds a gap of 190 to 450 after
    // it, all multiplied by the scale.
    for (double x = 160 * share() * scale; x < width_; x += (190 + 260 * share()) * scale)
        for (int i = 0, count = 2 + int(4 * share()); i < count;
             ++i, x += (34 + 52 * share()) * scale)
            trees.push_back({x, horizon_ + (down + 44 * share()) * scale});
    // Who stands lower in the picture is nearer and must be painted later.
    std::ranges::sort(trees, {}, &Tree::y);
    for (const Tree& tree : trees) {
        // The product of two shares leans towards 0, so early entries are frequent: of four kinds
        // the first is taken about 60 times in 100. A share stays below 1, which keeps the index
        // in range as long as the list has an entry.
        json layer{{"icon", tall_[size_t(share() * share() * double(tall_.size()))]},
                   {"at", {tree.x, tree.y}},
                   {"size", (104 + 52 * share()) * scale},
                   {"stand", true}};
        // The caller's keys win over those set here.
        layer.update(look);
        add(layer);
    }
}

void Landscape::paintTrees()
{
    // At the usual horizon of 190 the scale is 1 and the feet stand 16 to 60 below it; a lower
    // horizon makes the trees larger in proportion.
    paintRow(16, horizon_ / 190, json::object());
}

// The ground is not even: it has low rises, whose backs catch the light and whose feet melt into
// it.
void Landscape::paintRises()
{
    cairo_t* pen = canvas_.pen();
    for (int i = 0; i < 64 * size_; ++i) {
        const double x = width_ * share(), y = horizon_ + 100 + (height_ - horizon_) * share();
        const double wide = 200 + 300 * share(), high = 20 + 30 * share(), lean = share() - 0.5;
        cairo_move_to(pen, x - wide, y);
        // Two curves climb to a crest, which `lean` moves up to half of `wide` to either side, and
        // come down again. Filling closes the shape along its foot, where the light has faded to
        // nothing.
        cairo_curve_to(pen, x - wide * 0.5, y, x + wide * (lean - 0.4), y - high, x + wide * lean,
                       y - high);
        cairo_curve_to(pen, x + wide * (lean + 0.4), y - high, x + wide * 0.5, y, x + wide, y);
        const auto light = [&](double alpha) {
            return colorText(ground_.mixed(white, 0.55), alpha);
        };
        useFill(pen, {light(0.5), light(0.16), light(0)}, y - high, y);
        cairo_fill(pen);
    }
}

// What the ground is made of shows in groups of marks, and along the roads.
void Landscape::paintMarks()
{
    const auto mark = [this](double x, double y) {
        // With a road of 128 a mark stays more than 78 from its middle, just beyond the widest
        // stroke of the road, which reaches 75.
        if (clear(x, height_ - y) > roadWidth_ / 2 + 14)
            surface_.mark(canvas_.pen(), ground_, x, y, [this] { return share(); });
    };
    for (int i = 0; i < 110 * size_ * surface_.density; ++i) {
        const double x = width_ * share(), y = horizon_ + 80 + (height_ - horizon_ - 80) * share();
        for (int k = 0, count = 2 + int(5 * share()); k < count; ++k) {
            // The sum of two shares, less 1, lies between -1 and 1 and mostly near 0, so the marks
            // are dense in the middle of a group. A group is wider than high because the ground is
            // seen aslant.
            const double down = 34 * (share() + share() - 1);
            const double right = 110 * (share() + share() - 1);
            mark(x + right, y + down);
        }
    }
}

void Landscape::paintRoads()
{
    const auto stroke = [this](double size, const Color& color, double alpha, double down) {
        cairo_t* pen = canvas_.pen();
        cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
        // The lines are gathered into one path and stroked together; stroked singly, the half
        // clear colours would be darker where roads cross.
        for (const auto& line : lines_) trace(line, down);
        cairo_set_source_rgba(pen, color.red, color.green, color.blue, alpha);
        cairo_set_line_width(pen, size);
        cairo_stroke(pen);
    };
    // From wide to narrow, for a road of 128: a shadow of 150, a rim of 138, the road itself and a
    // light band of about 84. The shadow and rim are moved down and the band up, as if lit from
    // above.
    stroke(roadWidth_ + 22, ground_.mixed(black, 0.4), 0.35, 6);
    stroke(roadWidth_ + 10, road_.mixed(black, 0.34), 1, 3);
    stroke(roadWidth_, road_, 1, 0);
    stroke(roadWidth_ * 0.66, road_.mixed(white, 0.3), 0.5, -4);
    for (const auto& line : lines_) // stones lie about
        for (int i = 0; i < 60; ++i) {
            // The two points are drawn independently and need not be neighbours, so a stone may
            // fall far from the road; the test below drops it then, and a line can get fewer than
            // 60.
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
            // Restoring undoes the flattening but keeps the path, so the squashed circle is still
            // there to be filled. Its end angle of 7 is a little more than a full turn.
            cairo_restore(pen);
            cairo_fill(pen);
        }
}

// A road bends where its points are, and has no corners.
void Landscape::trace(const Line& line, double down)
{
    // The curve goes through the points, with handles a sixth of the way between a point's two
    // neighbours. For (0,0), (60,0), (120,60) the handles about the middle point are (40,-10) and
    // (80,10), in line with it, hence no corner. The line needs at least one point. The path is
    // only added to, and the caller strokes it.
    cairo_t* pen = canvas_.pen();
    // Past the end the last point stands in for the missing neighbour, as the first does at the
    // start.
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
    // Places are tried at random; the limit ends the search when the land is too full for the
    // wanted number.
    for (int tries = 0; tries < 4000 && double(places.size()) < 56 * size_; ++tries) {
        const Thing place{60 + (width_ - 120) * share(),
                          horizon_ + 120 + (height_ - horizon_ - 170) * share()};
        const bool crowded = std::ranges::any_of(places, [&](const Thing& other) {
            // Heights count double: side by side two things keep 190 apart, one behind the other
            // 95.
            return std::hypot(other.x - place.x, 2 * (other.y - place.y)) < 190;
        });
        if (!crowded && clear(place.x, height_ - place.y) > roadWidth_ / 2 + margin_)
            places.push_back(place);
    }
    std::ranges::sort(places, {}, &Thing::y);
    for (const Thing& place : places) { // the frequent ones come first in the list
        const size_t kind = size_t(share() * share() * double(small_.size()));
        add({{"icon", small_[kind]},
             {"at", {place.x, place.y}},
             {"size", 30 + 18 * share()},
             {"alpha", 0.8},
             {"stand", !floating_},
             {"mirror", share() < 0.5}});
    }
}

// How far the nearest road is.
double Landscape::clear(double x, double y) const
{
    // Measured to points a twentieth of a segment apart on the straight lines, not on the painted
    // curve, so it is approximate. Both places count from the lower left corner. Without roads the
    // result stays huge and everything is clear.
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
