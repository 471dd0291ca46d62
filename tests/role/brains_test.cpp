/*
 * Sets up small fights and watches whom the figures attack and where they go. Tests place
 * mercenaries and monsters at distances from the hero in tiles, let the fight run for a while or
 * frame by frame, and read targets, positions and states. Blows are often handed over as Hurt
 * events, so that a test decides who strikes whom and when. The monsters' kinds are partly
 * searched for in the game data by what they can do.
 */
#include "tests/FightTest.hpp"
#include "game/role/SlaveSprite.hpp"

// How figures think: whom they fight, whom they follow and when they let go.

class BrainTest : public FightTest
{
protected:
    // A mercenary of the hero's, so many tiles to his right.
    RoleSprite& mercenary(int place, float tiles)
    {
        const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(11001), 10);
        const auto one = engine::make<SlaveSprite>(fight.scene(), RoleData(card));
        fight.scene().setServant(place, one);
        // Distances are given in tiles of 48 units: 3 tiles are 144 units to the right, and a
        // negative number puts him on the left.
        one->setPosition(hero.position() + engine::Vec2{48 * tiles, 0});
        return *one;
    }

    // Somebody who stands there and has all the time in the world.
    RoleSprite& idler(float tiles)
    {
        RoleSprite& one = monster(tiles, 16023);
        // Without attack or speed he stays where he was put, so his distance to the others changes
        // only when they move.
        one.getRoleData().attributes().pAtk = 0;
        one.getRoleData().attributes().movSpd = 0;
        return one;
    }

    float tilesBetween(const RoleSprite& one, const RoleSprite& other)
    {
        return length(one.position() - other.position()) / 48;
    }
};

TEST_F(BrainTest, AMercenaryWalksBackToHisHeroOrIsSimplyThereAgain)
{
    // From 25 tiles away he walks back, and from 33 he appears beside his hero at once, so the
    // limit lies somewhere between.
    const struct
    {
        float tiles;
        bool walks;
    } cases[]{{25, true}, {33, false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.tiles);
        RoleSprite& slave = mercenary(1, one.tiles);
        // In the first case the enemy is far off. In the second he stands only 2 tiles beyond the
        // mercenary, who still has to return to his hero and not begin a fight there.
        const RoleSprite& enemy = idler(one.walks ? 60 : one.tiles + 2);
        float longest = 0;
        for (int i = 0; i < 60 * 6; ++i) {
            const engine::Vec2 before = slave.position();
            fight.pass(1 / 60.0);
            // The longest way covered in a single frame, in tiles. Walking stays below one tile in
            // a sixtieth of a second, while a jump back from 33 tiles covers many at once. That is
            // how the two are told apart.
            longest = std::max(longest, length(slave.position() - before) / 48);
        }
        EXPECT_EQ(longest < 1, one.walks);
        EXPECT_LT(tilesBetween(slave, hero), 4);
        EXPECT_EQ(enemy.getCurrentHP(), enemy.getBaseHP()) << "nobody fights out of his sight";
    }
}

TEST_F(BrainTest, NobodyHidesAnotherWhereThereIsRoom)
{
    idler(8);
    RoleSprite* const troupe[]{&hero, &mercenary(1, -1), &mercenary(2, -2)};
    // Nobody's blows shall count, so that the enemy is still there when the figures have taken
    // their places.
    for (RoleSprite* const one : troupe) one->getRoleData().attributes().pAtk = 0;
    fight.pass(6);
    for (const RoleSprite* const one : troupe)
        for (const RoleSprite* const other : troupe) {
            const engine::TileCoord here = one->getTile();
            const engine::TileCoord there = other->getTile();
            // Two figures have to be at least two tiles apart in one direction, across or down.
            // Each is also compared with itself, which the first condition lets pass.
            EXPECT_TRUE(one == other || std::abs(here.x - there.x) > 1 ||
                        std::abs(here.y - there.y) > 1);
        }
}

TEST_F(BrainTest, WhoeverStrikesTheHeroHasHisMercenariesUponHim)
{
    RoleSprite& first = idler(5);
    RoleSprite& slave = mercenary(1, 3);
    fight.pass(1);
    ASSERT_EQ(slave.getAttackTarget(), &first);
    RoleSprite& second = idler(19); // a long way, on which he can change his mind
    // The event alone tells of the blow, and the attacker needn't be near. The mercenary is on his
    // way to the first enemy and has to turn to this one.
    hero.handleEvent(Events::Hurt({.attacker = second}));
    fight.pass(1);
    EXPECT_EQ(slave.getAttackTarget(), &second);
    hero.handleEvent(Events::Hurt({.attacker = first}));
    fight.pass(0.5);
    EXPECT_EQ(slave.getAttackTarget(), &second) << "who helps already goes on";
}

