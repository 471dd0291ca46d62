/*
 * Draws single layers with cairo: written paths, glows, rays, hills and clouds, along with the
 * helpers for colours, numbers and places that they and the panels use. What a layer must have is
 * read with at(), which throws when it is missing; the rest falls back to a default. The pen is
 * shared by what is painted on a canvas, so a painter undoes its transformations and leaves no
 * path behind, which the next fill would paint as well.
 */
#include "Shapes.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

void useColor(cairo_t* pen, const Color& color)
{
    cairo_set_source_rgba(pen, color.red, color.green, color.blue, color.alpha);
}

void useFill(cairo_t* pen, const json& fill, double top, double bottom)
{
    // One colour is used flat; a list becomes a gradient from `top` to `bottom`, measured in the
    // pen's current coordinates.
    if (fill.is_string()) return useColor(pen, parseColor(fill));
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, top, 0, bottom);
    for (size_t i = 0; i < fill.size(); ++i) {
        const Color color = parseColor(fill[i]);
        // The colours are spread evenly, three of them at 0, 0.5 and 1. The lower limit of 1 keeps
        // a single colour from dividing by zero.
        cairo_pattern_add_color_stop_rgba(pattern, i / std::max(1.0, fill.size() - 1.0), color.red,
                                          color.green, color.blue, color.alpha);
    }
    cairo_set_source(pen, pattern);
    // The pen holds its own reference, so the pattern lives on until another source is set.
    cairo_pattern_destroy(pattern);
}

double number(const json& from, const char* key, double otherwise)
{
    // Only a missing key gives `otherwise`; a text in its place throws.
    return from.value(key, otherwise);
}

std::pair<double, double> place(const json& layer, double x, double y)
{
    const auto at = layer.find("at");
    return at == layer.end() ? std::pair(x, y) : std::pair<double, double>((*at)[0], (*at)[1]);
}

// Shapes written as in a drawing program: M, L, C and Z, with absolute places.
static void trace(cairo_t* pen, const std::string& path)
{
    std::istringstream words(path);
    char step = 'M';
    cairo_new_path(pen);
    while (words >> std::ws && words.peek() != EOF) {
        // Without a new letter the last step is repeated, and after M further pairs are lines: "M
        // 0 0 10 0 10 10 Z" is a start, two lines and the way back.
        if (std::isalpha(words.peek())) words >> step;
        if (step == 'Z') {
            cairo_close_path(pen);
            continue;
        }
        double at[6] = {};
        for (int i = 0; i < (step == 'C' ? 6 : 2); ++i)
            if (!(words >> at[i]))
                throw std::runtime_error(fmt::format("path \"{}\" breaks off", path));
        if (step == 'M')
            cairo_move_to(pen, at[0], at[1]), step = 'L';
        else if (step == 'L')
            cairo_line_to(pen, at[0], at[1]);
        else if (step == 'C')
            cairo_curve_to(pen, at[0], at[1], at[2], at[3], at[4], at[5]);
        else
            throw std::runtime_error(fmt::format("path \"{}\": {} is no step", path, step));
    }
}

