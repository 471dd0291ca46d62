/*
 * Checks how a bulletin's number and parameters become a text, in which order waiting texts run
 * across the screen, and when the server is asked for more. The fixture puts a scene in place for
 * the running box and reads the queue by emptying it. The server's answers come from a function
 * that a test hands to the base fixture.
 */
#include "BroadCast.pb.h"
#include "Services.hpp"
#include "engine/Scene.hpp"
#include "game/bulletin/BulletinManager.hpp"

#include <algorithm>

using namespace engine;

namespace {

// The tag by which the box is found among the direct children of the current scene.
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
        // Every text read is taken out of the queue, so a second call right away finds nothing.
        std::vector<std::string> all;
        while (const auto next = app.BulletinManager->getFirstGongGao()) all.push_back(next->str);
        return all;
    }
    bool shown() const
    {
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
    // Markup signs are dropped from a name before it is coloured: <red>a|b</> loses <, | and / and
    // becomes red>ab>. Seconds turn into minutes and hours: 1500 are 25 minutes, 3900 an hour and
    // 5 minutes, 7200 two hours.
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
        ASSERT_EQ(all.size(), 1u);
        for (const char* const part : one.parts)
            EXPECT_NE(all[0].find(part), std::string::npos) << all[0];
    }
    app.BulletinManager->addMessageNoLoad(1018, {}); // nobody knows how it reads
    app.BulletinManager->addMessageNoLoad(7, {});
    EXPECT_TRUE(texts().empty());
}

TEST_F(Bulletins, RunOneAfterTheOtherTheMostUrgentFirst)
{
    server_ = [](const std::string&, const std::string&) {
        pb::BroadCastResponse reply;
        reply.mutable_response()->set_result(1);
        reply.set_timestamp(50);
        *reply.add_broadcast_list() = bulletin(1022, 9);
        *reply.add_broadcast_list() = bulletin(1021, 5);
        return Reply{200, reply.SerializeAsString()};
    };
    app.BulletinManager->addMessageNoLoad(1020, {}); // of the same urgency, but older
    app.BulletinManager->starSendBulletin();
    // Started twice on purpose: the count below still allows a single request.
    app.BulletinManager->starSendBulletin();
    pass(1);
    EXPECT_EQ(std::ranges::count(asked_, "/player/broadCast.php"), 1);
    EXPECT_TRUE(shown());
    const auto waiting = texts(); // the first is running already
    ASSERT_EQ(waiting.size(), 2u);
    EXPECT_NE(waiting[0].find("雾散了"), std::string::npos) << waiting[0];
    pass(5);
    EXPECT_FALSE(shown());
    // With the 1 and 5 seconds before, 31 have passed, just over the half minute between two
    // requests.
    pass(25);
    EXPECT_TRUE(shown()) << "half a minute later there is news";

    app.BulletinManager->bulletinCloseScene();
    EXPECT_FALSE(shown());
    EXPECT_FALSE(texts().empty()) << "they wait for the next scene";
    const auto asked = asked_.size();
    pass(60);
    EXPECT_EQ(asked_.size(), asked);
}
