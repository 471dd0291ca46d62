#pragma once

#include "engine/Geometry.hpp"
#include "engine/Pictures.hpp"
#include "engine/Texture.hpp"

#include <SDL_render.h>

#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Draws nodes. It collects what shares a texture and hands it to the graphics card in one piece, so
// that a thousand sprites of one sheet cost little more than one.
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
    struct Clip
    {
        bool on = false;
        SDL_Rect area{};
    };
    Clip clip(const Rect& place);
    void unclip(const Clip& before);

    // What can be seen of the node's space, and whether anything of a part of it can.
    Rect seen() const;
    bool sees(const Rect& place) const;

    // What is drawn between the two goes to a clear layer of its own, which then is put onto the
    // picture below as a whole. Layers may stand in layers.
    void beginLayer();
    void endLayer(Blend blend);

    // Draws into another texture, until the one before is set; everything that waited is drawn
    // first.
    SDL_Texture* target() const { return SDL_GetRenderTarget(renderer_.get()); }
    void setTarget(SDL_Texture* target);
    void flush();

    const std::shared_ptr<SDL_Renderer>& renderer() const { return renderer_; }
    // How many pieces went to the graphics card since the last question.
    int takePieceCount() { return std::exchange(pieces_, 0); }

private:
    void quad(SDL_Texture* texture, const Rect& area, Size whole, const Rect& place, Color top,
              Color bottom);
    void useFor(SDL_Texture* texture);
    SDL_Color shade(Color color) const;
    void applyClip();

    std::shared_ptr<SDL_Renderer> renderer_;
    State state_;
    Clip clip_;
    std::vector<SDL_Vertex> corners_;
    std::vector<int> order_;
    SDL_Texture* texture_ = nullptr;
    Blend blend_ = Blend::normal;
    int pieces_ = 0;

    struct Layer
    {
        std::shared_ptr<SDL_Texture> texture;
        SDL_Texture* below = nullptr; // what was drawn on before
    };
    std::vector<Layer> layers_; // kept for the next frame
    std::size_t openLayers_ = 0;
};

} // namespace engine
