#pragma once

#include "engine/Canvas.hpp"
#include "engine/Painter.hpp"

#include <SDL_events.h>
#include <SDL_video.h>

#include <chrono>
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

    // Waits until the next frame is due, and hands on what happened since the last one. False once
    // the player has closed the window.
    bool pump(Loop& loop);
    // Shows the scene, as far as it has changed. A window that no graphics card draws shows every
    // other frame.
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
    void awaitFrame();
    Affine placement(int width, int height) const;

    std::shared_ptr<SDL_Window> window_;
    Painter painter_;
    Canvas canvas_;
    const Kind kind_;
    const bool sparing_;                          // shows every other frame
    bool skipped_ = false;                        // the last one was not shown
    bool uncovered_ = false;                      // the window has to be filled again
    bool paced_ = false;                          // the last frame has waited for the screen
    std::chrono::steady_clock::time_point due_{}; // the next frame
    bool fitWidth_ = false;
    std::uint64_t pumped_ = 0; // when, in milliseconds
    float lift_ = 0;           // how far the picture has moved up
};

} // namespace engine
