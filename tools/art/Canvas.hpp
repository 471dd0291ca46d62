#pragma once

#include <cairo.h>

#include <filesystem>
#include <memory>
#include <string>

struct Color
{
    double red = 0, green = 0, blue = 0, alpha = 1;

    Color mixed(const Color& other, double share) const;
};
inline constexpr Color white{1, 1, 1, 1}, black{0.05, 0.03, 0.1, 1};

// "#rrggbb" or "#rrggbbaa".
Color parseColor(const std::string& text);
std::string colorText(const Color& color, double alpha = 1);

// Pixels to paint on. Places count from the upper left corner.
class Canvas
{
public:
    Canvas(int width, int height);
    static Canvas load(const std::filesystem::path& path);

    int width() const { return width_; }
    int height() const { return height_; }
    cairo_t* pen() const { return pen_.get(); }
    cairo_surface_t* surface() const { return surface_.get(); }

    // Canvases that are passed on share their pixels; this one has its own.
    Canvas copy() const;
    // What is left without the empty surroundings.
    Canvas trimmed() const;
    // The mean colour of what is visible in a part of it, in shares of its size; its alpha says how
    // much is.
    Color mean(double left, double top, double right, double bottom) const;
    // Turns all colours by `hue` degrees and multiplies how strong and how light they are.
    void recolour(double hue, double saturation, double light);
    // The same shape in one colour.
    void flood(const Color& color) const;

    // Puts another picture's centre at a place, `width` wide, turned clockwise by degrees.
    void stamp(const Canvas& picture, double x, double y, double width, double turn = 0,
               bool mirror = false, double alpha = 1);
    Canvas blurred(int pixels) const;
    // Edges that have become soft by drawing it larger are clear again.
    void sharpen(double strength);

    void save(const std::filesystem::path& path) const;
    // Small, but without transparency.
    void savePhoto(const std::filesystem::path& path) const;

private:
    int width_;
    int height_;
    std::shared_ptr<cairo_surface_t> surface_;
    std::shared_ptr<cairo_t> pen_;
};