// Most monsters want to the headquarters, and only fight whoever holds them up.
TEST_F(BrainTest, AMonsterOnItsWayFightsOnlyWhoStrikesItAndNotForLong)
{
    const auto& cards = app.GameData->cards;
    // Looks for any monster of this type that can strike at all, so the test doesn't depend on one
    // number in the data. The extra part is checked first, as not every card has it.
    const auto walker = std::ranges::find_if(cards, [](const auto& card) {
        return card.second.extra_monster && card.second.extra_monster->mst_type == 1 &&
               !card.second.normal_attack.empty();
    });
    ASSERT_NE(walker, cards.end());
    RoleSprite& one = monster(36, std::stoi(walker->first));
    RoleSprite& slave = mercenary(1, 0);
    fight.pass(0.5);
    EXPECT_FALSE(one.getAttackTarget());
    one.handleEvent(Events::Hurt({.attacker = hero}));
    fight.pass(0.5);
    EXPECT_EQ(one.getAttackTarget(), &hero);
    // A second attacker doesn't draw it away from the first.
    one.handleEvent(Events::Hurt({.attacker = slave}));
    fight.pass(0.5);
    EXPECT_EQ(one.getAttackTarget(), &hero);
    // Now 3.5 seconds have passed since the hero's blow and 3 since the mercenary's. It has let go
    // by then and is running on.
    fight.pass(2.5);
    EXPECT_FALSE(one.getAttackTarget());
    EXPECT_TRUE(one.getFSM().is(StateType::Run));
}

// It has half a second at the gate before it is seen to be inside.
TEST_F(BrainTest, ABonusThatIsThrownBackFromTheGateRunsThereAgain)
{
    const auto& cards = app.GameData->cards;
    const auto bonus = std::ranges::find_if(cards, [](const auto& card) {
        return card.second.extra_monster &&
               card.second.extra_monster->mst_type == Consts::AIType::BonusMonster;
    });
    ASSERT_NE(bonus, cards.end());
    RoleSprite& one = monster(5, std::stoi(bonus->first));
    const engine::Vec2 gate = fight.scene().getHeroEntry()->position();
    // Far past the end of its road, so that it heads for the gate and not for a corner that it has
    // passed.
    one.road().corner = 99; // the last ones are behind it
    one.setPosition(gate + engine::Vec2{48, 0});
    // Goes frame by frame, for a second at most, and stops as soon as it stands still. A longer
    // step could use up the half second at the gate.
    for (int i = 0; i < 60 && !one.getFSM().is(StateType::Idle); ++i) fight.pass(1 / 60.0);
    ASSERT_EQ(one.position(), gate);
    // Thrown 15 tiles back while it waits. It must give up waiting and run again, although its
    // road still counts as finished.
    one.setPosition(gate + engine::Vec2{48 * 15, 0});
    fight.pass(1);
    EXPECT_TRUE(one.getFSM().is(StateType::Run));
}

TEST_F(BrainTest, NormalAttacksGoThroughTheirSequences)
{
    const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(10004));
    const SlaveSprite archer(fight.scene(), RoleData(card)); // knows two blows
    AttackAnimationMgr both("2#1|2", archer.armature());
    // The movements go 1, 2, 1, 2. advance() returns true only when the sequence is through and
    // begins anew, and three rounds show that it does so again and again.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(both.getCurrentAttackAnimation(), "attack_1_1");
        EXPECT_FALSE(both.isLastAnimationInSequence());
        EXPECT_FALSE(both.advance());
        EXPECT_EQ(both.getCurrentAttackAnimation(), "attack_1_2");
        EXPECT_TRUE(both.isLastAnimationInSequence());
        EXPECT_TRUE(both.advance());
    }
    // A single movement, none, one that the list itself forbids, and one that the figure lacks.
    const std::pair<const char*, const char*> single[]{
        {"skill_1", "skill_1"}, {"", "attack_1_1"}, {"1#1|2", "attack_1_1"}, {"3#2", "attack_1_1"}};
    // Whatever can't be used falls back to attack_1_1. Each of these has one movement only, so the
    // first advance() already ends the sequence.
    for (const auto& [ani, movement] : single) {
        AttackAnimationMgr plain(ani, archer.armature());
        EXPECT_EQ(plain.getCurrentAttackAnimation(), movement) << ani;
        EXPECT_TRUE(plain.advance()) << ani;
    }
}
