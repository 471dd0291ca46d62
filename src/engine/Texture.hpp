#pragma once

#include "engine/Geometry.hpp"

#include <SDL_surface.h>

#include <array>
#include <filesystem>
#include <future>
#include <memory>

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

// How something is drawn: as it is, without its colours, or as a dark outline of itself.
enum class Look
{
    plain,
    grey,
    shadow
};

// A picture as the graphics card has it. Its size is known at once; the pixels are read when it is
// first drawn, so that a game without a window never reads them. Grey and shadow are textures of
// their own, made when first asked for.
class Texture
{
public:
    explicit Texture(std::filesystem::path path);
    // Pixels of our own making, which may be painted over. Letters are white and get their colour,
    // or their grey, from whoever draws them.
    enum class Colors
    {
        own,
        given
    };
    explicit Texture(std::shared_ptr<SDL_Surface> pixels, Colors colors = Colors::own);

    Size size() const { return size_; }
    // Where it was read; pixels of our own making have no file.
    const std::filesystem::path& file() const { return path_; }
    SDL_Texture* on(const std::shared_ptr<SDL_Renderer>& renderer, Look look);
    // The pixels in this area have changed.
    void repaint(const SDL_Rect& area);
    // Starts reading the pixels beside the game, so that they are there when they are first drawn.
    void readAhead();
    bool reading() const;

private:
    using Pixels = std::shared_ptr<SDL_Surface>;

    Pixels pixels();
    std::shared_ptr<SDL_Texture> upload(const std::shared_ptr<SDL_Renderer>& renderer, Look look);

    std::filesystem::path path_;
    Pixels pixels_;
    std::future<Pixels> coming_;
    Colors colors_ = Colors::own;
    Size size_;
    SDL_Renderer* renderer_ = nullptr;
    std::array<std::shared_ptr<SDL_Texture>, 3> textures_;
};

} // namespace engine
