#include "engine/Texture.hpp"

#include "engine/Guard.hpp"

#include <SDL_image.h>
#include <fmt/format.h>

#include <fstream>

namespace engine {

static std::shared_ptr<SDL_Surface> load(const std::filesystem::path& path)
{
    const std::shared_ptr<SDL_Surface> picture(IMG_Load(path.c_str()), SDL_FreeSurface);
    if (!picture) throw Error(fmt::format("{}: {}", path.string(), IMG_GetError()));
    return {SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

// Width and height stand at the start of a PNG file; all else has to be read whole.
static Size sizeOf(const std::filesystem::path& path)
{
    unsigned char head[24] = {};
    std::ifstream(path, std::ios::binary).read(reinterpret_cast<char*>(head), sizeof head);
    const auto number = [&](int at) {
        return static_cast<float>(head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]);
    };
    if (std::string(head + 1, head + 4) == "PNG") return {number(16), number(20)};
    const auto picture = load(path);
    return {static_cast<float>(picture->w), static_cast<float>(picture->h)};
}

Texture::Texture(std::filesystem::path path) : path_(std::move(path)), size_(sizeOf(path_)) {}

Texture::Texture(std::shared_ptr<SDL_Surface> pixels)
    : pixels_(std::move(pixels)),
      size_{static_cast<float>(pixels_->w), static_cast<float>(pixels_->h)}
{}

SDL_Texture* Texture::on(const std::shared_ptr<SDL_Renderer>& renderer, Look look)
{
    if (renderer_ != renderer.get()) textures_ = {};
    renderer_ = renderer.get();
    auto& texture = textures_[static_cast<std::size_t>(look)];
    if (!texture) texture = upload(renderer, look);
    return texture.get();
}

static void recolour(SDL_Surface& picture, Look look)
{
    for (int y = 0; y < picture.h; ++y) {
        auto* pixel = static_cast<Uint8*>(picture.pixels) + y * picture.pitch;
        for (int x = 0; x < picture.w; ++x, pixel += 4) {
            const int light = (pixel[0] * 299 + pixel[1] * 587 + pixel[2] * 114) / 1000;
            const auto value = static_cast<Uint8>(look == Look::grey ? light : 0);
            pixel[0] = pixel[1] = pixel[2] = value;
        }
    }
}

std::shared_ptr<SDL_Texture> Texture::upload(const std::shared_ptr<SDL_Renderer>& renderer, Look look)
{
    std::shared_ptr<SDL_Surface> pixels = pixels_ ? pixels_ : load(path_);
    if (look != Look::plain) {
        pixels.reset(SDL_DuplicateSurface(pixels.get()), SDL_FreeSurface);
        recolour(*pixels, look);
    }
    SDL_Texture* const texture = SDL_CreateTextureFromSurface(renderer.get(), pixels.get());
    if (!texture) throw Error(fmt::format("{}: {}", path_.string(), SDL_GetError()));
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    // The renderer outlives its textures, whoever lets go first.
    return {texture, [renderer](SDL_Texture* one) { SDL_DestroyTexture(one); }};
}

} // namespace engine
