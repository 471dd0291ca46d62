/*
 * Draws the marks that give a ground its texture, one group at a time near a given point. The
 * table at the end pairs the name of each kind with its function and density. Shades are mixed
 * from the ground's colour with black or white, except for embers, which bring their own. Marks
 * take numbers from share in a fixed order, so one more call shifts the numbers for everything
 * drawn after it.
 */
#include "Surfaces.hpp"

#include "Shapes.hpp"

#include <cmath>
#include <numbers>

using Share = std::function<double()>;

static void use(cairo_t* pen, Color color, double alpha)
{
    color.alpha = alpha;
    useColor(pen, color);
}

static void tuft(cairo_t* pen, const Color& ground, double x, double y, const Share& share)
{
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    const double tall = 13 + 13 * share();
    // Blades get shorter as they lean: the factor is 1.055 at 0.1 but 0.65 at either end, so the
    // tuft is highest near its middle.
    for (const double lean : {-1.0, -0.45, 0.1, 0.55, 1.0}) {
        const double high = tall * (1.1 - 0.45 * std::abs(lean)) * (0.85 + 0.3 * share());
        use(pen, ground.mixed(black, 0.24 + 0.12 * share()), 0.8);
        cairo_set_line_width(pen, 3.4);
        cairo_move_to(pen, x + 3 * lean, y);
        cairo_curve_to(pen, x + 4 * lean, y - high * 0.5, x + 8 * lean, y - high * 0.8,
                       x + 13 * lean, y - high);
        cairo_stroke(pen);
    }
}

// A slab lies in its row, so that neighbours meet.
static void slab(cairo_t* pen, const Color& ground, double x, double y, const Share& share)
{
    constexpr double width = 132, height = 54, joint = 4;
    const double row = std::floor(y / height);
    // The point only picks a cell, and odd rows are shifted by half a slab. At x 200, y 60 the row
    // is 1 and the column 1, so left is 1.5 * 132 = 198.
    const double left = (std::floor(x / width) + (std::fmod(row, 2) == 0 ? 0 : 0.5)) * width;
    const auto edge = [&](double down) {
        cairo_rectangle(pen, left + joint / 2, row * height + joint / 2 + down, width - joint,
                        height - joint);
    };
    edge(2);
    use(pen, ground.mixed(black, 0.3), 0.12);
    cairo_fill(pen);
    edge(0);
    // Points in the same cell give the same rectangle, so these half-transparent coats add up.
    use(pen, ground.mixed(white, 0.12 + 0.16 * share()), 0.5);
    cairo_fill(pen);
}

// Wind has blown the snow, the sand or the dust together.
static void drift(cairo_t* pen, const Color& ground, double x, double y, const Share& share)
{
    const double wide = 26 + 40 * share(), high = 7 + 6 * share();
    const auto heap = [&](double down, const Color& color, double alpha) {
        cairo_move_to(pen, x - wide, y + down);
        cairo_curve_to(pen, x - wide * 0.4, y + down - high * 1.6, x + wide * 0.3,
                       y + down - high * 1.2, x + wide, y + down);
        // The way back bulges upwards too, only less, which leaves a crescent with pointed ends.
        cairo_curve_to(pen, x + wide * 0.4, y + down - high * 0.3, x - wide * 0.4,
                       y + down - high * 0.3, x - wide, y + down);
        use(pen, color, alpha);
        cairo_fill(pen);
    };
    heap(4, ground.mixed(black, 0.3), 0.4);
    heap(0, ground.mixed(white, 0.6), 0.85);
}

static void puff(cairo_t* pen, const Color& ground, double x, double y, const Share& share)
{
    const double size = 34 + 40 * share();
    const Color light = ground.mixed(white, 0.8);
    cairo_save(pen);
    cairo_translate(pen, x, y);
    // The squeeze must come before the source is set, because cairo ties a pattern to the
    // coordinates in force at that moment.
    cairo_scale(pen, 1, 0.42);
    cairo_pattern_t* soft = cairo_pattern_create_radial(0, -size * 0.3, 0, 0, 0, size);
    for (const auto& [at, alpha] : {std::pair(0.0, 0.55), {0.6, 0.35}, {1.0, 0.0}})
        cairo_pattern_add_color_stop_rgba(soft, at, light.red, light.green, light.blue, alpha);
    cairo_set_source(pen, soft);
    cairo_arc(pen, 0, 0, size, 0, 2 * std::numbers::pi);
    cairo_fill(pen);
    cairo_pattern_destroy(soft);
    cairo_restore(pen);
}

static void jagged(cairo_t* pen, double x, double y, const Share& share)
{
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
    cairo_move_to(pen, x, y);
    // A share of 0.5 gives 2 + int(1.5) = 3 lines, each 14 to 36 to the right and at most 11 up or
    // down. The path is left for the caller to stroke.
    for (int i = 0, count = 2 + int(3 * share()); i < count; ++i) {
        y += 22 * (share() - 0.5);
        x += 14 + 22 * share();
        cairo_line_to(pen, x, y);
    }
}

static void crack(cairo_t* pen, const Color& ground, double x, double y, const Share& share)
{
    jagged(pen, x, y, share);
    use(pen, ground.mixed(black, 0.45), 0.7);
    cairo_set_line_width(pen, 4);
    cairo_stroke(pen);
}

// Below this ground it burns.
static void ember(cairo_t* pen, const Color&, double x, double y, const Share& share)
{
    jagged(pen, x, y, share);
    for (const auto& [color, size] :
         {std::pair("#ff5a1c40", 18), {"#ff7a2ca0", 8}, {"#ffd76a", 3}}) {
        useColor(pen, parseColor(color));
        cairo_set_line_width(pen, size);
        // A plain stroke would clear the path after the widest line and leave nothing for the
        // narrower ones.
        cairo_stroke_preserve(pen);
    }
    // Drops the kept path, which would otherwise be drawn again with the next mark.
    cairo_new_path(pen);
}

const std::map<std::string, Surface>& surfaces()
{
    static const std::map<std::string, Surface> kinds{{"grass", {tuft}},   {"slabs", {slab, 5}},
                                                      {"drifts", {drift}}, {"puffs", {puff}},
                                                      {"cracks", {crack}}, {"embers", {ember}}};
    return kinds;
}
