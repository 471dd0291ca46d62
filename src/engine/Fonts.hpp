#pragma once

#include "engine/Files.hpp"
#include "engine/Geometry.hpp"
#include "engine/LetterSheets.hpp"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct _TTF_Font;

namespace engine {

// One letter as it is painted.
struct Glyph
{
    LetterSheets::Place place;
    float left = 0; // from the pen to the picture's left edge
    float drop = 0; // how much lower than others it is drawn, so that all stand on one line
};

// The letters of one font in one size and, where wanted, with an outline around them. Each is
// painted once, when it is first drawn; a game without a window only measures them.
class Font
{
public:
    using Faces = std::vector<std::shared_ptr<_TTF_Font>>;

    // The faces that stand in for letters which the own one lacks are asked for when they are
    // needed.
    Font(std::shared_ptr<_TTF_Font> face, std::function<Faces()> standIns, int outline,
         LetterSheets& sheets);

    // From this letter to the next.
    float advance(char32_t letter);
    const Glyph& glyph(char32_t letter);
    float height() const { return height_; }

private:
    _TTF_Font* faceFor(char32_t letter);
    float measure(char32_t letter);
    Glyph paint(char32_t letter);

    Faces faces_; // its own, then those that stand in
    std::function<Faces()> standIns_;
    int outline_;
    float height_;
    LetterSheets& sheets_;
    std::unordered_map<char32_t, float> advances_;
    std::unordered_map<char32_t, Glyph> glyphs_;
};

// Every font the game writes with. A letter that a font lacks comes from another.
class Fonts
{
public:
    explicit Fonts(const Files& files);
    ~Fonts();

    Font& get(const std::string& file, int size, int outline = 0);

private:
    std::shared_ptr<_TTF_Font> open(const std::string& file, int size, int outline);

    const Files& files_;
    LetterSheets sheets_;
    std::map<std::tuple<std::string, int, int>, std::unique_ptr<Font>> fonts_;
};

// The letters of a text. What is no valid UTF-8 becomes the replacement character.
std::u32string decode(const std::string& text);
std::string encode(const std::u32string& letters);

} // namespace engine
