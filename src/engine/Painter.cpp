/*
 * Turns drawing calls in a node's space into corners, indices and pieces in pixels, which wait in
 * one list for whoever draws them. Pictures, fills and layers end in quad, lines and free shapes
 * in triangles; both ask pieceOf for the piece to add to and take the current transform, colour
 * and clip from shared state. begin comes first for each picture. What enter and clip return must
 * be given back to leave and unclip in reverse order, and each beginLayer needs its endLayer.
 */
#include "engine/Painter.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

// Clearing keeps the vectors' memory, so the next picture can be written without growing them
// again. State, clip and layer start afresh, so nothing carries over from the picture before.
void Painter::begin(int width, int height)
{
    list_.width = width;
    list_.height = height;
    list_.pieces.clear();
    list_.corners.clear();
    list_.order.clear();
    state_ = {};
    clip_ = list_.whole();
    layer_ = 0;
}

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
        // Weights out of 1000 keep this in whole numbers: 200, 100, 50 gives 124200 / 1000, so
        // 124. A look that is neither plain nor grey turns the colour black, and alpha stays in
        // all cases.
        const int light = (color.r * 299 + color.g * 587 + color.b * 114) / 1000;
        color.r = color.g = color.b = static_cast<Uint8>(state_.look == Look::grey ? light : 0);
    }
    return {color.r, color.g, color.b,
            static_cast<Uint8>(static_cast<float>(color.a) * state_.opacity + 0.5f)};
}

