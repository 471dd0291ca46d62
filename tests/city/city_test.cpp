/*
 * Plays the city scene through a client: walking, entering buildings, the buttons and figures in
 * the header, and the way to whoever has the quest. The City fixture starts a client for a sample
 * player with enter; after that a test taps nodes by name or points of the map, lets time pass and
 * reads what the hero, the map and the screens have become. Some tests also reach behind the
 * screens, into the session, the server, the settings or the table of ways, to bring about a state
 * that taps alone would not.
 */
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/Ways.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/activity/CDkey.hpp"
#include "game/bag/UIBag.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/CityDoors.hpp"
#include "game/city/CityMap.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/FastGo.hpp"
#include "game/city/MainScene.hpp"
#include "game/city/NPC.hpp"
#include "game/city/UIPlayerMessage.hpp"
#include "game/guide/UIGuide.hpp"
#include "game/heroes/UISlaveStar.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/quest/UIQuest.hpp"
#include "game/role/PetSprite.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/scenes/Opening.hpp"
#include "game/scenes/SceneManager.hpp"
#include "game/shop/UIShopFastBuy.hpp"
#include "rehearsal/Client.hpp"
#include "server/mail.hpp"

#include <gmock/gmock.h>

#include <optional>

using namespace testing;

namespace {

// The toast of a door that the player's level opens but that has nothing behind it yet;
// EveryDoorOpensAtItsLevel counts it as opened.
constexpr const char* soon = "即将开放，敬请期待....";

// The helpers dereference the client, so enter has to come first in a test.
class City : public Test
{
protected:
    // A second call destroys the former client before it builds the new one, so references to the
    // old one's nodes must not be used afterwards.
    void enter(const SamplePlayer& who)
    {
        client.emplace(who);
        client->pass(0.5);
    }
    // shown gives null while another screen covers the city, so this, and hero() with it, may be
    // called only while the city is on show. Both look the object up afresh, which matters once
    // the scene has been replaced.
    MainScene& city() { return *client->shown<MainScene>(); }
    RoleSprite& hero() { return *city().map().getHero(); }
    // Brings the player there, and what lies there into view.
    void standAt(Vec2 place)
    {
        hero().setPosition(place);
        client->pass(0.1);
    }

    std::optional<Client> client;
};

float distance(Vec2 one, Vec2 other)
{
    return length(one - other);
}

} // namespace

TEST_F(City, TheHeroWalksWhereThePlayerTaps)
{
    enter(player());
    const Vec2 road{800, 540};
    // Taps are given in screen coordinates and places in map coordinates; toScreen has to be asked
    // at the time of the tap, because the view moves with the hero.
    client->tap(city().map().toScreen(road));
    // He may set off at once or a moment later: the 0.1 seconds pass only if he isn't moving yet.
    EXPECT_TRUE(hero().isMoving() || (client->pass(0.1), hero().isMoving()));
    client->pass(10);
    EXPECT_LT(distance(hero().position(), road), 2);

    // Into the castle he can't go, but as near as there is room.
    client->tap(city().map().toScreen({1020, 800}));
    client->pass(10);
    // He has to stop on ground he can walk on and still have come closer: from the road at (800,
    // 540) it is about 341 to the tapped point, so standing still would miss the 220.
    EXPECT_TRUE(city().map().getTileMap().isValidPosition(hero().position()));
    EXPECT_LT(distance(hero().position(), {1020, 800}), 220);
}

TEST_F(City, TheViewStaysOnTheMap)
{
    enter(player());
    // Places close to the edges: 2180 is 37 short of the right one at 2217, so a view centred on
    // the hero would stick out if it weren't held back.
    for (const Vec2 place : {Vec2{30, 130}, Vec2{2180, 130}, Vec2{1950, 815}}) {
        standAt(place);
        // The map is shifted against the view, so a map at x = -300 has the view's corner at 300.
        const Vec2 corner = city().map().position() * -1;
        EXPECT_GE(corner.x, 0);
        EXPECT_GE(corner.y, 0);
        EXPECT_LE(corner.x + design.width, 2217);
        EXPECT_LE(corner.y + design.height, 1245);
    }
}

