/*
 * Plays the goddess screens from the outside: a test builds a sample player, enters the game with
 * it, taps widgets by name and then reads labels, open screens and the player's data. enter() has
 * to come before the other helpers that tap or open screens, because the client is empty until
 * then. After each test the fixture compares the client's player with the server's, so even a test
 * that looks only at labels notices when the two drift apart.
 */
#include "GoddessRecords.pb.h"
#include "engine/Button.hpp"
#include "engine/Image.hpp"
#include "engine/ListView.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/goddess/RuneBoxes.hpp"
#include "game/goddess/UIBagRune.hpp"
#include "game/goddess/UIGoddess.hpp"
#include "game/goddess/UIGoddessAuto.hpp"
#include "game/goddess/UIGoddessInfo.hpp"
#include "game/goddess/UIGoddessLove.hpp"
#include "game/goddess/UIGoddessMsg.hpp"
#include "game/goddess/UIGoddessPalace.hpp"
#include "game/goddess/UIGoddessRing.hpp"
#include "game/goddess/UIGoddessRune.hpp"
#include "game/goddess/UIGoddessRunes.hpp"
#include "game/goddess/UIGoddessUnlock.hpp"
#include "game/goddess/UIGoddessWake.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/LoginScene.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

struct Goddesses : testing::Test
{
    // With the toys that she asks for to come to this level.
    static SamplePlayer& withToys(SamplePlayer& player, int type, int level)
    {
        // For type 2 the first is 160000 + 3 * 2 - 2 = 160004. At level 1 most is 4, and the other
        // two toys come to 2 each: the added 1 and 2 make the integer divisions round up, so 4 / 3
        // gives 2.
        const int first = 160000 + 3 * type - 2; // three for each, see Companions
        const int most = 2 + 2 * level;
        player.withItem(first, most).withItem(first + 1, (most + 1) / 2);
        return player.withItem(first + 2, (most + 2) / 3);
    }

    // Waits for a screen of type T after the tap, so it fits only a tap that opens one. The half
    // second gives that screen time before the test touches it.
    template <class T>
    T& tapTo(const Node& widget)
    {
        client->tap(widget);
        T& screen = client->awaitScreen<T>();
        client->pass(0.5);
        return screen;
    }
    // Lets a whole second pass after the tap. Where a toast is checked, the tests call client->tap
    // instead and look at once.
    void tap(const Node& widget)
    {
        client->tap(widget);
        client->pass(1);
    }
    void enter(const SamplePlayer& player) { client.emplace(player); }

    UIGoddessInfo& visit(int type)
    {
        auto& palace = client->open<UIGoddessPalace>();
        client->pass(0.5);
        return tapTo<UIGoddessInfo>(palace.get(fmt::format("goddess_{}", type)));
    }

    // Runs after the body even when an ASSERT has cut it short. An empty string means that both
    // sides agree; a test that never entered the game has nothing to compare.
    void TearDown() override
    {
        if (client) {
            EXPECT_EQ(differenceOf(app.player(), client->server()), "");
        }
    }

    std::optional<Client> client;
};

} // namespace

TEST_F(Goddesses, OneIsCalledWithHerToys)
{
    SamplePlayer owner = player().withLevel(20).withGoddess(7);
    enter(withToys(withToys(owner, 2, 1), 5, 1));
    auto& garden = client->open<UIGoddess>();
    client->pass(0.5);
    const auto& cards = garden.get<ScrollView>("ScrollView_hero").content().children();
    const auto nameOf = [&cards](std::size_t card) {
        return cards.at(card)->get<Label>("label_goddess").text();
    };
    EXPECT_EQ(nameOf(0), "晚安女神·眠眠") << "who can be called stands first";
    EXPECT_EQ(nameOf(1), "花开女神·阿瑶");
    EXPECT_EQ(nameOf(2), "浪花女神·阿澜");
    EXPECT_EQ(nameOf(3), "？？？");

    auto& page = tapTo<UIGoddessMsg>(cards.at(0)->get("image_item"));
    tap(page.get("button_summon"));
    EXPECT_EQ(app.player().getGoddess(2)->states, pb::GoddessInfo::Unlock);
    EXPECT_EQ(app.player().getRuneList().size(), 1u) << "she brings a rune";
    EXPECT_FALSE(page.get("button_summon").visible());
    EXPECT_TRUE(page.get("panel_form_unlock").visible());

    // Her card grows over the screen, and goes when it is tapped.
    tap(page.get("image_goddess_bg"));
    EXPECT_TRUE(page.get("night").visible());
    tap(page.get("night"));
    EXPECT_FALSE(page.get("night").visible());
    tap(page.get("back"));
    // The goddess just called has left the head of the list, and the card that stood second has
    // moved up.
    EXPECT_EQ(nameOf(0), "花开女神·阿瑶");
}

