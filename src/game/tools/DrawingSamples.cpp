/*
 * Fills the numbered stages of a page with small live scenes, one for each way to draw.
 * addDrawingSamples walks a table of titles and functions, and each function gets its stage as the
 * node to add to. The functions share put, which adds and places a node, and openWindow, which
 * keeps content that is larger than the stage within it. After that the animations run by
 * themselves, and nothing here keeps hold of them.
 */
#include "game/tools/DrawingSamples.hpp"

#include "engine/Armature.hpp"
#include "engine/Blur.hpp"
#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "engine/Particles.hpp"
#include "engine/TileMap.hpp"

#include <fmt/format.h>

using namespace engine;

// The room on each stage, within its border.
static constexpr Size stage{316, 130};
// The centre of the room with a border of 4 around it: 4 + 316 / 2 = 162 and 4 + 130 / 2 = 69.
static constexpr Vec2 middle{162, 69};

// Returns the node by its own type, so that callers can go on setting it up after it has joined
// the scene. The reference holds only as long as the node stays there.
template <class T>
static T& put(Node& where, std::shared_ptr<T> what, float x, float y, float scale = 1)
{
    T& added = where.add(std::move(what));
    added.setPosition(x, y);
    added.setScale(scale);
    return added;
}

static std::shared_ptr<Image> portrait()
{
    return make<Image>(loop().pictures.file("hero/007/hero_007_thumbnail_l.png"));
}

// A rounded piece of night as large as the stage.
static std::shared_ptr<Image> night(Size size)
{
    auto panel = make<Image>(loop().pictures.frame("tip.png"));
    panel->setSize(size);
    return panel;
}

// Shows what is put there as if through a window.
static Node& openWindow(Node& where)
{
    // The panel serves as the stencil here, so its rounded shape cuts what is added to the
    // returned node. Add to that node, not to where, or nothing is cut.
    auto frame = night(stage);
    frame->setPosition(middle);
    return where.add(make<Clipper>(frame));
}

static void showLooks(Node& where)
{
    loop().armatures.load("hero/003/hero_003.ExportJson");
    float x = 62;
    // The same figure three times, at x 62, 162 and 262, so that only the look differs.
    for (const Look look : {Look::plain, Look::grey, Look::shadow}) {
        auto& hero = put(where, make<Armature>("hero_003"), x, 14, 0.95f);
        hero.play("idle");
        hero.setLook(look);
        x += 100;
    }
}

static void showClipping(Node& where)
{
    constexpr float side = 118;
    const auto star = [](float x) {
        auto stencil = make<Sprite>(loop().pictures.frame("star.png"));
        // Scales by the picture's own width, so the star is 118 wide whatever the size of its
        // file: a picture of 59 would be doubled.
        stencil->setScale(side / stencil->size().width);
        stencil->setPosition(x, middle.y);
        stencil->run(repeatForever(rotateBy(6, 360)));
        return stencil;
    };
    const auto face = [](Node& place, float x) {
        // Ten more than the star on each axis, so the face reaches beyond the stencil.
        put(place, portrait(), x, middle.y).setSize({side + 10, side + 10});
    };
    face(where.add(make<Clipper>(star(84))), 84);
    face(openWindow(where), 240);
    // Added after the face so that it lies over it, and at 130 a little larger than the face's
    // 128, which leaves no rim uncovered.
    put(where.add(make<Clipper>(star(240), true)), night({side + 12, side + 12}), 240, middle.y);
}

static void showBlur(Node& where)
{
    // What is shown now is taken on the first frame, when there is something to see.
    where.afterFrames(1, [&where] {
        // This runs a frame later and uses where by reference, so the stage has to exist until
        // then.
        auto& view = put(openWindow(where), blurredView(24), middle.x, middle.y, 0.24f);
        // The label is a child of the view and shrinks with it: 3.5 * 0.24 shows it at 0.84 of its
        // size. Its position counts in the view's own measure too.
        put(view, make<Label>("模糊的背景", loop().layouts.style("title")), 667, 375, 3.5f);
    });
}

static void showLight(Node& where)
{
    auto& sky = openWindow(where);
    put(sky, night(stage), middle.x, middle.y);
    // Left with ordinary blending, right with additive, everything else being equal. The rays come
    // after the diamond because they are to shine over it.
    for (const bool additive : {false, true}) {
        const float x = additive ? 236.f : 88.f;
        put(sky, make<Image>(loop().pictures.frame("diamond.png")), x, middle.y, 1.1f);
        auto& rays = put(sky, make<Sprite>(loop().pictures.frame("rays.png")), x, middle.y);
        rays.setScale(150 / rays.size().width);
        rays.setBlendAdditive(additive);
        rays.run(repeatForever(rotateBy(8, 360)));
    }
}

