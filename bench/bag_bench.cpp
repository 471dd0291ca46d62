#include "bench/Silence.hpp"
#include "engine/Display.hpp"
#include "engine/ScrollView.hpp"
#include "rehearsal/Screens.hpp"

#include <benchmark/benchmark.h>

#include <algorithm>

using namespace engine;

// One frame of a full bag that a finger keeps moving. At 60 frames a second there are 16 ms for it.
static void ScrollingBag(benchmark::State& state)
{
    constexpr float speed = 20; // pixels a frame
    const Silence silence;
    Client client;
    Display display(Display::Kind::unseen, "bench");
    client.loop().display = &display;
    std::ranges::find(screenPaths(), "UIBagEquipment", &ScreenPath::name)->open(client);
    client.pass(5); // until every cell is there
    auto& view = client.get<ScrollView>("ScrollView_item");
    const float end = view.innerSize().width - view.size().width;
    float place = 0;
    for ([[maybe_unused]] auto _ : state) {
        place = place + speed < end ? place + speed : 0;
        view.setOffset({-place, 0});
        client.pass(1 / 60.);
        display.draw(client.scene());
        SDL_RenderFlush(display.painter().renderer().get());
    }
}
BENCHMARK(ScrollingBag)->Unit(benchmark::kMillisecond)->MinTime(1);
