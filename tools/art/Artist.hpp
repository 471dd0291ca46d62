#pragma once

#include "Canvas.hpp"

#include <nlohmann/json.hpp>

#include <map>
#include <mutex>

using json = nlohmann::ordered_json;

// Paints what recipes describe. A picture is one emoji ("🗡️", or "🧪 120" for one whose
// colours are turned by 120 degrees) or an object with its size and the layers that lie on each
// other. The first key of a layer says what it is:
//
//   {"box": "button", "fill": ["#8fd06a", "#4e9a3b"]}   a panel in a named style, changed or not
//   {"icon": "🗡️", "at": [56, 50], "size": 80}          "stand": on its feet, with a shadow
//   {"text": "新", "at": [20, 20], "size": 24}
//   {"path": "M 0 0 L 10 10 Z", "fill": [...]}           any shape; also "strokes"
//   {"glow": "#ffffff", "at": [50, 50], "radius": 40}    fades out; "rays" are beams of it
//   {"hills": [300, 40], "fill": [...], "wave": 500}     a skyline, and the ground below it
//   {"clouds": 5, "fill": [...]}                         so many banks of them, the left end round
//   {"scatter": ["🌲", "🌳"], "area": [x, y, w, h], "count": 20, "size": [60, 90]}
//
// Without "layers" the picture may itself have a box, a path, an icon and a text, painted in this
// order. {"icon": "🗡️", "tight": 90} is as large as the emoji is then, and {"word": "领取"}
// as its letters. {"strip": 5, "cell": [64, 51], ...} has the moments of a moving picture side by
// side.
class Artist
{
public:
    Artist(std::filesystem::path pictures, std::filesystem::path fonts);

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
    Canvas wearing(const Canvas& bare, const json& things) const;
    Canvas lettering(const json& picture) const;
    void paintStrip(Canvas& canvas, const json& picture) const;
    void paintBox(Canvas& canvas, const json& layer) const;
    void paintIcon(Canvas& canvas, const json& layer) const;
    void paintText(Canvas& canvas, const json& layer) const;
    void paintScatter(Canvas& canvas, const json& layer) const;

    std::filesystem::path pictures_;
    std::filesystem::path fonts_;
    json styles_ = json::object();
    mutable std::mutex mutex_; // of the emoji read so far, and of the letters
    mutable std::map<std::string, Canvas> emoji_;
};
