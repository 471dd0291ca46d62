/*
 * Loads, paints, filters and saves pictures whose pixels cairo keeps premultiplied, which means
 * that no colour part is larger than its pixel's alpha. Files have straight colours, so loading
 * multiplies by alpha and saving as PNG divides by it again. Some methods draw with the pen and
 * others change the pixels directly; the latter flush the surface first and mark it dirty
 * afterwards, so that cairo and the memory agree. The filters hold every result between 0 and
 * alpha to keep the pixels valid.
 */
#include "Canvas.hpp"

#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <stdexcept>
#include <vector>

// A share of 0 gives this colour and 1 the other; 0.2 and 1 mixed by 0.25 give 0.4. Shares are not
// limited to that range.
Color Color::mixed(const Color& other, double share) const
{
    const auto mix = [share](double a, double b) { return a + (b - a) * share; };
    return {mix(red, other.red), mix(green, other.green), mix(blue, other.blue),
            mix(alpha, other.alpha)};
}

// Takes "#rrggbb", which is opaque, or "#rrggbbaa". Other lengths throw here, and std::stoi throws
// where a pair doesn't begin with a number.
Color parseColor(const std::string& text)
{
    if (text.size() != 7 && text.size() != 9)
        throw std::runtime_error(fmt::format("\"{}\" is no colour", text));
    const auto part = [&text](size_t at) {
        return std::stoi(text.substr(at, 2), nullptr, 16) / 255.0;
    };
    return {part(1), part(3), part(5), text.size() == 9 ? part(7) : 1};
}

// Alpha comes from the argument and not from the colour, so one colour can serve for both ends of
// a fade. Parts are clamped first, since more than two digits would break the format: 0.5 becomes
// 128, or "80".
std::string colorText(const Color& color, double alpha)
{
    const auto part = [](double share) {
        return int(std::lround(std::clamp(share, 0.0, 1.0) * 255));
    };
    return fmt::format("#{:02x}{:02x}{:02x}{:02x}", part(color.red), part(color.green),
                       part(color.blue), part(alpha));
}

Canvas::Canvas(int width, int height)
    : width_(width),
      height_(height),
      surface_(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height),
               cairo_surface_destroy),
      pen_(cairo_create(surface_.get()), cairo_destroy)
{}

// The pixels of a surface for reading and writing, premultiplied as cairo keeps them.
static uint32_t* pixels(const Canvas& canvas)
{
    // Finishes cairo's pending drawing, or the memory might be out of date. Whoever writes through
    // the pointer has to call cairo_surface_mark_dirty() afterwards. Rows have no gaps in this
    // format, so pixel (x, y) is at y * width + x.
    cairo_surface_flush(canvas.surface());
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(canvas.surface()));
}

Canvas Canvas::load(const std::filesystem::path& path)
{
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    const Surface file(IMG_Load(path.c_str()), SDL_FreeSurface);
    if (!file) throw std::runtime_error(fmt::format("{}: {}", path.string(), IMG_GetError()));
    const Surface image(SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_ARGB8888, 0),
                        SDL_FreeSurface);
    Canvas canvas(image->w, image->h);
    uint32_t* to = pixels(canvas);
    for (int y = 0; y < image->h; ++y) {
        // SDL's rows may have padding at their end, so each one is found by its pitch in bytes.
        const auto* from = reinterpret_cast<const uint32_t*>(
            static_cast<const uint8_t*>(image->pixels) + y * image->pitch);
        for (int x = 0; x < image->w; ++x) {
            const uint32_t pixel = *from++;
            const uint32_t alpha = pixel >> 24;
            const auto part = [&](int shift) {
                // The 127 rounds to the nearest: 200 at alpha 128 becomes (25600 + 127) / 255 =
                // 100.
                return ((pixel >> shift & 255) * alpha + 127) / 255 << shift;
            };
            *to++ = alpha << 24 | part(16) | part(8) | part(0);
        }
    }
    cairo_surface_mark_dirty(canvas.surface());
    return canvas;
}

Canvas Canvas::copy() const
{
    Canvas result(width_, height_);
    cairo_set_source_surface(result.pen(), surface(), 0, 0);
    cairo_paint(result.pen());
    return result;
}

Canvas Canvas::trimmed() const
{
    const uint32_t* from = pixels(*this);
    // Starts inside out, so that without a visible pixel `left` stays beyond `right` and the
    // picture comes back uncut. Alpha up to 12 doesn't count for the edges, though such pixels are
    // kept within them. `right` and `bottom` are one past the last pixel.
    int left = width_, top = height_, right = 0, bottom = 0;
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x)
            if (from[y * width_ + x] >> 24 > 12) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
    if (left >= right) return *this;
    Canvas result(right - left, bottom - top);
    cairo_set_source_surface(result.pen(), surface(), -left, -top);
    cairo_paint(result.pen());
    return result;
}

