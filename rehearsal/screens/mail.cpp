/*
 * Fills a letter box and shows it closed, opened, with a reward taken, and empty. The paths build
 * on openFull and tapMail, and openFull has to come first because tapMail looks for the list on
 * the current screen.
 */
#include "engine/ListView.hpp"
#include "game/mail/UIMail.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

using Reward = pb::DefineRewardItem;

static void openFull(Client& client)
{
    // Rewards are made once and reused in several mails. The third mail lists the same three twice
    // to get a row of six, while two mails carry none.
    const define::Reward coins{.type = Reward::COIN, .id = 0, .num = 3000, .name = {}};
    const define::Reward soul{.type = Reward::PROP, .id = 100004, .num = 15, .name = {}};
    const define::Reward sword{.type = Reward::EQPT, .id = 2303, .num = 1, .name = {}};
    client.enterCity(
        player()
            .withMail("月亮的包裹", {{.type = Reward::CASH, .id = 0, .num = 2000, .name = {}}})
            .withMail("厨房的告示")
            .withMail("竞技场周一见", {coins, soul, sword, coins, soul, sword})
            .withMail("欢迎来到云端", {coins, soul})
            .withMail("有人托我问你好"));
    client.open<UIMail>();
}

static void tapMail(Client& client, int place)
{
    // Places count from 0 in the order of the list. The list is looked up anew on each tap, so no
    // reference to an item is kept while the list changes.
    client.tap(client.get<ListView>("mail_list").item(place).get("label_title"));
    client.pass(0.5);
}

std::vector<ScreenPath> mailScreens()
{
    return {
        {"UIMail", openFull},
        {"UIMailOpen",
         [](Client& client) {
             openFull(client);
             tapMail(client, 0);
             tapMail(client, 2);
         }},
        {"UIMailTaken",
         [](Client& client) {
             openFull(client);
             tapMail(client, 1);
             // The receive button is sought inside the item just opened, so the place must be the
             // same in both lines. The four seconds let the taking play out.
             client.tap(client.get<ListView>("mail_list").item(1).get("button_receive"));
             client.pass(4);
         }},
        {"UIMailEmpty",
         [](Client& client) {
             client.enterCity(player());
             client.open<UIMail>();
         }},
    };
}
