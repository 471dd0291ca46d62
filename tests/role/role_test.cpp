/*
 * Sends events to single figures, lets simulated time pass and checks in which state they are and
 * where they stand. An order or a stun goes in by handleEvent, the figure's states decide whether
 * it replaces what he is doing, and the clock then carries the movement out. States can be read
 * right after an event, but positions change only with a pass.
 */
#include "tests/FightTest.hpp"

// What a figure does, and what may interrupt it.

TEST_F(FightTest, EventsInterruptWhatWeighsLess)
{
    RoleSprite& enemy = monster(30);
    StackFSM& doing = hero.getFSM();
    ASSERT_TRUE(doing.is(StateType::Idle));

    hero.attack({.target = enemy, .skill = hero.normalAttack()});
    EXPECT_TRUE(doing.is(StateType::Attack));
    // A blow on somebody who fights is forgotten; a player's order isn't refused.
    EXPECT_TRUE(hero.handleEvent(Events::Hurt({.attacker = enemy})));
    EXPECT_TRUE(doing.is(StateType::Attack));
    EXPECT_TRUE(hero.handleEvent(Events::UserClickMove({.destination = enemy.position()})));
    EXPECT_TRUE(doing.is(StateType::Run));

    // Stunned, he remembers where to go.
    hero.handleEvent(Events::Stop({.duration = 1}));
    EXPECT_TRUE(doing.is(StateType::Stop));
    EXPECT_FALSE(hero.handleEvent(Events::UserClickMove({.destination = hero.position()})));
    const float x = hero.x();
    // 0.9 s lie within the stun of 1 s; the 0.3 s below bring it to 1.2 s, past its end.
    fight.pass(0.9);
    EXPECT_EQ(hero.x(), x);
    fight.pass(0.3);
    EXPECT_FALSE(doing.is(StateType::Stop));

    hero.handleEvent(Events::Dead());
    EXPECT_FALSE(hero.canHandleEvent(Events::Stop()));
    EXPECT_FALSE(hero.canHandleEvent(Events::Dead()));
}

TEST_F(FightTest, NobodyStrikesBeforeTheFightHasBegun)
{
    const Fight next(client, std::make_unique<OpenGround>());
    RoleSprite& caller = next.hero();
    // With nothing to cast he'd have no reason to strike, and the loop below would prove little.
    ASSERT_TRUE(caller.autoSkills().next());
    const auto enemy = engine::make<MonsterSprite>(
        next.scene(), RoleData(CardInfo::newByMonster(app.GameData->cards.get(13011))));
    enemy->setPosition(caller.position() + engine::Vec2{200, 0});
    next.scene().join(enemy);
    while (!next.scene().getFightState()) {
        EXPECT_FALSE(caller.getFSM().is(StateType::Attack));
        client.pass(1 / 60.0);
    }
    client.pass(0.5);
    EXPECT_TRUE(caller.getFSM().is(StateType::Attack));
}

TEST_F(FightTest, AHeroWalksWhereHeIsSentAtHisSpeed)
{
    const engine::Vec2 start = hero.position();
    const engine::Vec2 goal = start + engine::Vec2{480, 96};
    hero.handleEvent(Events::UserClickMove({.destination = goal}));
    fight.pass(1);
    // Speed counts tiles a second, and a tile is 48 pixels wide. The goal is about 490 pixels
    // away, so arriving within 3 s takes at least 3.4 tiles a second.
    const double speed = hero.getRoleData().getMovSpd() * 48;
    EXPECT_NEAR(length(hero.position() - start), speed, speed * 0.05);
    fight.pass(2);
    EXPECT_EQ(hero.position(), goal);
    EXPECT_TRUE(hero.getFSM().is(StateType::Idle));
}

TEST_F(FightTest, NobodyStandsInAnother)
{
    for (int i = 0; i < 6; ++i)
        monster(8 + static_cast<float>(i)).getRoleData().attributes().pAtk = 0;
    fight.pass(4);
    std::vector<engine::TileCoord> taken;
    for (const RoleSprite* const role : fight.scene().roles()) {
        // Who is still walking may cross a tile that somebody holds.
        if (role->isBuilding() || role->isDead() || role->isMoving()) continue;
        EXPECT_EQ(std::ranges::find(taken, role->getTile()), taken.end());
        taken.push_back(role->getTile());
    }
}
