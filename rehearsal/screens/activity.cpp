/*
 * Lists the activity screens, each with the player and the time of day that it needs. A path
 * enters the city with a sample player and then opens its screen. newcomers() and veterans() make
 * such paths for the tabs of UIFtue, and differ in whether enterVeteran() has filled in the
 * activities before.
 */
#include "game/account/PlayerRequests.hpp"
#include "game/activity/CDkey.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/activity/UIFtueLB.hpp"
#include "game/activity/UIFtuePool.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// Somebody who has been here for a while and has taken nothing yet.
static void enterVeteran(Client& client)
{
    client.enterCity(player(4).withLevel(37).withVip(4).withCoins(128400));
    // These changes come after he has entered the city, so the client has to ask for its player
    // again below, and gets a moment for the answer.
    for (auto& activity : *client.player().mutable_info()->mutable_activity()) {
        for (auto& step : *activity.mutable_complete())
            if (activity.type() < 5) step = 1;
        for (auto& step : *activity.mutable_times()) step.set_alltimes(2);
        if (activity.type() == 1) activity.set_value(10);
        if (activity.type() == 2) activity.set_value(16);
        // The index comes first: step 0 is set back to 0. The list must have a step for this.
        if (activity.type() == 7) activity.set_value(700), activity.set_complete(0, 0);
        if (activity.type() == 8) activity.set_complete(0, 0);
        if (activity.type() >= 11) activity.set_value(1600);
        // With the line before, type 12 for instance gets the value 1600, and its first entry has
        // times 1 beside alltimes 2.
        if (activity.type() >= 11) activity.mutable_times(0)->set_times(1);
    }
    PublicApi::Send_Player_Info_Player();
    client.pass(0.3);
}

static ScreenPath newcomers(const char* name, const char* tab)
{
    // The pointer is kept and not the text, so name and tab have to outlive the list, as literals
    // do.
    return {name, [tab](Client& client) {
                client.enterCity(player());
                client.open<UIFtue>({.page = tab});
            }};
}
static ScreenPath veterans(const char* name, const char* tab)
{
    return {name, [tab](Client& client) {
                enterVeteran(client);
                client.open<UIFtue>({.page = tab});
            }};
}

// The pool is open at nine in the morning and in the evening.
static void waitForPool(Client& client)
{
    while (client.clock().today().hour != 21) client.clock().advance(15 * 60);
}

std::vector<ScreenPath> activityScreens()
{
    return {
        newcomers("UIFtue", "dl"),
        newcomers("UIFtueTj", "tj"),
        newcomers("UIFtueSc", "sc"),
        newcomers("UIFtueYy", "yy"),
        newcomers("UIFtueLjcz", "ljcz"),
        veterans("UIFtueDlFull", "dl"),
        veterans("UIFtueTjFull", "tj"),
        veterans("UIFtueLjczFull", "ljcz"),
        veterans("UIFtueLjxhFull", "ljxh"),
        veterans("UIFtueDbczFull", "dbcz"),
        {"UIFtuePool",
         [](Client& client) {
             client.enterCity(player().withLevel(10));
             client.open<UIFtuePool>();
         }},
        {"UIFtuePoolOpen",
         [](Client& client) {
             // The clock moves on by quarters of an hour until the hour is 21, so 20:50 becomes
             // 21:05. This comes before the login, so that he enters when the pool is already
             // open.
             waitForPool(client);
             client.enterCity(player().withLevel(10).withVip(5));
             client.open<UIFtuePool>();
         }},
        {"UIFtueLB",
         [](Client& client) {
             client.enterCity(player().withItem(70002));
             // The target is the item that he was given in the line above.
             client.open<UIFtueLB>({.page = {}, .target = 70002});
         }},
        {"UIFtueLBPool",
         [](Client& client) {
             waitForPool(client);
             client.enterCity(player().withLevel(10).withVip(5));
             client.open<UIFtuePool>();
             client.tap("Button_SVIP");
         }},
        {"CDkey",
         [](Client& client) {
             client.enterCity(player());
             client.open<CDkey>();
         }},
    };
}