// The area is given in shares of the size, from 0 to 1. Colours are weighted by alpha, so clear
// pixels don't darken them: one opaque red pixel beside a clear one gives full red with an alpha
// of 0.5. Alpha thus tells how much of the area is covered.
Color Canvas::mean(double left, double top, double right, double bottom) const
{
    const uint32_t* all = pixels(*this);
    double red = 0, green = 0, blue = 0, alpha = 0, count = 0;
    for (int y = int(top * height_); y < int(bottom * height_); ++y)
        for (int x = int(left * width_); x < int(right * width_); ++x, ++count) {
            const uint32_t pixel = all[y * width_ + x];
            red += pixel >> 16 & 255, green += pixel >> 8 & 255, blue += pixel & 255;
            alpha += pixel >> 24;
        }
    // Keeps a clear or empty area from dividing by zero; it gives black with an alpha of 0.
    const double visible = std::max(alpha, 1.0);
    return {red / visible, green / visible, blue / visible, alpha / 255 / std::max(count, 1.0)};
}

void Canvas::recolour(double hue, double saturation, double light)
{
    // Turning about the grey diagonal of the colour cube keeps how light a colour looks.
    const double angle = hue * std::numbers::pi / 180;
    const double c = std::cos(angle), s = std::sin(angle) / std::sqrt(3.0);
    // The three add up to 1, so greys stay as they are. At 120 degrees they are 0, 0 and 1: green
    // gets what red had, blue what green had, and red what blue had.
    const double same = c + (1 - c) / 3, next = (1 - c) / 3 - s, last = (1 - c) / 3 + s;
    uint32_t* pixel = pixels(*this);
    for (int i = 0; i < width_ * height_; ++i, ++pixel) {
        const double alpha = *pixel >> 24;
        if (alpha == 0) continue;
        const double r = *pixel >> 16 & 255, g = *pixel >> 8 & 255, b = *pixel & 255;
        const std::array turned{same * r + next * g + last * b, last * r + same * g + next * b,
                                next * r + last * g + same * b};
        const double grey = 0.3 * turned[0] + 0.59 * turned[1] + 0.11 * turned[2];
        uint32_t result = *pixel & 0xff000000;
        for (int part = 0; part < 3; ++part) {
            // A saturation of 0 leaves only the grey and 1 changes nothing; `light` then scales
            // the result.
            const double value = (grey + (turned[part] - grey) * saturation) * light;
            result |= static_cast<uint32_t>(std::clamp(value, 0.0, alpha)) << (16 - 8 * part);
        }
        *pixel = result;
    }
    cairo_surface_mark_dirty(surface());
}

void Canvas::flood(const Color& color) const
{
    cairo_save(pen());
    // Colours only what is painted already and leaves its alpha alone, so the outline stays. The
    // colour's own alpha says how strongly it covers.
    cairo_set_operator(pen(), CAIRO_OPERATOR_ATOP);
    cairo_set_source_rgba(pen(), color.red, color.green, color.blue, color.alpha);
    cairo_paint(pen());
    cairo_restore(pen());
}

// (x, y) is where the picture's centre goes, and its height follows from `width`: 50 by 80 at a
// width of 100 becomes 100 by 160. Cairo applies the steps from the last to the first, so
// mirroring comes before turning, and a mirrored picture is turned clockwise as well.
void Canvas::stamp(const Canvas& picture, double x, double y, double width, double turn,
                   bool mirror, double alpha)
{
    const double scale = width / picture.width();
    cairo_save(pen());
    cairo_translate(pen(), x, y);
    cairo_rotate(pen(), turn * std::numbers::pi / 180);
    cairo_scale(pen(), mirror ? -scale : scale, scale);
    cairo_set_source_surface(pen(), picture.surface(), -picture.width() / 2.0,
                             -picture.height() / 2.0);
    // The filter belongs to the source, so it can only be set once the source is.
    cairo_pattern_set_filter(cairo_get_source(pen()),
                             scale > 1 ? CAIRO_FILTER_BEST : CAIRO_FILTER_GOOD);
    cairo_paint_with_alpha(pen(), alpha);
    cairo_restore(pen());
}

// One pass of a box blur, along a row or a column; three passes look like a lens. What lies beyond
// the edge is taken to be like the edge.
static void smear(uint32_t* pixels, int count, int step, int blur)
{
    // A copy, because the pixels are overwritten while their old values are still needed.
    std::vector<uint32_t> line(count);
    for (int i = 0; i < count; ++i) line[i] = pixels[i * step];
    const auto part = [&](int i, int shift) {
        return line[std::clamp(i, 0, count - 1)] >> shift & 255;
    };
    const uint32_t span = 2 * blur + 1;
    for (int shift = 0; shift < 32; shift += 8) {
        uint32_t sum = 0;
        for (int i = -blur; i <= blur; ++i) sum += part(i, shift);
        for (int i = 0; i < count; ++i) {
            uint32_t& pixel = pixels[i * step];
            pixel = (pixel & ~(255u << shift)) | (sum / span) << shift;
            // Moves the window on by one pixel, so the work doesn't grow with `blur`. With a blur
            // of 1, the row 0, 0, 90 becomes 0, 30, 60; the last is (0 + 90 + 90) / 3, as the edge
            // counts twice.
            sum += part(i + blur + 1, shift) - part(i - blur, shift);
        }
    }
}

