/*
 * Gives heads a body to sit on, measured in shares of the head's own size, and rounds off busts
 * that end flat. Shapes are built as cairo paths and then filled with a gradient that makes them
 * look round. Later paint covers earlier paint, so the body comes first and the head hides the
 * upper end of it. Results are trimmed, so their size is not that of the canvas they were painted
 * on.
 */
#include "Bodies.hpp"

#include "Shapes.hpp"

#include <algorithm>
#include <numbers>

static const Color bodyEdge{0.1, 0.05, 0.15, 1};

// Only adds to the path; `wide` and `high` are whole diameters. The scaling is undone before
// anything is filled, or the gradient would be squashed too. The new sub-path keeps cairo from
// drawing a line to the oval from the point before it.
static void oval(cairo_t* pen, double x, double y, double wide, double high)
{
    cairo_save(pen);
    cairo_translate(pen, x, y);
    cairo_scale(pen, wide / 2, high / 2);
    cairo_new_sub_path(pen);
    cairo_arc(pen, 0, 0, 1, 0, 2 * std::numbers::pi);
    cairo_restore(pen);
}

// Light falls from above and from the left, as on the emoji.
static void fillRound(cairo_t* pen, const Color& color, double x, double y, double radius)
{
    // With a radius of 100 the brightest spot is 35 left of the centre and 40 above it, and the
    // darkest shade is reached on a circle of 110 and goes on beyond. Filling uses up the path, so
    // each shape needs a new one.
    cairo_pattern_t* light =
        cairo_pattern_create_radial(x - radius * 0.35, y - radius * 0.4, 0, x, y, radius * 1.1);
    const auto stop = [&](double at, const Color& shade) {
        cairo_pattern_add_color_stop_rgb(light, at, shade.red, shade.green, shade.blue);
    };
    stop(0, color.mixed(white, 0.2));
    stop(0.55, color);
    stop(1, color.mixed(bodyEdge, 0.3));
    cairo_set_source(pen, light);
    cairo_fill(pen);
    cairo_pattern_destroy(light);
}

// Turned by degrees, and as long as it is turned.
static void paintLimb(cairo_t* pen, const Color& fur, double x, double y, double size, double turn)
{
    cairo_save(pen);
    cairo_translate(pen, x, y);
    cairo_rotate(pen, turn * std::numbers::pi / 180);
    oval(pen, 0, 0, size, size * 1.7);
    fillRound(pen, fur.mixed(bodyEdge, 0.25), 0, 0, size);
    // Smaller and a little off the centre, so that the darker oval beneath stays visible as a rim.
    oval(pen, -size * 0.03, -size * 0.03, size * 0.9, size * 1.6);
    fillRound(pen, fur.mixed(white, 0.1), 0, 0, size);
    cairo_restore(pen);
}

// A band around the neck, with a bell.
static void paintCollar(cairo_t* pen, const std::string& color, double x, double y, double width,
                        double size)
{
    const Color band = parseColor(color), gold{1, 0.82, 0.3, 1};
    const double end = width / 2;
    // Three strokes along one curve, each thinner than the one before, leave a dark rim and a
    // light line in the middle: with a size of 200 they are 17, 13 and 4 wide.
    for (const auto& [shade, thick] : {std::pair(band.mixed(bodyEdge, 0.35), 0.085),
                                       {band, 0.065},
                                       {band.mixed(white, 0.3), 0.02}}) {
        cairo_move_to(pen, x - end, y);
        cairo_curve_to(pen, x - end * 0.5, y + size * 0.07, x + end * 0.5, y + size * 0.07, x + end,
                       y);
        useColor(pen, shade);
        cairo_set_line_width(pen, size * thick);
        cairo_stroke(pen);
    }
    oval(pen, x, y + size * 0.1, size * 0.13, size * 0.13);
    fillRound(pen, gold, x, y + size * 0.1, size * 0.07);
}

