/*
 * Paints pictures from descriptions in json, out of emoji, letters, panels and drawn shapes.
 * paint() sorts out what kind of description it has; one with layers goes through paintLayer(),
 * which finds the painter by name and lets each layer cover the ones before it. Icons pass through
 * emoji(), which keeps loaded pictures, and dressed(), which alters a copy of them. Text is set in
 * white from two typefaces and coloured afterwards. One mutex guards both the kept pictures and
 * the drawing of letters. The same description gives the same picture each time, since chance is
 * seeded.
 */
#include "Artist.hpp"

#include "Bodies.hpp"
#include "Names.hpp"
#include "Shapes.hpp"

#include <SDL_ttf.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <sstream>
#include <stdexcept>

Artist::Artist(std::filesystem::path pictures, std::filesystem::path fonts)
    : pictures_(std::move(pictures)),
      fonts_(std::move(fonts))
{
    // SDL_ttf has to be started before openFace can open a font.
    TTF_Init();
}

// Merges a layer with the style it names and the styles below that one. What is nearer to the
// layer wins: if the layer's style has fill 1 and stands on another with fill 2 and edge 3, the
// result has fill 1 and edge 3. A name that isn't among the styles throws. The chain must end
// somewhere, as a style that leads back to itself would keep the loop running.
json Artist::styled(const json& layer, const char* kind) const
{
    json result = json::object();
    std::string style = layer.at(kind);
    while (!style.empty()) { // a style may stand on another
        const json& more = styles_.at(style);
        json below = more;
        // The lower style is taken as the base and what was gathered so far is laid over it, not
        // the other way round.
        below.update(result);
        result = below;
        style = more.value("on", "");
    }
    result.update(layer);
    return result;
}

// The cases are tried in this order, and the first four return at once: a bare string, "tight",
// "word" and "strip". After "layers" comes the single picture, whose parts are painted from back
// to front: box, path, icon, text. The size given by the caller holds unless the picture brings
// its own.
Canvas Artist::paint(const json& picture, int size) const
{
    // A bare string is short for an icon that fills 94 percent of a square, so 94 of 100.
    if (picture.is_string())
        return paint({{"icon", picture}, {"size", size}, {"scale", 0.94}}, size);
    if (const auto tight = picture.find("tight"); tight != picture.end()) {
        const Canvas icon = dressed(picture);
        // The canvas follows the icon here. Width counts for a tenth less than height, so a wide
        // icon may come out wider than asked: with tight 90, an icon of 200 by 100 is scaled by 90
        // / 180 to 100 by 50, on a canvas of 102 by 52.
        const double scale = double(*tight) / std::max(icon.width() * 0.9, icon.height() * 1.0);
        Canvas canvas(int(std::ceil(icon.width() * scale)) + 2,
                      int(std::ceil(icon.height() * scale)) + 2);
        canvas.stamp(icon, canvas.width() / 2.0, canvas.height() / 2.0, icon.width() * scale, 0,
                     picture.value("mirror", false));
        // An icon that was enlarged noticeably has become blurred.
        if (scale > 1.2) canvas.sharpen(0.6);
        return canvas;
    }
    if (picture.contains("word")) return lettering(picture);
    int width = size, height = size;
    const auto given = picture.find("size");
    // An array gives width and height, a number gives a square.
    if (given != picture.end() && given->is_array()) width = (*given)[0], height = (*given)[1];
    if (given != picture.end() && given->is_number()) width = height = *given;
    Canvas canvas(width, height);
    if (picture.contains("strip")) {
        paintStrip(canvas, picture);
        return canvas;
    }
    if (picture.contains("layers")) {
        for (const json& layer : picture["layers"]) paintLayer(canvas, layer);
        // Colour and blur apply to the finished picture, hence after the last layer.
        if (picture.contains("hue")) canvas.recolour(picture["hue"], 1, 1);
        if (picture.contains("soft")) return canvas.blurred(picture["soft"]);
        return canvas;
    }
    json single = picture;
    // This was the size of the canvas. Left in, paintIcon and paintText would take it for the size
    // of the icon or the letters.
    single.erase("size");
    if (single.contains("box")) paintBox(canvas, single);
    if (single.contains("path")) {
        json path = single;
        if (single.contains("box")) path.erase("fill"); // that is the panel's
        paintPath(canvas, path);
    }
    if (single.contains("icon")) {
        // The scale is a share of the shorter side. Without it paintIcon chooses its own.
        if (single.contains("scale"))
            single["size"] = number(single, "scale", 1) * std::min(width, height);
        paintIcon(canvas, single);
    }
    if (single.contains("text")) {
        // Replaces the size that the icon above may have left behind.
        if (single.contains("letters")) single["size"] = single["letters"];
        if (single.contains("icon") && !single.contains("ink")) single["ink"] = "#ffffff";
        paintText(canvas, single);
    }
    return canvas;
}

