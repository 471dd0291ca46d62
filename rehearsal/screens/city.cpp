#include "game/city/CityDoors.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/MainScene.hpp"
#include "game/role/RoleSprite.hpp"
#include "rehearsal/screens/Features.hpp"

static MainScene& city(Client& client)
{
    return *client.shown<MainScene>();
}

// Where the map ends.
static ScreenPath edge(const char* name, engine::Vec2 place)
{
    return {name, [place](Client& client) {
                client.enterCity(player().withLevel(30));
                city(client).map().getHero()->setPosition(place);
            }};
}

// Where to get an item, or experience.
static ScreenPath navigator(const char* name, int item)
{
    return {name, [item](Client& client) {
                client.enterCity(player().withLevel(16).withStage(10110));
                client.open<FastGo>({.target = item});
            }};
}

std::vector<ScreenPath> cityScreens()
{
    return {
        {"MainScene", [](Client& client) { client.enterCity(player()); }},
        {"MainSceneMiddle",
         [](Client& client) {
             client.enterCity(
                 player(4).withLevel(27).withVip(3).withCoins(128400).withDiamonds(2350).withMail(
                     "你好"));
             city(client).doors().press("main_PVP_icon");
         }},
        {"MainSceneEnd",
         [](Client& client) {
             client.enterCity(
                 player(5).withLevel(50).withVip(11).withCoins(98765432).withDiamonds(1234567));
             city(client).doors().press("main_operation_icon");
         }},
        edge("MainSceneLeft", {60, 230}),
        edge("MainSceneRight", {1950, 815}),
        edge("MainSceneTop", {850, 700}),
        edge("MainSceneBottom", {1400, 110}),
        navigator("FastGo", 0),
        navigator("FastGoItem", 50001),
        navigator("FastGoSoul", 100004),
    };
}