TEST_F(Goddesses, TakeOneFormAfterTheOther)
{
    SamplePlayer owner = player().withGoddess(1);
    for (int toy = 160001; toy <= 160003; ++toy) owner.withItem(toy, 10);
    enter(owner);
    auto& garden = client->open<UIGoddess>();
    client->pass(0.5);
    auto& page = tapTo<UIGoddessMsg>(garden.get("image_item"));
    const auto form = [&page](std::size_t number) -> const Node& {
        return *page.get<ScrollView>("listview_form").content().children().at(number - 1);
    };
    client->tap(form(3).get("image_lock"));
    EXPECT_EQ(client->toast(), "请先解锁之前的形态");
    auto& box = tapTo<UIGoddessUnlock>(form(2).get("image_lock"));
    tap(box.get("button_confirm"));
    EXPECT_EQ(app.player().getGoddess(1)->form, 2);
    EXPECT_FALSE(form(2).get("image_lock").visible());

    // The third wants more toys than there are.
    auto& next = tapTo<UIGoddessUnlock>(form(3).get("image_lock"));
    tap(next.get("button_confirm"));
    EXPECT_EQ(app.player().getGoddess(1)->form, 2);
}

TEST_F(Goddesses, GrowFondOfWhoGivesThemPresents)
{
    // Love starts at 88 and a letter adds 10: the first makes 98, the second stops at 100 instead
    // of 108, and the third is refused and stays in the bag.
    enter(player().withLevel(20).withGoddess(3, 1, 88).withItem(170003, 3));
    auto& home = visit(3);
    auto& gifts = tapTo<UIGoddessLove>(home.get("button_gift"));
    // This row is held across all the gifts, so the list must update it in place; a rebuilt row
    // would leave the reference dangling.
    const Node& letter = gifts.get<ListView>("ListView_36").item(0);
    EXPECT_EQ(letter.get<Label>("label_item").text(), "手写的信 x 3");
    tap(letter.get("button_use"));
    EXPECT_EQ(app.player().getGoddess(3)->love, 98);
    EXPECT_EQ(gifts.get<ProgressBar>("progressbar").percent(), 98);
    tap(letter.get("button_use"));
    EXPECT_EQ(app.player().getGoddess(3)->love, 100);
    client->tap(letter.get("button_use"));
    EXPECT_EQ(client->toast(), "好感度已达到最大值");
    EXPECT_EQ(letter.get<Label>("label_item").text(), "手写的信 x 1");

    auto& ring = tapTo<UIGoddessRing>(gifts.get("button_love"));
    EXPECT_EQ(ring.get<Label>("label_love").text(), "x100");
    tap(ring.get("button_confirm"));
    tap(gifts.get("button_back"));
    // The screen beneath was opened at 88, so it has to refresh its bar once the gifts are closed.
    EXPECT_EQ(home.get<ProgressBar>("progressbar").percent(), 100);
}

TEST_F(Goddesses, WakeForToysAndDiamondsBuyTheMissing)
{
    // By the sum in withToys, level 15 takes 32, 16 and 11 of toys 160001 to 160003. Five of the
    // first are too few, so waking is disabled until diamonds have bought the rest.
    SamplePlayer owner = player().withLevel(20).withGoddess(1, 14).withDiamonds(100000);
    enter(owner.withItem(160001, 5));
    auto& page = tapTo<UIGoddessWake>(visit(1).get("button_wake"));
    EXPECT_FALSE(page.get<Button>("button_wake").enabled());
    auto& box = tapTo<UIGoddessAuto>(page.get("button_auto"));
    tap(box.get("btnAddEnergy"));
    EXPECT_LT(app.player().cash, 100000);
    EXPECT_FALSE(page.get<Button>("button_auto").enabled());
    tap(page.get("button_wake"));
    EXPECT_EQ(app.player().getGoddess(1)->level, 15);
    EXPECT_EQ(page.get<Label>("label_level").text(), "15");
    EXPECT_TRUE(page.get("label_max").visible());
    EXPECT_FALSE(page.get<Button>("button_wake").enabled());
    EXPECT_FALSE(page.get<Button>("button_auto").enabled());
}

