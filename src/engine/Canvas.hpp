#pragma once

#include "engine/DrawList.hpp"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

// Keeps the last picture, and draws only those parts of the next one in which they differ: without
// a graphics card every pixel costs time.
class Canvas
{
public:
    explicit Canvas(std::shared_ptr<SDL_Renderer> renderer) : renderer_(std::move(renderer)) {}

    // Draws what is new. False if nothing is.
    bool update(const DrawList& list);
    // Puts the picture into the window.
    void show();
    const std::shared_ptr<SDL_Texture>& picture() const { return picture_; }
    // The graphics card has lost it.
    void forget() { picture_.reset(); }

    // Draws a whole picture on a texture of its size.
    void draw(const DrawList& list, SDL_Texture* target) { draw(list, target, list.whole()); }

private:
    // A small square of the picture, and the sum of everything that is drawn on it.
    static constexpr int cellSize = 32;
    using Cells = std::vector<std::uint64_t>;

    Cells sumUp(const DrawList& list) const;
    std::vector<SDL_Rect> differences(const Cells& cells, const DrawList& list) const;
    void draw(const DrawList& list, SDL_Texture* target, const SDL_Rect& area);
    SDL_Texture* layer(int number, const DrawList& list);

    std::shared_ptr<SDL_Renderer> renderer_;
    std::shared_ptr<SDL_Texture> picture_;
    Cells cells_;
    std::vector<std::shared_ptr<SDL_Texture>> layers_; // kept for the next picture
    std::vector<int> order_;                           // of the triangles that are drawn
};

} // namespace engine
