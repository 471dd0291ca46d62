#pragma once

#include "engine/DrawList.hpp"
#include "engine/Geometry.hpp"
#include "engine/Pictures.hpp"
#include "engine/Texture.hpp"

#include <SDL_render.h>

#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Writes down what nodes draw. What shares a texture becomes one piece, so that a thousand sprites
// of one sheet cost little more than one.
class Painter
{
public:
    // The last three are for layers: over what is there, keeping only what lies below the layer,
    // and cutting that out.
    enum class Blend
    {
        normal,
        additive,
        over,
        keep,
        cut
    };

    // What nodes hand down to their children.
    struct State
    {
        Affine transform;
        float opacity = 1;
        Look look = Look::plain;
        Blend blend = Blend::normal;
    };

    explicit Painter(std::shared_ptr<SDL_Renderer> renderer) : renderer_(std::move(renderer)) {}

    // A new picture of this size, in pixels.
    void begin(int width, int height);
    // What has been drawn since.
    const DrawList& list() const { return list_; }

    State enter(const Affine& transform, float opacity);
    void leave(const State& before) { state_ = before; }
    const State& state() const { return state_; }
    void setLook(Look look) { state_.look = look; }
    void setBlend(Blend blend) { state_.blend = blend; }

    // A picture over a rectangle of the node's space; one with slices keeps its corners.
    void picture(const Picture& picture, const Rect& place, Color tint = white);
    // A part of a texture, in its pixels, as it is.
    void part(Texture& texture, const Rect& area, const Rect& place, Color tint = white);
    void part(Texture& texture, const Rect& area, const Rect& place, Color top, Color bottom);
    void fill(const Rect& place, Color color) { fill(place, color, color); }
    void fill(const Rect& place, Color top, Color bottom);
    void line(Vec2 from, Vec2 to, float width, Color color);
    // The four sides of a rectangle, drawn inside of it.
    void border(const Rect& place, float width, Color color);
    // Any shape of triangles, in the node's space.
    void triangles(const std::vector<Vec2>& corners, Color color);

    // Nothing outside of this rectangle of the node's space is drawn, until the clip before is set.
    SDL_Rect clip(const Rect& place);
    void unclip(const SDL_Rect& before) { clip_ = before; }

    // What can be seen of the node's space, and whether anything of a part of it can.
    Rect seen() const;
    bool sees(const Rect& place) const;

    // What is drawn between the two goes to a clear layer of its own, which then is put onto the
    // picture below as a whole. Layers may stand in layers.
    void beginLayer();
    void endLayer(Blend blend);

    const std::shared_ptr<SDL_Renderer>& renderer() const { return renderer_; }

private:
    void quad(Filling filling, const Rect& area, Size whole, const Rect& place, Color top,
              Color bottom);
    DrawList::Piece& pieceOf(Filling filling);
    void startPiece(Filling filling, bool empties = false);
    SDL_Color shade(Color color) const;

    std::shared_ptr<SDL_Renderer> renderer_;
    State state_;
    SDL_Rect clip_{};
    int layer_ = 0; // on which is drawn
    DrawList list_;
};

} // namespace engine
