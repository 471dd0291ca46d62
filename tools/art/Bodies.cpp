#include "Bodies.hpp"

#include "Shapes.hpp"

#include <numbers>

static const Color black{0.1, 0.05, 0.15, 1};
static const Color white{1, 1, 1, 1};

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
    cairo_pattern_t* light =
        cairo_pattern_create_radial(x - radius * 0.35, y - radius * 0.4, 0, x, y, radius * 1.1);
    const auto stop = [&](double at, const Color& shade) {
        cairo_pattern_add_color_stop_rgb(light, at, shade.red, shade.green, shade.blue);
    };
    stop(0, color.mixed(white, 0.2));
    stop(0.55, color);
    stop(1, color.mixed(black, 0.3));
    cairo_set_source(pen, light);
    cairo_fill(pen);
    cairo_pattern_destroy(light);
}

// Where the head ends, with a bell.
static void paintCollar(cairo_t* pen, const std::string& color, double x, double y, double width)
{
    const Color band = parseColor(color), gold{1, 0.82, 0.3, 1};
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    for (const auto& [shade, size] : {std::pair(band.mixed(black, 0.35), 0.115),
                                      {band, 0.095},
                                      {band.mixed(white, 0.3), 0.03}}) {
        cairo_move_to(pen, x - width * 0.37, y * 0.96);
        cairo_curve_to(pen, x - width * 0.2, y * 1.07, x + width * 0.2, y * 1.07, x + width * 0.37,
                       y * 0.96);
        useColor(pen, shade);
        cairo_set_line_width(pen, width * size);
        cairo_stroke(pen);
    }
    oval(pen, x, y * 1.09, width * 0.15, width * 0.15);
    fillRound(pen, gold, x, y * 1.09, width * 0.08);
}

Canvas withTorso(const Canvas& head, const json& torso)
{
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
    if (torso.contains("collar")) paintCollar(pen, torso["collar"], middle, height, width);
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
    cairo_clip(pen);
    cairo_set_source_surface(pen, bust.surface(), 0, 0);
    cairo_paint(pen);
    cairo_reset_clip(pen);
    return all.trimmed();
}