Canvas Canvas::blurred(int blur) const
{
    Canvas result = copy();
    uint32_t* all = pixels(result);
    // Without a positive blur the result is a plain copy. The canvas doesn't grow, so a blur that
    // reaches its edge ends there.
    for (int pass = 0; blur > 0 && pass < 3; ++pass) {
        for (int y = 0; y < height_; ++y) smear(all + y * width_, width_, 1, blur);
        for (int x = 0; x < width_; ++x) smear(all + x, height_, width_, blur);
    }
    cairo_surface_mark_dirty(result.surface());
    return result;
}

void Canvas::sharpen(double strength)
{
    // Made before any pixel changes, so that all are compared with the old picture. What differs
    // from its surroundings is then made to differ more.
    const Canvas soft = blurred(1);
    const uint32_t* from = pixels(soft);
    uint32_t* pixel = pixels(*this);
    for (int i = 0; i < width_ * height_; ++i, ++pixel, ++from) {
        const double alpha = *pixel >> 24;
        // Only what is visible around it counts, or its outline would shine.
        const double visible = alpha / std::max(1u, *from >> 24);
        uint32_t result = *pixel & 0xff000000;
        for (int shift = 0; shift < 24; shift += 8) {
            const double own = *pixel >> shift & 255, around = (*from >> shift & 255) * visible;
            const double value = own + (own - around) * strength;
            result |= static_cast<uint32_t>(std::clamp(value, 0.0, alpha)) << shift;
        }
        *pixel = result;
    }
    cairo_surface_mark_dirty(surface());
}

// Transparent pixels get their neighbours' colour: a picture that is drawn larger or turned blends
// with them at its edge, and would get a dark line there.
static void bleed(std::vector<uint32_t>& pixels, int width, int height)
{
    // Neighbours are read from the old state, so colour spreads by one pixel and no further. Alpha
    // stays 0, so nothing new becomes visible.
    const std::vector<uint32_t> before = pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            if (before[y * width + x] >> 24 != 0) continue;
            uint32_t red = 0, green = 0, blue = 0, count = 0;
            for (int v = std::max(0, y - 1); v <= std::min(height - 1, y + 1); ++v)
                for (int u = std::max(0, x - 1); u <= std::min(width - 1, x + 1); ++u)
                    if (const uint32_t near = before[v * width + u]; near >> 24 != 0) {
                        red += near >> 16 & 255, green += near >> 8 & 255, blue += near & 255;
                        ++count;
                    }
            if (count > 0)
                pixels[y * width + x] = red / count << 16 | green / count << 8 | blue / count;
        }
}

void Canvas::save(const std::filesystem::path& path) const
{
    std::filesystem::create_directories(path.parent_path());
    const uint32_t* from = pixels(*this);
    // A copy, so that the canvas itself stays premultiplied. The SDL surface below uses this
    // memory without copying it, so it has to live longer than that.
    std::vector<uint32_t> straight(from, from + width_ * height_);
    for (uint32_t& pixel : straight) {
        const uint32_t alpha = pixel >> 24;
        if (alpha == 0 || alpha == 255) continue;
        const auto part = [&](int shift) {
            // Undoes what load() does, up to rounding: 100 at alpha 128 becomes 199, where 200 was
            // loaded.
            return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
        };
        pixel = alpha << 24 | part(16) | part(8) | part(0);
    }
    // Only after the division, since premultiplied neighbours would pass on colours that are too
    // dark.
    bleed(straight, width_, height_);
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> image(
        SDL_CreateRGBSurfaceWithFormatFrom(straight.data(), width_, height_, 32, width_ * 4,
                                           SDL_PIXELFORMAT_ARGB8888),
        SDL_FreeSurface);
    if (!image || IMG_SavePNG(image.get(), path.c_str()) != 0)
        throw std::runtime_error(fmt::format("{}: {}", path.string(), IMG_GetError()));
}

// JPEG has no alpha, so it is ignored and the premultiplied colours are written as they are: what
// is half clear looks as if it lay on black. Meant for pictures that are opaque all over.
void Canvas::savePhoto(const std::filesystem::path& path) const
{
    std::filesystem::create_directories(path.parent_path());
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> image(
        SDL_CreateRGBSurfaceWithFormatFrom(pixels(*this), width_, height_, 32, width_ * 4,
                                           SDL_PIXELFORMAT_XRGB8888),
        SDL_FreeSurface);
    if (!image || IMG_SaveJPG(image.get(), path.c_str(), 92) != 0)
        throw std::runtime_error(fmt::format("{}: {}", path.string(), IMG_GetError()));
}