void paintPath(Canvas& canvas, const json& layer)
{
    cairo_t* pen = canvas.pen();
    cairo_save(pen);
    cairo_set_line_join(pen, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(pen, CAIRO_LINE_CAP_ROUND);
    // Drawn on a field of `unit` pixels, so that one shape serves several sizes; the field is the
    // whole picture, or lies somewhere on it.
    if (const double unit = number(layer, "unit", 0); unit > 0 && layer.contains("at")) {
        // With unit 100, size 50 and the place 200, 80 the field starts at 175, 55 and is drawn at
        // half scale. Widths of strokes are scaled along with the shape.
        const double size = layer.at("size");
        const auto [x, y] = place(layer, 0, 0);
        cairo_translate(pen, x - size / 2, y - size / 2);
        cairo_scale(pen, size / unit, size / unit);
    } else if (unit > 0) {
        // Both directions are scaled on their own, so a picture that is not square stretches the
        // shape.
        cairo_scale(pen, canvas.width() / unit, canvas.height() / unit);
    }
    trace(pen, layer.at("path"));
    double x1, y1, x2, y2;
    // The bounds of the bare path, without strokes, give the gradients their top and bottom.
    cairo_path_extents(pen, &x1, &y1, &x2, &y2);
    // Strokes go first, in the order of the list, so wide ones belong at its front. The filling
    // then hides their inner half: of a width of 6 one sees 3.
    for (const json& stroke : layer.value("strokes", json::array())) {
        useFill(pen, stroke[0], y1, y2);
        cairo_set_line_width(pen, stroke[1]);
        cairo_stroke_preserve(pen);
    }
    if (layer.contains("fill")) {
        useFill(pen, layer["fill"], y1, y2);
        cairo_fill_preserve(pen);
    }
    // Restoring the pen does not remove the path, so this must be done by hand.
    cairo_new_path(pen);
    cairo_restore(pen);
}

void paintGlow(Canvas& canvas, const json& layer)
{
    const Color color = parseColor(layer.at("glow"));
    const auto [x, y] = place(layer, canvas.width() / 2.0, canvas.height() / 2.0);
    const double radius = number(layer, "radius", std::min(canvas.width(), canvas.height()) / 2.0);
    cairo_t* pen = canvas.pen();
    cairo_save(pen);
    cairo_translate(pen, x, y);
    // A "flat" of 0.5 presses the circle to half its height, light and all.
    cairo_scale(pen, 1, number(layer, "flat", 1));
    cairo_pattern_t* light = cairo_pattern_create_radial(0, 0, 0, 0, 0, radius);
    for (int i = 0; i <= 8; ++i) { // falls off like light, without a visible edge
        const double share = i / 8.0;
        // The alpha falls with the square, to a quarter at half the radius. Cairo is linear
        // between stops, so nine of them follow the curve.
        cairo_pattern_add_color_stop_rgba(light, share, color.red, color.green, color.blue,
                                          color.alpha * (1 - share) * (1 - share));
    }
    cairo_set_source(pen, light);
    cairo_arc(pen, 0, 0, radius, 0, 2 * std::numbers::pi);
    cairo_fill(pen);
    cairo_pattern_destroy(light);
    cairo_restore(pen);
}

void paintRays(Canvas& canvas, const json& layer)
{
    const Color color = parseColor(layer.at("rays"));
    const auto [x, y] = place(layer, canvas.width() / 2.0, canvas.height() / 2.0);
    const double radius = number(layer, "radius", canvas.width());
    const int count = int(number(layer, "count", 16));
    cairo_t* pen = canvas.pen();
    cairo_pattern_t* light = cairo_pattern_create_radial(x, y, 0, x, y, radius);
    cairo_pattern_add_color_stop_rgba(light, 0, color.red, color.green, color.blue, color.alpha);
    cairo_pattern_add_color_stop_rgba(light, 1, color.red, color.green, color.blue, 0);
    cairo_set_source(pen, light);
    for (int i = 0; i < count; ++i) {
        // Rays and gaps are equally wide: 16 rays stand 22.5 degrees apart and cover 11.25 each.
        // They form one path and are filled together.
        const double angle = 2 * std::numbers::pi * i / count, half = std::numbers::pi / count / 2;
        cairo_move_to(pen, x, y);
        cairo_arc(pen, x, y, radius, angle - half, angle + half);
        cairo_close_path(pen);
    }
    cairo_fill(pen);
    cairo_pattern_destroy(light);
}

void paintHills(Canvas& canvas, const json& layer)
{
    const double base = layer.at("hills")[0], rise = layer.at("hills")[1];
    const double wave = number(layer, "wave", 400), phase = number(layer, "seed", 0) * 1.7;
    const double turn = 2 * std::numbers::pi;
    // The waves fit the picture's width, so that pictures can stand side by side.
    const double first = std::max(1.0, std::round(canvas.width() / wave));
    const double second = std::max(1.0, std::round(first * 2.3));
    const double bottom = number(layer, "bottom", canvas.height());
    cairo_t* pen = canvas.pen();
    cairo_new_path(pen);
    cairo_move_to(pen, -20, bottom + 20); // an edge must not show at the picture's sides
    for (int x = -20; x <= canvas.width() + 20; x += 2) {
        const double share = turn * x / canvas.width();
        // The two weights add up to 1, so the crest stays within `rise` above and below its base.
        const double height =
            0.65 * std::sin(first * share + phase) + 0.35 * std::sin(second * share + phase * 2.1);
        cairo_line_to(pen, x, base - rise * height);
    }
    cairo_line_to(pen, canvas.width() + 20, bottom + 20);
    cairo_close_path(pen);
    useFill(pen, layer.at("fill"), base - rise, bottom);
    cairo_fill_preserve(pen);
    if (layer.contains("edge")) {
        cairo_save(pen);
        // Inside the clip only the inner half of the stroke shows, hence the doubled width. The
        // path is kept for the stroke.
        cairo_clip_preserve(pen);
        useColor(pen, parseColor(layer["edge"][0]));
        cairo_set_line_width(pen, 2 * double(layer["edge"][1]));
        cairo_stroke_preserve(pen);
        cairo_restore(pen);
    }
    cairo_new_path(pen);
}

// One puff of a cloud: white above, with the sky's colour on its underside.
static void paintPuff(cairo_t* pen, double x, double y, double radius, const Color& light,
                      const Color& shade)
{
    // The colours are opaque, so a puff hides what is behind it.
    cairo_pattern_t* fall = cairo_pattern_create_linear(0, y - radius, 0, y + radius * 0.9);
    const auto stop = [fall](double at, const Color& color) {
        cairo_pattern_add_color_stop_rgb(fall, at, color.red, color.green, color.blue);
    };
    stop(0, light);
    stop(0.3, light.mixed(shade, 0.06));
    stop(1, light.mixed(shade, 0.85));
    cairo_set_source(pen, fall);
    cairo_arc(pen, x, y, radius, 0, 2 * std::numbers::pi);
    cairo_fill(pen);
    cairo_pattern_destroy(fall);
}

void paintClouds(Canvas& canvas, const json& layer)
{
    const int banks = layer.at("clouds");
    const double step = canvas.height() / double(banks);
    const Color light = parseColor(layer.at("fill")[0]), shade = parseColor(layer["fill"][1]);
    // The generator belongs to this call and starts from the layer's seed, so the same layer gives
    // the same clouds again.
    std::minstd_rand random(unsigned(number(layer, "seed", 1)));
    const auto share = [&random] { return double(random() % 10000) / 10000; };
    cairo_t* pen = canvas.pen();
    cairo_save(pen);
    if (layer.value("mirror", false)) {
        // Flipping alone would put everything left of the picture; moved by its width first, x =
        // 10 lands 10 from the right edge.
        cairo_translate(pen, canvas.width(), 0);
        cairo_scale(pen, -1, 1);
    }
    // The first one reaches above the picture.
    for (int bank = -1; bank <= banks; ++bank) {
        // Rows start at the upper edge and go on past the lower one, and later rows cover earlier
        // ones. For a height of 300 and 5 banks they lie 60 apart, and a row begins 66 to 96 from
        // the left, which leaves that side open.
        const double y = (bank + 1) * step, first = step * (1.1 + 0.5 * share());
        // This fills the body of the bank below its puffs, on to the right and lower edge.
        cairo_rectangle(pen, first, y, canvas.width(), canvas.height());
        useColor(pen, light.mixed(shade, 0.7));
        cairo_fill(pen);
        for (double x = first; x < canvas.width() + step;) {
            const double radius = step * (0.75 + 0.55 * share());
            paintPuff(pen, x, y + step * 0.3 * share(), radius, light, shade);
            // The step is at most 1.2 times the radius, well below the width of a puff, so that
            // neighbours usually overlap without a gap.
            x += radius * (0.9 + 0.3 * share());
        }
    }
    cairo_restore(pen);
}
