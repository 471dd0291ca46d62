#include "game/App.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "rehearsal/screens/Features.hpp"

// The map as a player sees it who has come some way.
static auto map(int section, int level, Errand errand = {})
{
    return [=](Client& client) {
        SamplePlayer sample = player();
        sample.withLevel(level).withLineUp({1003, 1005}).withEnergy(100).withItem(150001, 20);
        if (section) sample.withStage(section);
        client.enterCity(sample);
        client.open<UIStageSelect>(errand);
        client.pass(1);
    };
}

static void sweep(Client& client)
{
    map(10108, 12, {.target = 10104})(client);
    client.tap("btn_clean");
    client.pass(1);
}

std::vector<ScreenPath> campaignScreens()
{
    return {
        {"UIStageSelect", map(10108, 12)},
        {"StageMapNew", map(0, 1)},
        {"StageMapElite", map(10319, 30, {.page = "elite"})},
        {"StageMapHell", map(10319, 30, {.page = "hell"})},
        {"StageMapHeaven", map(10319, 30, {.page = "heaven"})},
        {"UIStageDetail", map(10108, 12, {.target = 10104})},
        {"UISweepNum", sweep},
        {"UISweepResult",
         [](Client& client) {
             sweep(client);
             client.tap("plus");
             client.tap("btnStartSweep");
             client.pass(1);
         }},
        {"StageDetailSmall", map(10108, 12, {.target = 10102})},
    };
}
