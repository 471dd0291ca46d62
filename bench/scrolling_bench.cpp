#include "bench/Silence.hpp"
#include "engine/Display.hpp"
#include "engine/ScrollView.hpp"
#include "rehearsal/Screens.hpp"

#include <benchmark/benchmark.h>

#include <algorithm>

using namespace engine;

// One frame of a long list that a finger keeps moving. At 60 frames a second there are 16 ms for
// it.
static void Scrolling(benchmark::State& state, const char* screen, const char* list)
{
    constexpr float speed = 20; // pixels a frame
    const Silence silence;
    Client client;
    Display display(Display::Kind::unseen, "bench");
    client.loop().display = &display;
    std::ranges::find(screenPaths(), screen, &ScreenPath::name)->open(client);
    client.pass(5); // until all of it is there
    auto& view = client.get<ScrollView>(list);
    const Vec2 way = view.direction() == ScrollView::Direction::vertical ? Vec2{0, 1} : Vec2{1, 0};
    const float end = std::max(view.innerSize().width - view.size().width,
                               view.innerSize().height - view.size().height);
    float place = 0;
    for ([[maybe_unused]] auto _ : state) {
        place = place + speed < end ? place + speed : 0;
        view.setOffset(way * -place);
        client.pass(1 / 60.);
        display.draw(client.scene());
        SDL_RenderFlush(display.painter().renderer().get());
    }
}
BENCHMARK_CAPTURE(Scrolling, equipment, "UIBagEquipment", "ScrollView_item")
    ->Unit(benchmark::kMillisecond)
    ->MinTime(1);
BENCHMARK_CAPTURE(Scrolling, skills, "UISkill", "ScrollView_7")
    ->Unit(benchmark::kMillisecond)
    ->MinTime(1);
