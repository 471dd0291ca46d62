#pragma once

#include "engine/Geometry.hpp"

#include <optional>
#include <string>
#include <vector>

namespace engine {

class Font;
class Painter;

enum class Align
{
    left,
    middle,
    right
};
enum class VerticalAlign
{
    top,
    middle,
    bottom
};

// How letters look.
struct TextStyle
{
    std::string font = "font/huakang.ttf";
    int size = 22;
    Color color = white;
    std::optional<Color> colorBelow = {}; // the letters run into this colour towards their feet
    int outline = 0;                      // width in pixels
    Color outlineColor{60, 32, 14, 255};
    Vec2 shadow{}; // how far it falls; none by default
    Color shadowColor{0, 0, 0, 120};
    Align align = Align::left;
    VerticalAlign vertical = VerticalAlign::top;
    Size box{};       // fixed size; 0 for the text's own. A width alone wraps the lines.
    bool cut = false; // what finds no room in its box is left out and ends in "…"
    float lineGap = 0;
    float indent = 0; // where the first line begins, to go on after another text
};

// A text and where each of its letters stands. Labels, buttons and rich texts all write with it.
// Its size is right as soon as it has changed, whether or not anything is ever drawn.
class Text
{
public:
    explicit Text(std::string text = {}, TextStyle style = {});

    const std::string& text() const { return text_; }
    void setText(std::string text);
    const TextStyle& style() const { return style_; }
    void setStyle(TextStyle style);

    // The box where it is fixed, else what the letters take.
    Size size() const { return size_; }
    // What the letters take.
    Size lettersSize() const { return letters_; }
    // The upper left corner of what would come next, counted down from the text's own.
    Vec2 end() const { return end_; }

    void draw(Painter& painter, Vec2 lowerLeft = {}, Color tint = white) const;

private:
    struct Letter
    {
        char32_t letter;
        Vec2 pen; // upper left corner of its line, from the upper left corner of the text
    };
    void arrange();
    void drawLayer(Painter& painter, Vec2 upperLeft, Font& font, Color color, Color below) const;

    std::string text_;
    TextStyle style_;
    std::vector<Letter> placed_;
    Size size_;
    Size letters_;
    Font* font_ = nullptr;
    mutable Font* outline_ = nullptr; // the same with an outline, once that has been drawn
    Vec2 end_;
};

} // namespace engine