// --- Runes

TEST_F(Goddesses, WearTheRunesThatTheirSlotsAreOpenFor)
{
    enter(player().withLevel(20).withGoddess(1, 4).withRune(1, 3, 2).withRune(2, 2).withRune(3, 1));
    auto& slots = tapTo<UIGoddessRune>(visit(1).get("button_rune"));
    const auto slot = [&slots](int number) -> const Node& {
        return slots.get(fmt::format("slot_{}", number));
    };
    const auto nameIn = [&slot](int number) {
        return slot(number).get<Label>("label_slot").text();
    };
    // An empty slot leads to the list of runes, and a rune there to its own page, whose button
    // puts it in. The place counts from 0, and it can mean another rune on the next call, since a
    // worn rune leaves the player's own list.
    const auto put = [&](int number, std::size_t rune) {
        auto& choice = tapTo<UIGoddessRunes>(slot(number).get("button_slot"));
        const auto& cells = choice.get<ScrollView>("scrollview").content().children();
        auto& one = tapTo<UIBagRune>(cells.at(rune)->get("image_rune_bg"));
        tap(one.get("button_instead"));
    };
    EXPECT_EQ(nameIn(3), "7级开启");
    put(1, 2);
    put(2, 0);
    EXPECT_EQ(nameIn(1), "晴天符") << "the finest is in the first slot";
    EXPECT_EQ(nameIn(2), "好运符");
    EXPECT_TRUE(client->shown<UIGoddessRune>());

    // A filled slot opens the rune's page directly, and there the same button takes the rune off.
    // The other one then moves up into slot 1.
    tap(tapTo<UIBagRune>(slot(1).get("button_slot")).get("button_instead"));
    EXPECT_EQ(nameIn(1), "好运符");
    // Automatic wearing does more than fill gaps: the rune that is worn gives way to the two that
    // lie free.
    tap(slots.get("button_auto"));
    EXPECT_EQ(nameIn(1), "晴天符");
    EXPECT_EQ(nameIn(2), "雨天符");
}

TEST_F(Goddesses, RunesAreRaisedAndTakenApart)
{
    enter(
        player().withLevel(20).withCoins(100000).withDiamonds(1000).withRune(1, 2).withRune(2, 1));
    auto& runes = client->open<UIGoddessRunes>();
    client->pass(0.5);
    const auto cell = [&runes](std::size_t number) -> const Node& {
        return *runes.get<ScrollView>("scrollview").content().children().at(number);
    };
    auto& rune = tapTo<UIBagRune>(cell(0).get("image_rune_bg"));
    EXPECT_FALSE(rune.get("button_instead").visible());
    // The same button leads to two different boxes. While pieces are missing it offers to get
    // them, and only the next tap reaches the upgrade itself.
    tap(tapTo<UIRuneAuto>(rune.get("button_upgrade")).get("button_confirm"));
    tap(tapTo<UIRuneUpgrade>(rune.get("button_upgrade")).get("button_confirm"));
    EXPECT_EQ(rune.get<Label>("label_level").text(), "1");
    tap(tapTo<UIRuneResolve>(rune.get("button_resolve")).get("button_confirm"));
    EXPECT_EQ(client->shown<UIGoddessRunes>(), &runes);
    EXPECT_EQ(app.player().getRuneList().size(), 1u);
    EXPECT_EQ(cell(0).get<Label>("label_rune").text(), "雨天符");
}

