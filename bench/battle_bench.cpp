#include "Silence.hpp"
#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/role/MonsterSprite.hpp"
#include "game/role/SlaveSprite.hpp"
#include "rehearsal/Fight.hpp"

#include <benchmark/benchmark.h>

// How much a fight costs. Simulated ones should run a hundred times as fast as they are watched:
// 166 microseconds a frame, with 200 figures.

namespace {

constexpr double frameSeconds = 1 / 60.0;

// Two crowds that meet, and are too strong to end it.
class Melee : public Stage
{
public:
    explicit Melee(int figures) : Stage(10101), figures_(figures) {}

    void enter(BattleScene& scene) override
    {
        Stage::enter(scene);
        for (int i = 0; i < figures_; ++i) {
            CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(i % 4 ? 13011 : 13021));
            card.define.base_hp = 1e9;
            std::shared_ptr<RoleSprite> figure;
            if (i % 2)
                figure = engine::make<MonsterSprite>(scene, RoleData(card));
            else
                figure = engine::make<SlaveSprite>(scene, RoleData(card));
            const auto row = static_cast<float>(i / 2 % 15);
            const auto column = static_cast<float>(i / 30);
            figure->setPosition((i % 2 ? 2600.f : 1800.f) + column * 60, 300 + row * 48);
            scene.join(figure);
        }
    }

    // It goes on whoever falls, or nothing would be measured.
    std::optional<Outcome> judge() const override { return {}; }

private:
    int figures_;
};

void simulated(benchmark::State& state)
{
    const Silence silence;
    Client client(player().withLevel(30));
    Fight fight(client, std::make_unique<Melee>(static_cast<int>(state.range(0))));
    fight.pass(10); // until they have met
    for (auto _ : state) fight.pass(frameSeconds);
}
// Ten seconds: later on, monsters reach the headquarters and are gone.
BENCHMARK(simulated)->Arg(10)->Arg(60)->Arg(200)->Iterations(600)->Unit(benchmark::kMicrosecond);

} // namespace
