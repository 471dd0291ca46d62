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
//      {"use": "window", "size": [900, 600], "at": [667, 375],
//       "names": {"close": "button_exit"}, "set": {"title": {"text": "邮箱"}}},
//      {"button": "button_receive_all", "at": [667, 60], "picture": "button_green.png", "text": "全部领取"},
//      {"repeat": 4, "step": [142, 0], "image": "star_#", "picture": "star.png", "at": [200, 300]}]}
//
// The first key says the kind of widget and names it. `at` is where its anchor stands, counted from the
// parent's lower left corner or, with `from`, from a fraction of its size ([1, 1]: the upper right
// corner). `use` puts a fragment in its place, whose parts get names and other settings of their own.
// `repeat` makes copies `step` apart; "#" in any text below counts them from 1 (or from `first`), and
// `columns` breaks them into rows that are `step`'s second number apart.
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

private:
    const Files& files_;
    std::map<std::string, std::shared_ptr<const nlohmann::json>> documents_;
};

// "#rrggbb" or "#rrggbbaa".
Color parseColor(const std::string& text);

} // namespace engine