TEST_F(Goddesses, AWornRuneIsRaisedWhereItIs)
{
    enter(
        player().withLevel(20).withCoins(100000).withDiamonds(1000).withGoddess(1).withRune(1, 2));
    auto& slots = tapTo<UIGoddessRune>(visit(1).get("button_rune"));
    tap(slots.get("button_auto"));
    auto& rune = tapTo<UIBagRune>(slots.get("slot_1").get("button_slot"));
    tap(tapTo<UIRuneAuto>(rune.get("button_upgrade")).get("button_confirm"));
    tap(tapTo<UIRuneUpgrade>(rune.get("button_upgrade")).get("button_confirm"));
    EXPECT_EQ(rune.get<Label>("label_level").text(), "1");
    // ASSERT rather than EXPECT, because begin() of an empty list must not be dereferenced below.
    ASSERT_EQ(app.player().getGoddess(1)->getRuneList().size(), 1u);
    EXPECT_EQ(app.player().getGoddess(1)->getRuneList().begin()->second.level, 1);
    // The raised rune must stay with the goddess; an entry in the player's own list would mean
    // that it had come off or been doubled.
    EXPECT_TRUE(app.player().getRuneList().empty());
    // button_close takes the screens beneath along, whereas button_back in the other tests leaves
    // them open.
    tap(rune.get("button_close"));
    EXPECT_FALSE(client->shown<UIGoddessRune>());
    EXPECT_FALSE(client->shown<UIGoddessPalace>());
}

TEST_F(Goddesses, GiveNothingOnCredit)
{
    enter(player().withLevel(20).withCoins(100000).withDiamonds(0).withGoddess(1).withRune(1, 2));
    auto& home = visit(1);
    auto& wake = tapTo<UIGoddessWake>(home.get("button_wake"));
    auto& toys = tapTo<UIGoddessAuto>(wake.get("button_auto"));
    client->tap(toys.get("btnAddEnergy"));
    EXPECT_EQ(client->toast(), "钻石不足");
    EXPECT_EQ(client->shown<UIGoddessAuto>(), &toys);
    client->pass(3);
    tap(toys.get("btnNoEnergyExit"));
    tap(wake.get("button_back"));

    auto& runes = tapTo<UIGoddessRunes>(
        tapTo<UIGoddessRune>(home.get("button_rune")).get("slot_1").get("button_slot"));
    auto& rune = tapTo<UIBagRune>(runes.get("image_rune_bg"));
    auto& pieces = tapTo<UIRuneAuto>(rune.get("button_upgrade"));
    client->tap(pieces.get("button_confirm"));
    EXPECT_EQ(client->toast(), "钻石不足");
    tap(pieces.get("button_close"));
    // Taking a rune apart costs no diamonds, so it works even now. It was the only rune, so the
    // list then shows its empty panel.
    tap(tapTo<UIRuneResolve>(rune.get("button_resolve")).get("button_confirm"));
    EXPECT_EQ(client->shown<UIGoddessRunes>(), &runes);
    EXPECT_TRUE(runes.get("panel_empty").visible());
}

// What the server did and could not tell is found out with the next log-in.
TEST_F(Goddesses, ALostAnswerLeavesNoGhost)
{
    enter(player().withLevel(20).withGoddess(1).withRune(1, 2).withRune(2, 1));
    // Null lets every answer through. The sender reads this variable at each request, so setting
    // it switches the loss on and off.
    const api::Operation* lost = nullptr;
    client->device().Native = std::make_unique<engine::LocalSender>(
        [&](const std::string& path, const std::string& request) {
            // The server acts before its answer is replaced by a lost connection; otherwise the
            // two sides would not differ and the next log-in would have nothing to put right.
            server::Answer answer = client->server().handle(path, request);
            const bool gone = lost && path == lost->path;
            return engine::LocalSender::Reply{gone ? engine::Native::noConnection : answer.status,
                                              std::move(answer.body)};
        });
    auto& slots = tapTo<UIGoddessRune>(visit(1).get("button_rune"));
    lost = &api::RuneAutoWear;
    client->tap(slots.get("button_auto"));
    client->passUntilScene("MenuLogin");
    lost = nullptr;
    client->loop().scenes.replace(createFirstScene());
    client->returnToCity();
    visit(1);
    // Of the two runes one is worn and one is left over: the server's move counts, although the
    // client was told that the request had failed.
    EXPECT_EQ(app.player().getRuneList().size(), 1u);
    EXPECT_EQ(app.player().getGoddess(1)->getRuneList().size(), 1u);
}