void Artist::paintBox(Canvas& canvas, const json& layer) const
{
    paintPanel(canvas, styled(layer, "box"));
}

// Gives the slices of a picture that is nothing but a panel. With an icon, a path or text on it,
// or marked "whole", it has none and the result is null.
json Artist::slices(const json& picture) const
{
    if (!picture.is_object() || !picture.contains("box") || picture.contains("icon") ||
        picture.contains("path") || picture.contains("text") || picture.value("whole", false))
        return nullptr;
    return panelSlices(styled(picture, "box"), picture.value("size", json()));
}

void Artist::paintLayer(Canvas& canvas, const json& layer) const
{
    using Paint = std::function<void(const Artist&, Canvas&, const json&)>;
    // Free functions know nothing of the artist. This wraps them so that they fit into the same
    // table as the methods.
    const auto drawn = [](void (*draw)(Canvas&, const json&)) {
        return [draw](const Artist&, Canvas& on, const json& what) { draw(on, what); };
    };
    static const std::map<std::string, Paint> kinds{
        {"box", &Artist::paintBox},    {"icon", &Artist::paintIcon},
        {"text", &Artist::paintText},  {"scatter", &Artist::paintScatter},
        {"path", drawn(paintPath)},    {"glow", drawn(paintGlow)},
        {"rays", drawn(paintRays)},    {"hills", drawn(paintHills)},
        {"clouds", drawn(paintClouds)}};
    // The first key of the layer names its kind, so it has to come before the others, and the
    // layer must not be empty.
    const auto kind = kinds.find(layer.begin().key());
    if (kind == kinds.end())
        throw std::runtime_error(fmt::format("\"{}\" is no layer", layer.begin().key()));
    kind->second(*this, canvas, layer);
}

// The file of an emoji: its code points in hexadecimal. Whether the invisible "as a picture" mark
// is part of the name differs from one to the next.
static std::vector<std::string> fileNames(const std::string& text)
{
    std::vector<std::string> points;
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i]);
        // The first byte of a UTF-8 character tells its length, and the shift below clears the
        // length bits from it. For e2 9d a4 that is 3 bytes: 2, then 2 << 6 | 1d = 9d, then 9d <<
        // 6 | 24 = 2764.
        const int length = first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
        uint32_t point = length == 1 ? first : first & (0x7f >> length);
        // The second condition keeps a character that is cut off from reading past the end of the
        // text.
        for (int k = 1; k < length && i + k < text.size(); ++k)
            point = point << 6 | (static_cast<unsigned char>(text[i + k]) & 0x3f);
        points.push_back(fmt::format("{:x}", point));
        i += length;
    }
    std::vector<std::string> bare;
    for (const std::string& point : points)
        if (point != "fe0f") bare.push_back(point);
    const auto plain = fmt::format("{}", fmt::join(bare, "-"));
    // Three names to try: as written, without the mark, and with it at the very end. For 2764 fe0f
    // these are 2764-fe0f, 2764 and 2764-fe0f again.
    return {fmt::format("{}", fmt::join(points, "-")), plain, plain + "-fe0f"};
}

Canvas Artist::emoji(const std::string& text) const
{
    // Held from the look-up until the picture is stored. paintText takes the same mutex, so this
    // must not be called from where it is already held.
    const std::lock_guard lock(mutex_);
    // Kept under the whole text, colour changes included, so that one symbol in two colours makes
    // two entries. Callers get a copy because they paint over it.
    if (const auto known = emoji_.find(text); known != emoji_.end()) return known->second.copy();
    std::istringstream words(text);
    std::string symbol;
    words >> symbol;
    // Numbers after the symbol replace these from the left; those left out change nothing. A
    // symbol followed by one number gets another hue and keeps its saturation and light.
    double changes[] = {0, 1, 1}; // hue, saturation, light
    for (double& change : changes)
        if (double given; words >> given) change = given;
    auto names = fileNames(symbol);
    names.push_back(symbol); // or the file's own name
    for (const std::string& name : names) {
        const auto path = pictures_ / (name + ".webp");
        if (!std::filesystem::exists(path)) continue;
        Canvas picture = Canvas::load(path).trimmed();
        if (text != symbol) picture.recolour(changes[0], changes[1], changes[2]);
        return emoji_.emplace(text, picture).first->second.copy();
    }
    throw std::runtime_error(fmt::format("there is no picture of \"{}\"", text));
}

