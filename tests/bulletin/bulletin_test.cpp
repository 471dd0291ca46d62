/*
 * Checks the running line of news: how messages are worded, in what order they wait, how far they
 * scroll and when they may be shown. Messages come from the game itself or from a scripted server,
 * wait in the manager's queue and run one at a time in a box on the current scene. Most tests use
 * a bare scene and look into the queue, while the last plays through city, bag and fight on a
 * whole client.
 */
#include "BroadCast.pb.h"
#include "engine/ScrollView.hpp"
#include "game/bag/UIBag.hpp"
#include "game/bulletin/BulletinManager.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/UIRichText.hpp"
#include "rehearsal/Fight.hpp"
#include "tests/Services.hpp"

#include <gmock/gmock.h>

#include <algorithm>

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The tag under which the box hangs in the scene.
constexpr int marquee = 100002;

pb::BroadCastPB bulletin(int id, int priority, int type = 2)
{
    pb::BroadCastPB one;
    one.set_id(id);
    one.set_priority(priority);
    one.set_type(type);
    return one;
}

class Bulletins : public Services
{
protected:
    Bulletins()
    {
        loop_.scenes.replace(make<Scene>("MainScene"));
        loop_.frame();
    }

    // What waits, the most urgent first.
    std::vector<std::string> texts()
    {
        // Taking a message removes it, which is what ends this loop. A second call therefore tells
        // only what has come since.
        std::vector<std::string> all;
        while (const auto next = app.BulletinManager->getFirstGongGao()) all.push_back(next->str);
        return all;
    }
    bool shown() const
    {
        // No box at all and a hidden box both count as not shown.
        const Node* const box = loop_.scenes.current()->childByTag(marquee);
        return box && box->visible();
    }
};

} // namespace

TEST_F(Bulletins, ReadAsTheirDefinitionsSayWhateverThePlayersAreCalled)
{
    struct Case
    {
        int id;
        const char* name;
        int type, seconds;
        std::vector<const char*> parts;
    };
    // The name with markup loses its opening brackets, bar and slash, so it can't start a colour
    // of its own; the last bracket is followed by the closing tag of the definition. 3900 seconds
    // read as 1 hour and 5 minutes, 7200 as 2 hours without any minutes.
    for (const Case& one : std::vector<Case>{
             {1012, "小满", 2, 0, {"【玩家公告】", "<wheat>小满</>", "<wheat>精英副本</>"}},
             {1012, "<red>a|b</>", 6, 0, {"<wheat>red>ab></>", "<wheat>天堂副本</>"}},
             {1001, "", 0, 1500, {"【系统公告】", "<wheat>25分钟</>"}},
             {1001, "", 0, 3900, {"<wheat>1小时5分钟</>"}},
             {1001, "", 0, 7200, {"<wheat>2小时</>"}}}) {
        pb::ParametersPB parameters;
        parameters.set_nickname(one.name);
        parameters.set_type(one.type);
        parameters.set_remain_time(one.seconds);
        parameters.set_section_name("集市");
        app.BulletinManager->addMessageNoLoad(one.id, parameters);
        const auto all = texts();
        // Stops the test here, because all[0] is read next.
        ASSERT_EQ(all.size(), 1u);
        for (const char* const part : one.parts)
            EXPECT_NE(all[0].find(part), std::string::npos) << all[0];
    }
    app.BulletinManager->addMessageNoLoad(1018, {}); // nobody knows how it reads
    app.BulletinManager->addMessageNoLoad(7, {});
    EXPECT_TRUE(texts().empty());
}

