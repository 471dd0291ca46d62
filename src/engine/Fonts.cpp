#include "engine/Fonts.hpp"

#include "engine/Guard.hpp"

#include <SDL_ttf.h>
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

namespace engine {

// Where every font has its digits and Latin letters from, and then whatever else it lacks.
static const std::array<std::string, 2> standInFonts{"font/latin.ttf", "font/fallback.ttc"};

Font::Font(std::shared_ptr<_TTF_Font> face, std::function<Faces()> standIns, int outline,
           LetterSheets& sheets)
    : faces_{std::move(face)},
      standIns_(std::move(standIns)),
      outline_(outline),
      height_(static_cast<float>(TTF_FontHeight(faces_.front().get()))),
      sheets_(sheets)
{}

float Font::advance(char32_t letter)
{
    // The new entry holds 0 until measure returns. Since measure may insert U'?' and so make the
    // map rehash, the iterator can't be used afterwards and the letter is looked up again.
    const auto [place, isNew] = advances_.try_emplace(letter);
    // Measuring may add the letter that stands in for it.
    return isNew ? advances_[letter] = measure(letter) : place->second;
}

const Glyph& Font::glyph(char32_t letter)
{
    if (const auto known = glyphs_.find(letter); known != glyphs_.end()) return known->second;
    // The reference stays good when more letters are added, because an unordered_map doesn't move
    // its elements.
    return glyphs_[letter] = paint(letter);
}

_TTF_Font* Font::faceFor(char32_t letter)
{
    const auto has = [&](const auto& face) {
        return TTF_GlyphIsProvided32(face.get(), letter) != 0;
    };
    // The first that stands in has the digits and Latin letters of every font.
    for (std::size_t i = letter < 0x7F ? 1 : 0;; ++i) {
        if (i == faces_.size() && standIns_)
            std::ranges::copy(standIns_(), std::back_inserter(faces_));
        // Letters below 0x7F have skipped the own face until now, so it gets its turn last.
        if (i == faces_.size()) return has(faces_.front()) ? faces_.front().get() : nullptr;
        if (has(faces_[i])) return faces_[i].get();
    }
}

float Font::measure(char32_t letter)
{
    _TTF_Font* const face = faceFor(letter);
    // A letter that no face has is measured as a question mark. If that is missing too, 0 ends the
    // recursion.
    if (!face) return letter == U'?' ? 0 : advance(U'?');
    int advance = 0;
    TTF_GlyphMetrics32(face, letter, nullptr, nullptr, nullptr, nullptr, &advance);
    return static_cast<float>(advance);
}

Glyph Font::paint(char32_t letter)
{
    _TTF_Font* const face = faceFor(letter);
    if (!face) return letter == U'?' ? Glyph{} : glyph(U'?');
    int left = 0;
    TTF_GlyphMetrics32(face, letter, &left, nullptr, nullptr, nullptr, nullptr);
    const int drop = TTF_FontAscent(faces_.front().get()) - TTF_FontAscent(face);
    // A letter that reaches 2 left of the pen, with an outline of 1, starts at -3; one that begins
    // 3 to the right starts at -1.
    Glyph glyph{{}, static_cast<float>(std::min(0, left) - outline_), static_cast<float>(drop)};
    const std::shared_ptr<SDL_Surface> picture(
        TTF_RenderGlyph32_Blended(face, letter, {255, 255, 255, 255}), SDL_FreeSurface);
    // Without a picture the glyph keeps its empty place.
    if (picture) glyph.place = sheets_.add(*picture);
    return glyph;
}

Fonts::Fonts(const Files& files) : files_(files)
{
    if (TTF_Init() != 0) throw Error(fmt::format("no letters can be drawn: {}", TTF_GetError()));
}

Fonts::~Fonts()
{
    // The faces are closed along with their fonts, which has to happen before the library shuts
    // down.
    fonts_.clear();
    TTF_Quit();
}

std::shared_ptr<_TTF_Font> Fonts::open(const std::string& file, int size, int outline)
{
    const auto path = files_.locate(file);
    if (path.empty()) {
        complain(fmt::format("{}: no such font", file));
        return nullptr;
    }
    TTF_Font* const font = TTF_OpenFont(path.c_str(), size);
    if (!font) {
        complain(fmt::format("{}: {}", file, TTF_GetError()));
        return nullptr;
    }
    TTF_SetFontOutline(font, outline);
    return {font, TTF_CloseFont};
}

Font& Fonts::get(const std::string& file, int size, int outline)
{
    // This makes an empty entry if there is none. Should opening fail below, it stays empty and
    // the next call tries again.
    auto& font = fonts_[{file, size, outline}];
    if (font) return *font;
    auto face = open(file, size, outline);
    if (!face) face = open(standInFonts.back(), size, outline);
    if (!face) throw Error(fmt::format("{}: neither this font nor another is there", file));
    // One after the other, since most texts need no more than the first.
    const auto standIns = [this, file, size, outline, next = std::size_t{0}]() mutable {
        Font::Faces faces;
        // The count lives on between calls, so each call goes on where the last one stopped and
        // returns one face at most. An empty result means that both names are used up.
        for (; faces.empty() && next < standInFonts.size(); ++next)
            if (const auto& name = standInFonts[next]; name != file)
                if (auto another = open(name, size, outline)) faces.push_back(another);
        return faces;
    };
    font = std::make_unique<Font>(std::move(face), standIns, outline, sheets_);
    return *font;
}

std::u32string decode(const std::string& text)
{
    constexpr char32_t broken = 0xFFFD;
    std::u32string letters;
    letters.reserve(text.size());
    for (std::size_t i = 0; i < text.size();) {
        // Each round takes at least this byte, so broken input can't stall the loop.
        const auto lead = static_cast<unsigned char>(text[i++]);
        const int more = lead < 0x80                   ? 0
                         : lead >= 0xC2 && lead < 0xE0 ? 1
                         : lead >= 0xE0 && lead < 0xF0 ? 2
                         : lead >= 0xF0 && lead < 0xF5 ? 3
                                                       : -1;
        if (more < 0) {
            letters.push_back(broken);
            continue;
        }
        // The mask keeps the lead's own bits: 0x1F, 0x0F or 0x07 for one, two or three more bytes.
        // For C3 A9 that gives 3, then 3 << 6 | 0x29, which is 0xE9.
        char32_t letter = more == 0 ? lead : lead & (0x3F >> more);
        int read = 0;
        // Stops at the first byte that doesn't continue the letter and leaves it for the next
        // round: E2 82 41 becomes one replacement character and an A.
        for (; read < more && i < text.size() && (text[i] & 0xC0) == 0x80; ++read)
            letter = letter << 6 | (text[i++] & 0x3F);
        // The smallest letter that needs each length. E0 80 80 would give 0, which is below 0x800,
        // and is refused as too long a spelling.
        const char32_t least[] = {0, 0x80, 0x800, 0x10000};
        const bool valid = read == more && letter >= least[more] && letter <= 0x10FFFF &&
                           !(letter >= 0xD800 && letter < 0xE000);
        letters.push_back(valid ? letter : broken);
    }
    return letters;
}

std::string encode(const std::u32string& letters)
{
    std::string text;
    for (const char32_t letter : letters) {
        // The letters are not checked here and must not exceed 0x10FFFF. U+20AC needs two more
        // bytes and becomes E2 82 AC.
        const int more = letter < 0x80 ? 0 : letter < 0x800 ? 1 : letter < 0x10000 ? 2 : 3;
        constexpr char32_t leads[] = {0, 0xC0, 0xE0, 0xF0};
        text += static_cast<char>(leads[more] | letter >> (6 * more));
        for (int i = more - 1; i >= 0; --i)
            text += static_cast<char>(0x80 | (letter >> (6 * i) & 0x3F));
    }
    return text;
}

} // namespace engine
