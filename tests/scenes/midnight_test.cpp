#include "engine/Guard.hpp"
#include "game/App.hpp"
#include "game/IdleWatch.hpp"
#include "game/scenes/Screen.hpp"
#include "rehearsal/screens/Features.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

// What counts by the day or the week is open when that ends, and then all that is on it is tapped.
namespace {

constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
constexpr int monday = 1;
constexpr double longFrame = 0.1; // nobody looks

void letPass(Client& client, double seconds)
{
    for (double passed = 0; passed < seconds; passed += longFrame) {
        client.clock().advance(longFrame);
        client.loop().frame();
    }
}

// Some minutes before the next time that it is Monday at this hour. Returns that moment.
std::int64_t comeCloseTo(Client& client, int hourOfMonday)
{
    constexpr int toOpenEverything = 4 * minute;
    const Date now = client.clock().today();
    const int today = (now.hour * 60 + now.minute) * minute + now.second;
    int left = (monday - now.weekday) * day + hourOfMonday * hour - today - toOpenEverything;
    while (left < 0) left += 7 * day;
    client.clock().advance(left);
    return client.clock().seconds() + toOpenEverything;
}

void collect(const Node& node, std::vector<Vec2>& places)
{
    if (!node.visible()) return;
    const Vec2 middle = node.toScreen({node.size().width / 2, node.size().height / 2});
    const auto* const widget = dynamic_cast<const Widget*>(&node);
    if (widget && widget->touchEnabled() &&
        Rect{0, 0, design.width, design.height}.contains(middle))
        places.push_back(middle);
    for (const auto& child : node.children()) collect(*child, places);
}

// Taps one thing after the other, and closes what opens over it. Returns what was refused without a
// reason that a player could understand.
std::string tapEverything(Client& client)
{
    const Screen* const screen = client.shown<Screen>();
    const auto life = screen->life();
    std::vector<Vec2> places;
    collect(*screen, places);
    for (const Vec2 at : places) {
        client.tap(at);
        letPass(client, 0.5);
        const std::string told = client.toast();
        if (told == "系统异常" || told == "数据异常")
            return fmt::format("{:.0f}, {:.0f}: {}", at.x, at.y, told);
        for (Screen* top = client.shown<Screen>(); top != screen;) {
            if (life.expired() || !top) return {};
            top->exit();
            letPass(client, 0.3);
            if (top == client.shown<Screen>()) return {};
            top = client.shown<Screen>();
        }
    }
    return {};
}

void expectGoodAsNew(std::initializer_list<std::vector<ScreenPath> (*)()> features,
                     int hourOfMonday)
{
    const int before = failures();
    Client client;
    for (const auto& screens : features)
        for (const ScreenPath& path : screens()) {
            const std::int64_t moment = comeCloseTo(client, hourOfMonday);
            path.open(client);
            client.pass(path.settle);
            if (client.scene().name() != "MainScene" || client.clock().seconds() >= moment)
                continue;
            constexpr int late = 15; // seconds until screens ask for the new day
            app.IdleWatch->setEndTouchTime();
            letPass(client, static_cast<double>(moment + late - client.clock().seconds()));
            EXPECT_EQ(tapEverything(client), "") << path.name;
            EXPECT_EQ(failures(), before) << path.name;
        }
}

} // namespace

TEST(OpenScreens, AreAsGoodAsNewAfterMidnight)
{
    expectGoodAsNew(
        {petScreens, towerScreens, arenaScreens, campScreens, campaignScreens, activityScreens}, 0);
}

TEST(OpenScreens, AreAsGoodAsNewAfterMondaysNoon)
{
    expectGoodAsNew({towerScreens, arenaScreens}, 12);
}
