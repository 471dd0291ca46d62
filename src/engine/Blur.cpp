#include "engine/Blur.hpp"

#include "engine/Display.hpp"
#include "engine/Loop.hpp"

#include <SDL_surface.h>

#include <algorithm>

namespace engine {

// Details are lost anyway: a quarter of the width and height is enough.
static constexpr float shrink = 0.25f;

// Gives every pixel of a row or column the average of those around it.
static void blurLine(Uint8* first, int count, int step, int radius, std::vector<Uint8>& line)
{
    line.resize(static_cast<std::size_t>(count) * 4);
    for (int i = 0; i < count; ++i)
        std::copy_n(first + i * step, 4, &line[static_cast<std::size_t>(i) * 4]);
    const auto at = [&](int i, int channel) -> int {
        return line[static_cast<std::size_t>(std::clamp(i, 0, count - 1) * 4 + channel)];
    };
    for (int channel = 0; channel < 3; ++channel) {
        int sum = 0;
        for (int i = -radius; i <= radius; ++i) sum += at(i, channel);
        for (int i = 0; i < count; ++i) {
            first[i * step + channel] = static_cast<Uint8>(sum / (2 * radius + 1));
            sum += at(i + radius + 1, channel) - at(i - radius, channel);
        }
    }
}

// Three averages after each other can't be told from a soft lens.
static void blur(SDL_Surface& picture, int radius)
{
    auto* const pixels = static_cast<Uint8*>(picture.pixels);
    std::vector<Uint8> line;
    for (int round = 0; round < 3; ++round) {
        for (int y = 0; y < picture.h; ++y)
            blurLine(pixels + y * picture.pitch, picture.w, 4, radius, line);
        for (int x = 0; x < picture.w; ++x)
            blurLine(pixels + x * 4, picture.h, picture.pitch, radius, line);
    }
}

std::shared_ptr<Sprite> blurredView(float radius)
{
    Picture picture;
    if (Scene* const scene = loop().scenes.current(); scene && loop().display) {
        const auto pixels = loop().display->shoot(*scene, shrink);
        blur(*pixels, std::max(1, static_cast<int>(radius * shrink)));
        const auto texture = std::make_shared<Texture>(pixels);
        picture = {texture, {0, 0, texture->size().width, texture->size().height}, {}};
    }
    auto sprite = make<Sprite>(picture);
    sprite->setSize(design);
    return sprite;
}

} // namespace engine