TEST_F(Bulletins, AreShownToTheirEndHoweverLong)
{
    pb::ParametersPB parameters;
    parameters.set_nickname("一个名字长得谁也记不住的冒险者");
    parameters.set_equip_name("从来没有人真正见过的月光与萝卜之杖");
    app.BulletinManager->starSendBulletin();
    app.BulletinManager->addMessage(1015, parameters);
    const auto& panel = loop_.scenes.current()->get<ScrollView>("pan");
    float end = 0;
    // At most 20 seconds, so a text that never ends fails the check below and doesn't hang the
    // test.
    for (int i = 0; i < 200 && shown(); ++i) {
        const auto& text = dynamic_cast<UIRichText&>(*panel.content().children().front());
        EXPECT_LT(text.textHeight(), 50) << "all of it on one line";
        // The right edge of the last line within the panel. After the loop it holds the value from
        // just before the box vanished.
        end = text.x() + text.end().x;
        pass(0.1);
    }
    EXPECT_FALSE(shown());
    EXPECT_LT(end, panel.size().width - 150) << "its last words stay for a while";
}

TEST_F(Bulletins, RunOneAfterTheOtherTheMostUrgentFirst)
{
    // Taken from the definition of 1020, so that priorities on both sides of the comparison stay
    // level if the data changes.
    const int urgency = static_cast<int>(app.GameData->broadCasts.get(1020).priority);
    server_ = [urgency](const std::string&, const std::string&) {
        pb::BroadCastResponse reply;
        reply.mutable_response()->set_result(1);
        reply.set_timestamp(50);
        *reply.add_broadcast_list() = bulletin(1022, urgency + 1);
        *reply.add_broadcast_list() = bulletin(1021, urgency);
        *reply.add_broadcast_list() = bulletin(1021, urgency);
        return Reply{200, reply.SerializeAsString()};
    };
    app.BulletinManager->starSendBulletin();
    // Starting twice must not double the requests, as the count below shows.
    app.BulletinManager->starSendBulletin();
    pass(1);
    EXPECT_EQ(std::ranges::count(asked_, "/player/broadCast.php"), 1);
    EXPECT_TRUE(shown());
    // The first is running already. What happened here is older than any news of the server.
    app.BulletinManager->addMessageNoLoad(1020, {});
    // A smaller number is more urgent. One 1021 is running, so 1020 waits first, being older at
    // the same priority, then the other 1021, and last 1022 with its number one higher, though the
    // server named it first.
    EXPECT_THAT(texts(),
                ElementsAre(HasSubstr("打呼噜"), HasSubstr("雾散了"), HasSubstr("翻了个身")));
    // Reading the texts has emptied the queue, so nothing follows when the running message ends.
    pass(8);
    EXPECT_FALSE(shown());
    // 1 + 8 + 22 makes 31 seconds since the start, just past the next request.
    pass(22);
    EXPECT_TRUE(shown()) << "half a minute later there is news";

    app.BulletinManager->bulletinCloseScene();
    EXPECT_FALSE(shown());
    EXPECT_FALSE(texts().empty()) << "they wait for the next scene";
    const auto asked = asked_.size();
    // Twice the interval between requests, and none is made once the scene is closed.
    pass(60);
    EXPECT_EQ(asked_.size(), asked);
}

TEST(Marquee, TellsOfFeatsOnceThePlayerCanReadIt)
{
    Client client(player().withLevel(29));
    const auto shown = [&client] {
        const Node* const box = client.scene().childByTag(marquee);
        return box && box->visible();
    };
    // Messages of the city's own would otherwise be taken for the one added below.
    client.passUntil([&] { return !shown(); }); // whatever else there was to tell
    auto& bag = client.open<UIBag>();
    pb::ParametersPB parameters;
    parameters.set_nickname("小满");
    app.BulletinManager->addMessage(1011, parameters);
    client.pass(20);
    bag.exit();
    client.pass(1);
    EXPECT_TRUE(shown()) << "it has waited while the bag lay over the city";
    client.passUntil([&] { return !shown(); });

    meetOpponent(client);
    Fight fight(client);
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    // From level 29 to 30 during the fight. The test adds no message itself; the change alone has
    // to bring one.
    me.setMainCardInfo(me.getMainCard().star, 30, 0); // won by fighting
    client.pass(1);
    EXPECT_FALSE(shown());
    fight.scene().leave();
    client.passUntilScene("MainScene");
    // The news kept back during the fight appears once the city is there again.
    client.passUntil(shown);
}
