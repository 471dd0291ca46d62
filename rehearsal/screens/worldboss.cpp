/*
 * Brings a client to the world boss and its ranking. Each path enters the city with the same
 * player first; all but the plain one then wait for the boss. The rankings differ in what the
 * player has done: nothing for the empty one, an exploit written into his data for the other.
 */
#include "game/worldboss/WorldBoss.hpp"

#include "engine/Widget.hpp"
#include "game/worldboss/WBRank.hpp"
#include "rehearsal/Fight.hpp"
#include "rehearsal/screens/Features.hpp"

static void openRanking(Client& client)
{
    client.tap(client.open<WorldBoss>().get("btn_rank"));
    // Returns only when the ranking is up, so a path that ends here ends on it.
    client.awaitScreen<WBRank>();
}

std::vector<ScreenPath> worldBossScreens()
{
    const auto enter = [](Client& client) {
        client.enterCity(player().withLevel(40).withLineUp({1003, 1005}));
    };
    return {
        {"WorldBoss",
         [enter](Client& client) {
             enter(client);
             client.open<WorldBoss>();
         }},
        {"WorldBossAtHome",
         [enter](Client& client) {
             enter(client);
             waitForWorldBoss(client);
             client.open<WorldBoss>();
         }},
        {"WBRankNobody",
         [enter](Client& client) {
             enter(client);
             waitForWorldBoss(client);
             openRanking(client);
         }},
        {"WBRank",
         [enter](Client& client) {
             enter(client);
             waitForWorldBoss(client);
             // Rounds down to the full minute: 1000 becomes 960, as 1000 % 60 is 40. This comes
             // before the clock is advanced, so the event lies half an hour back when the ranking
             // opens.
             client.player().mutable_boss()->set_event(client.server().now() -
                                                       client.server().now() % 60);
             client.player().mutable_boss()->set_exploit(120);
             constexpr int halfAnHour = 30 * 60;
             client.clock().advance(halfAnHour);
             client.pass(1);
             client.passUntilScene("MainScene");
             openRanking(client);
         }},
    };
}
