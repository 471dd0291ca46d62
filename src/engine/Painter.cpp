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
    return {color.r, color.g, color.b,
            static_cast<Uint8>(std::lround(static_cast<float>(color.a) * state_.opacity))};
}

void Painter::useFor(SDL_Texture* texture)
{
    if (texture == texture_ && state_.blend == blend_) return;
    flush();
    texture_ = texture;
    blend_ = state_.blend;
}

void Painter::quad(SDL_Texture* texture, const Rect& area, Size whole, const Rect& place, Color color)
{
    if (place.width <= 0 || place.height <= 0) return;
    useFor(texture);
    const Affine& to = state_.transform;
    const SDL_Color shaded = shade(color);
    const float left = area.x / whole.width;
    const float right = (area.x + area.width) / whole.width;
    const float top = area.y / whole.height;
    const float bottom = (area.y + area.height) / whole.height;
    const int first = static_cast<int>(corners_.size());
    const auto corner = [&](float x, float y, float u, float v) {
        const Vec2 at = to({x, y});
        corners_.push_back({{at.x, at.y}, shaded, {u, v}});
    };
    corner(place.x, place.y, left, bottom);
    corner(place.x + place.width, place.y, right, bottom);
    corner(place.x + place.width, place.y + place.height, right, top);
    corner(place.x, place.y + place.height, left, top);
    for (const int offset : {0, 1, 2, 0, 2, 3}) order_.push_back(first + offset);
}

void Painter::part(Texture& texture, const Rect& area, const Rect& place, Color tint)
{
    quad(texture.on(renderer_, state_.look), area, texture.size(), place, tint);
}

void Painter::picture(const Picture& picture, const Rect& place, Color tint)
{
    if (!picture.texture) return fill(place, {150, 110, 80, 160});
    Texture& texture = *picture.texture;
    const Rect& area = picture.area;
    const Insets& in = picture.slices;
    if (!in.any()) return part(texture, area, place, tint);
    // Corners keep their size, unless there is no room for them.
    const float shrink = std::min({1.f, place.width / std::max(1.f, in.left + in.right),
                                   place.height / std::max(1.f, in.top + in.bottom)});
    const float fromX[] = {area.x, area.x + in.left, area.x + area.width - in.right, area.x + area.width};
    const float fromY[] = {area.y + area.height, area.y + area.height - in.bottom, area.y + in.top, area.y};
    const float toX[] = {place.x, place.x + in.left * shrink, place.x + place.width - in.right * shrink,
                         place.x + place.width};
    const float toY[] = {place.y, place.y + in.bottom * shrink, place.y + place.height - in.top * shrink,
                         place.y + place.height};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            part(texture,
                 {fromX[column], fromY[row + 1], fromX[column + 1] - fromX[column],
                  fromY[row] - fromY[row + 1]},
                 {toX[column], toY[row], toX[column + 1] - toX[column], toY[row + 1] - toY[row]}, tint);
}

void Painter::fill(const Rect& place, Color color) { quad(nullptr, {}, {1, 1}, place, color); }

void Painter::line(Vec2 from, Vec2 to, float width, Color color)
{
    const Vec2 way = to - from;
    const float far = length(way);
    if (far == 0) return;
    const Vec2 side = Vec2{-way.y, way.x} * (width / 2 / far);
    triangles({from + side, from - side, to - side, from + side, to - side, to + side}, color);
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

Painter::Clip Painter::clip(const Rect& place)
{
    flush();
    const Clip before = clip_;
    const Vec2 a = state_.transform({place.x, place.y});
    const Vec2 b = state_.transform({place.x + place.width, place.y + place.height});
    const int left = static_cast<int>(std::floor(std::min(a.x, b.x)));
    const int top = static_cast<int>(std::floor(std::min(a.y, b.y)));
    SDL_Rect area{left, top, static_cast<int>(std::ceil(std::max(a.x, b.x))) - left,
                  static_cast<int>(std::ceil(std::max(a.y, b.y))) - top};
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
}

void Painter::flush()
{
    if (order_.empty()) return;
    const SDL_BlendMode blend = blend_ == Blend::additive ? SDL_BLENDMODE_ADD : SDL_BLENDMODE_BLEND;
    if (texture_) SDL_SetTextureBlendMode(texture_, blend);
    SDL_SetRenderDrawBlendMode(renderer_.get(), blend);
    SDL_RenderGeometry(renderer_.get(), texture_, corners_.data(), static_cast<int>(corners_.size()),
                       order_.data(), static_cast<int>(order_.size()));
    ++pieces_;
    corners_.clear();
    order_.clear();
}

} // namespace engine
