/*
 * Measures frames of sprites, jointed figures, clipped pictures and a long list on an unseen
 * display, and sets a thousand sprites drawn through the engine against the same thousand drawn
 * with SDL alone. A Game joins clock, loop, display and scene; a benchmark fills the scene first,
 * and its timed part then runs frame() and finish(). Time in a scene comes from a clock moved by
 * hand, so a slow machine animates the same steps as a fast one. StartToFirstPicture differs: it
 * builds its Game within the timed part.
 */
#include "engine/Armature.hpp"
#include "engine/Clipper.hpp"
#include "engine/Display.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <unistd.h>

using namespace engine;

// How much the engine costs beside what the graphics card has to do anyway.

namespace {

constexpr int spriteCount = 1000;
constexpr float frameSeconds = 1 / 60.f;

std::shared_ptr<SDL_Surface> star()
{
    std::shared_ptr<SDL_Surface> pixels(
        SDL_CreateRGBSurfaceWithFormat(0, 48, 48, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    // An alpha of 200 leaves the square translucent, so whatever lies beneath it has to be blended
    // in.
    SDL_FillRect(pixels.get(), nullptr, SDL_MapRGBA(pixels->format, 255, 220, 80, 200));
    return pixels;
}

// The same places, speeds and turns for both ways of drawing.
struct Mover
{
    Vec2 at;
    Vec2 speed;
    float turn;

    // Turns back only after an edge has been passed, without clamping: at 200 pixels a second and
    // 60 steps, x = -1 becomes 2.33 with the next step. This relies on steps of equal length, as a
    // shorter one could leave the place outside and turn the speed outwards again.
    void move(float seconds)
    {
        at = at + speed * seconds;
        if (at.x < 0 || at.x > design.width) speed.x = -speed.x;
        if (at.y < 0 || at.y > design.height) speed.y = -speed.y;
    }
};

std::vector<Mover> movers()
{
    // Starts from the same default seed at every call, so both benchmarks get equal lists. The
    // braces below are evaluated from left to right, which fixes which number goes into which
    // field.
    std::minstd_rand random;
    const auto any = [&](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    std::vector<Mover> result;
    for (int i = 0; i < spriteCount; ++i)
        result.push_back({{any(0, design.width), any(0, design.height)},
                          {any(-200, 200), any(-200, 200)},
                          any(-180, 180)});
    return result;
}

// A loop with a display, as the game has them.
struct Game
{
    // One frame is run here already, so that its cost stays out of the benchmarks that time only
    // what comes after the setup.
    Game()
    {
        loop.files.searchGame();
        loop.display = &display;
        loop.scenes.replace(scene);
        frame();
    }

    void frame()
    {
        // The clock goes first: the loop then finds 1/60 s gone by, however long the last frame
        // really took.
        clock.advance(frameSeconds);
        loop.frame();
        display.draw(*scene);
    }

    // Only a reference, because loop owns the clock and deletes it. It has to be declared before
    // loop, whose initializer uses it.
    ManualClock& clock = *new ManualClock;
    Loop loop{std::unique_ptr<Clock>(&clock)};
    Display display{Display::Kind::unseen, "bench"};
    std::shared_ptr<Scene> scene = make<Scene>("Bench");
};

} // namespace

// Waits until the card has drawn everything, so that both sides are measured to the end.
static void finish(SDL_Renderer* renderer)
{
    Uint32 pixel = 0;
    const SDL_Rect one{0, 0, 1, 1};
    // Reading a pixel back makes SDL send its queued commands and wait for the result. One pixel
    // is enough; the 4 is the length of its row in bytes.
    SDL_RenderReadPixels(renderer, &one, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
    benchmark::DoNotOptimize(pixel);
}

static void ThousandSpritesBare(benchmark::State& state)
{
    const Display display(Display::Kind::unseen, "bench");
    SDL_Renderer* const renderer = const_cast<Display&>(display).painter().renderer().get();
    // The surface lives until the end of this statement, which is long enough: SDL copies its
    // pixels into the texture.
    SDL_Texture* const texture = SDL_CreateTextureFromSurface(renderer, star().get());
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    auto sprites = movers();
    std::vector<double> angles(sprites.size());
    for ([[maybe_unused]] auto _ : state) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (std::size_t i = 0; i < sprites.size(); ++i) {
            sprites[i].move(frameSeconds);
            angles[i] += sprites[i].turn * frameSeconds;
            // A Mover holds the centre, with y counted upwards; SDL wants the top left corner,
            // with y counted downwards. A sprite at (100, 100) gets x = 76 and y = design.height -
            // 124.
            const SDL_FRect place{sprites[i].at.x - 24, design.height - sprites[i].at.y - 24, 48,
                                  48};
            SDL_RenderCopyExF(renderer, texture, nullptr, &place, angles[i], nullptr,
                              SDL_FLIP_NONE);
        }
        SDL_RenderPresent(renderer);
        finish(renderer);
    }
    // Has to happen while display, and with it the renderer that made the texture, still exists.
    SDL_DestroyTexture(texture);
}
BENCHMARK(ThousandSpritesBare)->Unit(benchmark::kMillisecond)->MinTime(2);

static void ThousandSprites(benchmark::State& state)
{
    Game game;
    const auto texture = std::make_shared<Texture>(star());
    auto paths = movers();
    // The callbacks keep references to the elements of paths, so it must not grow from here on,
    // and no frame may run once it is gone.
    for (Mover& path : paths) {
        auto& sprite = game.scene->add(make<Sprite>(Picture{texture, {0, 0, 48, 48}, {}}));
        sprite.everyFrame([&path, &sprite](double seconds) {
            path.move(static_cast<float>(seconds));
            sprite.setPosition(path.at);
            sprite.setRotation(sprite.rotation() + path.turn * static_cast<float>(seconds));
        });
    }
    for ([[maybe_unused]] auto _ : state) {
        game.frame();
        finish(game.display.painter().renderer().get());
    }
}
BENCHMARK(ThousandSprites)->Unit(benchmark::kMillisecond)->MinTime(2);

// A full battlefield: sixty figures with a shadow, two feet, a torso, and a hand on a weapon each.
static void SixtyArmatures(benchmark::State& state)
{
    Game game;
    // The process number keeps two runs at the same time from sharing a folder.
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("bench{}", getpid());
    std::filesystem::create_directories(folder);
    // The stream is a temporary: it is closed, and its text written out, at the end of this
    // statement, before the file is loaded.
    std::ofstream(folder / "fighter.ExportJson") << R"({"armatures": [{"name": "fighter",
        "bones": [{"name": "shadow"}, {"name": "body"},
                  {"name": "far_foot", "parent": "body", "at": [13, 0]},
                  {"name": "near_foot", "parent": "body", "at": [-13, 0]},
                  {"name": "torso", "parent": "body", "at": [0, 13], "anchor": [0.5, 0]},
                  {"name": "weapon", "parent": "torso", "at": [-30, 40]},
                  {"name": "hand", "parent": "weapon"}],
        "movements": [{"name": "attack", "frames": 40, "loop": true, "keys": {
            "body": [{"frame": 0}, {"frame": 20, "rotation": -12, "ease": "out"}, {"frame": 40}],
            "weapon": [{"frame": 0}, {"frame": 15, "rotation": 60, "ease": "in", "event": "hit"},
                       {"frame": 40}]}}]}]})";
    game.loop.files.searchLast(folder);
    game.loop.armatures.load("fighter.ExportJson");
    // The definition has to be in memory by now, as the fighters are made after its file is gone.
    std::filesystem::remove_all(folder);
    const Picture picture{std::make_shared<Texture>(star()), {0, 0, 48, 48}, {}};
    int hits = 0;
    for (int i = 0; i < 60; ++i) {
        auto& fighter = game.scene->add(make<Armature>("fighter"));
        for (const char* const bone :
             {"shadow", "far_foot", "near_foot", "torso", "weapon", "hand"})
            fighter.bone(bone).show(picture);
        // Five rows of twelve: fighter 13 stands at x = 100 + 1 * 100 = 200 and y = 100 + 1 * 110
        // = 210.
        fighter.setPosition(static_cast<float>(100 + i % 12 * 100),
                            static_cast<float>(100 + i / 12 * 110));
        fighter.onFrame([&hits](const FrameEvent&) { ++hits; });
        fighter.play(0);
    }
    for ([[maybe_unused]] auto _ : state) {
        game.frame();
        finish(game.display.painter().renderer().get());
    }
    // Grows with the number of frames run, so it tells that events came through, not how fast.
    state.counters["hits"] = hits;
}
BENCHMARK(SixtyArmatures)->Unit(benchmark::kMillisecond)->MinTime(1);

