/*
 * Packs letter pictures into rows on large square sheets. Control enters through add(), which asks
 * findRow() for a spot, opens a new sheet when there is none, copies the pixels to the sheet's
 * surface and has the texture repaint just that rectangle. Rows and sheets only fill up, and the
 * newest sheet alone is searched, so room left on older ones stays unused.
 */
#include "engine/LetterSheets.hpp"

#include <algorithm>

namespace engine {

// Room for some 1,600 letters of the usual size.
static constexpr int sheetSize = 1024;

void LetterSheets::addSheet()
{
    const std::shared_ptr<SDL_Surface> pixels(
        SDL_CreateRGBSurfaceWithFormat(0, sheetSize, sheetSize, 32, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    sheets_.push_back({pixels, std::make_shared<Texture>(pixels, Texture::Colors::given), {}, 0});
}

LetterSheets::Row* LetterSheets::findRow(int width, int height)
{
    if (sheets_.empty()) return nullptr;
    Sheet& sheet = sheets_.back();
    // A row takes a letter that fills at least three quarters of its height, so little is wasted
    // above it: a row of 40 takes heights 30 to 40, while 29 looks further.
    for (Row& row : sheet.rows)
        if (height <= row.height && height * 4 >= row.height * 3 && row.width + width <= sheetSize)
            return &row;
    if (sheet.height + height > sheetSize) return nullptr;
    sheet.rows.push_back({sheet.height, height});
    sheet.height += height;
    return &sheet.rows.back();
}

LetterSheets::Place LetterSheets::add(SDL_Surface& letter)
{
    // A gap keeps neighbours out of letters that are drawn enlarged.
    constexpr int gap = 1;
    const int width = letter.w + gap;
    const int height = letter.h + gap;
    if (letter.w == 0 || width > sheetSize || height > sheetSize) return {};
    Row* row = findRow(width, height);
    if (!row) {
        addSheet();
        // This second search can't fail: the size was checked above, and a fresh sheet is empty.
        row = findRow(width, height);
    }
    const Sheet& sheet = sheets_.back();
    SDL_Rect place{row->width, row->y, letter.w, letter.h};
    row->width += width;
    // Without blending, the letter's alpha is copied as it is instead of being mixed with the
    // empty sheet. The caller's surface keeps this mode.
    SDL_SetSurfaceBlendMode(&letter, SDL_BLENDMODE_NONE);
    SDL_BlitSurface(&letter, nullptr, sheet.pixels.get(), &place);
    sheet.texture->repaint(place);
    return {sheet.texture,
            {static_cast<float>(place.x), static_cast<float>(place.y), static_cast<float>(letter.w),
             static_cast<float>(letter.h)}};
}

} // namespace engine
