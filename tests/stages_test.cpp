/*
 * Plays a stage through PveManager and compares the client's account of it with the server's. The
 * fixture puts a Witness in the place of the usual battle HUD, so a fight runs without anybody
 * tapping dialogs away, and what would have been shown can be read afterwards. One test follows a
 * won fight back to the city, the other makes sure that a refused one changes nothing.
 */
#include "Fight.pb.h"
#include "game/App.hpp"
#include "game/Huds.hpp"
#include "game/battle/BattleHud.hpp"
#include "game/battle/PveManager.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "rehearsal/Fight.hpp"

#include <gtest/gtest.h>

// Whole fights from the request to the report, against the server.
namespace {

// Remembers what the player would see.
class Witness : public BattleHud
{
public:
    // Goes on at once, since nobody is there to dismiss the dialog and the fight would wait for
    // it. Of several lines the first is kept.
    void speak(const define::Dialog& lines, Then<> then) override
    {
        spoken.push_back(lines.front().dialog_info);
        then();
    }
    void showStars(int stars) override { shownStars = stars; }
    void showResult(const FightResult& shown) override { result = shown; }

    std::vector<std::string> spoken;
    int shownStars = 0;
    std::optional<FightResult> result;
};

class Stages : public testing::Test
{
protected:
    Stages()
    {
        huds()["UIBattle"] = [] { return engine::make<Witness>(); };
    }
    ~Stages() override { huds() = known_; }

    static Witness& witness(const Fight& fight)
    {
        // The cast is to a reference, so a HUD of another kind throws instead of giving a null
        // pointer.
        return dynamic_cast<Witness&>(fight.scene().hud());
    }

private:
    // Copied before the constructor's body changes the entry, so the destructor can put the usual
    // HUDs back for other tests.
    const std::map<std::string_view, std::function<std::shared_ptr<BattleHud>()>> known_ = huds();
};

TEST_F(Stages, AWonFightIsToldPaidAndLeadsBackToTheCity)
{
    Client client(player().withLevel(10).withHero(1003, 1, 10));
    app.GameSession->setPVEFightCards({.pet_id = {}, .slave_type = {{1003, 1}}});
    const PlayerInfo& me = app.GameSession->getPlayerInfo();
    const int coins = me.coin;
    const int energy = me.energy;

    bool begun = false;
    app.PveManager->startFight(10101, {engine::forever, [&](bool agreed) { begun = agreed; }});
    Fight fight(client);
    EXPECT_TRUE(begun);
    // The energy is gone as soon as the fight has begun, before it is played.
    EXPECT_EQ(me.energy, energy - app.GameData->sections.get(10101).getEnergyRequire());
    EXPECT_TRUE(fight.play().won);
    client.pass(0.1);

    const Witness& seen = witness(fight);
    EXPECT_EQ(seen.spoken, (std::vector<std::string>{"新来的？会打架吗？",
                                                     "别打了别打了……我们就想找个安静地方睡觉。"}));
    ASSERT_TRUE(seen.result);
    EXPECT_TRUE(seen.result->won);
    EXPECT_EQ(seen.result->stars, seen.shownStars);
    EXPECT_EQ(seen.result->cards.size(), 2u);
    EXPECT_GT(seen.result->reply->coinreward(), 0);
    EXPECT_EQ(me.coin, coins + seen.result->reply->coinreward());
    EXPECT_EQ(client.player().sections().at(10101).star(), seen.result->stars);
    EXPECT_EQ(app.GameData->sections.get(10101).star, seen.result->stars);

    fight.scene().leaveFor(10102);
    client.passUntilScene("MainScene");
    EXPECT_EQ(app.GameSession->getNextSectionId(), 10102);
}

TEST_F(Stages, ARefusedFightLeavesThePlayerWhereHeIs)
{
    Client client(player());
    // An empty optional isn't equal to false, so a callback that was never called doesn't pass for
    // a refusal. The player must also be told why and still be in the city.
    const auto refused = [&](int section) {
        std::optional<bool> told;
        app.PveManager->startFight(section, {engine::forever, [&](bool agreed) { told = agreed; }});
        client.pass(1);
        return told == false && client.scene().name() == "MainScene" && !client.toast().empty();
    };
    EXPECT_TRUE(refused(10105)) << "the stages before it aren't won";

    PlayerSectionInfo& stage = app.GameData->sections.get(10101);
    // The old waves are kept and put back at the end, because the stage belongs to the shared
    // GameData.
    const std::string waves = std::exchange(stage.enemySetting, "1|0|nobody=1|0|0");
    const int energy = client.player().info().energy();
    EXPECT_TRUE(refused(10101)) << "nobody can read its waves";
    EXPECT_EQ(client.player().info().energy(), energy) << "and it has cost nothing";
    stage.enemySetting = waves;
}

} // namespace
