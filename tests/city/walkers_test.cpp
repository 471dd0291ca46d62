#include "engine/Scene.hpp"
#include "game/App.hpp"
#include "game/city/PlayerNPCManager.hpp"
#include "game/player/GameData.hpp"
#include "game/role/HeroSprite.hpp"
#include "game/role/PetSprite.hpp"
#include "game/role/WalkMap.hpp"
#include "rehearsal/Client.hpp"

#include <gtest/gtest.h>

// Who walks in the city besides the player: his pet, and other players with theirs.
namespace {

// The city's ground, with two people on it.
class Town : public engine::Scene, public GameLayer
{
public:
    Town()
        : Scene("Town"),
          _map(add(engine::make<WalkMap>("scene/main/china/tilemap_china_town.tmx"))),
          _field(add(engine::make<engine::Node>()))
    {
        // The town's clock is the sum of its frames, so it starts at 0 and stands still between
        // calls of client.pass.
        everyFrame([this](double seconds) { _time += seconds; });
    }

    WalkMap& getTileMap() override { return _map; }
    engine::Node& field() override { return _field; }
    double time() const override { return _time; }
    const std::vector<RoleSprite*>& roles() const override { return _roles; }
    RoleSprite* getHero() const override { return nullptr; }
    std::vector<engine::Vec2> people() const override { return {{800, 500}, {1500, 700}}; }

    int pets() const
    {
        // Counts only direct children of the field, where pets are put beside their masters.
        return static_cast<int>(std::ranges::count_if(_field.children(), [](const auto& one) {
            return dynamic_cast<const PetSprite*>(one.get()) != nullptr;
        }));
    }

private:
    WalkMap& _map;
    engine::Node& _field;
    std::vector<RoleSprite*> _roles;
    double _time = 0;
};

class Walkers : public testing::Test
{
protected:
    // Members are built before this body runs, the client first and then the town, so both are
    // ready here.
    Walkers() { client.loop().scenes.replace(town); }

    // Somebody else on the same server, with a pet if it has a number.
    void join(const std::string& name, int hero, int pet)
    {
        player(hero).join(client.server(), name).mutable_info()->set_normal_def_pet_id(pet);
    }

    Client client{player()};
    std::shared_ptr<Town> town = engine::make<Town>();
};

TEST_F(Walkers, APetGoesWhereItsMasterWentAndLeavesWithHim)
{
    client.pass(0.1);
    const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(10001));
    const auto master = engine::make<HeroSprite>(*town, RoleData(card));
    master->setPosition(900, 500);
    town->field().add(master);
    // This master was put on the field by hand, so the test itself has to move him on with each
    // frame.
    town->everyFrame([&](double seconds) { master->update(seconds); });
    auto& pet =
        town->field().add(engine::make<PetSprite>(app.GameData->pets.get("19001"), *master));
    client.pass(1);
    const engine::Vec2 start = pet.position();
    EXPECT_NE(start, master->position());

    master->handleEvent(Events::UserClickMove({.destination = engine::Vec2{1300, 500}}));
    float farthest = 0;
    engine::Vec2 before = start;
    // 600 frames of 1/60 second make ten seconds. The longest step between two frames is kept, so
    // a single leap shows even if the pet ends in the right place.
    for (int i = 0; i < 600; ++i) {
        client.pass(1 / 60.0);
        farthest = std::max(farthest, length(pet.position() - before));
        before = pet.position();
    }
    EXPECT_EQ(master->position(), (engine::Vec2{1300, 500}));
    // The master stands at 1300, so the pet must have stopped between 10 and 150 behind him.
    EXPECT_GT(pet.x(), 1150);
    EXPECT_LT(pet.x(), 1290);
    EXPECT_LT(farthest, 10) << "it jumps";

    // Only the master is removed; the pet has to notice and go by itself.
    master->remove();
    client.pass(0.1);
    EXPECT_EQ(town->pets(), 0);
}

TEST_F(Walkers, OtherPlayersComeOneByOneStrollAndLeave)
{
    join("山竹", 4, 9001);
    join("慢慢", 1, 9002);
    client.pass(0.1);
    auto& crowd = town->add(engine::make<PlayerNPCManager>(*town));
    client.pass(1);
    ASSERT_EQ(crowd.npcs().size(), 1U);
    // Hero 4 comes back as role 10004, and hero 1 below as 10001.
    EXPECT_EQ(crowd.npcs()[0]->getRoleData().getRoleID(), 10004);
    client.pass(5);
    ASSERT_EQ(crowd.npcs().size(), 2U);
    EXPECT_EQ(crowd.npcs()[1]->getRoleData().getRoleID(), 10001);
    EXPECT_EQ(town->pets(), 1) << "9002 stays at home";

    // A weak pointer does not keep the walker alive, so its expiry at the end proves that nobody
    // holds him any more.
    const std::weak_ptr<RoleSprite> first = crowd.npcs()[0];
    const engine::Vec2 start = first.lock()->position();
    // 1 + 5 + 23 seconds make 29, just short of the half minute after which the first may go; the
    // crowd is then one below its limit.
    client.pass(23);
    EXPECT_EQ(crowd.npcs().size(), PlayerNPCManager::most - 1);
    EXPECT_NE(first.lock()->position(), start);
    client.pass(1.5); // the first may leave from half a minute on
    EXPECT_EQ(crowd.npcs().size(), PlayerNPCManager::most);

    // Nobody comes while another screen hides the city, but those who are there still leave.
    town->setVisible(false);
    client.pass(120);
    EXPECT_TRUE(crowd.npcs().empty());
    EXPECT_TRUE(first.expired());
    EXPECT_EQ(town->pets(), 0);
}

} // namespace