// An emoji in another colour, turned, with a body below it, or with something on its head.
Canvas Artist::dressed(const json& layer) const
{
    // The order counts. Tint and lean concern the emoji alone, so they come before anything is put
    // on it. The silhouette takes in what is worn and the body too, and the hem comes last so that
    // it isn't flooded with them.
    Canvas bare = emoji(layer.at("icon"));
    if (const auto tint = layer.find("tint"); tint != layer.end()) {
        Color color = parseColor(*tint);
        // Half transparent, so that the drawing still shows through the tint.
        color.alpha = 0.5;
        bare.flood(color);
    }
    if (const double lean = number(layer, "lean", 0); lean != 0) {
        // Width plus height exceeds the diagonal, so nothing is cut off at any angle: 30 by 40
        // gets 70, where 50 would be needed. The empty margin is trimmed afterwards.
        const int room = bare.width() + bare.height();
        Canvas turned(room, room);
        turned.stamp(bare, room / 2.0, room / 2.0, bare.width(), lean);
        bare = turned.trimmed();
    }
    if (layer.contains("wears")) bare = wearing(bare, layer["wears"]);
    if (layer.contains("torso")) bare = withTorso(bare, layer["torso"]);
    if (const auto shape = layer.find("shape"); shape != layer.end())
        bare.flood(parseColor(*shape));
    return layer.value("hem", false) ? hemmed(bare) : bare;
}

// Each thing that is worn with its place in shares of the body, from its upper left corner, and its
// width.
Canvas Artist::wearing(const Canvas& bare, const json& things) const
{
    const double width = bare.width(), height = bare.height();
    // Twice the size of the body, which sits in the middle and leaves half its width and height
    // free on every side for what sticks out.
    Canvas all(int(width * 2), int(height * 2));
    all.stamp(bare, width, height, width);
    for (const json& thing : things) {
        const json& at = thing[1];
        // The added 0.5 is that margin. For a body 100 wide, a place of 0.5 gives 100 on the
        // canvas, the middle of the body, which reaches from 50 to 150. The place is where the
        // centre of the thing goes.
        all.stamp(emoji(thing[0]), width * (0.5 + double(at[0])), height * (0.5 + double(at[1])),
                  width * double(at[2]));
    }
    return all.trimmed();
}

void Artist::paintIcon(Canvas& canvas, const json& layer) const
{
    const Canvas picture = dressed(layer);
    const double room = std::min(canvas.width(), canvas.height());
    const double size = number(layer, "size", room * 0.76);
    // The longer side gets the wanted size and the other follows in proportion.
    const double scale = size / std::max(picture.width(), picture.height());
    const double width = picture.width() * scale, height = picture.height() * scale;
    auto [x, y] = place(layer, canvas.width() / 2.0, canvas.height() / 2.0);
    const double turn = number(layer, "turn", 0), alpha = number(layer, "alpha", 1);
    const bool mirror = layer.value("mirror", false);
    // For a standing icon the place is where its feet are. The shadow is painted there first, and
    // then y moves up by half the height, because stamp() wants the centre.
    if (layer.value("stand", false)) {
        cairo_t* pen = canvas.pen();
        cairo_save(pen);
        cairo_translate(pen, x, y - height * 0.01);
        // Turns the unit circle below into a flat ellipse: under an icon 100 wide it is 104 wide
        // and 24 high. The saved state is restored afterwards, or the icon would be squeezed too.
        cairo_scale(pen, width * 0.52, width * 0.12);
        cairo_pattern_t* shade = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
        cairo_pattern_add_color_stop_rgba(shade, 0, 0.1, 0.12, 0.02, 0.5 * alpha);
        cairo_pattern_add_color_stop_rgba(shade, 0.6, 0.1, 0.12, 0.02, 0.32 * alpha);
        cairo_pattern_add_color_stop_rgba(shade, 1, 0.1, 0.12, 0.02, 0);
        cairo_set_source(pen, shade);
        cairo_arc(pen, 0, 0, 1, 0, 2 * std::numbers::pi);
        cairo_fill(pen);
        cairo_pattern_destroy(shade);
        cairo_restore(pen);
        y -= height / 2;
    }
    // The edge is a colour and a width. Sixteen silhouettes are set around the place in a circle,
    // 22.5 degrees apart, and the picture covers their middle, so that a rim remains.
    if (const auto edge = layer.find("edge"); edge != layer.end()) {
        Canvas shape = picture.copy();
        shape.flood(parseColor((*edge)[0]));
        const double reach = (*edge)[1];
        for (int i = 0; i < 16; ++i) {
            const double angle = i * std::numbers::pi / 8;
            canvas.stamp(shape, x + reach * std::cos(angle), y + reach * std::sin(angle), width,
                         turn, mirror, alpha);
        }
    }
    canvas.stamp(picture, x, y, width, turn, mirror, alpha);
}

