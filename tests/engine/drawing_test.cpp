/*
 * Draws small scenes on an unseen display and checks the colours of single pixels, so that what
 * counts is the finished picture and not the calls that led to it. The fixture ties a loop, a
 * hand-moved clock and the display together and shows an empty scene. A test adds nodes, calls
 * look to shoot the scene and then reads pixels with at. Some also let time pass or send mouse
 * events, and one compares the canvas, which redraws only what has changed, with a picture drawn
 * whole.
 */
#include "engine/Blur.hpp"
#include "engine/Canvas.hpp"
#include "engine/Clipper.hpp"
#include "engine/Display.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "engine/TextField.hpp"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>
#include <unistd.h>

using namespace engine;

namespace {

constexpr Color red{255, 0, 0, 255};
constexpr Color green{0, 255, 0, 255};
constexpr Color blue{0, 0, 255, 255};

// A picture of vertical stripes, each 10 wide and 10 high.
Picture stripes(const std::vector<Color>& colors)
{
    const int width = static_cast<int>(colors.size()) * 10;
    const std::shared_ptr<SDL_Surface> pixels(
        SDL_CreateRGBSurfaceWithFormat(0, width, 10, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    for (int i = 0; i < static_cast<int>(colors.size()); ++i) {
        const Color color = colors[static_cast<std::size_t>(i)];
        const SDL_Rect stripe{i * 10, 0, 10, 10};
        SDL_FillRect(pixels.get(), &stripe,
                     SDL_MapRGBA(pixels->format, color.r, color.g, color.b, color.a));
    }
    return {std::make_shared<Texture>(pixels), {0, 0, static_cast<float>(width), 10}, {}};
}

// Looks at what is really on the screen.
class DrawingTest : public testing::Test
{
protected:
    DrawingTest() : scene_(make<Scene>("Start"))
    {
        loop_.display = &display_;
        loop_.scenes.replace(scene_);
        frame();
    }

    void frame(double seconds = 0)
    {
        clock_.advance(seconds);
        loop_.frame();
    }

    void look() { picture_ = display_.shoot(*scene_, 1); }

    // Needs a look before it, and reads what that one saw. Scenes count y from the bottom and
    // pixels from the top: in a picture 750 high, y 100 is row 649. Alpha is left out, so the
    // result compares with opaque colours.
    Color at(int x, int y) const
    {
        const auto* const pixel = static_cast<const Uint8*>(picture_->pixels) +
                                  (picture_->h - 1 - y) * picture_->pitch + x * 4;
        return {pixel[0], pixel[1], pixel[2], 255};
    }

    ManualClock& clock_ = *new ManualClock;
    // Takes over the clock, which must therefore be declared before it.
    Loop loop_{std::unique_ptr<Clock>(&clock_)};
    Display display_{Display::Kind::unseen, "test"};
    std::shared_ptr<Scene> scene_;
    std::shared_ptr<SDL_Surface> picture_;
};

} // namespace

TEST_F(DrawingTest, APictureKeepsItsProportionsUnlessItIsStretched)
{
    auto& image = scene_->add(make<Image>(stripes({red, red})));
    // The picture is 20 by 10. Its room allows twice the width and six times the height, so it
    // grows by 2 to 40 by 20 and covers y 90 to 110. That is why 108 is red and 112 isn't.
    // Stretched, it reaches up to 130.
    image.setSize({40, 60});
    image.setPosition(100, 100);
    look();
    EXPECT_EQ(at(100, 100), red);
    EXPECT_EQ(at(82, 108), red) << "as large as there is room";
    EXPECT_NE(at(100, 112), red);
    image.setStretched(true);
    look();
    EXPECT_EQ(at(100, 128), red);
}

TEST_F(DrawingTest, ClipsToTheStencilOrAroundIt)
{
    // A frame that is half transparent inside and wholly outside: 10 clear, 10 thin, 10 clear.
    const auto stencil = [] {
        auto sprite = make<Sprite>(stripes({{0, 0, 0, 0}, {255, 255, 255, 128}, {0, 0, 0, 0}}));
        sprite->setPosition(100, 100);
        sprite->setRotation(90); // now 10 wide, and it shows 10 around the middle
        return sprite;
    };
    scene_->add(make<ColorLayer>(blue, design));
    auto& window = scene_->add(make<Clipper>(stencil()));
    window.add(make<ColorLayer>(red, Size{400, 200}));
    look();
    // The stencil's alpha of 128 only decides whether a pixel shows; it must not thin the red.
    EXPECT_LT(at(100, 100).b, 20) << "a thin stencil shows what is in it fully";
    EXPECT_GT(at(100, 100).r, 230);
    // The first two points lie within the stencil's frame but in its clear parts, the others
    // outside it.
    for (const auto& [x, y] : {std::pair{100, 111}, {100, 89}, {111, 100}, {300, 20}})
        EXPECT_EQ(at(x, y), blue) << x << ' ' << y;

    window.setInverted(true);
    look();
    EXPECT_GT(at(100, 100).b, 230);
    EXPECT_EQ(at(100, 111), red);
    EXPECT_EQ(at(300, 20), red);
    // Outside the stencil too, but the red layer ends at 400.
    EXPECT_EQ(at(500, 20), blue);

    // A window in a window: only where both are open.
    auto& outer = scene_->add(make<Clipper>(make<ColorLayer>(white, Size{50, 750})));
    // One window is 50 wide and the other 50 high, so they share only the square of 50 by 50 in
    // the corner.
    auto& inner = outer.add(make<Clipper>(make<ColorLayer>(white, Size{1334, 50})));
    inner.add(make<ColorLayer>(green, design));
    look();
    EXPECT_EQ(at(25, 25), green);
    EXPECT_NE(at(25, 60), green);
    EXPECT_NE(at(60, 25), green);
}

TEST_F(DrawingTest, DrawsOnlyWhatHasChangedAndItLooksLikeAWholePicture)
{
    scene_->add(make<ColorLayer>(blue, design));
    // Half transparent, so drawing it again without first restoring what is under it would show as
    // a wrong colour.
    auto& mover = scene_->add(make<ColorLayer>(Color{255, 0, 0, 128}, Size{50, 50}));
    auto& window = scene_->add(make<Clipper>(make<ColorLayer>(white, Size{200, 100})));
    auto& inside = window.add(make<ColorLayer>(green, Size{30, 30}));
    scene_->add(make<Sprite>(stripes({red, green, blue}))).setPosition(700, 400);
    SDL_Renderer* const renderer = display_.painter().renderer().get();
    Canvas canvas(display_.painter().renderer());
    const auto update = [&] {
        look();
        return canvas.update(display_.painter().list());
    };
    EXPECT_TRUE(update());
    // The places include half a pixel, a spot reaching over the edge of the screen, one under the
    // striped sprite and one over the window. The green square goes to half of each: (150, 100) is
    // above its window, which ends at 100, and (50, 25) is inside it again.
    for (const Vec2 place : {Vec2{300, 200}, {320.5f, 210}, {1320, 740}, {690, 380}, {100, 50}}) {
        mover.setPosition(place);
        inside.setPosition(place * 0.5f);
        // It tells whether anything had to be drawn, so the same scene a second time must give
        // false.
        EXPECT_TRUE(update());
        EXPECT_FALSE(update()) << "nothing has moved since";
        std::vector<Uint8> pixels(static_cast<std::size_t>(picture_->pitch * picture_->h));
        SDL_SetRenderTarget(renderer, canvas.picture().get());
        SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.data(),
                             picture_->pitch);
        // Back to the default target before the next picture is shot.
        SDL_SetRenderTarget(renderer, nullptr);
        EXPECT_TRUE(
            std::equal(pixels.begin(), pixels.end(), static_cast<const Uint8*>(picture_->pixels)))
            << place.x;
    }
}

TEST_F(DrawingTest, AddsLightAndDrawsLinesAfresh)
{
    scene_->add(make<ColorLayer>(blue, design));
    auto& glow = scene_->add(make<Sprite>(stripes({{200, 50, 0, 255}})));
    glow.setBlendAdditive(true);
    glow.setPosition(50, 50);
    float x = 100;
    // Holds x by reference and runs for each picture, so the line moves when x changes although no
    // node does.
    scene_->add(make<Drawing>([&x](Painter& painter) { painter.line({x, 0}, {x, 90}, 4, green); }));
    look();
    // Blue (0, 0, 255) and the glow (200, 50, 0) are summed. Plain blending would have covered the
    // blue.
    EXPECT_EQ(at(50, 50), (Color{200, 50, 255, 255}));
    EXPECT_EQ(at(100, 50), green);
    x = 200;
    look();
    EXPECT_EQ(at(100, 50), blue);
    EXPECT_EQ(at(200, 50), green);
}

TEST_F(DrawingTest, PlaysPicturesCutFromOneTextureAndStaysOnTheLast)
{
    auto& sprite = scene_->add(make<Sprite>(Picture{}));
    sprite.run(showPictures(0.1, cut(stripes({red, green, blue}), {10, 10}, 3)));
    std::vector<float> shown;
    // With 0.1 seconds for each picture, the times 0.05, 0.15 and 0.25 show the first, second and
    // third, whose areas start at 0, 10 and 20. After that the last one stays.
    for (const double passed : {0.05, 0.1, 0.1, 0.1, 5.0}) {
        frame(passed);
        shown.push_back(sprite.picture().area.x);
    }
    EXPECT_EQ(shown, (std::vector<float>{0, 10, 20, 20, 20}));
    EXPECT_EQ(sprite.size(), (Size{10, 10}));
}

TEST_F(DrawingTest, BlursWhatIsShown)
{
    scene_->add(make<ColorLayer>(red, Size{667, 750}));
    const auto view = blurredView(16);
    // The view already holds the blurred picture, so what it was taken from can go.
    scene_->removeAllChildren();
    scene_->add(view).setAnchor({0, 0});
    view->add(make<ColorLayer>(green, Size{30, 30}));
    look();
    // What is added to the view lies on top and stays sharp.
    EXPECT_EQ(at(10, 10), green);
    EXPECT_EQ(at(300, 700), red) << "as bright as it was, up to the edge";
    EXPECT_EQ(at(1000, 400), black);
    // The red ended at 667. Some of it now reaches 8 to the right, and 7 to the left it has
    // already faded.
    EXPECT_GT(at(675, 400).r, 20);
    EXPECT_LT(at(660, 400).r, 235);
}

TEST_F(DrawingTest, WhatIsWrittenOnAPhoneStandsAboveItsKeyboard)
{
    loop_.files.searchGame();
    auto& field = scene_->add(make<TextField>(Picture{nullptr, {0, 0, 300, 200}, {}}));
    field.setPosition(667, 100);
    // Mouse events count y from the top, unlike the scene, so 650 meets the middle of the field at
    // 100. The release reuses the button and place of the press.
    const auto tap = [this](int x, int y) {
        SDL_Event event{};
        event.type = SDL_MOUSEBUTTONDOWN;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
        event.type = SDL_MOUSEBUTTONUP;
        SDL_PushEvent(&event);
        display_.pump(loop_);
    };
    for (const Device device : {Device::other, Device::android}) {
        loop_.device = device;
        tap(667, 650);
        ASSERT_TRUE(field.writing());
        // A second in small steps gives the field time to move.
        for (int i = 0; i < 60; ++i) {
            frame(1 / 60.0);
            display_.pump(loop_);
        }
        // This is 550 from the bottom, far above where the field stood at first. On a phone the
        // tap must meet the field there and leave it writing; elsewhere it lands beside it and
        // ends the writing.
        tap(667, 200);
        EXPECT_EQ(field.writing(), device == Device::android) << "is it there now?";
    }
}

// Otherwise a fight would be lost while its window is dragged.
TEST_F(DrawingTest, NoTimePassesWhileTheLoopStandsStill)
{
    display_.pump(loop_);
    std::this_thread::sleep_for(std::chrono::milliseconds(600));
    // While nothing was pumped, the clock jumps by 30 seconds. The next frame must count less than
    // 0.1, so the jump may not reach the scene.
    clock_.advance(30);
    display_.pump(loop_);
    frame(1 / 60.0);
    EXPECT_LT(clock_.frame(), 0.1);
}

TEST_F(DrawingTest, DrawsTheRestWhenSomethingFails)
{
    const auto broken =
        std::filesystem::path(testing::TempDir()) / ("broken" + std::to_string(getpid()));
    // Just the start of a PNG: 8 bytes of signature, then the header's length and name, a width of
    // 0x1e = 30 and a height of 0x14 = 20. The size can be read, the pixels can't. The length 24
    // is given because the text contains zero bytes, at which it would otherwise end.
    std::ofstream(broken, std::ios::binary)
        << std::string("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\0\0\x1e\0\0\0\x14", 24);
    const auto texture = std::make_shared<Texture>(broken);
    EXPECT_EQ(texture->size(), (Size{30, 20}));
    texture->readAhead();
    scene_->add(make<Sprite>(Picture{texture, {0, 0, 30, 20}, {}})).setPosition(50, 50);
    // Fails in the middle of the picture; the green layer comes after it and must still be drawn.
    scene_->add(make<Drawing>([](Painter&) { throw Error("no paint left"); }));
    scene_->add(make<ColorLayer>(green, Size{10, 10}));
    look();
    EXPECT_EQ(at(5, 5), green);
    EXPECT_GT(at(50, 50).r, 80) << "a plain stand-in";
    std::filesystem::remove(broken);
}
