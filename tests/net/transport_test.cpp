/*
 * Drives the client's request layer against a scripted server. Each test of the fixture puts a
 * function in server_, which receives the path and body of a request and returns a Reply with a
 * status, a body or a delay. ask() sends a request and notes the result in results_, and pass()
 * lets time go by. What the client made of the answer then shows in the name of the current scene,
 * the tagged nodes on it, the toast, results_ and asked_, the paths requested so far. The last
 * test calls logText() without any of this.
 */
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/net/MessageText.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoadingStatus.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rehearsal/RecordingMox.hpp"
#include "rules/Api.hpp"
#include "tests/Services.hpp"

#include <gmock/gmock.h>

using namespace engine;
using namespace testing;

namespace {

constexpr int overlayTag = 1006;

// The client on a scene of its own, before a server that answers as the test says.
class Transport : public Services
{
protected:
    // The scene starts empty and is called "City", so a later name of "MenuLogin" proves that the
    // client has left, and a child on it was put there by the test or by what it set off.
    Transport()
    {
        loop_.scenes.replace(make<Scene>("City"));
        pass(0.1);
    }

    // Message must be the response type of the request, or at least parse as it. The partial
    // serialization matters for types with further required fields, which stay unset here. The
    // result is not set either, so a reader of the reply sees 0.
    template <class Message>
    static Reply refusal(int error)
    {
        Message reply;
        reply.mutable_response()->set_error(error);
        return {.body = reply.SerializePartialAsString()};
    }
    // Only the common part is filled in, so this answers requests whose response type needs
    // nothing more. A type with further required fields would take it for an incomplete message.
    static Reply success()
    {
        pb::CommonResponse reply;
        reply.mutable_response()->set_result(1);
        return {.body = reply.SerializeAsString()};
    }

    // Sends a request and notes the result of each answer.
    template <class Entry>
    void ask(const Entry& entry)
    {
        // A refusal without a result is noted as 0 and a success as 1. An empty results_ therefore
        // means that no callback ran at all, which several tests rely on.
        app.Proto->send(entry, app.Proto->buildRequest(entry),
                        {forever, [this](const typename Entry::Response& reply) {
                             results_.push_back(reply.response().result());
                         }});
    }

    const std::string& scene() const { return loop_.scenes.current()->name(); }
    Node* onScene(int tag) const { return loop_.scenes.current()->childByTag(tag); }
    // Gives an empty text when no toast is on the scene. The text is expected in the first child
    // of the box; if that is not a Label, the cast to a reference throws and the test fails.
    std::string toast() const
    {
        const Node* const box = onScene(100005);
        return box ? dynamic_cast<Label&>(*box->children().front()).text() : "";
    }

    std::vector<int> results_;
};

} // namespace

