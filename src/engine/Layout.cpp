/*
 * Turns a JSON layout into a tree of widgets. Layouts keeps the parsed files and loads the picture
 * sheets before a Builder starts, since pictures are looked up by name while widgets are made. For
 * each object the Builder first replaces a use by its fragment, then finds the kind in a table,
 * checks the settings, makes the widget, places it in its parent and goes on to the children. An
 * unknown kind, setting or fragment part throws an Error that names the layout.
 */
#include "engine/Layout.hpp"

#include "engine/Button.hpp"
#include "engine/CheckBox.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/PageView.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Slider.hpp"
#include "engine/TableView.hpp"
#include "engine/TextField.hpp"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <charconv>
#include <functional>
#include <map>
#include <set>

namespace engine {

using nlohmann::json;

// The reference points into the cache and holds until releaseAll drops the entry.
const json& Layouts::document(const std::string& file)
{
    // The entry starts empty and is filled only by a successful parse, so a file that failed is
    // read again at the next request.
    auto& document = documents_[file];
    if (document) return *document;
    const auto text = files_.read(file);
    if (!text) throw Error(fmt::format("{}: no such layout", file));
    try {
        // The two flags make parse errors throw and allow comments in the files.
        document = std::make_shared<const json>(json::parse(*text, nullptr, true, true));
    } catch (const json::exception& error) {
        throw Error(fmt::format("{}: {}", file, error.what()));
    }
    return *document;
}

Color parseColor(const std::string& text)
{
    std::uint32_t value = 0;
    const char* const last = text.data() + text.size();
    // Checked first, so that the parser starts behind a '#' that is really there and gets at most
    // eight digits, which just fit into 32 bits.
    const bool shaped = text.starts_with('#') && (text.size() == 7 || text.size() == 9);
    if (!shaped || std::from_chars(text.data() + 1, last, value, 16).ptr != last)
        throw Error(fmt::format("'{}' is no colour", text));
    // Six digits get full opacity: "#ff8000" gives 0xff8000, then 0xff8000ff, and so r 255, g 128,
    // b 0, a 255.
    if (text.size() == 7) value = value << 8 | 0xFF;
    const auto part = [value](int shift) {
        return static_cast<std::uint8_t>(value >> shift & 0xFF);
    };
    return {part(24), part(16), part(8), part(0)};
}

static Vec2 point(const json& value)
{
    return {value.at(0).get<float>(), value.at(1).get<float>()};
}
static Size extent(const json& value)
{
    return {value.at(0).get<float>(), value.at(1).get<float>()};
}

template <class Enum>
static void choose(const json& from, const char* key, Enum& to,
                   const std::map<std::string, Enum>& choices)
{
    if (!from.contains(key)) return;
    const std::string wanted = from.at(key);
    const auto found = choices.find(wanted);
    if (found == choices.end()) throw Error(fmt::format("'{}' is no {}", wanted, key));
    to = found->second;
}

// Settings that are missing keep what the style already has, so styles can be laid over one
// another: the body's, then a named one, then the widget's own.
static void readStyle(const json& from, TextStyle& style)
{
    style.font = from.value("font", style.font);
    style.size = from.value("fontSize", style.size);
    style.outline = from.value("outline", style.outline);
    style.lineGap = from.value("lineGap", style.lineGap);
    style.cut = from.value("cut", style.cut);
    if (from.contains("color")) {
        style.color = parseColor(from.at("color"));
        // A new colour also drops the second one of the style beneath, so "colorBelow" has to be
        // read after it.
        style.colorBelow.reset();
    }
    if (from.contains("colorBelow")) style.colorBelow = parseColor(from.at("colorBelow"));
    if (from.contains("outlineColor")) style.outlineColor = parseColor(from.at("outlineColor"));
    if (from.contains("shadow")) style.shadow = point(from.at("shadow"));
    if (from.contains("shadowColor")) style.shadowColor = parseColor(from.at("shadowColor"));
    choose(from, "align", style.align,
           {{"left", Align::left}, {"middle", Align::middle}, {"right", Align::right}});
    choose(from, "vertical", style.vertical,
           {{"top", VerticalAlign::top},
            {"middle", VerticalAlign::middle},
            {"bottom", VerticalAlign::bottom}});
}

TextStyle Layouts::style(const std::string& name)
{
    const json& styles = document("ui/styles.json");
    TextStyle style;
    readStyle(styles.at("body"), style);
    if (const auto named = styles.find(name); named != styles.end()) readStyle(*named, style);
    return style;
}

namespace {

// One run over one layout file.
class Builder
{
public:
    explicit Builder(std::string file) : file_(std::move(file)) {}

