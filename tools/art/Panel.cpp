/*
 * Paints a panel from the outside in: shadow, rings, filling with its lip, light and at last the
 * corner fittings. One frame and one radius are handed from step to step and shrink together, so
 * that the rounded edges stay parallel. panelSlices reads the same recipe and works out how much
 * of the border must be kept from stretching; a change to what the border takes up has to be made
 * in both.
 */
#include "Shapes.hpp"

#include <algorithm>
#include <cmath>
#include <numbers>

struct Frame
{
    double x, y, width, height;

    Frame inside(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
};

static void outline(cairo_t* pen, const Frame& frame, double radius)
{
    // A radius below 0, as can be left after an inset, gives sharp corners; one too large is cut
    // to half the shorter side, which gives round ends.
    const double r = std::clamp(radius, 0.0, std::min(frame.width, frame.height) / 2);
    const double turn = std::numbers::pi / 2;
    cairo_new_path(pen);
    // Cairo joins one arc to the next with a straight line, so the four corners are enough for the
    // outline.
    cairo_arc(pen, frame.x + frame.width - r, frame.y + r, r, -turn, 0);
    cairo_arc(pen, frame.x + frame.width - r, frame.y + frame.height - r, r, 0, turn);
    cairo_arc(pen, frame.x + r, frame.y + frame.height - r, r, turn, 2 * turn);
    cairo_arc(pen, frame.x + r, frame.y + r, r, 2 * turn, 3 * turn);
    cairo_close_path(pen);
}

static void paintShadow(cairo_t* pen, const Frame& frame, double radius, double size)
{
    // Shapes that shrink by a pixel lie on top of each other, so the shadow is faint outside and
    // denser inwards. For a size of 4 there are five of alpha 0.09, together about 0.38 where they
    // all overlap. They are moved down by half the size.
    for (double spread = size; spread >= 0; --spread) {
        outline(pen,
                {frame.x - spread, frame.y - spread + size / 2, frame.width + 2 * spread,
                 frame.height + 2 * spread},
                radius + spread);
        useColor(pen, {0.08, 0.03, 0, 0.45 / (size + 1)});
        cairo_fill(pen);
    }
}

// Light falls on the upper edge and, on glossy things, on their upper half.
static void paintLight(cairo_t* pen, const Frame& frame, double radius, const json& box)
{
    if (const double gloss = number(box, "gloss", 0); gloss > 0) {
        // Low boxes get a smaller inset: 2 for a height of 16, and 4 from 32 upwards.
        const double inset = std::min(4.0, frame.height / 8);
        outline(pen,
                {frame.x + inset, frame.y + inset, frame.width - 2 * inset, frame.height * 0.42},
                radius - inset);
        cairo_pattern_t* shine =
            cairo_pattern_create_linear(0, frame.y, 0, frame.y + frame.height * 0.5);
        cairo_pattern_add_color_stop_rgba(shine, 0, 1, 1, 1, gloss);
        cairo_pattern_add_color_stop_rgba(shine, 1, 1, 1, 1, gloss * 0.15);
        cairo_set_source(pen, shine);
        cairo_fill(pen);
        cairo_pattern_destroy(shine);
    }
    if (const double light = number(box, "light", 0); light > 0) {
        const double width = number(box, "lightWidth", 2);
        // A stroke lies half on either side of its path, so the path is moved in by half the
        // width.
        outline(pen, frame.inside(width / 2), radius - width / 2);
        cairo_set_line_width(pen, width);
        cairo_pattern_t* edge = cairo_pattern_create_linear(0, frame.y, 0, frame.y + frame.height);
        cairo_pattern_add_color_stop_rgba(edge, 0, 1, 1, 1, light);
        cairo_pattern_add_color_stop_rgba(edge, 1, 1, 1, 1, light * 0.35);
        cairo_set_source(pen, edge);
        cairo_stroke(pen);
        cairo_pattern_destroy(edge);
    }
}

// How far a gold fitting reaches along a panel's edges.
static constexpr double fitting = 40;

// Drawn for the upper left corner, with the panel's corner at 0, 0; the metal stands 3 pixels over
// the edge.
static void paintFitting(cairo_t* pen)
{
    cairo_move_to(pen, -3, fitting);
    cairo_line_to(pen, -3, 22);
    cairo_curve_to(pen, -3, 8, 8, -3, 22, -3);
    cairo_line_to(pen, fitting, -3);
    cairo_curve_to(pen, fitting + 3, 4, fitting - 1, 10, fitting - 8, 11);
    cairo_curve_to(pen, 24, 12, 12, 24, 11, fitting - 8);
    cairo_curve_to(pen, 10, fitting - 1, 4, fitting + 3, -3, fitting);
    cairo_close_path(pen);
    useFill(pen, {"#fff0b4", "#f2c45a", "#cf8f2c"}, -3, fitting);
    cairo_fill_preserve(pen);
    useColor(pen, parseColor("#5a3013"));
    cairo_set_line_width(pen, 2);
    cairo_stroke(pen);
    cairo_arc(pen, 11, 11, 3.6, 0, 2 * std::numbers::pi);
    useFill(pen, {"#a86a1c", "#ffe9a0"}, 7, 15);
    cairo_fill(pen);
}

static void paintFittings(cairo_t* pen, const Frame& frame)
{
    for (const double x : {0.0, 1.0})
        for (const double y : {0.0, 1.0}) {
            cairo_save(pen);
            cairo_translate(pen, frame.x + x * frame.width, frame.y + y * frame.height);
            // Negative scales mirror the one drawing, with its colours, into the other three
            // corners.
            cairo_scale(pen, x == 0 ? 1 : -1, y == 0 ? 1 : -1);
            paintFitting(pen);
            cairo_restore(pen);
        }
}

void paintPanel(Canvas& canvas, const json& box)
{
    cairo_t* pen = canvas.pen();
    Frame frame{0, 0, double(canvas.width()), double(canvas.height())};
    if (const auto area = box.find("area"); area != box.end())
        frame = {(*area)[0], (*area)[1], (*area)[2], (*area)[3]};
    double radius = number(box, "radius", 12);

    if (const double shadow = number(box, "shadow", 0); shadow > 0) {
        frame = frame.inside(shadow); // it needs room on all sides
        paintShadow(pen, frame, radius, shadow);
    }
    // The fittings sit on the outer edge, so the frame is kept before the rings make it smaller.
    const Frame whole = frame;
    // A ring is filled as a whole shape and the next one covers its middle, leaving just its width
    // in sight. After rings of 3 and 4 a radius of 12 has become 5 and the frame is 7 further in.
    for (const json& ring : box.value("rings", json::array())) {
        outline(pen, frame, radius);
        useFill(pen, ring[0], frame.y, frame.y + frame.height);
        cairo_fill(pen);
        const double width = ring[1];
        frame = frame.inside(width);
        radius = std::max(0.0, radius - width);
    }
    if (box.value("hollow", false)) {
        cairo_save(pen);
        // The inside is wiped to full transparency; filling, lip, light and fittings are then left
        // out.
        cairo_set_operator(pen, CAIRO_OPERATOR_CLEAR);
        outline(pen, frame, radius);
        cairo_fill(pen);
        cairo_restore(pen);
        return;
    }
    // Through a panel one sees what lies behind it, not its rings.
    cairo_save(pen);
    // This operator replaces the colour beneath instead of mixing with it. Without rings the
    // filling is blended as usual, so a shadow shows through a half clear one.
    if (!box.value("rings", json::array()).empty()) cairo_set_operator(pen, CAIRO_OPERATOR_SOURCE);
    const json fill = box.value("fill", json("#ffffff"));
    // The whole shape is painted in a darker tone of the lowest colour, then the frame is
    // shortened so that a strip of it remains below: with a lip of 6, a height of 60 leaves 54 for
    // the filling. The light follows the shortened frame too.
    if (const double lip = number(box, "lip", 0); lip > 0) {
        const Color low = parseColor(fill.is_array() ? fill.back() : fill);
        outline(pen, frame, radius);
        useColor(pen, low.mixed({0, 0, 0, 1}, 0.28));
        cairo_fill(pen);
        frame.height -= lip;
    }
    outline(pen, frame, radius);
    useFill(pen, fill, frame.y, frame.y + frame.height);
    cairo_fill(pen);
    cairo_restore(pen);

    cairo_save(pen);
    // The clip keeps the light within the rounded filling.
    outline(pen, frame, radius);
    cairo_clip(pen);
    paintLight(pen, frame, radius, box);
    cairo_restore(pen);
    cairo_new_path(pen);
    if (box.value("fittings", false)) paintFittings(pen, whole);
}

json panelSlices(const json& box, const json& size)
{
    double rings = 0;
    for (const json& ring : box.value("rings", json::array())) rings += double(ring[1]);
    const double shadow = number(box, "shadow", 0), lip = number(box, "lip", 0);
    const double corner = box.value("fittings", false) ? fitting + 2 : number(box, "radius", 12);
    // With radius 12, rings of 3 and 4, shadow 6 and lip 5 the side is 6 + 12 + 2 = 20, giving 20,
    // 25, 20, 20. The second value is the lower edge, which also has to hold the lip.
    const double side = shadow + std::max(corner, rings) + 2;
    if (!size.is_array()) return {side, side + lip, side, side};
    // For a known size the slices must not meet: the same box at 30 by 44 gives 14, 19, 14, 14,
    // which leaves at least 2 pixels in the middle both ways.
    const double across = std::min(side, std::floor(double(size[0]) / 2 - 1));
    const double half = std::floor(double(size[1]) / 2 - 1);
    return {across, std::min(across + lip, half), across, std::min(across, half)};
}