// The log-in is refused, yet its reply carries a ticket and a user id. The second request shows
// that the ticket was kept, because it now travels in the header.
TEST_F(Transport, KeepsTheCredentialsThatAnyReplyBrings)
{
    pb::ApiRequest header;
    // header is overwritten by each request, so the checks after a pass() see the one sent last.
    server_ = [&](const std::string&, const std::string& request) {
        pb::NetworkLoginRequest asked;
        asked.ParseFromString(request);
        header = asked.api();
        pb::NetworkLoginResponse reply;
        reply.mutable_response()->set_error(2023);
        reply.set_ticket("ticket");
        // Larger than 4,294,967,295, so an id squeezed into 32 bits on its way would not compare
        // equal.
        reply.set_user_id(7'000'000'000);
        return Reply{.body = reply.SerializeAsString()};
    };
    ask(api::SnsLogin);
    pass(0.1);
    // Only fields that are set are printed, so this also proves that the first request carries no
    // ticket.
    EXPECT_THAT(header.ShortDebugString(), StrEq(R"(v: "0.00.01" s: 1 snid: 1)"));
    EXPECT_EQ(toast(), "密码错误！");
    EXPECT_THAT(results_, ElementsAre(0));
    ask(api::SnsLogin);
    pass(0.1);
    EXPECT_EQ(header.ticket(), "ticket");
    EXPECT_EQ(app.GameSession->_user_id, 7'000'000'000);
}

// The purchase is answered after 2 seconds and the list after 1. At 1.5 seconds one answer is
// still due, at 2.5 none is.
TEST_F(Transport, CoversTheScreenUntilTheLastAnswerIsThere)
{
    server_ = [](const std::string& path, const std::string&) {
        Reply reply = success();
        reply.delay = path == api::ShopPurchase.path ? 2 : 1;
        return reply;
    };
    ask(api::ShopPurchase);
    ask(api::CardStarList);
    Node* const overlay = onScene(overlayTag);
    ASSERT_TRUE(overlay);
    // Two requests are open, but they share one cover.
    EXPECT_EQ(loop_.scenes.current()->children().size(), 1u);
    pass(1.5);
    // Comparing the pointers shows that the same node stayed, not that one was taken away and
    // another put up.
    EXPECT_EQ(onScene(overlayTag), overlay);
    pass(1);
    EXPECT_EQ(onScene(overlayTag), nullptr);
    EXPECT_THAT(results_, ElementsAre(1, 1));
}

TEST_F(Transport, LiesOverWhateverIsOpen)
{
    server_ = [](const std::string&, const std::string&) {
        Reply reply = success();
        reply.delay = 1;
        return reply;
    };
    // Stands in for an open shop: it fills the design and buys on a tap, so a touch that gets past
    // the cover would show up as a second purchase in asked_.
    auto& shop = loop_.scenes.current()->add(make<Widget>(), GameScene::screenOrder);
    shop.setSize(design);
    shop.setAnchor({});
    shop.setTouchEnabled(true);
    shop.onTap([this] { ask(api::ShopPurchase); });
    // The first tap ends at 0.1 seconds and sends the purchase, whose answer is due at about 1.1.
    // The second ends at 0.3, while the cover is still up.
    for (int tap = 0; tap < 2; ++tap) {
        loop_.touches.began(0, {600, 300});
        pass(0.1);
        loop_.touches.ended(0, {600, 300});
        pass(0.1);
    }
    EXPECT_THAT(asked_, ElementsAre(api::ShopPurchase.path)) << "a second tap buys nothing";

    // The purchase keeps its cover until about 1.1 seconds, and the check comes at about 0.6. So
    // the cover and the message about the lost connection are on the scene together, and the
    // message has to be the last child to lie on top.
    server_ = [](const std::string&, const std::string&) {
        return Reply{.status = Native::noConnection};
    };
    ask(api::ShopItemList);
    pass(0.2);
    ASSERT_TRUE(onScene(overlayTag));
    EXPECT_EQ(loop_.scenes.current()->children().back().get(),
              onScene(networkconnections::noConnectionTag));
}

// Another player's record, or an error that throws the player out again.
TEST_F(Transport, DropsWhatWasAskedBeforeTheLogIn)
{
    server_ = [](const std::string& path, const std::string&) {
        if (path == api::SnsLogin.path) return success();
        Reply reply = refusal<pb::CommonResponse>(1014);
        if (path == api::PlayerGuide.path) reply.status = Native::noConnection;
        if (path == api::LoginRole.path) {
            pb::PlayerLoginResponse role;
            role.mutable_response()->set_result(1);
            role.mutable_playerinfo()->set_player_id(7);
            reply.body = role.SerializePartialAsString();
        }
        reply.delay = 3;
        return reply;
    };
    ask(api::LoginRole);
    ask(api::QuestList);
    ask(api::PlayerGuide);
    pass(0.5);
    ask(api::SnsLogin);
    pass(0.5);
    EXPECT_EQ(onScene(overlayTag), nullptr) << "nobody waits for the others";
    // Long enough for the late answers to arrive and for a repeat to be sent, had the client
    // planned one.
    pass(30);
    EXPECT_THAT(results_, ElementsAre(1));
    EXPECT_EQ(app.GameSession->getPlayerID(), 0);
    EXPECT_EQ(scene(), "City");
    EXPECT_THAT(loop_.scenes.current()->children(), IsEmpty());
    // The three early requests and the log-in; the lost one was not sent again.
    EXPECT_EQ(asked_.size(), 4u);
}

// The purchase may have arrived: sent again, it would be paid twice.
TEST_F(Transport, NeverRepeatsWhatCosts)
{
    server_ = [](const std::string&, const std::string&) {
        return Reply{.status = Native::noConnection};
    };
    ask(api::ShopPurchase);
    pass(0.2);
    EXPECT_TRUE(onScene(networkconnections::noConnectionTag));
    pass(10);
    server_ = [](const std::string&, const std::string&) { return success(); };
    EXPECT_EQ(scene(), "City");
    pass(10);
    EXPECT_THAT(asked_,
                ElementsAre(api::ShopPurchase.path, api::BroadCast.path, api::BroadCast.path));
    EXPECT_EQ(scene(), "MenuLogin");
    EXPECT_TRUE(loop_.scenes.current()->find("ConnectedAgain")) << "the player hears why";
    EXPECT_EQ(onScene(networkconnections::noConnectionTag), nullptr);
    pass(30);
    // Another 30 seconds add nothing, so the probing ends with the answer.
    EXPECT_EQ(asked_.size(), 3u);
    EXPECT_THAT(results_, IsEmpty());
}

// Or the player would have fought for nothing.
TEST_F(Transport, SendsTheReportOfAFightAgainWhateverElseWasLost)
{
    server_ = [](const std::string&, const std::string&) {
        return Reply{.status = Native::noConnection};
    };
    ask(api::PlayerGuide);
    pass(3);
    ask(api::EndFight);
    pass(3);
    ask(api::QuestList);
    pass(3);
    server_ = [](const std::string&, const std::string&) { return success(); };
    // Forgets what was asked during the outage, so that the check below sees only what goes out
    // once the server answers.
    asked_.clear();
    pass(15);
    EXPECT_THAT(asked_, ElementsAre(api::EndFight.path));
    EXPECT_EQ(scene(), "MenuLogin");
}

// A server that answers something else sends the player to the log-in, and there it would be too
// late.
TEST_F(Transport, StaysUntilTheReportOfAFightIsAnswered)
{
    const auto lost = [](double after) {
        return Reply{.status = Native::noConnection, .body = {}, .delay = after};
    };
    // The first report is lost either at once or after 12 seconds, which is later than the check
    // at 9 seconds. In both cases the client has to wait for the second report.
    for (const double reportIsLostAfter : {0, 12}) {
        SCOPED_TRACE(reportIsLostAfter);
        int reports = 0;
        server_ = [&](const std::string& path, const std::string&) {
            if (path == api::PlayerGuide.path) return lost(0);
            Reply reply = success();
            // This success arrives while the report is still unanswered. It proves that the server
            // is back, but must not send the player to the log-in yet.
            if (path == api::QuestList.path) reply.delay = 3;
            // The path is tested first, so reports counts only reports. The first is lost and the
            // second gets the success prepared above.
            if (path == api::EndFight.path && ++reports == 1) return lost(reportIsLostAfter);
            return reply;
        };
        ask(api::PlayerGuide);
        ask(api::QuestList);
        ask(api::EndFight);
        pass(9);
        EXPECT_EQ(scene(), "City");
        pass(20);
        EXPECT_EQ(reports, 2);
        EXPECT_EQ(scene(), "MenuLogin");
        // The client lives on through both rounds, so the next one needs its starting scene back.
        loop_.scenes.replace(make<Scene>("City"));
        pass(0.1);
    }
}

// Unlike a quest list, which leads to the log-in within half a second of error 1009, a report
// keeps the player in the city with the notice on show until the server takes it.
TEST_F(Transport, KeepsTheReportOfAFightUntilTheServerIsBack)
{
    for (const bool fallsFirst : {false, true}) {
        SCOPED_TRACE(fallsFirst);
        bool falls = fallsFirst;
        bool closed = true;
        server_ = [&](const std::string& path, const std::string&) {
            // True at most once a round: when fallsFirst is set, the first request finds no
            // connection and the later ones find a server in maintenance.
            if (std::exchange(falls, false)) return Reply{.status = Native::noConnection};
            if (path != api::Notice.path)
                return closed ? refusal<pb::CommonResponse>(1009) : success();
            pb::GetNoticeResponse notice;
            notice.mutable_response()->set_result(1);
            notice.set_text1("<white>十分钟后回来</>");
            return Reply{.body = notice.SerializeAsString()};
        };
        ask(api::EndFight);
        pass(35);
        EXPECT_EQ(scene(), "City");
        EXPECT_TRUE(onScene(networkconnections::serverNoticeTag)) << "the player knows why";
        // server_ holds this by reference, so the answers change without a new function.
        closed = false;
        asked_.clear();
        pass(15);
        EXPECT_THAT(asked_, ElementsAre(api::EndFight.path));
        EXPECT_EQ(scene(), "MenuLogin");
        loop_.scenes.replace(make<Scene>("City"));
        pass(0.1);
    }
}

TEST_F(Transport, ReadsOutTheNoticeOfAServerInMaintenance)
{
    server_ = [](const std::string& path, const std::string&) {
        if (path != api::Notice.path) return refusal<pb::CommonResponse>(1009);
        pb::GetNoticeResponse notice;
        notice.mutable_response()->set_result(1);
        notice.set_text1("<white>十分钟后回来</>");
        return Reply{.body = notice.SerializeAsString()};
    };
    ask(api::QuestList);
    pass(0.5);
    EXPECT_EQ(scene(), "MenuLogin");
    EXPECT_TRUE(onScene(networkconnections::serverNoticeTag));
    // The notice takes the place of the usual error message, and the caller hears nothing.
    EXPECT_EQ(toast(), "");
    EXPECT_THAT(results_, IsEmpty());
}

TEST_F(Transport, LeavesThePlayerInPeaceWhileAServerInMaintenanceIsSlow)
{
    Reply notice;
    // Every answer takes 12 seconds: the refusals come at 12, the notice asked for then at 24, and
    // the check follows at 25. notice is held by reference, so each round can put in its own
    // useless one.
    server_ = [&](const std::string& path, const std::string&) {
        Reply reply = path == api::Notice.path ? notice : refusal<pb::CommonResponse>(1009);
        reply.delay = 12; // longer than it takes to ask again
        return reply;
    };
    for (const Reply& none : {refusal<pb::GetNoticeResponse>(1001), Reply{.body = "<html>"}}) {
        notice = none;
        ask(api::QuestList);
        // Two refusals arrive together, yet they may lead to only one request for the notice.
        ask(api::BroadCast);
        pass(25);
        ASSERT_EQ(scene(), "MenuLogin");
        ASSERT_TRUE(onScene(networkconnections::serverNoticeTag));
        loop_.touches.began(0, {667, 375});
        pass(0.1);
        loop_.touches.ended(0, {667, 375});
        pass(0.1);
        EXPECT_EQ(onScene(networkconnections::serverNoticeTag), nullptr);
        // The pointer tells this scene from a new one of the same name, in which typed text would
        // be lost.
        const Scene* const login = loop_.scenes.current();
        pass(60);
        EXPECT_EQ(loop_.scenes.current(), login) << "with what was typed";
        EXPECT_EQ(std::ranges::count(asked_, api::Notice.path), 1);
        asked_.clear();
    }
}

// The message is up for a while before the scene changes, so the player can read it: still the
// city at 1.5 seconds, the log-in by 2.5.
TEST_F(Transport, LeavesForTheLogInWhenAnotherDeviceHasTakenOver)
{
    server_ = [](const std::string&, const std::string&) {
        return refusal<pb::CommonResponse>(1014);
    };
    ask(api::QuestList);
    pass(1.5);
    EXPECT_EQ(toast(), "您的账号在其他设备登录");
    EXPECT_EQ(scene(), "City");
    pass(1);
    EXPECT_EQ(scene(), "MenuLogin");
    EXPECT_THAT(results_, IsEmpty());
}

// The records that come with the log-in know.
TEST_F(Transport, LeavesForTheLogInWhenNobodyCanReadWhatSomethingHasCost)
{
    server_ = [](const std::string&, const std::string&) { return Reply{.body = "<html>"}; };
    ask(api::ShopPurchase);
    pass(3);
    EXPECT_EQ(scene(), "MenuLogin");
    EXPECT_THAT(results_, IsEmpty());
}

TEST_F(Transport, GoesOnAfterRepliesThatAreNone)
{
    const std::string broken[] = {
        "<html>", std::string("\x0a\xff\xff\xff\xff\x0f", 6), // a result of four gigabytes
        std::string("\x0a\x02\x08", 3),                       // cut short
        std::string("\x0a\x02\x08\x01", 4),                   // a success without what it must have
    };
    for (const std::string& body : broken) {
        server_ = [&](const std::string&, const std::string&) { return Reply{.body = body}; };
        ask(api::HeavenGateIsHaveCamp);
        pass(0.1);
        EXPECT_EQ(toast(), "服务器连接错误");
    }
    // The callback runs for each broken reply with a result of 0. That includes the last body,
    // whose success does not count because the message is incomplete.
    EXPECT_THAT(results_, ElementsAre(0, 0, 0, 0));

    server_ = [](const std::string&, const std::string&) {
        return refusal<pb::HeavenGateIsHaveCampResponse>(4525);
    };
    ask(api::HeavenGateIsHaveCamp);
    pass(0.1);
    EXPECT_EQ(toast(), "活动未开启");
}

TEST_F(Transport, UpdatesWithoutTroublingThePlayer)
{
    // The update has to work without a session, so nothing in its path may need one.
    app.GameSession.reset();
    Proto proto(Proto::Mode::update, "http://server");
    int tries = 0;
    server_ = [&](const std::string&, const std::string&) {
        // Tries 1 and 2 fail and the third brings the answer, all within one update().
        if (++tries < 3) return Reply{.status = 503};
        pb::HotUpdateResponse reply;
        reply.mutable_response()->set_result(1);
        reply.set_resources_version(5);
        return Reply{.body = reply.SerializeAsString()};
    };
    const auto update = [&] {
        auto request = proto.buildRequest(api::HotUpdate);
        request.set_resources_version(4);
        proto.send(api::HotUpdate, request, {forever, [this](const pb::HotUpdateResponse& reply) {
                                                 results_.push_back(reply.response().result());
                                             }});
        pass(60);
    };
    update();
    EXPECT_EQ(tries, 3);
    EXPECT_THAT(results_, ElementsAre(1));
    server_ = [](const std::string&, const std::string&) { return Reply{.status = 503}; };
    update();
    // After the last failed try the callback still runs, with a reply whose result is 0. A caller
    // that waits for it is not left hanging.
    EXPECT_THAT(results_, ElementsAre(1, 0)); // gives up, and the game starts
    EXPECT_EQ(scene(), "City");
    EXPECT_THAT(loop_.scenes.current()->children(), IsEmpty());
}

// Each value starts with "secret", so one search covers all six fields, while the field name
// "password" must remain readable.
TEST(MessageText, HidesWhateverOpensAnAccount)
{
    pb::NetworkLoginRequest request;
    request.mutable_api()->set_ticket("secret1");
    request.mutable_api()->set_access_token("secret2");
    request.set_password("secret3");
    request.set_sessionid("secret4");
    request.set_extparam3("secret5");
    request.set_uin("secret6");
    EXPECT_THAT(logText(request), AllOf(HasSubstr("password"), Not(HasSubstr("secret"))));

    pb::PlayerListResponse large;
    // Four characters of three bytes each make 12,000 bytes of names alone, so the text has to be
    // cut. The lower bound makes sure that it is not cut far too short.
    for (int i = 0; i < 1000; ++i) large.add_lists()->set_nickname("云游法师");
    EXPECT_THAT(logText(large).size(), AllOf(Gt(1000u), Le(1024u)));
}