// A cub that stands upright: pets belong to somebody and are seen large. Its neck is as wide as
// the head is where it ends.
static Canvas withCub(const Canvas& head, const json& torso)
{
    const double width = head.width(), height = head.height();
    // How much of a strip near the lower edge is covered, in each half. If the head is cut off
    // flat, this tells where the cut is, taken as one piece across the middle: 0.8 on the left and
    // 0.6 on the right mean from 0.1 to 0.8 of the width, so its middle is 0.5 - 0.2 / 4 = 0.45
    // and the neck 0.7 * 0.96 = 0.672.
    const double left = head.mean(0, 0.96, 0.5, 0.99).alpha,
                 right = head.mean(0.5, 0.96, 1, 0.99).alpha;
    const bool face = left + right < 0.9; // with a chin, below which there is the neck
    const double middle = width * (face ? 0.5 : 0.5 + (right - left) / 4);
    const double neck = width * (face ? 0.5 : (left + right) / 2 * 0.96);
    const double hips = std::max(neck * 1.06, width * 0.66), top = height * (face ? 0.86 : 0.97),
                 low = height * 1.44, collar = height * (face ? 1.02 : 0.99);
    const Color fur = parseColor(torso["fur"]);

    Canvas all(int(width * 1.2), int(height * 1.56));
    cairo_t* pen = all.pen();
    // Leaves a tenth of the width free on both sides for arms and feet. stamp() draws with the
    // same pen, so the head moves along.
    cairo_translate(pen, width * 0.1, 0);
    if (torso.value("feet", false))
        for (const int side : {-1, 1})
            paintLimb(pen, fur.mixed(bodyEdge, 0.15), middle + side * hips * 0.27, low,
                      width * 0.17, 90);
    cairo_move_to(pen, middle - neck / 2, top);
    cairo_line_to(pen, middle + neck / 2, top);
    cairo_curve_to(pen, middle + neck * 0.5, height * 1.1, middle + hips * 0.54, height * 1.1,
                   middle + hips * 0.5, height * 1.28);
    cairo_curve_to(pen, middle + hips * 0.46, low * 1.02, middle - hips * 0.46, low * 1.02,
                   middle - hips * 0.5, height * 1.28);
    cairo_curve_to(pen, middle - hips * 0.54, height * 1.1, middle - neck * 0.5, height * 1.1,
                   middle - neck / 2, top);
    fillRound(pen, fur, middle, height * 1.15, hips * 0.62);
    oval(pen, middle, height * 1.24, hips * 0.58, height * 0.32);
    fillRound(pen, fur.mixed(white, 0.45), middle, height * 1.24, hips * 0.4);
    // The sign of the turn follows the side, so that the lower ends of both arms point outwards.
    for (const int side : {-1, 1})
        paintLimb(pen, fur, middle + side * hips * 0.44, height * 1.17, width * 0.13, side * -24);
    all.stamp(head, width / 2, height / 2, width);
    // After the head, since it has to cover the seam between head and neck.
    paintCollar(pen, torso["collar"], middle, collar, neck, width);
    return all.trimmed();
}

Canvas withTorso(const Canvas& head, const json& torso)
{
    // Asked first, because a cub has "fur" as well and would get the plain small body below.
    if (torso.contains("collar")) return withCub(head, torso);
    const double width = head.width(), height = head.height(), middle = width / 2;
    Canvas all(int(width), int(height * 1.42));
    cairo_t* pen = all.pen();
    if (torso.contains("fur")) {
        const Color fur = parseColor(torso["fur"]);
        oval(pen, middle, height, width * 0.84, height * 0.68);
        fillRound(pen, fur, middle, height, width * 0.44);
        oval(pen, middle, height * 1.08, width * 0.5, height * 0.44);
        fillRound(pen, fur.mixed(white, 0.45), middle, height * 1.08, width * 0.34);
    } else {
        const Color cloth = parseColor(torso["cloth"]);
        // The cloth reaches the canvas's lower edge and so ends flat there, while the body of fur
        // ends above it.
        const double top = height * 0.9, low = height * 1.42;
        cairo_move_to(pen, middle - width * 0.46, low);
        cairo_curve_to(pen, middle - width * 0.5, top + height * 0.14, middle - width * 0.3, top,
                       middle, top);
        cairo_curve_to(pen, middle + width * 0.3, top, middle + width * 0.5, top + height * 0.14,
                       middle + width * 0.46, low);
        cairo_close_path(pen);
        fillRound(pen, cloth, middle, top + height * 0.3, width * 0.62);
        oval(pen, middle, top + height * 0.05, width * 0.44, height * 0.14);
        fillRound(pen, cloth.mixed(white, 0.75), middle, top + height * 0.05, width * 0.3);
    }
    all.stamp(head, middle, height / 2, width);
    return all.trimmed();
}

Canvas hemmed(const Canvas& bust)
{
    const double width = bust.width(), height = bust.height(), from = height * 0.84;
    Canvas all(bust.width(), bust.height());
    cairo_t* pen = all.pen();
    cairo_move_to(pen, 0, 0);
    cairo_line_to(pen, width, 0);
    cairo_line_to(pen, width, from);
    cairo_curve_to(pen, width, height * 0.95, width * 0.8, height, width / 2, height);
    cairo_curve_to(pen, width * 0.2, height, 0, height * 0.95, 0, from);
    cairo_close_path(pen);
    // Whatever is painted from here on stays inside the outline. A bust of 100 by 200 keeps its
    // straight sides down to 168, and the two curves meet at (50, 200); the corners below them are
    // lost.
    cairo_clip(pen);
    cairo_set_source_surface(pen, bust.surface(), 0, 0);
    cairo_paint(pen);
    cairo_reset_clip(pen);
    return all.trimmed();
}