// A layer's colours have been multiplied by its opacity when they were drawn onto it.
static SDL_BlendMode blendMode(Painter::Blend blend)
{
    // The same factors serve colour and alpha. With keep and cut the source itself adds nothing:
    // its alpha, or one minus it, only scales what is already there.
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

// The two sizes mark where this piece's corners and indices begin in the shared vectors; the zeros
// are its counts, raised by quad and triangles.
void Painter::startPiece(Filling filling, bool empties)
{
    list_.pieces.push_back({layer_, empties, filling, blendMode(state_.blend), clip_,
                            list_.corners.size(), 0, list_.order.size(), 0});
}

// The piece to add to: the last one, unless something else is drawn now.
DrawList::Piece& Painter::pieceOf(Filling filling)
{
    // Only the last piece may grow: adding to an earlier one would change the drawing order and
    // break its unbroken run of corners. A piece that empties its layer takes no corners, so the
    // first drawing after it opens another. The reference holds until the next piece is pushed.
    const auto fits = [&](const DrawList::Piece& piece) {
        return piece.filling == filling && piece.blend == blendMode(state_.blend) &&
               !piece.empties && piece.layer == layer_ && SDL_RectEquals(&piece.clip, &clip_);
    };
    if (list_.pieces.empty() || !fits(list_.pieces.back())) startPiece(filling);
    return list_.pieces.back();
}

void Painter::quad(Filling filling, const Rect& area, Size whole, const Rect& place, Color top,
                   Color bottom)
{
    // Asked before pieceOf, so that something out of sight neither opens a piece nor breaks up the
    // current one.
    if (place.width <= 0 || place.height <= 0 || !sees(place)) return;
    DrawList::Piece& piece = pieceOf(filling);
    const Affine& to = state_.transform;
    const SDL_Color above = shade(top);
    const SDL_Color below = top == bottom ? above : shade(bottom);
    // Texture coordinates go from 0 to 1, so pixels are divided by the whole size: pixel 32 of 128
    // becomes 0.25.
    const SDL_FPoint upperLeft{area.x / whole.width, area.y / whole.height};
    const SDL_FPoint lowerRight{(area.x + area.width) / whole.width,
                                (area.y + area.height) / whole.height};
    // One corner goes through the full transform; the two edges need only its linear part, and the
    // other corners are sums of these. This holds under rotation and skew too.
    const Vec2 corner = to({place.x, place.y});
    const Vec2 across{to.a * place.width, to.b * place.width};
    const Vec2 up{to.c * place.height, to.d * place.height};
    // Indices count from the piece's own first corner, not from the start of the list, so this is
    // read before cornerCount grows.
    const int first = static_cast<int>(piece.cornerCount);
    const auto add = [this](Vec2 at, SDL_Color color, float u, float v) {
        list_.corners.push_back({{at.x, at.y}, color, {u, v}});
    };
    // The node's y grows upwards but the texture's downwards, so the lower edge takes the larger v
    // and the bottom colour.
    add(corner, below, upperLeft.x, lowerRight.y);
    add(corner + across, below, lowerRight.x, lowerRight.y);
    add(corner + across + up, above, lowerRight.x, upperLeft.y);
    add(corner + up, above, upperLeft.x, upperLeft.y);
    // Two triangles share the diagonal from the first to the third corner: with first at 4 they
    // are 4, 5, 6 and 4, 6, 7.
    list_.order.insert(list_.order.end(),
                       {first, first + 1, first + 2, first, first + 2, first + 3});
    piece.cornerCount += 4;
    piece.indexCount += 6;
}

void Painter::part(Texture& texture, const Rect& area, const Rect& place, Color tint)
{
    part(texture, area, place, tint, tint);
}

void Painter::part(Texture& texture, const Rect& area, const Rect& place, Color top, Color bottom)
{
    quad({texture.on(renderer_, state_.look)}, area, texture.size(), place, top, bottom);
}

void Painter::picture(const Picture& picture, const Rect& place, Color tint)
{
    if (!picture.texture) return fill(place, {150, 110, 80, 160});
    Texture& texture = *picture.texture;
    const Rect& area = picture.area;
    const Insets& in = picture.slices;
    // Slices that overlap within the picture's own area are ignored, and the picture is stretched
    // as a whole.
    const bool sliced =
        in.any() && in.left + in.right <= area.width && in.top + in.bottom <= area.height;
    if (!sliced) return part(texture, area, place, tint);
    // Corners keep their size, unless there is no room for them.
    const float shrink = std::min({1.f, place.width / std::max(1.f, in.left + in.right),
                                   place.height / std::max(1.f, in.top + in.bottom)});
    const float fromX[] = {area.x, area.x + in.left, area.x + area.width - in.right,
                           area.x + area.width};
    // Runs from the picture's bottom edge to its top, to match toY, which grows upwards. A height
    // of 30 with 10 at the bottom and 5 at the top gives 30, 20, 5, 0.
    const float fromY[] = {area.y + area.height, area.y + area.height - in.bottom, area.y + in.top,
                           area.y};
    const float toX[] = {place.x, place.x + in.left * shrink,
                         place.x + place.width - in.right * shrink, place.x + place.width};
    const float toY[] = {place.y, place.y + in.bottom * shrink,
                         place.y + place.height - in.top * shrink, place.y + place.height};
    // Row 0 is the bottom one. A row or column without any width or height is dropped by quad.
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
    quad({}, {}, {1, 1}, place, top, bottom);
}

void Painter::line(Vec2 from, Vec2 to, float width, Color color)
{
    const Vec2 way = to - from;
    const float far = length(way);
    // Without a length there is no direction, and the next step would divide by zero.
    if (far == 0) return;
    // At right angles to the line and half its width long: from 0, 0 to 10, 0 with width 4 it is
    // 0, 2.
    const Vec2 side = Vec2{-way.y, way.x} * (width / 2 / far);
    triangles({from + side, from - side, to - side, from + side, to - side, to + side}, color);
}

void Painter::border(const Rect& place, float width, Color color)
{
    // The upright sides fill only the gap between the two others, so a translucent colour is not
    // laid twice at the corners. A height of 20 and a width of 3 leave 14; with nothing left, quad
    // drops them.
    const float inner = place.height - 2 * width;
    fill({place.x, place.y, place.width, width}, color);
    fill({place.x, place.y + place.height - width, place.width, width}, color);
    fill({place.x, place.y + width, width, inner}, color);
    fill({place.x + place.width - width, place.y + width, width, inner}, color);
}

// Three corners make a triangle, and none are shared. Unlike quad, this does not ask whether they
// can be seen.
void Painter::triangles(const std::vector<Vec2>& corners, Color color)
{
    DrawList::Piece& piece = pieceOf({});
    const SDL_Color shaded = shade(color);
    for (const Vec2 corner : corners) {
        const Vec2 at = state_.transform(corner);
        list_.order.push_back(static_cast<int>(piece.cornerCount++));
        list_.corners.push_back({{at.x, at.y}, shaded, {0, 0}});
    }
    piece.indexCount += corners.size();
}

// The smallest upright rectangle around another one, seen from another space.
static Rect around(const Rect& place, const Affine& way)
{
    const Vec2 corners[] = {way({place.x, place.y}), way({place.x + place.width, place.y}),
                            way({place.x, place.y + place.height}),
                            way({place.x + place.width, place.y + place.height})};
    // Under a rotation any of the four may be the outermost. This form of minmax returns values,
    // not references to the temporary list.
    const auto [west, east] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [south, north] =
        std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {west, south, east - west, north - south};
}

// Takes the clip from pixels back into the node's space. For a rotated node the result is larger
// than what is really visible.
Rect Painter::seen() const
{
    return around({static_cast<float>(clip_.x), static_cast<float>(clip_.y),
                   static_cast<float>(clip_.w), static_cast<float>(clip_.h)},
                  state_.transform.inverse());
}

// Much of a long list lies outside of it, so this is asked for everything that is drawn.
bool Painter::sees(const Rect& place) const
{
    const Affine& to = state_.transform;
    const Vec2 corner = to({place.x, place.y});
    // Works on one axis at a time. An edge may point backwards: from 10 with across at -30 the
    // span is -20 to 10. Merely touching the clip does not count.
    const auto meets = [](float from, float across, float up, int low, int size) {
        return from + std::max(0.f, across) + std::max(0.f, up) > static_cast<float>(low) &&
               from + std::min(0.f, across) + std::min(0.f, up) < static_cast<float>(low + size);
    };
    return meets(corner.x, to.a * place.width, to.c * place.height, clip_.x, clip_.w) &&
           meets(corner.y, to.b * place.width, to.d * place.height, clip_.y, clip_.h);
}

SDL_Rect Painter::clip(const Rect& place)
{
    const SDL_Rect before = clip_;
    const Rect outer = around(place, state_.transform);
    // Rounded outwards, so that no partly covered pixel is lost: 10.4 to 20.2 becomes 10 to 21. A
    // rotated place clips to the upright rectangle around it.
    const int left = static_cast<int>(std::floor(outer.x));
    const int top = static_cast<int>(std::floor(outer.y));
    const SDL_Rect area{left, top, static_cast<int>(std::ceil(outer.x + outer.width)) - left,
                        static_cast<int>(std::ceil(outer.y + outer.height)) - top};
    // Cutting with the clip before means that a nested clip can only narrow it.
    if (!SDL_IntersectRect(&area, &before, &clip_)) clip_ = {};
    return before;
}

// Layers that follow one another share a number, hence the piece that empties it first.
void Painter::beginLayer()
{
    ++layer_;
    startPiece({}, true);
}

void Painter::endLayer(Blend blend)
{
    // Steps down before quad runs, so that the layer's contents land on the one below.
    const int ended = layer_--;
    const Size whole{static_cast<float>(list_.width), static_cast<float>(list_.height)};
    const Rect area{0, 0, whole.width, whole.height};
    const State before = state_;
    // This transform only turns y over, from upwards to the pixels' downwards, so the layer lands
    // upright and at its own size. Look and opacity are neutral because the contents took theirs
    // when they were drawn.
    state_ = {{1, 0, 0, -1, 0, whole.height}, 1, Look::plain, blend};
    quad({nullptr, ended}, area, whole, area, white, white);
    state_ = before;
}

} // namespace engine
