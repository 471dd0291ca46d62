/*
 * Reaches the campaign map and the windows that open from it. Everything starts from map, which
 * does not open anything itself but returns a function that enters the city, opens UIStageSelect
 * with an errand and waits a second. The other paths call such a function first and then tap, hold
 * or swipe, so a change to map moves them all.
 */
#include "game/App.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "rehearsal/screens/Features.hpp"

// The map as a player sees it who has come some way.
static auto map(int section, int level, Errand errand = {})
{
    return [=](Client& client) {
        SamplePlayer sample = player();
        sample.withLevel(level).withLineUp({1003, 1005}).withEnergy(100).withItem(150001, 20);
        // Section 0 means no stage is given at all, as for the new player on StageMapNew.
        if (section) sample.withStage(section);
        client.enterCity(sample);
        client.open<UIStageSelect>(errand);
        client.pass(1);
    };
}

static void sweep(Client& client)
{
    // The first brackets make the function, the second run it at once on this client.
    map(10108, 12, {.target = 10104})(client);
    client.tap("btn_clean");
    client.pass(1);
}

// A finger rests on one of the places.
static auto hold(Errand row, int level, int place)
{
    return [=](Client& client) {
        map(10319, level, row)(client);
        // The page is asked for only after map has run, since the button belongs to the page that
        // the errand turned to.
        const Node& button = client.shown<UIStageSelect>()->getCurrentPage().button(place);
        // The touch begins 30 by 30 into the button's own space, converted to the screen. It is
        // never ended here, so the finger still rests there when the path is over.
        client.loop().touches.began(0, button.toScreen({30, 30}));
        client.pass(0.3);
    };
}

static auto chapter(int stage)
{
    // The target stage decides which part of the guide page is shown; stage and level are high
    // enough to be the same for each chapter.
    return map(10319, 40, {.page = "guide", .target = stage});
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
        {"StageStarRules",
         [](Client& client) {
             map(10108, 12, {.target = 10104})(client);
             client.tap("btnStarRule");
         }},
        {"StageMapSecond", chapter(10301)},
        {"StageMapSwipe",
         [](Client& client) {
             chapter(10301)(client);
             client.loop().touches.began(0, {900, 300});
             // The finger goes left in 29 moves, from 880 down to 320, with 0.02 seconds after
             // each, about 0.58 in all. It is not lifted, so the map stays in the middle of the
             // swipe.
             for (float x = 880; x > 300; x -= 20) {
                 client.loop().touches.moved(0, {x, 300});
                 client.pass(0.02);
             }
         }},
        {"StageMapThird", chapter(10501)},
        {"StageMapHeavenSecond", chapter(60201)},
        {"UIStageLocked", hold({.page = "elite"}, 16, 4)},
        {"UIStageLockedCity", hold({.page = "hell"}, 20, 4)},
        {"UISweepNum", sweep},
        {"UISweepResult",
         [](Client& client) {
             sweep(client);
             client.tap("plus");
             client.tap("btnStartSweep");
             client.pass(1);
         }},
        {"UIMoonPlace",
         [](Client& client) {
             map(10319, 30, {.page = "heaven"})(client);
             client.tap(client.shown<UIStageSelect>()->getCurrentPage().button(5));
             client.pass(1);
         }},
        {"UIHellStage", map(10319, 30, {.target = 1000102})},
        {"UIHellTroupe",
         [](Client& client) {
             map(10319, 30, {.target = 1000101})(client);
             client.tap("btnfight");
             client.pass(1);
         }},
        {"StageDetailSmall", map(10108, 12, {.target = 10102})},
    };
}
