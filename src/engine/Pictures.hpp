#pragma once

#include "engine/Files.hpp"
#include "engine/Geometry.hpp"

#include <map>
#include <memory>
#include <string>
#include <vector>

struct SDL_Surface;

namespace engine {

class Texture;

// How far the corners of a stretched picture reach in, in its own pixels.
struct Insets
{
    float left = 0;
    float bottom = 0;
    float right = 0;
    float top = 0;

    bool any() const { return left > 0 || bottom > 0 || right > 0 || top > 0; }
};

// A picture to draw: a part of a texture, or all of it.
struct Picture
{
    std::shared_ptr<Texture> texture; // none: a plain stand-in is drawn
    Rect area;                        // in the texture's pixels, from its upper left corner
    Insets slices;

    Size size() const { return {area.width, area.height}; }
    // Where it stands in this room: all of it with slices, else the middle, in its own proportions.
    Rect within(Size room) const;
};

// Every picture the game has shown, and the frames of every sheet it has loaded. There are two
// kinds of pictures: those with a file of their own and those in a sheet.
class Pictures
{
public:
    explicit Pictures(const Files& files) : files_(files) {}

    // A missing picture is said once on the console; a plain stand-in takes its place.
    Picture file(const std::string& path);
    Picture frame(const std::string& name);
    // Layouts do not tell the two kinds apart: a frame if there is one, else a file.
    Picture any(const std::string& name);

    // What takes a missing one's place. It has a size, so that the screen around it keeps its
    // shape.
    static Picture standIn() { return {nullptr, {0, 0, 64, 64}, {}}; }

    bool hasFrame(const std::string& name) const { return frames_.contains(name); }

    void loadSheet(const std::string& path);
    void forgetSheet(const std::string& path);

    // Starts reading a picture beside the game, so that it is there when it is first shown.
    void preload(const std::string& path);
    bool reading(const std::string& path) const;
    // A node or a sheet that still shows it keeps the picture.
    void forget(const std::string& path);
    void releaseAll();

private:
    std::shared_ptr<Texture> texture(const std::string& path);

    const Files& files_;
    std::map<std::string, std::shared_ptr<Texture>> textures_;
    std::map<std::string, Picture> frames_;
    std::map<std::string, std::vector<std::string>> sheets_; // their frames' names
};

} // namespace engine
