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

using namespace engine;

// The room on each stage.
static constexpr Size stage{316, 150};

template <class T>
static T& put(Node& where, std::shared_ptr<T> what, float x, float y, float scale = 1)
{
    T& added = where.add(std::move(what));
    added.setPosition(x, y);
    added.setScale(scale);
    return added;
}

static Picture face(const char* file)
{
    return loop().pictures.file(file);
}

static void showLooks(Node& where)
{
    loop().armatures.load("hero/003/hero_003.ExportJson");
    float x = 58;
    for (const Look look : {Look::plain, Look::grey, Look::shadow}) {
        auto& hero = put(where, make<Armature>("hero_003"), x, 20);
        hero.play("idle");
        hero.setLook(look);
        x += 100;
    }
}

static void showClipping(Node& where)
{
    const auto star = [] {
        auto stencil = make<Sprite>(loop().pictures.frame("star.png"));
        stencil->setScale(120 / stencil->size().width);
        stencil->setPosition(80, 75);
        stencil->run(repeatForever(rotateBy(6, 360)));
        return stencil;
    };
    auto& inside = where.add(make<Clipper>(star()));
    put(inside, make<Image>(face("hero/007/hero_007_thumbnail_l.png")), 80, 75);
    auto& outside = put(where, make<Clipper>(star(), true), 156, 0);
    put(where, make<Image>(face("hero/007/hero_007_thumbnail_l.png")), 236, 75).setOrder(-1);
    outside.add(make<ColorLayer>(Color{6, 9, 11, 170}, Size{160, stage.height}));
}

static void showBlur(Node& where)
{
    // What is shown now is taken on the first frame, when there is something to see.
    where.afterFrames(1, [&where] {
        auto& view = put(where, blurredView(24), 158, 75, 0.2f);
        put(view, make<Label>("模糊的背景", loop().layouts.style("title")), 667, 375, 3.5f);
    });
}

static void showLight(Node& where)
{
    where.add(make<ColorLayer>(Color{28, 39, 72, 255}, stage));
    for (const bool additive : {false, true}) {
        const float x = additive ? 230.f : 85.f;
        put(where, make<Image>(loop().pictures.frame("diamond.png")), x, 75, 1.2f);
        auto& rays = put(where, make<Sprite>(loop().pictures.frame("rays.png")), x, 75);
        rays.setScale(140 / rays.size().width);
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
    };
    const Figure figures[] = {{"hero/003/hero_003.ExportJson", "hero_003", "attack_1_1"},
                              {"hero/007/hero_007.ExportJson", "hero_007", "idle"},
                              {"effect/huo/huo.ExportJson", "huo", "huo"}};
    float x = 80;
    for (const Figure& one : figures) {
        loop().armatures.load(one.file);
        auto& figure = put(where, make<Armature>(one.name), x, 14, 0.9f);
        figure.play(one.movement, true);
        x += 90;
    }
}

static void showMap(Node& where)
{
    auto& window = where.add(make<Clipper>(make<ColorLayer>(white, stage)));
    put(window, make<TileMap>("scene/quest/1119.tmx"), 0, 28, 0.066f);
}

static void showParticles(Node& where)
{
    where.add(make<ColorLayer>(Color{28, 39, 72, 255}, stage));
    auto& tail = put(where, make<Particles>("ui/LoadResBar/loading.plist"), 60, 75);
    tail.run(repeatForever(sequence(moveTo(1.2, {290, 75}), moveTo(0, {60, 75}))));
}

static void showDigits(Node& where)
{
    put(where, make<Label>("128 400", loop().layouts.style("digits")), 75, 120);
    put(where, make<Label>("+35.7%", loop().layouts.style("font/ftue_zi.fnt")), 230, 110);
    put(where, make<Label>("50", loop().layouts.style("font/lv_h2.fnt")), 75, 55);
    put(where, make<Label>("12/15", loop().layouts.style("font/jn_lv_font.fnt")), 230, 50);
}

static void showLines(Node& where)
{
    where.add(make<Drawing>([](Painter& painter) {
        painter.border({16, 16, 130, 118}, 4, {107, 61, 28, 255});
        const Vec2 corners[] = {{24, 30}, {60, 110}, {90, 50}, {138, 124}};
        for (int i = 0; i < 3; ++i) painter.line(corners[i], corners[i + 1], 5, {208, 51, 31, 255});
    }));
    auto& sparkle = put(where, make<Sprite>(Picture{}), 230, 75, 2);
    sparkle.run(repeatForever(
        showPictures(0.15, cut(loop().pictures.file("ui/mainscene_zuanshi.png"), {64, 51}, 5))));
}

void addDrawingSamples(Widget& page)
{
    void (*const samples[])(Node&) = {showLooks, showClipping,  showBlur,   showLight, showFigures,
                                      showMap,   showParticles, showDigits, showLines};
    int number = 0;
    for (const auto& sample : samples) sample(page.get("stage_" + std::to_string(++number)));
}
