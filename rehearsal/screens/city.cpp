/*
 * Shows the city at several stages of a player's life, at the edges of its map, and with windows
 * opened over it. Each path enters with a sample player first, because the helpers work on the
 * MainScene that is then shown. From there they use up presents, move the hero, press doors or
 * open a page.
 */
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/UIPlayerMessage.hpp"
#include "game/guild/GuildPage.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/scenes/Opening.hpp"
#include "rehearsal/screens/Features.hpp"

// Dereferences what the client shows, so it may be called only while the MainScene is there, after
// enterCity.
static MainScene& city(Client& client)
{
    return *client.shown<MainScene>();
}

// What a new player gets is used long since, and there is room for the activities.
static void openPresents(Client& client)
{
    for (const int gift : {70018, 70002}) {
        PublicApi::fastUse(gift, 1, {}, {}, false);
        // Half a second after each use lets its answer and whatever it shows run before the next
        // one.
        client.pass(0.5);
    }
    // Shown again only after both gifts are used, so that the scene is laid out with what remains.
    city(client).show();
}

// Where the map ends.
static ScreenPath edge(const char* name, engine::Vec2 place)
{
    return {name, [place](Client& client) {
                client.enterCity(player().withLevel(30));
                // The hero is moved after the city exists, as the position belongs to the sprite
                // on its map and not to the sample player.
                city(client).map().getHero()->setPosition(place);
            }};
}

// Where to get an item, or experience.
static ScreenPath navigator(const char* name, int item)
{
    // An item of 0 names no item; that is the plain FastGo path, while the other two pass an item
    // id.
    return {name, [item](Client& client) {
                client.enterCity(player().withLevel(16).withStage(10110));
                client.open<FastGo>({.target = item});
            }};
}

// What is behind the guild's grey button.
static ScreenPath guild(const char* page)
{
    // One string serves both as the name of the path and as the page to open, so the names in the
    // list below must be pages that GuildPage knows.
    return {page, [page](Client& client) {
                client.enterCity(player().withLevel(40));
                openOver(city(client), make<GuildPage>(page));
            }};
}

std::vector<ScreenPath> cityScreens()
{
    return {
        {"MainScene", [](Client& client) { client.enterCity(player()); }},
        {"MainSceneMiddle",
         [](Client& client) {
             client.enterCity(player(4)
                                  .withLevel(27)
                                  .withVip(3)
                                  .withCoins(128400)
                                  .withDiamonds(2350)
                                  .withPet(9004)
                                  .withMail("你好"));
             openPresents(client);
             // The setting is written before the map is told to update the pet, so that the update
             // finds 9004, the same pet the player was given above.
             client.loop().settings.set("followPetID", 9004);
             city(client).map().updateMainPet();
             client.pass(25); // others have come
             city(client).doors().press("main_PVP_icon");
         }},
        {"MainSceneEnd",
         [](Client& client) {
             client.enterCity(
                 player(5).withLevel(50).withVip(11).withCoins(98765432).withDiamonds(1234567));
             // The presents go before the door is pressed; the other way round, their use and the
             // new show would come on top of the opened door.
             openPresents(client);
             city(client).doors().press("main_operation_icon");
         }},
        edge("MainSceneLeft", {60, 230}),
        edge("MainSceneRight", {1950, 815}),
        edge("MainSceneTop", {850, 700}),
        edge("MainSceneBottom", {1400, 110}),
        {"UIPlayerMessage",
         [](Client& client) {
             client.enterCity(player(5).withLevel(27).withWorn(2303, 12).withWorn(5003, 9));
             client.open<UIPlayerMessage>();
         }},
        guild("UIGuild"),
        guild("UIGuildSearch"),
        guild("UIGuildManager"),
        guild("UIGuildDetail"),
        guild("UIGuildBattle"),
        navigator("FastGo", 0),
        navigator("FastGoItem", 50001),
        navigator("FastGoSoul", 100004),
    };
}
