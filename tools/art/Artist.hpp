#pragma once

#include "Canvas.hpp"

#include <nlohmann/json.hpp>

#include <map>
#include <mutex>

using json = nlohmann::ordered_json;

// Paints what recipes describe. A picture is one emoji ("🗡️", or "🧪 120" for one whose
// colours are turned by 120 degrees) or an object: its size, and the layers that lie on each other.
// The first key of a layer says what it is:
//   {"box": "button", "fill": ["#8fd06a", "#4e9a3b"]}    a panel, in a named style that it may
//   change
//   {"icon": "🗡️", "at": [56, 50], "size": 80}           an emoji; "stand": on its feet, with
//   a shadow
//   {"text": "新", "at": [20, 20], "size": 24}
//   {"path": "M 0 0 L 10 10 Z", "fill": [...]}            any shape; "stroke" and "width" for lines
//   {"glow": "#ffffff", "at": [50, 50], "radius": 40}     light that fades out; "rays": beams of it
//   {"hills": [300, 40], "fill": [...], "wave": 500}      a skyline with its ground, down to the
//   edge
//   {"scatter": ["🌲", "🌳"], "area": [x, y, w, h], "count": 20, "size": [60, 90]}
// "tight" in place of a size makes the picture as large as its emoji is then.
// {"word": "领取", "letters": 30} is as large as its letters. {"strip": 5, "cell": [64, 51], ...}
// has the moments of a moving picture side by side. A picture with a single layer may hold its keys
// itself, and box, path, icon and text may be put together there: they are painted in this order.
class Artist
{
public:
    Artist(std::filesystem::path pictures, std::filesystem::path font);

    void addStyles(const json& styles) { styles_.update(styles); }
    const json& styles() const { return styles_; }

    // `size` is the picture's, unless it says another.
    Canvas paint(const json& picture, int size) const;
    // Lays one more layer on a picture.
    void paintLayer(Canvas& canvas, const json& layer) const;
    // One emoji by its text, cut to what is visible.
    Canvas emoji(const std::string& text) const;
    // How far a panel's corners reach in, for stretching: left, bottom, right, top. Null for
    // pictures that are more than a panel.
    json slices(const json& picture) const;

private:
    json styled(const json& layer, const char* kind) const;
    Canvas dressed(const json& layer) const;
    Canvas lettering(const json& picture) const;
    void paintStrip(Canvas& canvas, const json& picture) const;
    void paintBox(Canvas& canvas, const json& layer) const;
    void paintIcon(Canvas& canvas, const json& layer) const;
    void paintText(Canvas& canvas, const json& layer) const;
    void paintPath(Canvas& canvas, const json& layer) const;
    void paintGlow(Canvas& canvas, const json& layer) const;
    void paintRays(Canvas& canvas, const json& layer) const;
    void paintHills(Canvas& canvas, const json& layer) const;
    void paintScatter(Canvas& canvas, const json& layer) const;

    std::filesystem::path pictures_;
    std::filesystem::path font_;
    json styles_ = json::object();
    mutable std::mutex mutex_; // of the emoji read so far, and of the letters
    mutable std::map<std::string, Canvas> emoji_;
};
