#pragma once

#include "engine/Geometry.hpp"
#include "engine/Texture.hpp"

#include <memory>
#include <vector>

namespace engine {

// The painted letters of all fonts, side by side on as few textures as they need, so that a screen
// full of texts is drawn in a few pieces. A letter stays where it was put.
class LetterSheets
{
public:
    struct Place
    {
        std::shared_ptr<Texture> texture; // none: there was nothing to put
        Rect area;
    };
    Place add(SDL_Surface& letter);

private:
    // Letters of about the same height stand in a row.
    struct Row
    {
        int y;
        int height;
        int width = 0; // taken so far
    };
    struct Sheet
    {
        std::shared_ptr<SDL_Surface> pixels;
        std::shared_ptr<Texture> texture;
        std::vector<Row> rows;
        int height = 0; // taken so far
    };

    // Room for a letter on the newest sheet, or nothing if that is full.
    Row* findRow(int width, int height);
    void addSheet();

    std::vector<Sheet> sheets_;
};

} // namespace engine
