/*
 * Leads a client to the arena's screens as a newcomer or as a veteran. lobby() makes a function
 * that enters the city, fills in his arena record, opens the selection and taps the given buttons
 * one after another, so most of the screens differ just in its arguments.
 */
#include "game/arena/UIArenaSelection.hpp"
#include "rehearsal/screens/Features.hpp"

// Whoever has just been let in, and somebody who is at home here.
static auto lobby(bool veteran, std::vector<const char*> taps = {}, double wait = 0)
{
    // Everything is copied, because the function runs after lobby() has returned.
    return [=](Client& client) {
        SamplePlayer sample = player();
        if (veteran)
            sample.withLevel(42)
                .withStar(4)
                .withClothes(30)
                .withHero(1003, 4, 40)
                .withHero(1020, 3, 40)
                .withDiamonds(800)
                .withVip(5)
                .withLineUp({1001, 1002, 1003, 1020}, 9003);
        else
            sample.withLevel(15);
        client.enterCity(sample);
        auto& arena = *client.player().mutable_arena();
        if (veteran) {
            arena.set_rank(14);
            arena.set_score(350);
            arena.set_wins(64);
            arena.set_fights(4);
        }
        // The moment is reckoned from the server's clock: 150 puts it that far ahead, and 0 leaves
        // the record as it is.
        if (wait > 0) arena.set_ready(client.server().now() + static_cast<int>(wait));
        client.open<UIArenaSelection>();
        client.pass(1);
        // The order counts, as a button may belong to what the tap before has opened.
        for (const char* const button : taps) {
            client.tap(button);
            client.pass(1);
        }
    };
}

static void fightInTheArena(Client& client)
{
    lobby(true, {"challengeBtn", "confirmBtn"})(client);
    client.passUntilScene("BattleScene");
}

std::vector<ScreenPath> arenaScreens()
{
    return {
        {"UIArenaSelection", lobby(true)},
        {"ArenaNew", lobby(false)},
        {"ArenaWaits", lobby(true, {}, 150)},
        {"ArenaConfirm", lobby(true, {"challengeBtn"})},
        {"UIArenaBattle", fightInTheArena, 12},
        {"UIArenaReset", lobby(true, {"resetBtn"}, 150)},
        {"UIArenaRanklists", lobby(true, {"rankBtn"})},
        {"ArenaLineUp", lobby(true, {"rankBtn", "lookkupLineup"})},
        {"UIArenaScoreShop", lobby(true, {"awarding"})},
        {"ArenaShopNew", lobby(false, {"awarding"})},
    };
}
