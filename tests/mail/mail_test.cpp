/*
 * Works through a mailbox as a player would: letters are opened, emptied and deleted, one by one
 * or all at once. The tests address rows by their place in the list and compare the buttons they
 * see with the coins the server has booked. Places shift when a letter is deleted, so a place
 * holds good only until then. The last test also puts its own sender between client and server to
 * lose one answer.
 */
#include "engine/Label.hpp"
#include "engine/ListView.hpp"
#include "game/mail/UIMail.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"
#include "rules/Limits.hpp"
#include "tests/SameRecords.hpp"

using Reward = pb::DefineRewardItem;

namespace {

// A new one is made for each test, so all start with no coins and the same three letters.
struct Mailbox : testing::Test
{
    // The newest mail is on top.
    Widget& bar(int place)
    {
        // Looked up on every call, because the screen may be another by then: the last test goes
        // through the login and opens a second UIMail.
        return client.shown<UIMail>()->get<ListView>("mail_list").item(place);
    }
    int count() { return client.shown<UIMail>()->get<ListView>("mail_list").count(); }
    void tap(int place, const char* what = "label_title")
    {
        auto& list = client.shown<UIMail>()->get<ListView>("mail_list");
        // Scrolls the row into view first, since the tap is meant for a button that may lie
        // outside the visible part of the list.
        list.setOffset(list.offsetToShow(list.item(place)));
        press(bar(place).get(what));
    }
    void press(const Node& button)
    {
        client.tap(button);
        client.pass(0.5);
    }

    // Given from oldest to newest, so the last one ends up at place 0 with 500 coins and two of
    // item 20001, the empty one at place 1 and the one with 70 coins at place 2.
    Client client{
        player()
            .withCoins(0)
            .withMail("第三封", {{.type = Reward::COIN, .id = 0, .num = 70, .name = {}}})
            .withMail("第二封")
            .withMail("第一封", {{.type = Reward::COIN, .id = 0, .num = 500, .name = {}},
                                 {.type = Reward::PROP, .id = 20001, .num = 2, .name = {}}})};
};

} // namespace

TEST_F(Mailbox, ALetterIsReadEmptiedAndThrownAway)
{
    client.open<UIMail>();
    EXPECT_FALSE(bar(0).get("button_receive").visible());
    tap(0);
    EXPECT_TRUE(bar(0).get("reward_open2").shown());
    EXPECT_FALSE(bar(0).get("button_delete").shown()) << "something is in it";
    tap(0, "button_receive");
    EXPECT_EQ(client.player().info().coin(), 500);
    tap(1);
    // The top letter has been emptied by now, so its delete button can only be hidden because the
    // letter was closed again.
    EXPECT_FALSE(bar(0).get("button_delete").shown()) << "one is open at a time";
    EXPECT_FALSE(bar(1).get("reward_open1").shown());
    EXPECT_TRUE(client.get("mail_new").visible());
    tap(2);
    EXPECT_FALSE(client.get("mail_new").visible()) << "that was the last new one";
    tap(0);
    tap(0, "button_delete");
    EXPECT_EQ(count(), 2);
    expectWhatTheServerHolds(client);
}

TEST_F(Mailbox, AllAtOnceSparesWhatIsUnreadOrFull)
{
    client.open<UIMail>();
    press(client.get("button_delete_all"));
    EXPECT_EQ(count(), 2) << "two are full";
    press(client.get("button_receive_all"));
    // 500 from the top letter and 70 from the bottom one.
    EXPECT_EQ(client.player().info().coin(), 570);
    EXPECT_FALSE(client.get("mail_new").visible());
    client.pass(3);
    press(client.get("button_receive_all"));
    EXPECT_EQ(client.toast(), "没有附件可以收取哟!");
    press(client.get("button_delete_all"));
    EXPECT_EQ(count(), 0);
    expectWhatTheServerHolds(client);
}

TEST_F(Mailbox, ALetterKeepsItsGiftsUntilThereIsRoom)
{
    const auto hold = [this](int num) { (*client.player().mutable_items())[20001] = num; };
    // Room for one more, but the top letter brings two. It is then kept as a whole, its 500 coins
    // included, and only the 70 of the other letter arrive.
    hold(limit::stack - 1);
    client.open<UIMail>();
    press(client.get("button_receive_all"));
    EXPECT_EQ(client.player().info().coin(), 70);
    EXPECT_TRUE(client.get("mail_new").visible()) << "it is still new";
    tap(0);
    EXPECT_TRUE(bar(0).get("button_receive").shown());
    tap(0, "button_receive");
    EXPECT_EQ(client.toast(), "道具背包已满。");
    // Makes room in the server's record alone. The letter that was refused can be tried again at
    // once: 1 + 2 items fit, and 70 + 500 coins make 570.
    hold(1);
    tap(0, "button_receive");
    EXPECT_EQ(client.player().info().coin(), 570);
    EXPECT_FALSE(bar(0).get("button_receive").shown());
}

TEST_F(Mailbox, AGiftIsTakenOnceAlsoWhenNobodyHearsOfIt)
{
    client.open<UIMail>();
    tap(0);
    bool lost = false;
    client.device().Native = std::make_unique<engine::LocalSender>(
        [&](const std::string& path, const std::string& request) {
            // The server does its work before the answer is dropped, so the gifts are booked
            // although the client hears of no success.
            server::Answer answer = client.server().handle(path, request);
            // Only the first GetReward is lost: exchange gives the old value of the flag and sets
            // it, and the path is compared first, so that other requests leave the flag alone.
            const bool now = path == api::GetReward.path && !std::exchange(lost, true);
            return engine::LocalSender::Reply{now ? engine::Native::noConnection : answer.status,
                                              std::move(answer.body)};
        });
    tap(0, "button_receive");
    client.passUntilScene("MenuLogin");
    client.loop().scenes.replace(createFirstScene());
    client.returnToCity();
    client.open<UIMail>();
    tap(0);
    EXPECT_FALSE(bar(0).get("button_receive").shown());
    // 500 and not 1000: the request whose answer was lost has counted, and counted once.
    EXPECT_EQ(app.GameSession->getPlayerInfo().coin, 500);
    expectWhatTheServerHolds(client);
}
