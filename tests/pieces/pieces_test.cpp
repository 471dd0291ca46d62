/*
 * Drives the game's interface pieces through a rehearsal client: a piece is put into a scene,
 * buttons are tapped, time passes, and the labels, bars and visibility are read back from the
 * nodes. Work that is spread over frames shows up after client.pass(), so many checks come in
 * pairs, one before time passes and one after. The game's data and the player are reached through
 * the global app and not through the fixture. The last test needs no scene content: it reduces
 * portraits to coarse colour averages and compares them pairwise.
 */
#include "QuestRecords.pb.h"
#include "engine/Armature.hpp"
#include "engine/Button.hpp"
#include "engine/Display.hpp"
#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"
#include "game/App.hpp"
#include "game/pieces/Attributes.hpp"
#include "game/pieces/Bars.hpp"
#include "game/pieces/CellGrid.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/MoneyBar.hpp"
#include "game/pieces/NumberChooser.hpp"
#include "game/pieces/NumberText.hpp"
#include "game/pieces/Paging.hpp"
#include "game/pieces/SkillSlot.hpp"
#include "game/pieces/dataBar.hpp"
#include "game/pieces/dialog.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoadRes.hpp"
#include "game/scenes/Opening.hpp"
#include "game/tools/Roster.hpp"
#include "rehearsal/Client.hpp"

#include <SDL_image.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <array>
#include <cmath>

using namespace testing;
using engine::copy;

namespace {

// An empty scene of the game, for pieces that any screen may use.
class Pieces : public Test
{
protected:
    // GoogleTest constructs the fixture anew for each test, so pieces added by one test are not in
    // the scene of the next. Time passes once here, before a test body adds anything to
    // client.scene().
    Pieces()
    {
        client.loop().scenes.replace(make<GameScene>("Pieces"));
        client.pass(0.1);
    }

    std::string text(const Node& place, const char* label)
    {
        return place.get<Label>(label).text();
    }
    // The layout is nothing but a reference to the named fragment, so a piece is tested as the
    // shared fragment defines it and not as some screen adapts it.
    Widget& addPiece(const char* fragment)
    {
        auto& piece =
            client.scene().add(client.loop().layouts.build({{"use", fragment}}, fragment));
        piece.setPosition(667, 375);
        return piece;
    }

    Client client;
};

} // namespace

TEST_F(Pieces, AScreenOpensOverAnotherAndGivesWayAgain)
{
    // Both screens come from the same layout; what matters here is which of them is visible and
    // when.
    auto& city = client.scene().add(make<Screen>("dataBar.ExportJson"));
    auto& mail = openOver(city, make<Screen>("dataBar.ExportJson"));
    // Opening is not immediate. The old screen stays until the new one has its blurred backdrop,
    // so there is no moment at which neither is seen. The way back needs no frame: exit() shows
    // the city at once.
    EXPECT_FALSE(mail.visible());
    EXPECT_TRUE(city.visible());
    client.pass(0.1);
    EXPECT_TRUE(mail.visible());
    EXPECT_TRUE(mail.childByTag(Consts::Tags::Blur));
    EXPECT_FALSE(city.visible());
    mail.exit();
    EXPECT_TRUE(city.visible());

    // One that the server refuses is never seen, and meanwhile nobody can open a second.
    int taps = 0;
    // The counter sits on a button of the screen underneath, so it tells whether a tap gets
    // through to it.
    city.get<Button>("add").onTap([&] { ++taps; });
    Then<bool> answer;
    auto refused = make<Screen>("dataBar.ExportJson");
    // Ownership is moved into openOver, so a weak pointer is what remains to show that a refused
    // screen is really released and not just hidden.
    const std::weak_ptr<Screen> watched = refused;
    // The test plays the server: it keeps the continuation that it is handed and calls it later.
    // Until then the opening is pending and the tap on the city below must be swallowed.
    openOver(city, std::move(refused), {.ask = [&](auto answered) { answer = answered; }});
    client.pass(1);
    client.tap("add");
    EXPECT_EQ(taps, 0);
    answer(false);
    client.pass(0.1);
    EXPECT_TRUE(watched.expired());
    EXPECT_TRUE(city.visible());
    client.tap("add");
    EXPECT_EQ(taps, 1);
}

