#pragma once

#include "engine/Geometry.hpp"

#include <array>
#include <filesystem>
#include <memory>

struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;

namespace engine {

// How something is drawn: as it is, without its colours, or as a dark outline of itself.
enum class Look { plain, grey, shadow };

// A picture as the graphics card has it. Its size is known at once; the pixels are read when it is
// first drawn, so that a game without a window never reads them. Grey and shadow are textures of their
// own, made when first asked for.
class Texture
{
public:
    explicit Texture(std::filesystem::path path);
    // Pixels of our own making, which may be painted over.
    explicit Texture(std::shared_ptr<SDL_Surface> pixels);

    Size size() const { return size_; }
    SDL_Texture* on(const std::shared_ptr<SDL_Renderer>& renderer, Look look);
    // The pixels have changed.
    void repaint() { textures_ = {}; }

private:
    std::shared_ptr<SDL_Texture> upload(const std::shared_ptr<SDL_Renderer>& renderer, Look look);

    std::filesystem::path path_;
    std::shared_ptr<SDL_Surface> pixels_;
    Size size_;
    SDL_Renderer* renderer_ = nullptr;
    std::array<std::shared_ptr<SDL_Texture>, 3> textures_;
};

} // namespace engine