using Face = std::unique_ptr<TTF_Font, decltype(&TTF_CloseFont)>;

static Face openFace(const std::filesystem::path& file, int size, int outline)
{
    // The font closes itself with the pointer, also when something throws later on.
    Face face(TTF_OpenFont(file.c_str(), size), TTF_CloseFont);
    if (!face) throw std::runtime_error(fmt::format("{}: {}", file.string(), TTF_GetError()));
    TTF_SetFontOutline(face.get(), outline);
    return face;
}

// The next letters that come from one face.
static std::string takeRun(std::string& text)
{
    // Bytes of a longer UTF-8 character are 0x80 and above, so a run can't end in the middle of
    // one. "Lv5级" gives "Lv5" and then "级". The text must not be empty.
    const auto isLatin = [](char letter) { return static_cast<unsigned char>(letter) < 0x7F; };
    const bool first = isLatin(text.front());
    const auto end = std::ranges::find_if(text, [&](char next) { return isLatin(next) != first; });
    const std::string run(text.begin(), end);
    text.erase(text.begin(), end);
    return run;
}

// Letters in white, with room for an outline. As in the game, digits and Latin letters have a face
// of their own.
static Canvas letters(const std::filesystem::path& fonts, std::string text, int size, int outline)
{
    const Face chinese = openFace(fonts / "huakang.ttf", size, outline);
    const Face latin = openFace(fonts / "latin.ttf", size, outline);
    // Both faces share a baseline: each run starts lower by what its ascent lacks. With ascents of
    // 40 and 32 the Latin run begins 8 further down.
    const int ascent = std::max(TTF_FontAscent(chinese.get()), TTF_FontAscent(latin.get()));
    struct Run
    {
        std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> picture;
        int top;
    };
    std::vector<Run> runs;
    // Neighbouring runs share the room for their outlines, so it is counted once for the whole.
    // Runs of 50 and 30 with an outline of 3 need 6 + 44 + 24 = 74, and the second begins at 44.
    int width = 2 * outline, height = 0;
    while (!text.empty()) {
        const std::string run = takeRun(text);
        TTF_Font* const face =
            static_cast<unsigned char>(run[0]) < 0x7F ? latin.get() : chinese.get();
        SDL_Surface* const drawn = TTF_RenderUTF8_Blended(face, run.c_str(), {255, 255, 255, 255});
        if (!drawn) throw std::runtime_error(fmt::format("\"{}\": {}", run, TTF_GetError()));
        runs.push_back({{drawn, SDL_FreeSurface}, ascent - TTF_FontAscent(face)});
        width += drawn->w - 2 * outline;
        height = std::max(height, runs.back().top + drawn->h);
    }
    Canvas canvas(width, height);
    auto* to = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(canvas.surface()));
    int left = 0;
    for (const auto& [drawn, top] : runs) {
        for (int y = 0; y < drawn->h; ++y)
            for (int x = 0; x < drawn->w; ++x) {
                // A row of the surface may be longer than its pixels, hence the pitch.
                const auto* row = static_cast<const uint8_t*>(drawn->pixels) + y * drawn->pitch;
                // Cairo keeps colours multiplied by their opacity, so white of opacity 0x80 is
                // 0x80808080. That is the opacity copied into all four bytes.
                uint32_t& pixel = to[(top + y) * width + left + x];
                // Outlines of neighbouring runs overlap.
                pixel = std::max(pixel,
                                 (reinterpret_cast<const uint32_t*>(row)[x] >> 24) * 0x01010101u);
            }
        left += drawn->w - 2 * outline;
    }
    // The pixels were written past cairo, which has to be told before it paints with them.
    cairo_surface_mark_dirty(canvas.surface());
    return canvas;
}

// A word is as large as its letters are.
Canvas Artist::lettering(const json& picture) const
{
    const int size = int(number(picture, "letters", 30)), edge = int(number(picture, "outline", 3));
    json layer = picture;
    layer["text"] = picture["word"];
    layer["size"] = size;
    layer["outline"] = edge;
    // Ample room, measured in bytes and not in letters: "AB" at 30 gets 120 by 60. What stays
    // empty is trimmed.
    Canvas canvas(int(picture["word"].get<std::string>().size() + 2) * size, size * 2);
    paintText(canvas, layer);
    return canvas.trimmed();
}

