#pragma once

#include "engine/Files.hpp"
#include "engine/Geometry.hpp"
#include "engine/Texture.hpp"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

struct _TTF_Font;

namespace engine {

// One letter as it lies on its font's texture.
struct Glyph
{
    Rect area;         // on the texture; empty for a blank
    float left = 0;    // from the pen to the picture's left edge
    float drop = 0;    // how much lower than others it is drawn, so that all stand on one line
    float advance = 0; // to the next letter
};

// The letters of one font in one size and, where wanted, with an outline around them. Letters are
// drawn once, when they are first written, onto a texture that all texts of this font share.
class Font
{
public:
    using Faces = std::vector<std::shared_ptr<_TTF_Font>>;

    // The faces that stand in for letters which the own one lacks are asked for when they are
    // needed.
    Font(std::shared_ptr<_TTF_Font> face, std::function<Faces()> standIns, int outline);

    const Glyph& glyph(char32_t letter);
    float height() const { return height_; }
    // Null until a letter was drawn.
    const std::shared_ptr<Texture>& texture() const { return texture_; }

private:
    _TTF_Font* faceFor(char32_t letter);
    Glyph paint(char32_t letter);

    Faces faces_; // its own, then those that stand in
    std::function<Faces()> standIns_;
    int outline_;
    float height_;
    std::map<char32_t, Glyph> glyphs_;
    std::shared_ptr<SDL_Surface> pixels_;
    std::shared_ptr<Texture> texture_;
    int x_ = 0;
    int y_ = 0;
    int rowHeight_ = 0;
};

// Every font the game writes with. A letter that a font lacks comes from the fallback fonts.
class Fonts
{
public:
    explicit Fonts(const Files& files);
    ~Fonts();

    Font& get(const std::string& file, int size, int outline = 0);
    void setFallbacks(std::vector<std::string> files) { fallbacks_ = std::move(files); }

private:
    std::shared_ptr<_TTF_Font> open(const std::string& file, int size, int outline);

    const Files& files_;
    std::vector<std::string> fallbacks_{"font/fangzheng.ttf", "font/fallback.ttc"};
    std::map<std::tuple<std::string, int, int>, std::unique_ptr<Font>> fonts_;
};

// The letters of a text. What is no valid UTF-8 becomes the replacement character.
std::u32string decode(const std::string& text);
std::string encode(const std::u32string& letters);

} // namespace engine