TEST_F(City, ABuildingIsWalkedToAndEntered)
{
    // A screen type of the test's own, so that awaitScreen finds exactly what the replaced way
    // opens.
    struct Inside : Screen
    {
        Inside() : Screen("dataBar.ExportJson") {}
    };
    // ways() is shared beyond this test, so the real way is kept here and put back at the end.
    const Way real = std::exchange(ways()[doors::pets], [](Screen& opener, const Errand&) {
        openOver(opener, make<Inside>());
    });
    enter(player().withLevel(10));
    standAt({1950, 815});
    client->tap("main_pet_icon");
    client->tap("main_pet_icon"); // once is enough
    auto& screen = client->awaitScreen<Inside>();
    EXPECT_FALSE(client->shown<MainScene>());
    screen.exit();
    // Long enough for a second Inside to turn up, had the second tap counted too.
    client->pass(10);
    EXPECT_LT(distance(hero().position(), CityDoors::walkPoint("main_pet_icon")), 2);
    EXPECT_FALSE(client->shown<Inside>());
    ways()[doors::pets] = real;
}

// Both fingers are down before either is lifted, so both buildings are held at once. The one let
// go first opens its screen and the other must do nothing; that the bag opens afterwards shows
// that the city takes taps again.
TEST_F(City, TwoFingersOnTwoBuildingsOpenOne)
{
    enter(player().withLevel(30));
    standAt({1000, 640});
    const auto place = [this](const char* icon) {
        return client->get<Node>(icon).toScreen({40, 40});
    };
    const Vec2 first = place("main_task_icon"), second = place("main_PVP_icon");
    auto& touches = client->loop().touches;
    touches.began(0, first);
    touches.began(1, second);
    touches.ended(0, first);
    touches.ended(1, second);
    client->awaitScreen<UIPostReward>().exit();
    client->pass(5);
    client->tap("button_bag");
    client->awaitScreen<UIBag>().exit();

    // Nor does the bag open while a building shines.
    client->pass(1);
    const Vec2 bag = client->get<Node>("button_bag").toScreen({40, 40});
    const Vec2 board = place("main_task_icon");
    touches.began(0, board);
    touches.began(1, bag);
    touches.ended(0, board);
    // A short step in which the building has been chosen but its screen isn't open yet; the finger
    // on the bag is lifted right in that gap.
    client->pass(0.1);
    touches.ended(1, bag);
    client->awaitScreen<UIPostReward>();
    EXPECT_FALSE(client->shown<UIBag>());
}

TEST_F(City, WhatAFightLedToComesBeforeWhatIsTapped)
{
    enter(player().withLevel(20));
    // Has to be set before the scene is replaced, since the city acts on it when it is entered.
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::HEROSTRENGTHEN);
    app.SceneManager->replaceByMain();
    // The old scene bears the same name, so without waiting for it to go the next line would be
    // content with it at once.
    client->passUntil([this] { return client->scene().name() != "MainScene"; });
    client->passUntilScene("MainScene");
    client->tap("button_bag");
    client->awaitScreen<UISlaveStar>().exit();
    client->pass(1);
    // The first tap on the bag was dropped, not put off until UISlaveStar closed; only a new tap
    // opens it.
    EXPECT_FALSE(client->shown<UIBag>());
    client->tap("button_bag");
    client->awaitScreen<UIBag>();
}

TEST_F(City, ANewLevelIsCelebratedWhereThePlayerSeesIt)
{
    enter(player().withLevel(10));
    // The celebration is a Sprite hung directly on the hero. The hero is looked up at each call,
    // because the scene is replaced between the checks.
    const auto celebrated = [this] {
        return std::ranges::any_of(hero().children(), [](const auto& node) {
            return dynamic_cast<const Sprite*>(node.get()) != nullptr;
        });
    };
    EXPECT_FALSE(celebrated());
    // The player is at level 10, so a now_level of 9 leaves one level to be celebrated on the way
    // back into the city.
    app.GameSession->getPlayerInfo().now_level = 9;
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::MainScenEnterStage);
    app.SceneManager->replaceByMain();
    client->passUntil([this] { return client->scene().name() != "MainScene"; });
    client->passUntilScene("MainScene");
    client->awaitScreen<UIStageSelect>();
    // The stage map covers the city for these three seconds, and the sprite must still be on the
    // hero after it closes.
    client->pass(3);
    client->tap("btn_back");
    client->awaitScreen<MainScene>();
    EXPECT_TRUE(celebrated());
}

