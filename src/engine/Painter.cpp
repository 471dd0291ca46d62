#include "engine/Painter.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

Painter::State Painter::enter(const Affine& transform, float opacity)
{
    const State before = state_;
    state_.transform = before.transform * transform;
    state_.opacity *= std::clamp(opacity, 0.f, 1.f);
    return before;
}

SDL_Color Painter::shade(Color color) const
{
    if (state_.look != Look::plain) {
        const int light = (color.r * 299 + color.g * 587 + color.b * 114) / 1000;
        color.r = color.g = color.b = static_cast<Uint8>(state_.look == Look::grey ? light : 0);
    }
    return {color.r, color.g, color.b,
            static_cast<Uint8>(static_cast<float>(color.a) * state_.opacity + 0.5f)};
}

void Painter::useFor(SDL_Texture* texture)
{
    if (texture == texture_ && state_.blend == blend_) return;
    flush();
    texture_ = texture;
    blend_ = state_.blend;
}

void Painter::quad(SDL_Texture* texture, const Rect& area, Size whole, const Rect& place, Color top,
                   Color bottom)
{
    if (place.width <= 0 || place.height <= 0 || !sees(place)) return;
    useFor(texture);
    const Affine& to = state_.transform;
    const SDL_Color above = shade(top);
    const SDL_Color below = top == bottom ? above : shade(bottom);
    const SDL_FPoint upperLeft{area.x / whole.width, area.y / whole.height};
    const SDL_FPoint lowerRight{(area.x + area.width) / whole.width,
                                (area.y + area.height) / whole.height};
    const Vec2 corner = to({place.x, place.y});
    const Vec2 across{to.a * place.width, to.b * place.width};
    const Vec2 up{to.c * place.height, to.d * place.height};
    const int first = static_cast<int>(corners_.size());
    const auto add = [this](Vec2 at, SDL_Color color, float u, float v) {
        corners_.push_back({{at.x, at.y}, color, {u, v}});
    };
    add(corner, below, upperLeft.x, lowerRight.y);
    add(corner + across, below, lowerRight.x, lowerRight.y);
    add(corner + across + up, above, lowerRight.x, upperLeft.y);
    add(corner + up, above, upperLeft.x, upperLeft.y);
    order_.insert(order_.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Painter::part(Texture& texture, const Rect& area, const Rect& place, Color tint)
{
    part(texture, area, place, tint, tint);
}

void Painter::part(Texture& texture, const Rect& area, const Rect& place, Color top, Color bottom)
{
    quad(texture.on(renderer_, state_.look), area, texture.size(), place, top, bottom);
}

void Painter::picture(const Picture& picture, const Rect& place, Color tint)
{
    if (!picture.texture) return fill(place, {150, 110, 80, 160});
    Texture& texture = *picture.texture;
    const Rect& area = picture.area;
    const Insets& in = picture.slices;
    const bool sliced =
        in.any() && in.left + in.right <= area.width && in.top + in.bottom <= area.height;
    if (!sliced) return part(texture, area, place, tint);
    // Corners keep their size, unless there is no room for them.
    const float shrink = std::min({1.f, place.width / std::max(1.f, in.left + in.right),
                                   place.height / std::max(1.f, in.top + in.bottom)});
    const float fromX[] = {area.x, area.x + in.left, area.x + area.width - in.right,
                           area.x + area.width};
    const float fromY[] = {area.y + area.height, area.y + area.height - in.bottom, area.y + in.top,
                           area.y};
    const float toX[] = {place.x, place.x + in.left * shrink,
                         place.x + place.width - in.right * shrink, place.x + place.width};
    const float toY[] = {place.y, place.y + in.bottom * shrink,
                         place.y + place.height - in.top * shrink, place.y + place.height};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            part(texture,
                 {fromX[column], fromY[row + 1], fromX[column + 1] - fromX[column],
                  fromY[row] - fromY[row + 1]},
                 {toX[column], toY[row], toX[column + 1] - toX[column], toY[row + 1] - toY[row]},
                 tint);
}

void Painter::fill(const Rect& place, Color top, Color bottom)
{
    quad(nullptr, {}, {1, 1}, place, top, bottom);
}

void Painter::line(Vec2 from, Vec2 to, float width, Color color)
{
    const Vec2 way = to - from;
    const float far = length(way);
    if (far == 0) return;
    const Vec2 side = Vec2{-way.y, way.x} * (width / 2 / far);
    triangles({from + side, from - side, to - side, from + side, to - side, to + side}, color);
}

void Painter::border(const Rect& place, float width, Color color)
{
    const float inner = place.height - 2 * width;
    fill({place.x, place.y, place.width, width}, color);
    fill({place.x, place.y + place.height - width, place.width, width}, color);
    fill({place.x, place.y + width, width, inner}, color);
    fill({place.x + place.width - width, place.y + width, width, inner}, color);
}

void Painter::triangles(const std::vector<Vec2>& corners, Color color)
{
    useFor(nullptr);
    const SDL_Color shaded = shade(color);
    for (const Vec2 corner : corners) {
        const Vec2 at = state_.transform(corner);
        order_.push_back(static_cast<int>(corners_.size()));
        corners_.push_back({{at.x, at.y}, shaded, {0, 0}});
    }
}

// The smallest upright rectangle around another one, seen from another space.
static Rect around(const Rect& place, const Affine& way)
{
    const Vec2 corners[] = {way({place.x, place.y}), way({place.x + place.width, place.y}),
                            way({place.x, place.y + place.height}),
                            way({place.x + place.width, place.y + place.height})};
    const auto [west, east] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [south, north] =
        std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {west, south, east - west, north - south};
}

Rect Painter::seen() const
{
    SDL_Rect pixels = clip_.area;
    if (!clip_.on) {
        pixels = {};
        SDL_GetRendererOutputSize(renderer_.get(), &pixels.w, &pixels.h);
    }
    return around({static_cast<float>(pixels.x), static_cast<float>(pixels.y),
                   static_cast<float>(pixels.w), static_cast<float>(pixels.h)},
                  state_.transform.inverse());
}

// Much of a long list lies outside of it, so this is asked for everything that is drawn.
bool Painter::sees(const Rect& place) const
{
    if (!clip_.on) return true;
    const Affine& to = state_.transform;
    const Vec2 corner = to({place.x, place.y});
    const auto meets = [](float from, float across, float up, int low, int size) {
        return from + std::max(0.f, across) + std::max(0.f, up) > static_cast<float>(low) &&
               from + std::min(0.f, across) + std::min(0.f, up) < static_cast<float>(low + size);
    };
    return meets(corner.x, to.a * place.width, to.c * place.height, clip_.area.x, clip_.area.w) &&
           meets(corner.y, to.b * place.width, to.d * place.height, clip_.area.y, clip_.area.h);
}

Painter::Clip Painter::clip(const Rect& place)
{
    flush();
    const Clip before = clip_;
    const Rect outer = around(place, state_.transform);
    const int left = static_cast<int>(std::floor(outer.x));
    const int top = static_cast<int>(std::floor(outer.y));
    SDL_Rect area{left, top, static_cast<int>(std::ceil(outer.x + outer.width)) - left,
                  static_cast<int>(std::ceil(outer.y + outer.height)) - top};
    if (before.on && !SDL_IntersectRect(&area, &before.area, &area)) area = {left, top, 0, 0};
    clip_ = {true, area};
    applyClip();
    return before;
}

void Painter::unclip(const Clip& before)
{
    flush();
    clip_ = before;
    applyClip();
}

void Painter::applyClip()
{
    // An empty rectangle would switch clipping off.
    const SDL_Rect nothing{-1, -1, 1, 1};
    const bool empty = clip_.area.w <= 0 || clip_.area.h <= 0;
    SDL_RenderSetClipRect(renderer_.get(), clip_.on ? (empty ? &nothing : &clip_.area) : nullptr);
}

void Painter::setTarget(SDL_Texture* target)
{
    flush();
    SDL_SetRenderTarget(renderer_.get(), target);
    applyClip(); // each target has its own
}

void Painter::beginLayer()
{
    int width = 0;
    int height = 0;
    SDL_GetRendererOutputSize(renderer_.get(), &width, &height);
    if (layers_.size() == openLayers_) layers_.emplace_back();
    Layer& layer = layers_[openLayers_++];
    layer.below = target();
    int layerWidth = 0;
    int layerHeight = 0;
    if (layer.texture)
        SDL_QueryTexture(layer.texture.get(), nullptr, nullptr, &layerWidth, &layerHeight);
    if (layerWidth != width || layerHeight != height) {
        flush();
        layer.texture.reset(SDL_CreateTexture(renderer_.get(), SDL_PIXELFORMAT_RGBA32,
                                              SDL_TEXTUREACCESS_TARGET, width, height),
                            SDL_DestroyTexture);
    }
    setTarget(layer.texture.get());
    // Clears no more than can be drawn on.
    SDL_SetRenderDrawColor(renderer_.get(), 0, 0, 0, 0);
    SDL_SetRenderDrawBlendMode(renderer_.get(), SDL_BLENDMODE_NONE);
    SDL_RenderFillRect(renderer_.get(), nullptr);
}

void Painter::endLayer(Blend blend)
{
    const Layer& layer = layers_[--openLayers_];
    setTarget(layer.below);
    int width = 0;
    int height = 0;
    SDL_QueryTexture(layer.texture.get(), nullptr, nullptr, &width, &height);
    const Size whole{static_cast<float>(width), static_cast<float>(height)};
    const Rect area{0, 0, whole.width, whole.height};
    const State before = state_;
    state_ = {{1, 0, 0, -1, 0, whole.height}, 1, Look::plain, blend};
    quad(layer.texture.get(), area, whole, area, white, white);
    state_ = before;
}

// A layer's colours have been multiplied by its opacity when they were drawn onto it.
static SDL_BlendMode blendMode(Painter::Blend blend)
{
    const auto mix = [](SDL_BlendFactor source, SDL_BlendFactor below) {
        return SDL_ComposeCustomBlendMode(source, below, SDL_BLENDOPERATION_ADD, source, below,
                                          SDL_BLENDOPERATION_ADD);
    };
    switch (blend) {
    case Painter::Blend::normal: return SDL_BLENDMODE_BLEND;
    case Painter::Blend::additive: return SDL_BLENDMODE_ADD;
    case Painter::Blend::over: return mix(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    case Painter::Blend::keep: return mix(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA);
    case Painter::Blend::cut: return mix(SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    }
    return SDL_BLENDMODE_BLEND;
}

void Painter::flush()
{
    if (order_.empty()) return;
    const SDL_BlendMode blend = blendMode(blend_);
    if (texture_) SDL_SetTextureBlendMode(texture_, blend);
    SDL_SetRenderDrawBlendMode(renderer_.get(), blend);
    SDL_RenderGeometry(renderer_.get(), texture_, corners_.data(),
                       static_cast<int>(corners_.size()), order_.data(),
                       static_cast<int>(order_.size()));
    ++pieces_;
    corners_.clear();
    order_.clear();
}

} // namespace engine
