/*
 * Opens, closes and finds screens over the city and looks at which of them is shown, hidden or
 * gone. The small screens defined here stand for the kinds that differ in closing: one that saves
 * first, one that is a ground to return to, one that is filled by an answer. Openings and answers
 * mostly need a frame before they show, hence the short pass() between steps. Requests are held
 * back as Then callbacks, which lets a test answer late, with a refusal, or after the opener has
 * gone.
 */
#include "BroadCast.pb.h"
#include "engine/Button.hpp"
#include "game/App.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/city/FastGo.hpp"
#include "game/heroes/HeroRequests.hpp"
#include "game/pieces/Gates.hpp"
#include "game/pieces/Goods.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/Opening.hpp"
#include "rehearsal/Client.hpp"

#include <gmock/gmock.h>

using namespace testing;

// Keeps the page of the errand it was opened with, by which the tests tell one opening from
// another. Without an errand it can also be made once and opened again and again.
struct Drawer : Screen
{
    explicit Drawer(const Errand& errand = {}) : Screen("dataBar.ExportJson"), content(errand.page)
    {}
    std::string content;
};

namespace {

// How screens open, close and are found, over the city.
class Screens : public Test
{
protected:
    // The cast is to a reference, so it throws when the current scene isn't the city's, instead of
    // handing out a null screen.
    Screen& city() { return *dynamic_cast<GameScene&>(client.scene()).gameLayer; }
    int backdrops(const Screen& screen)
    {
        return static_cast<int>(std::ranges::count(screen.children(), Consts::Tags::Blur,
                                                   [](const auto& node) { return node->tag(); }));
    }

    Client client{player()};
};

struct Page : Screen
{
    Page() : Screen("dataBar.ExportJson") {}
};
struct Shelf : Page
{};
// Saves before it closes.
struct Editor : Page
{
    // Closes nothing by itself. It only leaves a callback in save, and the screen goes when that
    // is called with true; with false it stays.
    void exit() override
    {
        save = {this, [this](bool saved) { saved ? Screen::exit() : stay(); }};
    }
    Then<bool> save;
};

struct Map : Page
{
    Ground ground() const override { return Ground::map; }
};

struct Notices : Page
{
    void fill(const pb::BroadCastResponse&) { ++filled; }
    void refill() { ++filled; }
    int filled = 0;
};

} // namespace

TEST_F(Screens, LetNoTapThroughBesideWhatIsOnThem)
{
    bool pressed = false;
    auto& below = city().add(make<Widget>());
    below.setSize(design);
    below.onTap([&pressed] { pressed = true; });
    // The opener stays visible, so its widget, which is as large as the whole design, lies under
    // the tapped corner and would be pressed if the touch came through.
    openOver(city(), make<FastGo>(Goods{}, "fg_get_item.png"), {.hidesOpener = false});
    client.pass(1);
    client.tap(Vec2{20, 20});
    EXPECT_FALSE(pressed);
}

TEST_F(Screens, AskFirstAndAreFilledBeforeTheyShow)
{
    Then<const pb::BroadCastResponse&> answer;
    const auto request = [&](auto then) { answer = then; };
    // A weak hold on the screen's life: it expires once the screen is destroyed, and doesn't keep
    // it from that.
    std::weak_ptr<const void> life =
        openOver(city(), make<Notices>(), request, &Notices::fill).life();
    client.pass(20);
    EXPECT_FALSE(client.shown<Notices>()) << "as long as the answer takes";
    EXPECT_TRUE(city().visible());
    pb::BroadCastResponse reply;
    // The reply has no result of 1 yet, which counts as a refusal: the screen goes without ever
    // having been shown.
    answer(reply);
    client.pass(0.1);
    EXPECT_TRUE(life.expired()) << "refused";
    EXPECT_FALSE(client.shown<Notices>());

    openOver(city(), make<Notices>(), request, &Notices::fill);
    reply.mutable_response()->set_result(1);
    answer(reply);
    EXPECT_EQ(client.awaitScreen<Notices>().filled, 1);
    EXPECT_FALSE(city().visible());
    client.shown<Notices>()->exit();

    // Here the answer arrives while openOver is still running, and with a plain bool instead of a
    // message.
    openOver(
        city(), make<Notices>(), [](auto then) { then(true); }, &Notices::refill);
    EXPECT_EQ(client.awaitScreen<Notices>().filled, 1);
}

TEST_F(Screens, OpenOnceHoweverOftenTheyAreAskedFor)
{
    auto& first = openOver(city(), make<Page>());
    // The second page is given up and the first returned, both before and after a frame has
    // passed. Shelf derives from Page and still opens, so it is the exact type that counts.
    EXPECT_EQ(&openOver(city(), make<Page>()), &first);
    client.pass(0.1);
    EXPECT_EQ(&openOver(city(), make<Page>()), &first);
    EXPECT_NE(static_cast<Screen*>(&openOver(city(), make<Shelf>())), &first);
    client.pass(0.1);

    // One that is kept comes back as it was, with a backdrop of today.
    const auto kept = make<Drawer>();
    for (int i = 0; i < 3; ++i) {
        openOver(city(), kept);
        client.pass(0.1);
        EXPECT_TRUE(kept->visible());
        // Opened three times, it would carry up to three backdrops if the old one weren't taken
        // off.
        EXPECT_EQ(backdrops(*kept), 1);
        kept->exit();
    }
}