// Thirty round portraits on a screen.
static void ThirtyClippers(benchmark::State& state)
{
    Game game;
    const Picture picture{std::make_shared<Texture>(star()), {0, 0, 48, 48}, {}};
    for (int i = 0; i < 30; ++i) {
        // Three rows of ten: number 23 stands at x = 100 + 3 * 110 = 430 and y = 100 + 2 * 150 =
        // 400.
        const Vec2 place{static_cast<float>(100 + i % 10 * 110),
                         static_cast<float>(100 + i / 10 * 150)};
        auto stencil = make<Sprite>(picture);
        stencil->setPosition(place);
        // Turned against the upright picture of the same size, the stencil cuts off its corners,
        // which no upright rectangle could do.
        stencil->setRotation(45);
        auto& clipper = game.scene->add(make<Clipper>(stencil));
        clipper.add(make<Sprite>(picture)).setPosition(place);
    }
    for ([[maybe_unused]] auto _ : state) {
        game.frame();
        finish(game.display.painter().renderer().get());
    }
}
BENCHMARK(ThirtyClippers)->Unit(benchmark::kMillisecond)->MinTime(1);

// A full mailbox, or bag: of three hundred rows six can be seen.
static void LongList(benchmark::State& state)
{
    Game game;
    auto& list = game.scene->add(make<ListView>(ListView::Direction::vertical, Size{800, 600}));
    const Picture picture{std::make_shared<Texture>(star()), {0, 0, 48, 48}, {}};
    // Rows of 100 in a view of 600 leave six in sight. With an image, five sprites and two labels
    // each, the list holds 2400 nodes, of which 48 can be seen; the frame time shows what the rest
    // cost.
    for (int i = 0; i < 300; ++i) {
        auto row = make<Image>(picture);
        row->setSize({800, 100});
        for (int icon = 0; icon < 5; ++icon)
            row->add(make<Sprite>(picture)).setPosition(static_cast<float>(50 + icon * 60), 50);
        for (const float y : {70.f, 30.f})
            row->add(make<Label>("云游法师的礼物", TextStyle{.outline = 2})).setPosition(500, y);
        list.push(row);
    }
    for ([[maybe_unused]] auto _ : state) {
        game.frame();
        finish(game.display.painter().renderer().get());
    }
}
BENCHMARK(LongList)->Unit(benchmark::kMillisecond)->MinTime(1);

// From nothing to the first picture with a text on it.
static void StartToFirstPicture(benchmark::State& state)
{
    for ([[maybe_unused]] auto _ : state) {
        // Made anew in each round and destroyed at its end, both within the measured time. Its
        // constructor has run a frame with an empty scene, so the one below is the second.
        Game game;
        game.scene->add(make<ColorLayer>(Color{40, 60, 110, 255}, design));
        game.scene->add(make<Label>("云游法师"));
        game.frame();
        finish(game.display.painter().renderer().get());
    }
}
BENCHMARK(StartToFirstPicture)->Unit(benchmark::kMillisecond);