    std::shared_ptr<Widget> build(const json& widget, Size parent);

private:
    using Maker = std::shared_ptr<Widget> (*)(const json&);
    struct Kind
    {
        const char* key;
        Maker make;
        std::set<std::string> settings; // beside those that every widget has
        bool writes = false;            // and has those of its letters
    };
    static const std::vector<Kind> kinds;

    void check(const Kind& kind, const json& from) const;

    void place(Widget& widget, const json& from, Size parent);
    void addChildren(Widget& widget, const json& from);
    json fragment(const json& use);
    void expand(json& part);
    std::string file_;
};

Picture picture(const json& from, const char* key)
{
    return from.contains(key) ? loop().pictures.any(from.at(key)) : Picture{};
}

TextStyle styleOf(const json& from, TextStyle base)
{
    if (from.contains("style")) base = loop().layouts.style(from.at("style"));
    readStyle(from, base);
    return base;
}

std::shared_ptr<Widget> makePanel(const json&)
{
    return make<Widget>();
}

std::shared_ptr<Widget> makeImage(const json& from)
{
    auto image = make<Image>(picture(from, "picture"));
    image->setStretched(from.value("stretch", false));
    return image;
}

std::shared_ptr<Widget> makeLabel(const json& from)
{
    return make<Label>(from.value("text", ""), styleOf(from, loop().layouts.style("body")));
}

// A button's pictures while it is held and while it is dimmed lie beside its own: "close.png" has
// "close_held.png".
Picture variant(const json& from, const char* key)
{
    // A key that is given wins, even if its picture is empty. Otherwise a name is derived from the
    // button's own picture, and used only if there is such a frame.
    if (from.contains(key) || !from.contains("picture")) return picture(from, key);
    std::string name = from.at("picture");
    // Without a dot rfind gives npos, and the minimum puts the suffix at the end: "close" becomes
    // "close_held".
    name.insert(std::min(name.rfind('.'), name.size()), std::string("_") + key);
    return loop().pictures.hasFrame(name) ? loop().pictures.frame(name) : Picture{};
}

std::shared_ptr<Widget> makeButton(const json& from)
{
    auto button =
        make<Button>(picture(from, "picture"), variant(from, "held"), variant(from, "dimmed"));
    const TextStyle style = styleOf(from, loop().layouts.style("button"));
    button->setTitleStyle(style);
    if (from.contains("dimmedStyle"))
        button->setDimmedTitleStyle(loop().layouts.style(from.at("dimmedStyle")));
    button->setTitle(from.value("text", ""));
    return button;
}

ScrollView::Direction direction(const json& from)
{
    auto direction = ScrollView::Direction::vertical;
    choose(from, "direction", direction,
           {{"vertical", ScrollView::Direction::vertical},
            {"horizontal", ScrollView::Direction::horizontal},
            {"both", ScrollView::Direction::both}});
    return direction;
}

std::shared_ptr<Widget> makeScroll(const json& from)
{
    // This kind needs its size when it is made, so a layout without one fails here.
    auto view = make<ScrollView>(direction(from), extent(from.at("size")));
    if (from.contains("inner")) view->setInnerSize(extent(from.at("inner")));
    return view;
}

std::shared_ptr<Widget> makeList(const json& from)
{
    auto list = make<ListView>(direction(from));
    list->setGap(from.value("gap", 0.f));
    list->setMargin(from.value("margin", 0.f));
    return list;
}

std::shared_ptr<Widget> makePages(const json&)
{
    return make<PageView>();
}

std::shared_ptr<Widget> makeTable(const json& from)
{
    return make<TableView>(direction(from));
}

std::shared_ptr<Widget> makeCheckBox(const json& from)
{
    auto box = make<CheckBox>(picture(from, "picture"), picture(from, "ticked"));
    box->setTicked(from.value("on", false));
    return box;
}

std::shared_ptr<Widget> makeTextField(const json& from)
{
    auto field =
        make<TextField>(picture(from, "picture"), styleOf(from, loop().layouts.style("body")));
    field->setPlaceholder(from.value("placeholder", ""));
    field->setPassword(from.value("password", false));
    field->setMaxLength(from.value("maxLength", 0));
    field->setText(from.value("text", ""));
    return field;
}

std::shared_ptr<Widget> makeSlider(const json& from)
{
    auto slider =
        make<Slider>(picture(from, "picture"), picture(from, "fill"), picture(from, "handle"));
    slider->setPercent(from.value("percent", 0.f));
    return slider;
}

std::shared_ptr<Widget> makeProgressBar(const json& from)
{
    auto grow = ProgressBar::Grow::right;
    choose(from, "grow", grow,
           {{"right", ProgressBar::Grow::right},
            {"left", ProgressBar::Grow::left},
            {"up", ProgressBar::Grow::up},
            {"down", ProgressBar::Grow::down}});
    auto bar = make<ProgressBar>(picture(from, "picture"), grow);
    bar->setPercent(from.value("percent", 100.f));
    return bar;
}

// The last flag lets labels, buttons and fields take the settings of letters as well. A new
// setting has to be listed here besides being read by its maker, or check refuses it.
const std::vector<Builder::Kind> Builder::kinds{
    {"panel", makePanel, {}},
    {"image", makeImage, {"picture", "stretch"}},
    {"label", makeLabel, {}, true},
    {"button", makeButton, {"picture", "held", "dimmed", "dimmedStyle"}, true},
    {"scroll", makeScroll, {"direction", "inner"}},
    {"list", makeList, {"direction", "gap", "margin"}},
    {"pages", makePages, {}},
    {"table", makeTable, {"direction"}},
    {"check", makeCheckBox, {"picture", "ticked", "on"}},
    {"field", makeTextField, {"picture", "placeholder", "password", "maxLength"}, true},
    {"slider", makeSlider, {"picture", "fill", "handle", "percent"}},
    {"bar", makeProgressBar, {"picture", "grow", "percent"}},
};

// A setting that nobody reads is a slip of the pen.
void Builder::check(const Kind& kind, const json& from) const
{
    // Not all of these are read by place: "sheets" belongs to Layouts::build, "textOf" to
    // fragment, "order" and those of repetitions to addChildren. They can still be in the object
    // when it is built, so check has to know them.
    static const std::set<std::string> everywhere{
        "sheets", "size",     "inset",   "anchor",  "from", "at",     "scale",   "mirror",
        "tint",   "rotation", "opacity", "visible", "tag",  "touch",  "enabled", "bright",
        "order",  "repeat",   "columns", "first",   "step", "textOf", "children"};
    static const std::set<std::string> letters{
        "text",       "style",  "font",        "fontSize", "outline",  "lineGap",      "color",
        "colorBelow", "shadow", "shadowColor", "align",    "vertical", "outlineColor", "cut"};
    for (const auto& [key, value] : from.items())
        if (key != kind.key && !everywhere.contains(key) && !kind.settings.contains(key) &&
            !(kind.writes && letters.contains(key)))
            throw Error(fmt::format("{}: {} '{}' has no setting '{}'", file_, kind.key,
                                    from.at(kind.key).get<std::string>(), key));
}

// Puts the number of a repetition into every text below, except for repetitions in it: those count
// for themselves.
void count(json& value, int number)
{
    if (value.is_string()) {
        std::string text = value;
        // A colour such as "#ff8000" has the same sign and must stay whole, while "star_#" becomes
        // "star_3" for number 3.
        const bool color = text[0] == '#' && (text.size() == 7 || text.size() == 9);
        for (std::size_t at = text.find('#'); !color && at != std::string::npos;
             at = text.find('#', at))
            text.replace(at, 1, std::to_string(number));
        value = text;
    } else if (value.is_structured() && !value.contains("repeat")) {
        // Lists come through here too, with their indices as keys. An entry whose key holds a '#'
        // is left alone, with all that is below it.
        for (auto& [key, part] : value.items())
            if (key.find('#') == std::string::npos) count(part, number);
    }
}

// Replaces every use of a fragment by what it stands for, so that the parts can be named from
// outside.
void Builder::expand(json& part)
{
    if (part.contains("use"))
        part = fragment(part);
    else if (part.contains("children"))
        for (json& child : part["children"]) expand(child);
}

json Builder::fragment(const json& use)
{
    static const std::string file = "ui/fragments.json";
    static const std::set<std::string> special{"use", "name", "names", "set", "text", "children"};
    const std::string name = use.at("use");
    const json& fragments = loop().layouts.document(file);
    if (!fragments.contains(name)) throw Error(fmt::format("{}: no fragment '{}'", file_, name));
    // A copy, since the parsed file is shared by every use of the fragment.
    json result = fragments.at(name);
    // Fragments inside this one are opened first, so that adapt finds their parts by name too.
    expand(result);
    const json names = use.value("names", json::object());
    json settings = use.value("set", json::object());
    // The text becomes a setting of the part that "textOf" names; without it the key is empty,
    // which stands for the root.
    if (use.contains("text")) settings[result.value("textOf", "")]["text"] = use.at("text");
    std::set<std::string> parts;
    const std::function<void(json&, bool)> adapt = [&](json& part, bool root) {
        for (const Kind& kind : kinds) {
            if (!part.contains(kind.key)) continue;
            // The root answers to the empty name, whatever the fragment calls it. Settings and
            // names are both looked up by the old name, so a part can be changed and renamed in
            // one use.
            const std::string own = root ? "" : part.at(kind.key);
            parts.insert(own);
            // Whole values are replaced: a new "at" takes the place of the old list, and keys that
            // are not given stay.
            if (settings.contains(own)) part.update(settings.at(own));
            if (names.contains(own)) part[kind.key] = names.at(own);
            if (root && use.contains("name")) part[kind.key] = use.at("name");
            break;
        }
        if (part.contains("children"))
            for (json& child : part["children"]) adapt(child, false);
    };
    adapt(result, true);
    // A name that met no part would otherwise have no effect and go unnoticed.
    for (const auto* const wanted : std::initializer_list<const json*>{&names, &settings})
        for (const auto& [part, value] : wanted->items())
            if (!parts.contains(part))
                throw Error(fmt::format("{}: fragment '{}' has no part '{}'", file_, name, part));
    // Set after adapt, so the use has the last word on the root. A "size" given here also counts
    // for the fragment's children, since they are placed only when the result is built.
    for (const auto& [key, value] : use.items())
        if (!special.contains(key)) result[key] = value;
    // Added after adapt, so "names" and "set" do not reach them; a use among them is resolved when
    // build gets to it. If the fragment has no children, the first push_back makes the list.
    for (const json& child : use.value("children", json::array()))
        result["children"].push_back(child);
    return result;
}

std::shared_ptr<Widget> Builder::build(const json& from, Size parent)
{
    if (from.contains("use")) return build(fragment(from), parent);
    // A json object keeps its keys sorted, not as written, so each kind's key is looked for in
    // turn. With both "panel" and "image" the panel is taken, and check then refuses "image" as a
    // setting.
    for (const Kind& kind : kinds) {
        if (!from.contains(kind.key)) continue;
        const std::string name = from.at(kind.key);
        check(kind, from);
        try {
            auto widget = kind.make(from);
            widget->setName(name);
            widget->setSource(file_);
            // Has to come before the children, whose places and insets are worked out from the
            // size set here; arrange waits until all of them are in.
            place(*widget, from, parent);
            addChildren(*widget, from);
            widget->arrange();
            return widget;
        } catch (const json::exception& error) {
            // A json exception from a child's own build has already become an Error and passes by
            // here, so the message keeps the name of the inner widget.
            throw Error(fmt::format("{}: '{}': {}", file_, name, error.what()));
        }
    }
    throw Error(fmt::format("{}: no kind of widget: {}", file_, from.dump().substr(0, 100)));
}

void Builder::place(Widget& widget, const json& from, Size parent)
{
    if (from.contains("size")) widget.setSize(extent(from.at("size")));
    if (const auto inset = from.find("inset"); inset != from.end()) {
        const bool same = inset->is_number();
        const auto side = [&](std::size_t i) {
            return same ? inset->get<float>() : inset->at(i).get<float>();
        };
        // An inset of 10 in a parent of 1334 x 750 gives a size of 1314 x 730. A position is where
        // the anchor stands, so with an anchor of 0.5 it becomes (667, 375).
        widget.setSize({parent.width - side(0) - side(2), parent.height - side(1) - side(3)});
        widget.setPosition(side(0) + widget.anchor().x * widget.size().width,
                           side(1) + widget.anchor().y * widget.size().height);
    }
    if (from.contains("anchor")) widget.setAnchor(point(from.at("anchor")));
    const Vec2 corner = from.contains("from") ? point(from.at("from")) : Vec2{};
    const Vec2 at = from.contains("at") ? point(from.at("at")) : Vec2{};
    // With neither key the position stays, and so does that of an inset. "from" [1, 1] with "at"
    // [-20, -20] in a parent of 1334 x 750 gives (1314, 730).
    if (from.contains("at") || from.contains("from"))
        widget.setPosition(corner.x * parent.width + at.x, corner.y * parent.height + at.y);
    if (from.contains("scale")) widget.setScale(from.at("scale"));
    // Flips the scale that was set just above, so it has to follow it.
    if (from.contains("mirror")) widget.setScale(-widget.scaleX(), widget.scaleY());
    widget.setRotation(from.value("rotation", 0.f));
    widget.setOpacity(from.value("opacity", 1.f));
    widget.setVisible(from.value("visible", true));
    widget.setTag(from.value("tag", 0));
    // From here on a setting is applied only if it is given, so that each kind keeps its own
    // defaults.
    if (from.contains("tint")) widget.setTint(parseColor(from.at("tint")));
    if (from.contains("touch")) widget.setTouchEnabled(from.at("touch"));
    if (from.contains("enabled")) widget.setEnabled(from.at("enabled"));
    if (from.contains("bright")) widget.setBright(from.at("bright"));
}

void Builder::addChildren(Widget& widget, const json& from)
{
    const auto addOne = [&](const json& child) {
        widget.add(build(child, widget.content().size()), child.value("order", 0),
                   child.value("tag", 0));
    };
    for (const json& child : from.value("children", json::array())) {
        if (!child.contains("repeat")) {
            addOne(child);
            continue;
        }
        const int times = child.at("repeat");
        const int columns = child.value("columns", times);
        const int first = child.value("first", 1);
        const Vec2 start = child.contains("at") ? point(child.at("at")) : Vec2{};
        const Vec2 step = child.contains("step") ? point(child.at("step")) : Vec2{};
        for (int i = 0; i < times; ++i) {
            json one = child;
            // Has to go before count, which passes over objects with a "repeat" and would leave
            // every '#' in the copy.
            one.erase("repeat");
            count(one, first + i);
            // Five copies in 3 columns, from [50, 400] with a step of [100, -80]: the fifth has i
            // = 4, so column 1 and row 1, and stands at (150, 320).
            const auto column = static_cast<float>(i % columns);
            const auto row = static_cast<float>(i / columns);
            // In a single row the second number slants it; in a grid it parts the rows.
            const float y = columns < times ? row * step.y : column * step.y;
            one["at"] = {start.x + column * step.x, start.y + y};
            addOne(one);
        }
    }
}

} // namespace

std::shared_ptr<Widget> Layouts::build(const json& layout, const std::string& file)
{
    loop().pictures.loadSheet("ui/common.plist"); // what the fragments are made of
    for (const json& sheet : layout.value("sheets", json::array()))
        loop().pictures.loadSheet(sheet);
    // The root has no parent, so the design size stands in for one in "from" and "inset".
    return Builder(file).build(layout, design);
}

std::shared_ptr<Widget> Layouts::load(const std::string& file)
{
    return build(document(file), file);
}

} // namespace engine