// All moments of a moving picture side by side, in rows.
void Artist::paintStrip(Canvas& canvas, const json& picture) const
{
    const int count = picture["strip"], width = picture["cell"][0], height = picture["cell"][1];
    for (int i = 0; i < count; ++i) {
        Canvas cell(width, height);
        // The moments run from 0 to 1 with both ends included: five of them are 0, 0.25, 0.5, 0.75
        // and 1. There must be at least two, or this divides by zero.
        const json now = momentOf(picture, i / (count - 1.0));
        for (const json& layer : now["layers"]) paintLayer(cell, layer);
        const int columns = canvas.width() / width;
        // With four columns, cell 5 goes into the second column of the second row. The 0.5 leads
        // to the centre of the cell.
        canvas.stamp(cell, (i % columns + 0.5) * width, (i / columns + 0.5) * height, width);
    }
}

void Artist::paintText(Canvas& canvas, const json& layer) const
{
    const std::string text = layer.at("text");
    const int size = int(number(layer, "size", canvas.height() * 0.5));
    const int edge = int(number(layer, "outline", 2));
    const auto [x, y] = place(layer, canvas.width() / 2.0, canvas.height() / 2.0);
    const double turn = number(layer, "turn", 0);
    // SDL_ttf isn't made for several threads at once.
    const std::lock_guard lock(mutex_);
    Canvas face = letters(fonts_, text, size, 0);
    if (edge > 0) {
        // The letters are drawn again with a thicker outline and flooded with one colour. Set once
        // a little lower and once in place, they give a rim that is heavier below; the letters
        // themselves come on top.
        Canvas around = letters(fonts_, text, size, edge);
        around.flood(parseColor(layer.value("rim", "#4a2410")));
        canvas.stamp(around, x, y + 1.5, around.width(), turn);
        canvas.stamp(around, x, y, around.width(), turn);
    }
    // Colours run from the top of the letters to their bottom.
    cairo_set_operator(face.pen(), CAIRO_OPERATOR_ATOP);
    // At size 40 the colours run from 6 to 38, about where the letters begin and end.
    useFill(face.pen(), layer.value("ink", json("#ffffff")), size * 0.15, size * 0.95);
    cairo_paint(face.pen());
    canvas.stamp(face, x, y, face.width(), turn);
}

void Artist::paintScatter(Canvas& canvas, const json& layer) const
{
    // Left, top, width and height.
    const json& area = layer.at("area");
    const json sizes = layer.value("size", json{60, 90});
    const int count = int(number(layer, "count", 10));
    // The seed fixes where everything stands. Another call of share() anywhere below would shift
    // the ones after it and change the picture.
    std::minstd_rand random(unsigned(number(layer, "seed", 1)) * 7919 + 17);
    // From 0 up to but not including 1, so that the kind chosen below stays within the list.
    const auto share = [&random] { return double(random() % 10000) / 10000; };
    struct Thing
    {
        double x, y;
        size_t kind;
        bool mirror;
    };
    std::vector<Thing> things;
    // The thing keeps to the middle 70 percent of its slice. With ten across a width of 1000, the
    // one with i = 3 lies between 315 and 385.
    for (int i = 0; i < count; ++i) // one in each slice of the width, so that none crowd
        things.push_back({double(area[0]) + double(area[2]) * (i + 0.15 + 0.7 * share()) / count,
                          double(area[1]) + double(area[3]) * share(),
                          size_t(share() * layer["scatter"].size()), share() < 0.5});
    // Painted from top to bottom, so that what is nearer covers what is further away.
    std::ranges::sort(things, {}, &Thing::y);
    for (const Thing& thing : things) {
        // Runs from 0 at the top of the area to 1 at its bottom. The 1.0 guards against an area
        // without height.
        const double depth = (thing.y - double(area[1])) / std::max(1.0, double(area[3]));
        // Halfway down, sizes of 60 and 90 give 75, which chance then varies between 67.5 and
        // 82.5.
        const double size = double(sizes[0]) + (double(sizes[1]) - double(sizes[0])) * depth;
        paintIcon(canvas, {{"icon", layer["scatter"][thing.kind]},
                           {"at", {thing.x, thing.y}},
                           {"size", size * (0.9 + 0.2 * share())},
                           {"mirror", thing.mirror && layer.value("mirror", true)},
                           {"alpha", number(layer, "alpha", 1)},
                           {"stand", layer.value("stand", true)}});
    }
}
