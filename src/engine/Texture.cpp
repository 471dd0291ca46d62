/*
 * Serves a picture as a texture for one renderer at a time, in up to three looks, each made when
 * on() first asks for it. The size is found when the object is built, from the head of a PNG or
 * JPEG file if that will do. The pixels come later, through pixels(), from a surface handed in,
 * from a reading begun by readAhead(), or from the file on the spot. upload() turns them into a
 * texture, recoloured on a copy for grey and shadow, and on() keeps the result until another
 * renderer comes.
 */
#include "engine/Texture.hpp"

#include "engine/Guard.hpp"

#include <SDL_image.h>
#include <SDL_thread.h>
#include <fmt/format.h>

#include <cstdint>
#include <fstream>

namespace engine {

// Whatever the file holds is converted to four bytes a pixel, red first. recolour() and the
// offsets in repaint() count on that layout.
static std::shared_ptr<SDL_Surface> load(const std::filesystem::path& path)
{
    const std::shared_ptr<SDL_Surface> picture(IMG_Load(path.c_str()), SDL_FreeSurface);
    if (!picture) throw Error(fmt::format("{}: {}", path.string(), IMG_GetError()));
    return {SDL_ConvertSurfaceFormat(picture.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface};
}

// PNG and JPEG files tell their width and height near the start; all else has to be read whole.
static Size sizeOf(const std::filesystem::path& path)
{
    std::ifstream file(path, std::ios::binary);
    unsigned char head[24] = {};
    const auto read = [&](std::streamoff from, std::streamsize size) {
        return static_cast<bool>(file.seekg(from).read(reinterpret_cast<char*>(head), size));
    };
    // Both formats store the higher byte first: 0x01 0x2C is 1 * 256 + 44 = 300. For PNG only the
    // lower two of the four bytes are taken.
    const auto number = [&](int at) { return head[at] << 8 | head[at + 1]; };
    const auto size = [](int width, int height) {
        return Size{static_cast<float>(width), static_cast<float>(height)};
    };
    if (read(0, 24) && std::string(head + 1, head + 4) == "PNG")
        return size(number(18), number(22));
    // A JPEG is a chain of parts: 0xFF, a kind, then a length that counts its own two bytes but
    // not the two before it, hence 2 + number(2) to the next part. The frame header has the height
    // at 5 and the width at 7. Kinds C4, C8 and CC lie in the same range but are no frame headers.
    if (head[0] == 0xFF && head[1] == 0xD8)
        for (std::streamoff part = 2; read(part, 9) && head[0] == 0xFF; part += 2 + number(2)) {
            const int kind = head[1];
            const bool hasSize =
                kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
            if (hasSize) return size(number(7), number(5));
        }
    const auto picture = load(path);
    return size(picture->w, picture->h);
}

Texture::Texture(std::filesystem::path path) : path_(std::move(path)), size_(sizeOf(path_)) {}

Texture::Texture(std::shared_ptr<SDL_Surface> pixels, Colors colors)
    : pixels_(std::move(pixels)),
      colors_(colors),
      size_{static_cast<float>(pixels_->w), static_cast<float>(pixels_->h)}
{}

// A number that no other picture has ever had: by it is known whether the same is drawn again.
static void giveNumber(SDL_Texture* texture)
{
    static std::uintptr_t last = 0;
    SDL_SetTextureUserData(texture, reinterpret_cast<void*>(++last));
}

SDL_Texture* Texture::on(const std::shared_ptr<SDL_Renderer>& renderer, Look look)
{
    // Textures belong to the renderer that made them, so a new one starts with none.
    if (renderer_ != renderer.get()) textures_ = {};
    renderer_ = renderer.get();
    if (colors_ == Colors::given) look = Look::plain;
    auto& texture = textures_[static_cast<std::size_t>(look)];
    if (!texture) texture = upload(renderer, look);
    return texture.get();
}

void Texture::repaint(const SDL_Rect& area)
{
    const auto plain = textures_[0];
    // Grey and shadow were made from the old pixels; dropping them lets on() make them anew. The
    // plain one is kept and only the area is sent again, at 4 bytes a pixel: x 3, y 2 with a pitch
    // of 400 starts at byte 812.
    textures_ = {plain, nullptr, nullptr};
    if (!plain) return;
    const auto* const first = static_cast<const Uint8*>(pixels_->pixels);
    SDL_UpdateTexture(plain.get(), &area, first + area.y * pixels_->pitch + area.x * 4,
                      pixels_->pitch);
    giveNumber(plain.get());
}

void Texture::readAhead()
{
    if (pixels_ || coming_.valid() || textures_[0]) return;
    IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); // not safe to do beside the game
    // The task has its own copy of the path and touches no member. What it throws waits in the
    // future and comes out of get() in pixels().
    coming_ = std::async(std::launch::async, [path = path_] {
        // SDL keeps its messages for each thread.
        const struct Forget
        {
            ~Forget() { SDL_TLSCleanup(); }
        } atEnd;
        return load(path);
    });
}

bool Texture::reading() const
{
    return coming_.valid() &&
           coming_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

// A broken picture is said once, and shows as a plain stand-in.
Texture::Pixels Texture::pixels()
{
    if (pixels_) return pixels_;
    try {
        // get() waits for a reading that is still under way and leaves coming_ empty. The result
        // isn't put into pixels_, so a further look reads the file again.
        return coming_.valid() ? coming_.get() : load(path_);
    } catch (const Error& error) {
        complain(error.what());
        pixels_.reset(SDL_CreateRGBSurfaceWithFormat(0, 1, 1, 32, SDL_PIXELFORMAT_RGBA32),
                      SDL_FreeSurface);
        SDL_FillRect(pixels_.get(), nullptr, SDL_MapRGBA(pixels_->format, 150, 110, 80, 160));
        return pixels_;
    }
}

static void recolour(SDL_Surface& picture, Look look)
{
    for (int y = 0; y < picture.h; ++y) {
        auto* pixel = static_cast<Uint8*>(picture.pixels) + y * picture.pitch;
        for (int x = 0; x < picture.w; ++x, pixel += 4) {
            // The weights add up to 1000, so white stays 255, while pure red becomes 76. Alpha is
            // left alone, which keeps the outline.
            const int light = (pixel[0] * 299 + pixel[1] * 587 + pixel[2] * 114) / 1000;
            const auto value = static_cast<Uint8>(look == Look::grey ? light : 0);
            pixel[0] = pixel[1] = pixel[2] = value;
        }
    }
}

std::shared_ptr<SDL_Texture> Texture::upload(const std::shared_ptr<SDL_Renderer>& renderer,
                                             Look look)
{
    Pixels picture = pixels();
    if (look != Look::plain) {
        picture.reset(SDL_DuplicateSurface(picture.get()), SDL_FreeSurface);
        recolour(*picture, look);
    }
    SDL_Texture* const texture = SDL_CreateTextureFromSurface(renderer.get(), picture.get());
    if (!texture) throw Error(fmt::format("{}: {}", path_.string(), SDL_GetError()));
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    giveNumber(texture);
    // The renderer outlives its textures, whoever lets go first.
    return {texture, [renderer](SDL_Texture* one) { SDL_DestroyTexture(one); }};
}

} // namespace engine
