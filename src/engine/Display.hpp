#pragma once

#include "engine/Painter.hpp"

#include <SDL_events.h>
#include <SDL_video.h>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

namespace engine {

class Keys;
class Touches;
class Loop;
class Node;

// The window, or a surface nobody sees: shows the design area whole, with bars where the window has
// another shape, and turns what the player does into touches and keys. While a text is written on a
// phone, its keyboard lies over the lower half: the picture moves up until the text can be seen.
class Display
{
public:
    enum class Kind
    {
        window,
        unseen
    };

    Display(Kind kind, const std::string& title);
    ~Display();

    // Lets the width fill the window and the height follow, from the lower edge up, instead of
    // showing the whole area.
    void fitWidth(bool fit) { fitWidth_ = fit; }

    // Hands on what happened since the last frame. False once the player has closed the window.
    bool pump(Loop& loop);
    void draw(Node& scene);

    // A picture of the design area, as a file or as its pixels.
    void save(Node& scene, const std::filesystem::path& path);
    std::shared_ptr<SDL_Surface> shoot(Node& scene, float scale);

    Painter& painter() { return painter_; }

private:
    Vec2 toDesign(int x, int y) const;
    void roll(Touches& touches, const SDL_MouseWheelEvent& wheel) const;
    void followWriting(const Loop& loop);
    void noticeStandstill(Loop& loop);
    Affine placement(int width, int height) const;

    std::shared_ptr<SDL_Window> window_;
    Painter painter_;
    bool fitWidth_ = false;
    std::uint64_t pumped_ = 0; // when, in milliseconds
    float lift_ = 0;           // how far the picture has moved up
};

} // namespace engine
