#pragma once

#include "engine/Files.hpp"
#include "engine/Text.hpp"
#include "engine/Widget.hpp"

#include <nlohmann/json_fwd.hpp>

#include <map>
#include <memory>
#include <string>

namespace engine {

// Builds a screen from its layout file: a tree of widgets with names, places and pictures.
//
//   {"sheets": ["ui/common.plist"],
//    "panel": "mail", "size": [1334, 750], "children": [
//      {"use": "window", "text": "邮箱", "size": [900, 600], "at": [667, 375],
//       "names": {"close": "button_exit"}, "set": {"title": {"fontSize": 30}}},
//      {"button": "button_all", "at": [667, 60], "picture": "button_green.png", "text": "领取"},
//      {"repeat": 4, "step": [142, 0], "image": "star_#", "picture": "star.png", "at": [9, 9]}]}
//
// The first key says the kind of widget and names it. Each kind has settings of its own:
//
//   panel, label   image (picture, stretch)   button (picture, held, dimmed)
//   check (picture, ticked, on)
//   scroll (inner)   list (gap, margin)   pages   table; all four with a `direction`
//   field (picture, placeholder, password, maxLength)   bar (picture, grow, percent)
//   slider (picture, fill, handle, percent)
//
// `at` is where its anchor stands, counted from the parent's lower left corner or, with `from`,
// from a fraction of its size ([1, 1]: the upper right corner). `inset` fills the parent up to this
// margin, one number or [left, bottom, right, top].
//
// `use` puts a fragment from ui/fragments.json in its place: `name` names it, `names` its parts,
// `set` changes their settings, `text` goes to the part that the fragment's `textOf` says,
// `children` are added, and all else is set on the fragment itself.
//
// `repeat` makes copies `step` apart; "#" in any text below counts them from 1 (or from `first`),
// and `columns` breaks them into rows that are `step`'s second number apart.
class Layouts
{
public:
    explicit Layouts(const Files& files) : files_(files) {}

    std::shared_ptr<Widget> load(const std::string& file);
    // The same from a text that is no file, for tests; `file` names it in messages.
    std::shared_ptr<Widget> build(const nlohmann::json& layout, const std::string& file);

    // A named way to write ("title", "body", ...), from ui/styles.json. Unknown ones are the body's.
    TextStyle style(const std::string& name);

    // A parsed file, read once.
    const nlohmann::json& document(const std::string& file);
    // Reads every file anew when it is next asked for.
    void releaseAll() { documents_.clear(); }

private:
    const Files& files_;
    std::map<std::string, std::shared_ptr<const nlohmann::json>> documents_;
};

// "#rrggbb" or "#rrggbbaa".
Color parseColor(const std::string& text);

} // namespace engine