TEST_F(City, EveryDoorOpensAtItsLevel)
{
    struct Entrance
    {
        int level;
        const char* feature;
        // Tapped in this order: where there are two, the first unfolds the fan that holds the
        // second.
        std::vector<const char*> taps;
        Vec2 from = {1040, 600};
    };
    const std::vector<Entrance> doors{
        {5, "商城", {"btn_shoucong"}},
        {10, "宠物功能", {"main_pet_icon"}, {1950, 815}},
        {10, "江湖悬赏令", {"main_task_icon"}},
        {15, "竞技场", {"main_PVP_icon", "main_icon_arena"}},
        {15, "精英副本", {"main_PVP_icon", "main_icon_jy"}},
        {35, "世界BOSS", {"main_WB_icon", "main_icon_WB"}},
    };
    for (const Entrance& door : doors) {
        // Each door is tried one level too early and right on time. At level 9 the pets answer
        // with the toast that names level 10, and at level 10 they open without it.
        for (const int level : {door.level - 1, door.level}) {
            client.reset();
            enter(player().withLevel(level));
            standAt(door.from);
            for (const char* const button : door.taps) {
                client->tap(button);
                client->pass(0.5);
            }
            client->pass(0.5);
            const std::string closed =
                std::to_string(door.level) + "级可解锁" + door.feature + "，请亲再努力一下呦";
            const bool opened = client->toast() == soon || !client->shown<MainScene>();
            // Comparing the two truths checks both directions: open at the level, and shut below
            // it.
            EXPECT_EQ(opened, level == door.level) << door.feature;
            EXPECT_EQ(client->toast() == closed, level < door.level) << door.feature;
        }
    }
}

TEST_F(City, OneFanIsOpenAtATime)
{
    enter(player().withLevel(20));
    const auto open = [this](const char* button) { return client->get<Button>(button).visible(); };
    client->tap("main_PVP_icon");
    EXPECT_TRUE(open("main_icon_arena"));
    client->pass(1);
    client->tap("main_operation_icon");
    EXPECT_FALSE(open("main_icon_arena"));
    EXPECT_TRUE(open("main_icon_skill"));
    // A tap on the ground folds the fan up as well.
    client->tap(city().map().toScreen({1040, 560}));
    EXPECT_FALSE(open("main_icon_skill"));
}

TEST_F(City, ANewMailShowsOverTheMailbox)
{
    enter(player());
    Node& letter = client->get<Node>("new_mail");
    EXPECT_FALSE(letter.visible());
    // The mail goes straight into the server's data; the client learns of it by asking for the
    // player info, and the trip to the bag and back gives the answer time to arrive.
    server::sendMail(client->player(), {}, client->server().now());
    PublicApi::Send_Player_Info();
    client->tap("button_bag");
    client->awaitScreen<UIBag>();
    client->tap("Button_close");
    client->awaitScreen<MainScene>();
    EXPECT_TRUE(letter.visible());
}

TEST_F(City, AChosenPetFollows)
{
    enter(player().withPet(9001));
    // The cast comes first, so the distance is measured for pets only. Pet and hero are both
    // placed in map coordinates, which makes their positions comparable.
    const auto petIsNear = [this] {
        return std::ranges::any_of(city().map().children(), [this](const auto& node) {
            return dynamic_cast<const PetSprite*>(node.get()) &&
                   distance(node->position(), hero().position()) < 120;
        });
    };
    const auto choose = [this](int pet) {
        client->loop().settings.set("followPetID", pet);
        city().map().updateMainPet();
        client->pass(0.1);
    };
    // Owning the pet isn't enough, it has to be chosen.
    EXPECT_FALSE(petIsNear());
    choose(9001);
    EXPECT_TRUE(petIsNear());
    choose(9005); // another player's, on the same device
    EXPECT_FALSE(petIsNear());
    choose(9001);
    client->tap(city().map().toScreen({800, 540}));
    client->pass(5);
    EXPECT_LT(distance(hero().position(), {800, 540}), 2);
    EXPECT_TRUE(petIsNear());
}

TEST_F(City, ThePortraitOpensTheProfile)
{
    enter(player(5).withLevel(27).withWorn(5003, 9));
    client->tap("hero_header_img");
    auto& profile = client->awaitScreen<UIPlayerMessage>();
    client->pass(0.5);
    const auto text = [&profile](const char* label) { return profile.get<Label>(label).text(); };
    EXPECT_EQ(text("player_mes"), "魔法学院念一半靠运气一半");
    EXPECT_EQ(profile.get("str_Ring").get<Label>("cell_count").text(), "Lv.9");
    // An empty place shows the name of what belongs there instead of a level.
    EXPECT_EQ(profile.get("str_Shose").get<Label>("cell_count").text(), "鞋子");
    client->tap("btn_cdkey");
    client->tap(client->awaitScreen<CDkey>().get("close"));
    client->tap("back");
    client->awaitScreen<MainScene>();
}

TEST_F(City, APartnerAsksWhetherThePlayerLeaves)
{
    enter(player().withLevel(7));
    const auto pressBack = [this] {
        client->loop().keys.pressed(Key::back);
        client->loop().keys.released(Key::back);
    };
    client->loop().device = Device::android;
    pressBack();
    // The same key does nothing here until the platform is Tumo.
    EXPECT_FALSE(client->device().data.last("exitGameTumo"));
    app.PlatformType = Consts::PlatformType::Tumo;
    pressBack();
    // An assertion that ends the test, because the next line dereferences the record.
    ASSERT_TRUE(client->device().data.last("exitGameTumo"));
    EXPECT_THAT(client->device().data.last("exitGameTumo")->values,
                ElementsAre(_, "小满", "7", "1", _));
}

TEST_F(City, TheCrossedOutSpeakerSilencesAllSounds)
{
    enter(player());
    // Tries to play a sound each time instead of reading a switch; 0 means that none was started.
    const auto heard = [] { return loop().sound.playEffect("audio/effectaudio/dead.wav") != 0; };
    EXPECT_TRUE(heard());
    client->tap("Button_sound");
    EXPECT_FALSE(heard());
    client->tap("Button_sound");
    EXPECT_TRUE(heard());
}

TEST_F(City, EnergyIsToBeHadInTheHeader)
{
    constexpr int noodles = 40003; // the dearest comes first
    enter(player().withEnergy(20).withItem(noodles));
    client->tap("energy_add");
    client->awaitScreen<UIShopFastBuy>();
    client->tap("useBtn");
    client->pass(1.1);
    // How much the noodles give is left open: it has to be more than the 20 he had.
    EXPECT_GT(std::stoi(client->get<Label>("energy_now_num").text()), 20);
    EXPECT_TRUE(client->toast().ends_with("/100")) << client->toast();
}

TEST_F(City, EnergyComesBackWhileThePlayerWatches)
{
    enter(player());
    PlayerInfo& me = app.GameSession->getPlayerInfo();
    // One short of full, so a single recovery is enough to fill it. The reference reaches into the
    // running session, so the header works with these values.
    me.energy = me.default_max_energy - 1;
    // 3725 seconds, of which one passes: 3724 is 1 hour, 2 minutes and 4 seconds, and the label
    // leaves out the hour. 02:05 is allowed too, in case the last second hasn't been counted yet.
    me.recover_energy_next_time = 3600 + 2 * 60 + 5;
    client->pass(1.01);
    EXPECT_THAT(client->get<Label>("hero_tili_time").text(), AnyOf("02:04", "02:05"));
    EXPECT_TRUE(client->get<Node>("hero_tili_time").visible());
    me.recover_energy_next_time = 1;
    client->pass(3); // the server knows that it is full
    EXPECT_EQ(me.energy, me.default_max_energy);
    client->pass(3);
    EXPECT_FALSE(client->get<Node>("hero_tili_time").visible());
}

TEST_F(City, TheLastLevelHasNoNumbers)
{
    enter(player().withLevel(50).withVip(3).withCoins(1200000));
    // The figures are hidden, while the bar stands full instead of empty.
    EXPECT_FALSE(client->get<Node>("num_exp").visible());
    EXPECT_EQ(client->get<ProgressBar>("pb_exp").percent(), 100);
    EXPECT_EQ(client->get<Label>("hero_header_vip_num").text(), "3/");
    EXPECT_EQ(client->get<Label>("coin_now_num").text(), "1 200 000");
}