static void showFigures(Node& where)
{
    struct Figure
    {
        const char* file;
        const char* name;
        const char* movement;
        float x;
        float scale;
    };
    const Figure figures[] = {{"hero/045/hero_045.ExportJson", "hero_045", "idle", 92, 0.9f},
                              {"effect/huo/huo.ExportJson", "huo", "huo", 170, 1.1f},
                              {"hero/101/hero_101.ExportJson", "hero_101", "run", 262, 0.9f}};
    for (const Figure& one : figures) {
        // The file has to be loaded before an Armature can be made by the name in it.
        loop().armatures.load(one.file);
        auto& figure = put(where, make<Armature>(one.name), one.x, 18, one.scale);
        figure.play(one.movement, true);
    }
}

// The ground of a battle, and over it where one can walk.
static void showMap(Node& where)
{
    constexpr int columns = 25, cells = 250;
    // The frames used below come from these sheets, so they are loaded first.
    for (const int sheet : {1, 2, 3})
        loop().pictures.loadSheet(fmt::format("scene/quest/map1101/bg/1101_{}.plist", sheet));
    auto& ground = put(openWindow(where), make<Node>(), 4, 4, 0.092f);
    for (int i = 0; i < cells; ++i) {
        const Picture cell = loop().pictures.frame(fmt::format("1101bg_{:02}.jpg", i + 1));
        auto& sprite = ground.add(make<Sprite>(cell));
        sprite.setAnchor({});
        // Cells are numbered from the top left, while y grows upwards, so the row is turned round:
        // of ten rows, cell 0 goes to row 9, cell 25 to row 8 and cell 249 to column 24 of row 0.
        // The empty anchor above makes the position that of the lower left corner.
        sprite.setPosition(static_cast<float>(i % columns) * cell.size().width,
                           static_cast<float>(cells / columns - 1 - i / columns) *
                               cell.size().height);
    }
    // As a child of the ground it shares its scale and stays aligned with the cells.
    ground.add(make<TileMap>("scene/quest/1101.tmx")).setOpacity(0.35f);
}

static void showParticles(Node& where)
{
    auto& sky = openWindow(where);
    put(sky, night(stage), middle.x, middle.y);
    auto& tail = put(sky, make<Particles>("ui/LoadResBar/loading.plist"), 60, middle.y);
    // Crosses the stage in 1.2 seconds and jumps back in no time, so the movement always goes to
    // the right.
    tail.run(repeatForever(sequence(moveTo(1.2, {290, middle.y}), moveTo(0, {60, middle.y}))));
}

static void showDigits(Node& where)
{
    put(where, make<Label>("128 400", loop().layouts.style("digits")), 82, 102);
    put(where, make<Label>("+35.7%", loop().layouts.style("font/ftue_zi.fnt")), 236, 96);
    put(where, make<Label>("50", loop().layouts.style("font/lv_h2.fnt")), 82, 46);
    put(where, make<Label>("12/15", loop().layouts.style("font/jn_lv_font.fnt")), 236, 42);
}

static void showLines(Node& where)
{
    where.add(make<Drawing>([](Painter& painter) {
        painter.border({24, 18, 132, 102}, 3, {107, 61, 28, 255});
        const Vec2 corners[] = {{34, 30}, {66, 92}, {98, 50}, {146, 108}};
        // Four corners make three lines, each starting where the last one ended.
        for (int i = 0; i < 3; ++i) painter.line(corners[i], corners[i + 1], 5, {208, 51, 31, 255});
    }));
    // Starts without a picture, since the animation supplies them: five pieces of 64 by 51, cut
    // from one file.
    auto& sparkle = put(where, make<Sprite>(Picture{}), 240, middle.y, 2);
    sparkle.run(repeatForever(
        showPictures(0.15, cut(loop().pictures.file("ui/mainscene_zuanshi.png"), {64, 51}, 5))));
}

void addDrawingSamples(Widget& page)
{
    static constexpr struct
    {
        const char* title;
        void (*show)(Node&);
    } samples[] = {
        {"灰色与剪影", showLooks}, {"裁剪", showClipping},    {"模糊", showBlur},
        {"发光", showLight},       {"骨骼动画", showFigures}, {"地图", showMap},
        {"粒子", showParticles},   {"数字", showDigits},      {"线条与连续图片", showLines}};
    // The place in the table is the number on the page, counted from 1, so a new sample also needs
    // its stage and stage_title there.
    for (int number = 1; const auto& [title, show] : samples) {
        page.get<Label>(fmt::format("stage_title_{}", number)).setText(title);
        show(page.get(fmt::format("stage_{}", number)));
        ++number;
    }
}