TEST_F(Screens, LetGoOfTheOtherFingerWhenSomethingOpensOrIsBought)
{
    const auto addDoor = [this](float x, std::function<void()> open) {
        auto& door = city().add(make<Widget>(), 1000);
        door.setSize({100, 100});
        door.setPosition(x, 300);
        door.setTouchEnabled(true);
        door.onTap(std::move(open));
    };
    int others = 0;
    addDoor(300, [this] { openOver(city(), make<Page>()); });
    addDoor(600, [] { PublicApi::Send_CardStar_List({}); });
    addDoor(900, [&others] { ++others; });
    auto& touches = client.loop().touches;
    for (const float first : {350.f, 650.f}) {
        touches.began(0, {first, 350});
        touches.began(1, {950, 350});
        // Both fingers are down before the first is lifted. Its door opens a page or sends a
        // request, and the second finger, lifted afterwards, must not press anything.
        client.pass(0.05);
        touches.ended(0, {first, 350});
        touches.ended(1, {950, 350});
        client.pass(0.5);
        EXPECT_EQ(others, 0);
        if (client.shown<Page>()) client.shown<Page>()->exit();
    }
    // The door that stayed at 0 works when it is tapped alone, so it was the opening that had
    // stopped it.
    client.tap(*city().children().back());
    EXPECT_EQ(others, 1);
}

TEST_F(Screens, SurviveAnOpenerThatGoes)
{
    openOver(city(), make<Page>());
    auto& page = client.awaitScreen<Page>();
    Then<bool> answer;
    bool told = false; // what an opener does once the screen is there needs the opener
    openOver(page, make<Shelf>(),
             {.ask = [&](auto answered) { answer = answered; }, .shown = [&] { told = true; }});
    // The opener goes while the shelf still waits for its answer. The shelf comes all the same,
    // but without the callback meant for the opener.
    page.exit();
    client.pass(0.1);
    answer(true);
    auto& shelf = client.awaitScreen<Shelf>();
    EXPECT_FALSE(told);
    shelf.exitAll();
    client.pass(0.1);
    EXPECT_FALSE(client.shown<Page>());
    EXPECT_TRUE(city().visible());
    // A page that was never put on the scene can't be an opener.
    EXPECT_THROW(openOver(*make<Page>(), make<Shelf>()), Error);
}

TEST_F(Screens, CloseOneByOneOrAllDownToTheMapOrTheCity)
{
    // Builds city, map, editor and shelf, one over the other, with a frame for each to arrive.
    const auto openAll = [this] {
        auto& map = openOver(city(), make<Map>());
        client.pass(0.1);
        auto& editor = openOver(map, make<Editor>());
        client.pass(0.1);
        openOver(editor, make<Shelf>());
        client.pass(0.1);
    };
    openAll();
    client.shown<Shelf>()->exit();
    ASSERT_TRUE(client.shown<Editor>());
    EXPECT_FALSE(client.shown<Map>());

    // An editor that can't save stays, and its own way back closes nothing but itself.
    openOver(*client.shown<Editor>(), make<Shelf>());
    client.pass(0.1);
    // Closing all from the shelf stops at the editor, which has to save first. When that fails,
    // the rest of the way down is forgotten: its later exit() ends at the map.
    client.shown<Shelf>()->exitAll();
    client.shown<Editor>()->save(false);
    EXPECT_FALSE(client.shown<Shelf>());
    client.shown<Editor>()->exit();
    client.shown<Editor>()->save(true);
    ASSERT_TRUE(client.shown<Map>());
    EXPECT_FALSE(client.shown<Editor>());
    client.shown<Map>()->exitAll();
    EXPECT_TRUE(client.shown<Map>()) << "where closing ends";

    // Somebody leads the player elsewhere.
    client.shown<Map>()->exit();
    openAll();
    ways()[Door{"Drawer"}] = [](Screen& opener, const Errand& errand) {
        openOver(opener, make<Drawer>(errand));
    };
    // Goes on past the map, where exitAll() would end. The editor is still asked to save, and the
    // callback that opens the drawer runs only after that.
    client.shown<Shelf>()->exitDownTo(Screen::Ground::city,
                                      [&] { openWay(city(), Door{"Drawer"}, {.page = "socks"}); });
    EXPECT_TRUE(client.shown<Editor>());
    client.shown<Editor>()->save(true);
    auto& socks = client.awaitScreen<Drawer>();
    EXPECT_EQ(socks.content, "socks");
    EXPECT_EQ(socks.opener(), &city());
    EXPECT_FALSE(client.shown<Map>());
    socks.exit();
    EXPECT_EQ(client.open<Drawer>({.page = "spoons"}).content, "spoons");
    // The table of ways isn't part of this test's client, so the entry is taken out again.
    ways().erase(Door{"Drawer"});
}

TEST_F(Screens, OpenFromALevelOnAndOnceTheyAreBuilt)
{
    openWay(city(), Door{"UICastleInTheAir"});
    EXPECT_EQ(client.toast(), "即将开放，敬请期待....");

    int& level = app.GameSession->getPlayerInfo().level;
    level = gates::arena.level - 1;
    // Not a mere question: when the level is too low, passes() also tells the player so in a
    // toast.
    EXPECT_FALSE(gates::arena.passes());
    EXPECT_EQ(client.toast(), "15级可解锁竞技场，请亲再努力一下呦");
    level = gates::arena.level;
    EXPECT_TRUE(gates::arena.passes());
}
