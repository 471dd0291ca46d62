#include "Silence.hpp"
#include "engine/Display.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/Client.hpp"

#include <benchmark/benchmark.h>

// The city is what players see most: it has to be there soon, and run at 60 frames a second on
// machines that are ten times slower than ours.

namespace {

constexpr double frameSeconds = 1 / 60.0;

// The player's pet follows him, and seven others with theirs stroll around him. Drawing is measured
// as well, but nearly all of it is work that a graphics card takes over.
void busyCity(benchmark::State& state)
{
    const Silence silence;
    Client client(player().withLevel(30).withPet(9001));
    engine::Display display(engine::Display::Kind::unseen, "bench");
    client.loop().display = &display;
    client.loop().settings.set("followPetID", 9001);
    CityMap& map = client.shown<MainScene>()->map();
    map.updateMainPet();
    map.getHero()->setPosition({1368, 320});
    client.pass(30.5); // by then seven have come, and nobody has left
    if (state.range(0)) display.draw(client.scene()); // the first time loads all pictures
    for (auto _ : state) {
        client.pass(frameSeconds);
        if (state.range(0)) display.draw(client.scene());
    }
    client.loop().display = nullptr;
}
BENCHMARK(busyCity)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

// From the last tap before it to the first frame in which the city can be used. On the game's clock
// it takes as long as these frames do.
void wayIntoTheCity(benchmark::State& state)
{
    const Silence silence;
    int frames = 0;
    for (auto _ : state) {
        state.PauseTiming();
        auto client = std::make_unique<Client>();
        auto display = std::make_unique<engine::Display>(engine::Display::Kind::unseen, "bench");
        client->loop().display = display.get();
        player().withLevel(30).join(client->server());
        AccountUserDefaults::setAccount(SamplePlayer::account, SamplePlayer::password);
        client->loop().scenes.replace(createFirstScene());
        client->passUntilScene("LoginConfirm");
        client->tap("Button_login");
        client->passUntilScene("StartGame");
        client->pass(1);
        state.ResumeTiming();

        client->tap("Button_start_game");
        for (frames = 0; !client->shown<MainScene>(); ++frames) {
            client->pass(frameSeconds);
            display->draw(client->scene());
        }

        state.PauseTiming();
        display.reset();
        client.reset();
        state.ResumeTiming();
    }
    state.counters["frames"] = frames;
}
BENCHMARK(wayIntoTheCity)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace
