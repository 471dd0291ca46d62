/*
 * Sets a text in lines and draws it letter by letter. A change of text or style runs arrange(),
 * which breaks the letters with breakLines(), shortens them with cutShort() if the style asks for
 * it, and leaves the sizes and a pen position for each letter in placed_. draw() only reads these
 * and paints up to three layers from them. Positions count downwards from the upper left corner,
 * whereas the painter's y goes up.
 */
#include "engine/Text.hpp"

#include "engine/Fonts.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"

#include <algorithm>

namespace engine {

Text::Text(std::string text, TextStyle style) : text_(std::move(text)), style_(std::move(style))
{
    arrange();
}

void Text::setText(std::string text)
{
    if (text == text_) return;
    text_ = std::move(text);
    arrange();
}

void Text::setStyle(TextStyle style)
{
    style_ = std::move(style);
    arrange();
}

// Chinese may break between any two letters, though not before a closing mark or after an opening
// one; Latin words and numbers stay whole.
static bool breaksBefore(const std::u32string& text, std::size_t i)
{
    static const std::u32string closing = U"，。！？；：、）》」』”’…,.!?;:)%";
    static const std::u32string opening = U"（《「“‘(";
    // Reads text[i - 1] below, so i must be at least 1. The marks are tested first and win: a
    // closing one stays with what is before it, even after a space.
    if (closing.find(text[i]) != std::u32string::npos) return false;
    if (opening.find(text[i - 1]) != std::u32string::npos) return false;
    return text[i] >= 0x2E80 || text[i - 1] >= 0x2E80 || text[i - 1] == U' ';
}

namespace {

// Holds the letters from begin up to, but not including, end. The first line's width includes the
// indent, and trailing spaces count too.
struct Line
{
    std::size_t begin;
    std::size_t end;
    float width;
};

// Lines as wide as the wrap allows; 0 for any width.
std::vector<Line> breakLines(const std::u32string& letters, Font& font, float wrap, float indent)
{
    std::vector<Line> lines;
    std::size_t begin = 0;
    std::size_t lastBreak = 0;
    float width = indent;
    float widthAtBreak = width;
    bool breakable = width > 0; // what follows another text may as well begin on the next line
    // Remembers the latest place to break and the width up to it, so that the line can end there
    // once a later letter finds no room.
    const auto breakHere = [&](std::size_t i) {
        lastBreak = i;
        widthAtBreak = width;
        breakable = true;
    };
    for (std::size_t i = 0; i < letters.size(); ++i) {
        if (letters[i] == U'\n') {
            // The newline belongs to neither line. What follows starts at 0, as the indent is for
            // the first line alone.
            lines.push_back({begin, i, width});
            begin = lastBreak = i + 1;
            width = 0;
            breakable = false;
            continue;
        }
        if (i > begin && breaksBefore(letters, i)) breakHere(i);
        const float step = font.advance(letters[i]);
        // With letters 30 wide, a space of 10 and a wrap of 100, the d of "ab cd" would reach 130:
        // the line ends before c with width 70, and c goes on below with 30. A space never causes
        // a wrap; it may hang over the edge.
        if (wrap > 0 && width + step > wrap && letters[i] != U' ') {
            // A word too long for a line is broken where the room ends. A single letter wider than
            // the wrap stays where it is, as there is nothing to break off before it.
            if (!breakable && i > begin) breakHere(i);
            if (breakable) {
                lines.push_back({begin, lastBreak, widthAtBreak});
                begin = lastBreak;
                width -= widthAtBreak;
                breakable = false;
            }
        }
        width += step;
    }
    // Runs for an empty text as well, so there is at least one line, which front() and back() rely
    // on.
    lines.push_back({begin, letters.size(), width});
    return lines;
}

// Keeps the lines that have room, and ends the last of them in "…".
void cutShort(std::vector<Line>& lines, std::size_t room, std::u32string& letters, Font& font,
              float wrap)
{
    if (lines.size() <= room) return;
    lines.resize(room);
    Line& last = lines.back();
    const float dots = font.advance(U'…');
    // With a wrap of 100 and letters and dots 20 wide, a last line of 95 loses one letter: 75 + 20
    // fits.
    while (last.end > last.begin && last.width + dots > wrap)
        last.width -= font.advance(letters[--last.end]);
    // Drops all that follows the last line. The lines before it end earlier, so their indices stay
    // right.
    letters.replace(last.end, std::u32string::npos, 1, U'…');
    ++last.end;
    last.width += dots;
}

} // namespace

void Text::arrange()
{
    Font& font = loop().fonts.get(style_.font, style_.size);
    font_ = &font;
    // The style may have changed, so draw() has to look the outlined font up again.
    outline_ = nullptr;
    std::u32string letters = decode(text_);
    const float wrap = style_.box.width;
    const float lineHeight = font.height() + style_.lineGap;
    std::vector<Line> lines = breakLines(letters, font, wrap, style_.indent);
    if (style_.cut && wrap > 0) {
        // Lines take lineHeight each, less the gap after the last, so one gap is added before
        // dividing: a box of 68, a font 20 high and a gap of 4 give 72 / 24 = 3 lines. At least
        // one is kept, also when the box has no height.
        const float room = (style_.box.height + style_.lineGap) / lineHeight;
        cutShort(lines, static_cast<std::size_t>(std::max(room, 1.f)), letters, font, wrap);
    }

    letters_ = {0, static_cast<float>(lines.size()) * lineHeight - style_.lineGap};
    for (const Line& line : lines) letters_.width = std::max(letters_.width, line.width);
    const float edge = static_cast<float>(2 * style_.outline);
    size_ = {wrap > 0 ? wrap : letters_.width + edge,
             style_.box.height > 0 ? style_.box.height : letters_.height + edge};

    placed_.clear();
    const float spareHeight = size_.height - letters_.height;
    // Without a fixed box the spare height is just edge, and each alignment comes to edge / 2, the
    // outline's width. At the top of a tight box min() gives up that margin first.
    float y = style_.vertical == VerticalAlign::top      ? std::min(spareHeight, edge / 2)
              : style_.vertical == VerticalAlign::middle ? spareHeight / 2
                                                         : spareHeight - edge / 2;
    // Whoever reads begins at the top, so what is too much runs out at the bottom.
    if (lines.size() > 1) y = std::max(y, 0.f);
    for (const Line& line : lines) {
        // line.width already contains the first line's indent, so the spare room is right before x
        // is moved by it below.
        const float spare = size_.width - line.width;
        float x = style_.align == Align::left     ? std::min(spare, edge / 2)
                  : style_.align == Align::middle ? spare / 2
                                                  : spare - edge / 2;
        if (&line == &lines.front()) x += style_.indent;
        for (std::size_t i = line.begin; i < line.end; ++i) {
            placed_.push_back({letters[i], {x, y}});
            x += font.advance(letters[i]);
        }
        end_ = {x, y};
        y += lineHeight;
    }
}

void Text::drawLayer(Painter& painter, Vec2 upperLeft, Font& font, Color color, Color below) const
{
    // placed_ comes from the plain font's advances and serves the outlined one too, which keeps
    // the layers aligned.
    const float outline = &font == font_ ? 0 : static_cast<float>(style_.outline);
    for (const Letter& letter : placed_) {
        const Glyph& glyph = font.glyph(letter.letter);
        const auto& [texture, area] = glyph.place;
        // Nothing to paint, but the advance is already in the next letter's pen.
        if (!texture) continue;
        const float x = upperLeft.x + letter.pen.x + glyph.left;
        const float top = upperLeft.y - letter.pen.y - glyph.drop + outline;
        painter.part(*texture, area, {x, top - area.height, area.width, area.height}, color, below);
    }
}

void Text::draw(Painter& painter, Vec2 lowerLeft, Color tint) const
{
    // Letters may reach beyond their box, and a little beyond their lines.
    const float beyond =
        static_cast<float>(style_.size + style_.outline) + length(style_.shadow) +
        std::max({0.f, letters_.width - size_.width, letters_.height - size_.height});
    if (placed_.empty() || !painter.sees({lowerLeft.x - beyond, lowerLeft.y - beyond,
                                          size_.width + 2 * beyond, size_.height + 2 * beyond}))
        return;
    const Vec2 upperLeft{lowerLeft.x, lowerLeft.y + size_.height};
    // Looked up at the first draw, so measuring a text needs no outlined font.
    if (style_.outline > 0 && !outline_)
        outline_ = &loop().fonts.get(style_.font, style_.size, style_.outline);
    // Painted from back to front: shadow, outline, letters. The shadow takes the outlined shape
    // where there is one.
    if (style_.shadow != Vec2{})
        drawLayer(painter, upperLeft + style_.shadow, outline_ ? *outline_ : *font_,
                  style_.shadowColor, style_.shadowColor);
    if (outline_)
        drawLayer(painter, upperLeft, *outline_, style_.outlineColor, style_.outlineColor);
    const auto tinted = [tint](Color color) {
        // 255 leaves a channel as it is; 128 with 128 gives 64.
        const auto mixed = [](int a, int b) { return static_cast<std::uint8_t>(a * b / 255); };
        return Color{mixed(color.r, tint.r), mixed(color.g, tint.g), mixed(color.b, tint.b),
                     mixed(color.a, tint.a)};
    };
    drawLayer(painter, upperLeft, *font_, tinted(style_.color),
              tinted(style_.colorBelow.value_or(style_.color)));
}

} // namespace engine
