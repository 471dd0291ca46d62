#pragma once

#include <SDL_render.h>

#include <cstddef>
#include <vector>

namespace engine {

// What a piece of a picture is filled with: a texture, a layer that was drawn before, or, without
// either, plain colours.
struct Filling
{
    SDL_Texture* texture = nullptr;
    int layer = 0;

    friend bool operator==(const Filling&, const Filling&) = default;
};

// Everything that is drawn of one picture, in order and in its pixels. It is written down before
// anything is drawn, so that what has not changed since the last picture need not be drawn again.
struct DrawList
{
    // Triangles that share all that the graphics card wants to know.
    struct Piece
    {
        int layer = 0;        // on which they are drawn; 0 is the picture itself
        bool empties = false; // the layer is emptied, and nothing is drawn
        Filling filling;
        SDL_BlendMode blend = SDL_BLENDMODE_BLEND;
        SDL_Rect clip{};
        std::size_t firstCorner = 0;
        std::size_t cornerCount = 0;
        std::size_t firstIndex = 0; // in order, whose numbers count from the piece's first corner
        std::size_t indexCount = 0;
    };

    int width = 0;
    int height = 0;
    std::vector<Piece> pieces;
    std::vector<SDL_Vertex> corners;
    std::vector<int> order;

    SDL_Rect whole() const { return {0, 0, width, height}; }
};

} // namespace engine