TEST_F(Pieces, CellsComeOneAFrameAndCloseUp)
{
    auto& view =
        client.scene().add(make<ScrollView>(ScrollView::Direction::vertical, Size{300, 200}));
    auto cell = make<Widget>();
    cell->setSize({100, 100});
    CellGrid grid(view, cell, 3, {100, 110});
    std::vector<int> filled;
    grid.build(7, [&](Widget&, int index) { filled.push_back(index); });
    // build() fills the first cell itself and leaves the other six to later frames, but the inner
    // height is already final: 7 cells in 3 columns make 3 rows of 110, which is 330.
    EXPECT_THAT(filled, ElementsAre(0));
    EXPECT_EQ(view.innerSize().height, 330);
    const Vec2 first = grid.cell(0).position();
    client.pass(0.5);
    EXPECT_THAT(filled, ElementsAre(0, 1, 2, 3, 4, 5, 6));
    // Cell 4 is in column 4 % 3 = 1 and row 4 / 3 = 1, so it is one step to the right and one
    // down; y grows upwards.
    EXPECT_EQ(grid.cell(4).position(), (first + Vec2{100, -110}));

    // The third row is no longer needed.
    Widget& last = grid.cell(6);
    // Six cells remain, in two rows. The former cell 6 moves to index 5, column 2 and row 1. Its y
    // drops by 110 for the row and by another 110 because the content, measured from its bottom,
    // shrank from 330 to 220.
    grid.remove(grid.cell(2));
    client.pass(0.5);
    EXPECT_EQ(view.innerSize().height, 220);
    EXPECT_EQ(last.position(), (Vec2{200 + first.x, first.y - 220}));

    filled.clear();
    grid.build(4, [&](Widget&, int index) { filled.push_back(index); });
    // The three cells still to come keep the indices of their data, 1 to 3, although a cell before
    // them is gone. An index given to the filler is therefore not a position in the grid.
    grid.remove(grid.cell(0)); // before the others are there
    client.pass(0.5);
    EXPECT_THAT(filled, ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(grid.count(), 3);

    // With no cells to fill, the empty filler is not called.
    grid.build(0, {});
    grid.sayWhenEmpty("还没有");
    client.pass(0.1);
    const Node& hint = *view.content().children().back();
    EXPECT_TRUE(hint.visible());
    // A page with something of its own at the beginning.
    grid.leavePlaces(4);
    // Four places are kept free, so the single cell stands at place 4, column 1 of the second row.
    // Its y of 5 is what the last cell had above, again in the lower of two rows.
    grid.build(1, [](Widget&, int) {});
    EXPECT_FALSE(hint.visible());
    EXPECT_EQ(grid.cell(0).position(), (Vec2{first.x + 100, 5}));
    grid.leavePlaces(0);

    // stop() drops the cell that was still to come and keeps the one that build() had made.
    grid.build(2, [](Widget&, int) {});
    grid.stop();
    client.pass(0.1);
    EXPECT_EQ(grid.count(), 1);

    // A page that is left in the middle of it fills no more cells.
    filled.clear();
    // The grid is held by pointer so that it can be destroyed in mid-build. The filler refers to
    // things of its owner, so it must not run after the grid has gone.
    auto brief = std::make_unique<CellGrid>(view, make<Widget>(), 3, Size{100, 110});
    brief->build(5, [&](Widget&, int index) { filled.push_back(index); });
    brief.reset();
    client.pass(0.1);
    EXPECT_THAT(filled, ElementsAre(0));
}

TEST_F(Pieces, ExperienceRunsThroughLevelsAndEndsWithTheLast)
{
    constexpr int hero = 10001;
    const auto whole = [](int level) {
        return app.GameSession->getCurrentLevelMaxExp(hero, level);
    };
    const auto layout = client.loop().layouts.build({{"use", "bar"}}, "bar");
    auto& bar = client.scene().add(layout);
    // The bar is given a pointer to this label, so the label is declared first and outlives it.
    Label level;
    ExperienceBar experience(bar, &level);

    // Level 3 begins with 10. Adding whole(3) + 5 leads to level 4 with 15, and adding whole(4)
    // leads to level 5, again with 15. The second growth comes before any time has passed, so it
    // must add to the first and not replace it.
    experience.show(hero, 3, 10);
    experience.grow(whole(3) + 5);
    experience.grow(whole(4));
    client.pass(3);
    EXPECT_EQ(level.text(), "5");
    EXPECT_EQ(text(bar, "bar_label"), "15/" + addStringSpace(whole(5)));

    // At the last level there is nothing to grow into: even three times the need leaves the level
    // as it is, with a full bar and no figures.
    experience.show(hero, Consts::MaxLevel, 0);
    experience.grow(whole(Consts::MaxLevel) * 3);
    client.pass(3);
    EXPECT_EQ(level.text(), std::to_string(Consts::MaxLevel));
    EXPECT_EQ(text(bar, "bar_label"), "");
    EXPECT_EQ(bar.get<ProgressBar>("bar").percent(), 100);
}

TEST_F(Pieces, AttributesSayWhatIsAdded)
{
    auto& block = addPiece("attributes");
    // Fractions are cut off, so 41234.7 reads 41 234 and an addition of 0.4 counts as none and
    // leaves its label empty. Rates are in hundredths of a percent: 987 is 9.87 and reads 9.9%. A
    // rate of the hero's own is written even when it is zero, as 0.0%, while an addition of zero
    // is left blank and a whole one loses its decimal, as in +2%.
    const HeroAttributes own{.hp = 41234.7, .atk = 5400, .def = 900, .crt = 987, .tgs = 200};
    showAttributes(block, own, {.hp = 0.4, .atk = 1234, .def = 1200.5, .crt = 150, .tgs = 200});
    EXPECT_EQ(text(block, "BitmapLabel_hp"), "41 234");
    EXPECT_EQ(text(block, "equip_add_3"), "");
    EXPECT_EQ(text(block, "equip_add_1"), "+1234");
    EXPECT_EQ(block.get<ProgressBar>("debri_pb_fg_1").percent(), 100);
    EXPECT_EQ(text(block, "equip_add_2"), "+1 200");
    EXPECT_EQ(block.get<ProgressBar>("debri_pb_fg_2").percent(), 70);
    EXPECT_EQ(text(block, "BitmapLabel_cs"), "9.9%");
    EXPECT_EQ(text(block, "BitmapLabel_cs_e"), "+1.5%");
    EXPECT_EQ(text(block, "BitmapLabel_rcs_e"), "+2%");
    EXPECT_EQ(text(block, "BitmapLabel_hit"), "0.0%");
    EXPECT_EQ(text(block, "BitmapLabel_hit_e"), "");

    // The attack bonus is written without a gap unless the caller asks for grouping; the defence
    // bonus above had its gap without asking.
    showAttributes(block, own, {.atk = 1234}, AttackBonus::grouped);
    EXPECT_EQ(text(block, "equip_add_1"), "+1 234");
}

TEST_F(Pieces, ANumberStaysBetweenItsEnds)
{
    auto& piece = addPiece("count");
    NumberChooser count(piece);
    int told = 0;
    count.onChange([&](int number) { told = number; });
    count.setRange(1, 3);
    client.tap("minus");
    EXPECT_EQ(count.number(), 1);
    // Two of the five taps reach 3, and the rest must neither pass the end nor tell the listener a
    // higher number.
    for (int i = 0; i < 5; ++i) client.tap("plus");
    EXPECT_EQ(text(piece, "count_label"), "3");
    EXPECT_EQ(told, 3);
    EXPECT_FALSE(piece.get<Button>("plus").bright());
    client.tap("minus");
    // The condition is asked about the number that would come next, not the present one. At 2 it
    // is asked about 3 and refuses, so the number stays.
    count.onRaise([](int next) { return next < 3; });
    client.tap("plus");
    EXPECT_EQ(count.number(), 2);
    // Narrowing the range pulls the number from 2 down to 1, and the listener hears of it as it
    // does of a tap.
    count.setRange(0, 1);
    EXPECT_EQ(told, 1);
}

TEST_F(Pieces, ArrowsAndDotsFollowThePages)
{
    auto& pages = client.scene().add(make<PageView>(Size{300, 200}));
    auto& signs = addPiece("paging");
    Paging paging(pages, signs, 50);
    // The signs do not watch the pages, so update() has to follow whenever pages are added.
    const auto addPages = [&](int count) {
        for (int i = 0; i < count; ++i) pages.push(make<Widget>());
        paging.update();
    };
    const auto arrows = [&] {
        return std::pair(signs.get("previous").visible(), signs.get("next").visible());
    };
    addPages(1);
    EXPECT_EQ(arrows(), std::pair(false, false));
    EXPECT_FALSE(signs.get("page_now").visible());
    addPages(1);
    EXPECT_EQ(arrows(), std::pair(false, true));
    // Read after the second page is there, so that the later difference is due to turning the page
    // and not to the number of dots.
    const float first = signs.get("page_now").x();
    client.tap("next");
    client.pass(1);
    EXPECT_EQ(pages.currentPage(), 1);
    EXPECT_EQ(arrows(), std::pair(true, false));
    EXPECT_EQ(signs.get("page_now").x(), first + 50);
}

TEST_F(Pieces, ASkillIsReadyAgainWhenTheFightSaysSo)
{
    auto& piece = addPiece("skill_slot");
    SkillSlot slot(piece);
    int casts = 0;
    bool able = false;
    // The result tells the slot whether the cast took place, and the waiting time starts on true.
    // Because && stops early, a refused cast is not counted either.
    slot.onCast([&] { return able && ++casts; });
    slot.setSkill("skill57-dchbz.png", 2.5, false);
    able = true;
    client.tap("skill_icon"); // not learnt yet
    slot.setSkill("skill57-dchbz.png", 2.5, true);
    able = false;
    client.tap("skill_icon"); // the hero can't
    EXPECT_TRUE(slot.ready());
    able = true;
    // The second tap falls into the waiting time that the first has started, so one cast is
    // counted.
    client.tap("skill_icon");
    client.tap("skill_icon");
    EXPECT_EQ(casts, 1);
    EXPECT_FALSE(piece.get("skill_time").visible());

    // Time in the game loop does not shorten the wait; update() does, so a paused fight also
    // pauses its skills. Of 2.5 seconds, 10 steps of 0.1 leave 1.5, another 14 leave 0.1, and the
    // 25th makes the slot ready.
    client.pass(5); // the fight stands still
    EXPECT_FALSE(slot.ready());
    for (int i = 0; i < 10; ++i) slot.update(0.1);
    EXPECT_EQ(text(piece, "skill_time"), "1.5秒");
    for (int i = 0; i < 14; ++i) slot.update(0.1);
    EXPECT_FALSE(slot.ready());
    slot.update(0.1);
    client.tap("skill_icon");
    EXPECT_EQ(casts, 2);
}

TEST_F(Pieces, MoneyFollowsThePlayer)
{
    auto& player = app.GameSession->getPlayerInfo();
    // Set before the bar is made, so that the bar starts from 1 000 and has something to count up
    // from.
    player.coin = 1000;
    auto& money = client.scene().add(make<MoneyBar>());
    player.addPlayerCoin(250000);
    client.pass(0.1);
    // Shortly after the change the label is on its way, showing neither the old sum nor the new
    // one.
    EXPECT_THAT(text(money, "coin_num"), Not(AnyOf("1 000", "251 000")));
    client.pass(2);
    EXPECT_EQ(text(money, "coin_num"), "251 000");
}

TEST_F(Pieces, GoodsShowWhatTheyAre)
{
    using Kind = pb::DefineRewardItem;
    // A prop that is a hero's soul takes its picture from the hero's folder, not from that of the
    // items.
    const Goods soul = Goods::reward(Kind::PROP, 100001, 5);
    EXPECT_TRUE(soul.soul);
    EXPECT_THAT(soul.icon, HasSubstr("hero/"));
    const Goods coins = Goods::reward(Kind::COIN, 0, 300);
    EXPECT_EQ(coins.name, "金币");

    auto cell = client.loop().layouts.build({{"use", "cell"}}, "cell");
    showGoods(*cell, soul);
    EXPECT_EQ(text(*cell, "cell_count"), "5");
    // The one child is what marks the icon as a soul. It has to be gone when the cell is filled
    // with equipment, since cells are used again.
    EXPECT_EQ(cell->get("cell_icon").children().size(), 1);
    // A cell that is filled again keeps nothing of what it showed before.
    showGoods(*cell, Goods::equip(app.GameData->equips.begin()->second.equip_id));
    EXPECT_EQ(text(*cell, "cell_count"), "");
    EXPECT_TRUE(cell->get("cell_icon").children().empty());
}

TEST_F(Pieces, ADataBarShowsHowMuchThereIs)
{
    auto& bar = client.scene().add(dataBar::create("common_energy.png", "fill_green.png", [] {}));
    // A maximum of zero must not lead to a division; the bar counts as full.
    EXPECT_EQ(bar.get<ProgressBar>("pb").percent(), 100); // of nothing
    bar.setMaxNumber(1000);
    bar.setNowNumber(250);
    EXPECT_EQ(bar.get<ProgressBar>("pb").percent(), 25);
    // 250 + 1250 is more than the maximum of 1000. The number tells the real amount, and just the
    // bar stops at its end.
    bar.addNowNumber(1250);
    EXPECT_EQ(text(bar, "now_num"), "1 500");
    EXPECT_EQ(bar.get<ProgressBar>("pb").percent(), 100);
    bar.setPBVisible(false);
    EXPECT_FLOAT_EQ(bar.get("now_num").bounds().x, 155);
}

TEST_F(Pieces, ADialogMakesItsOfferOnTheLastPage)
{
    auto& talk = client.scene().add(dialog::create());
    int accepted = 0;
    dialog::Configuration errand;
    errand.callback = [&] { ++accepted; };
    errand.info.type = dialog::Type::errand;
    errand.content = {"一", "二", "三"};
    talk.creat_logUI(errand);
    EXPECT_FALSE(talk.get("queding").visible());
    // The same button turns the pages and, on the last one, declines: two taps lead from the first
    // page to the third, and its title changes there. A third tap closes the dialog without
    // calling back.
    client.tap("likai");
    client.tap("likai");
    EXPECT_EQ(text(talk, "content"), "三");
    EXPECT_EQ(talk.get<Button>("likai").title(), "等会再去");
    client.tap("likai");
    EXPECT_FALSE(talk.visible());
    EXPECT_EQ(accepted, 0);

    // The dialog is filled a second time after closing and has to begin at the first page again,
    // or two taps would already have closed it.
    talk.creat_logUI(errand);
    client.tap("likai");
    client.tap("likai");
    client.tap("queding");
    EXPECT_FALSE(talk.visible());
    EXPECT_EQ(accepted, 1);
}

TEST_F(Pieces, EverythingIsLoadedOnceAndWhatIsMissingCounts)
{
    const char* const layout = "ui/LoadResBar/LoadResBar_1.json";
    int finished = 0;
    ResourceTable table;
    table.image = {"ui/soul.png", "ui/nobody has this.png"};
    // A picture and a figure that do not exist count as done, otherwise the loading would never
    // finish.
    table.armature = {{"", "", "effect/combo/combo.ExportJson"}, {"", "", "no such figure"}};
    client.scene().add(LoadRes::create(layout)).LoadResource(table, [&] { ++finished; });
    // The two callbacks add different amounts, so a sum of 11 proves that each was called exactly
    // once. An empty table also waits for the next frame and does not call back from inside
    // LoadResource.
    client.scene().add(LoadRes::create(layout)).LoadResource({}, [&] { finished += 10; });
    EXPECT_EQ(finished, 0);
    client.pass(0.1);
    EXPECT_EQ(finished, 11);

    // Where pictures are drawn, they are read beside the game.
    Display display(Display::Kind::unseen, "test");
    // The loop keeps a bare pointer to a local object, and the client outlives this function, so
    // the pointer is cleared again below.
    client.loop().display = &display;
    const char* const large = "splash/play_bg.png";
    table.image = {large};
    // Starts as true, so that the last check fails unless the callback itself has seen the reading
    // finished.
    bool stillReading = true;
    client.scene().add(LoadRes::create(layout)).LoadResource(table, [&] {
        ++finished;
        stillReading = client.loop().pictures.reading(large);
    });
    client.passUntil([&] { return finished == 12; });
    client.loop().display = nullptr;
    EXPECT_FALSE(stillReading);
}

TEST_F(Pieces, ACombosCountsUpAndItsLastNumberStays)
{
    // Looked up afresh at each use, since the figure under this tag may have been replaced. The
    // result is null when there is none.
    const auto combo = [this] { return dynamic_cast<Armature*>(client.scene().childByTag(10001)); };
    app.Effect->comboNumber(1, 1, client.scene(), 1);
    EXPECT_FALSE(combo()); // a single hit is none
    // Going from 9 to 10 begins with one movement and changes to another as the number gains a
    // digit. Afterwards the figure stays on the scene without playing.
    app.Effect->comboNumber(9, 10, client.scene(), 1);
    EXPECT_EQ(combo()->movement(), "animation_ge");
    client.pass(0.7);
    EXPECT_EQ(combo()->movement(), "animation_shi");
    client.pass(3);
    ASSERT_TRUE(combo());
    EXPECT_FALSE(combo()->playing());
    app.Effect->comboNumber(2000, 5000, client.scene(), 1);
    EXPECT_EQ(combo()->movement(), "animation_bai");
}

TEST_F(Pieces, CloudsCoverTheSceneOnce)
{
    const auto clouds = [this] {
        return (client.scene().childByTag(5555) ? 1 : 0) +
               (client.scene().childByTag(5556) ? 1 : 0);
    };
    int covered = 0, clear = 0;
    const auto count = [](int& times) { return Then<>{forever, [&times] { ++times; }}; };
    app.Effect->removeBattleSceneEffect(count(clear));
    app.Effect->addBattleSceneEffect(count(covered));
    // Asked for a second time while the first clouds are still coming: both callers are told, yet
    // there is one pair of clouds and not two.
    app.Effect->addBattleSceneEffect(count(covered));
    client.pass(0.3);
    EXPECT_EQ(covered, 2);
    EXPECT_EQ(clouds(), 2);
    app.Effect->removeBattleSceneEffect(count(clear));
    client.pass(0.3);
    // This request comes while the clouds are leaving. They are gone when the counter stands at 1,
    // and the second notice follows later.
    app.Effect->removeBattleSceneEffect(count(clear));
    client.pass(0.5);
    EXPECT_EQ(clear, 1);
    EXPECT_EQ(clouds(), 0);
    client.pass(0.3);
    EXPECT_EQ(clear, 2) << "whoever asks while they leave is told as well";
}

TEST_F(Pieces, OnlyGreatBossesAreIntroduced)
{
    int introduced = 0;
    const Then<> then{forever, [&] { ++introduced; }};
    // The keys of the cards are role numbers written as text. The first card that fits is taken,
    // and 0 stands for none.
    const auto roleOf = [](auto fits) {
        for (const auto& [key, card] : app.GameData->cards)
            if (fits(std::stoi(key))) return std::stoi(key);
        return 0;
    };
    Node& scene = client.scene();
    app.Effect->bossShowAnimation(roleOf([](int role) { return app.GameData->ifIsxBoss(role); }),
                                  scene, then);
    // For a lesser boss the continuation runs inside the call and nothing is put on the scene, so
    // a fight goes on without delay.
    EXPECT_EQ(introduced, 1);
    EXPECT_TRUE(scene.children().empty());
    app.Effect->bossShowAnimation(roleOf([](int role) { return app.GameData->ifIsDaBoss(role); }),
                                  scene, then);
    // A great boss holds the continuation back for more than a second, and its figure removes
    // itself from the scene.
    client.pass(1);
    EXPECT_EQ(introduced, 1);
    client.pass(3);
    EXPECT_EQ(introduced, 2);
    EXPECT_TRUE(scene.children().empty());
}

namespace {

// A portrait as a few large dots, enough to tell whom it shows.
using Impression = std::array<float, 8 * 8 * 3>;

// Averages the picture over a grid of 8 by 8 dots with three colour channels, 192 numbers from 0
// to 255. This makes portraits of different sizes comparable.
Impression impressionOf(const std::string& file)
{
    SDL_Surface* const read = IMG_Load(loop().files.locate(file).c_str());
    if (!read) throw Error(file + " is missing");
    // In this format a pixel is three bytes in a row, which the x loop below relies on when it
    // runs over bytes instead of pixels.
    SDL_Surface* const picture = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGB24, 0);
    Impression sum{};
    const auto* const pixels = static_cast<const Uint8*>(picture->pixels);
    // A dot covers w * h / 64 pixels, so this weight turns the sum into a mean. At 160 by 160 that
    // is 400 pixels and a weight of 0.0025.
    const float each = 64.f / static_cast<float>(picture->w * picture->h);
    for (int y = 0; y < picture->h; ++y)
        for (int x = 0; x < picture->w * 3; ++x) {
            // Evaluated from left to right in whole numbers, so the row is rounded down before it
            // is multiplied by 8. At 160 by 160, y = 50 gives row 2 and thus 16; byte x = 200 is
            // pixel 66 in column 3. Together that is dot 19, and 200 % 3 selects its third
            // channel.
            const int dot = y * 8 / picture->h * 8 + x / 3 * 8 / picture->w;
            // Rows may be padded, hence pitch and not w * 3.
            sum[static_cast<std::size_t>(dot * 3 + x % 3)] +=
                each * static_cast<float>(pixels[y * picture->pitch + x]);
        }
    SDL_FreeSurface(picture);
    SDL_FreeSurface(read);
    return sum;
}

// Mean distance per channel, on the same scale of 0 to 255. It is 0 for equal pictures and does
// not depend on the order of the two.
float difference(const Impression& a, const Impression& b)
{
    float sum = 0;
    for (std::size_t i = 0; i < a.size(); ++i) sum += std::abs(a[i] - b[i]);
    return sum / static_cast<float>(a.size());
}

} // namespace

TEST_F(Pieces, NobodyInTheGameLooksLikeAnother)
{
    // Kept across the four pages, so that a hero is also compared with monsters, bosses and
    // companions.
    std::vector<std::pair<std::string, Impression>> everybody;
    for (const auto page : {Roster::Page::heroes, Roster::Page::monsters, Roster::Page::bosses,
                            Roster::Page::companions})
        for (const auto& [name, portrait] : Roster::figures(page)) {
            EXPECT_FALSE(name.empty()) << portrait;
            const Impression impression = impressionOf(portrait);
            // Comparing with those already seen covers each pair once: 100 figures make 4950
            // comparisons.
            for (const auto& [other, known] : everybody) {
                EXPECT_NE(name, other);
                EXPECT_GT(difference(impression, known), 2) << name << " and " << other;
            }
            everybody.emplace_back(name, impression);
        }
    // Without this, an empty roster would pass, having nothing to compare.
    EXPECT_GT(everybody.size(), 100u);
}