TEST_F(City, WhoRestsIsShownWhereHisQuestGoesOn)
{
    enter(player());
    const Node& controls = *client->get<Node>("btnQuest").parent();
    // The hint is a child of the node that holds btnQuest, found by its tag.
    const auto points = [&controls] { return controls.childByTag(UIGuide::guideTag) != nullptr; };
    // Half a second has already gone by in enter, so the hint has to come between 25.5 and 32.5
    // seconds of rest.
    client->pass(25);
    EXPECT_FALSE(points());
    client->pass(7);
    EXPECT_TRUE(points());
    client->tap(city().map().toScreen({1040, 560}));
    client->pass(0.5);
    EXPECT_FALSE(points());

    // Not while he looks at something else.
    client->tap("pb_exp_bg");
    client->awaitScreen<FastGo>();
    // Longer than the rest that brought up the hint before.
    client->pass(40);
    EXPECT_FALSE(points());
}

TEST_F(City, TheTrackerLeadsToWhoHasTheQuest)
{
    enter(player());
    client->tap("btnQuest");
    EXPECT_TRUE(client->get<Node>("PathFinding").visible());
    client->pass(15);
    EXPECT_FALSE(client->get<Node>("PathFinding").visible());
    const auto& people = city().map().npcs();
    // Who has the quest isn't spelled out here; it is enough that the hero ends up within 85 of
    // somebody.
    EXPECT_TRUE(std::ranges::any_of(people, [this](const NPC* npc) {
        return distance(hero().position(), npc->position()) < 85;
    }));

    // Whoever sends him elsewhere has changed his mind.
    standAt({1040, 600});
    client->tap(city().map().toScreen({1000, 560}));
    EXPECT_FALSE(client->get<Node>("PathFinding").visible());
}

TEST_F(City, WhoeverHasTheQuestIsReachedThroughACrowd)
{
    enter(player());
    WalkMap& map = city().map().getTileMap();
    // Takes the 5 by 5 tiles around each person: for one on tile (10, 10) that is 8 to 12 both
    // ways. The hero can't step right up to anybody, and still the quest panel has to open.
    for (const NPC* const npc : city().map().npcs())
        for (int x = -2; x <= 2; ++x)
            for (int y = -2; y <= 2; ++y) {
                const TileCoord there = map.tileAt(npc->position());
                map.take({there.x + x, there.y + y});
            }
    client->tap("btnQuest");
    client->pass(20);
    EXPECT_TRUE(city().quests().panel().visible());
}

TEST_F(City, ALateAnswerTurnsNobodyRound)
{
    enter(player());
    // The delay is set for the tap alone, so the question sent by it is answered after 2 seconds,
    // while whatever is asked later is answered at once.
    const auto askSlowly = [this] {
        client->server().trouble.delay = 2;
        client->tap("btnQuest");
        client->server().trouble.delay = 0;
    };
    const Vec2 road{800, 540};
    askSlowly();
    client->tap(city().map().toScreen(road));
    // The late answer falls well within these 10 seconds and must not lead him off the road.
    client->pass(10);
    EXPECT_LT(distance(hero().position(), road), 2);

    // Somebody else speaks by then, and has his own say.
    const auto& people = city().map().npcs();
    // Relies on a person with id 4 being on the map, as the result of find is dereferenced
    // unchecked by the test.
    const NPC& neighbour = **std::ranges::find(people, 4, &NPC::id);
    askSlowly();
    client->tap(neighbour.toScreen({0, 60}));
    client->pass(10);
    EXPECT_TRUE(city().quests().panel().visible());
    // Had the late answer won, the name of whoever has the quest could stand here instead.
    EXPECT_EQ(client->get<Label>("quest_name").text(), neighbour.personName);
    client->tap({667, 640});

    askSlowly();
    client->tap("button_bag");
    auto& bag = client->awaitScreen<UIBag>();
    // The answer arrives while the bag covers the city, and must not open the panel then or after
    // the bag closes.
    client->pass(10);
    bag.exit();
    client->pass(0.5);
    EXPECT_FALSE(city().quests().panel().visible());
}
