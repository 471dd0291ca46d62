/*
 * Taps the screen where a figure or open ground is drawn and checks what the hero makes of it. The
 * tap goes through the client, from a point on the screen to an event in the hero's states. The
 * result is read from his target, his state and the rings at a figure's feet, mostly after a
 * moment for the fight to act on it.
 */
#include "tests/FightTest.hpp"

#include <algorithm>

// Where the player's finger sends his hero.
namespace {

class Taps : public FightTest
{
protected:
    void tap(const RoleSprite& role)
    {
        const engine::Rect body = role.armature().area();
        client.tap(role.armature().toScreen(body.middle()));
    }
    // Around the feet of whom the hero goes for.
    static int rings(const RoleSprite& role)
    {
        // Children that aren't armatures cast to null and don't count.
        return static_cast<int>(std::ranges::count_if(role.children(), [](const auto& child) {
            const auto* const effect = dynamic_cast<const engine::Armature*>(child.get());
            return effect && effect->armatureName() == "diying";
        }));
    }
};

TEST_F(Taps, OneOnAnEnemyIsTheEnemysAlone)
{
    RoleSprite& near = monster(6);
    RoleSprite& far = monster(9);
    // A nearer enemy is there, so going for the far one shows that the tap decides and not the
    // distance.
    tap(far);
    fight.pass(0.1);
    EXPECT_EQ(hero.getAttackTarget(), &far);
    EXPECT_TRUE(hero.getFSM().is(StateType::Attack)) << "and doesn't just walk there";
    EXPECT_EQ(rings(far), 1);

    tap(near);
    fight.pass(0.1);
    EXPECT_EQ(hero.getAttackTarget(), &near);
    EXPECT_EQ(rings(far), 0);
    EXPECT_EQ(rings(near), 1);

    client.tap(fight.scene().field().toScreen(hero.position() - engine::Vec2{200, 0}));
    fight.pass(0.1);
    EXPECT_TRUE(hero.getFSM().is(StateType::Run));
    EXPECT_EQ(rings(near), 0);
}

TEST_F(Taps, OneThatHasToWaitCostsNoSkill)
{
    const auto skill = Skill::create(hero.getRoleData().row->auto_skills.front(), 1);
    ASSERT_TRUE(skill);
    hero.autoSkills().set({skill});
    // Neither tap may use the skill up while he is stunned. At 1.2 s the stun of 1 s is over, and
    // he attacks without a third tap.
    hero.handleEvent(Events::Stop({.duration = 1}));
    tap(monster(6));
    tap(monster(9));
    EXPECT_TRUE(skill->ready(fight.scene().time()));
    fight.pass(1.2);
    EXPECT_TRUE(hero.getFSM().is(StateType::Attack));
}

TEST_F(Taps, NoneCountsBeforeTheFightNorInTheArena)
{
    class Arena : public OpenGround
    {
        bool takesTaps() const override { return false; }
    };
    const auto answers = [this](std::unique_ptr<Stage> stage, bool started) {
        const auto scene = engine::make<BattleScene>(std::move(stage));
        client.loop().scenes.replace(scene);
        if (started) scene->start();
        client.pass(1);
        const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(13011));
        const auto enemy = engine::make<MonsterSprite>(*scene, RoleData(card));
        enemy->setPosition(scene->getHero()->position() + engine::Vec2{400, 0});
        scene->join(enemy);
        tap(*enemy);
        // He may go for it by himself.
        const StackFSM& doing = scene->getHero()->getFSM();
        // An attack alone says little. The message kept with his state tells whether the tap
        // caused it, and no time has passed since then.
        return doing.hasState() && doing.currentState()->msg().is(Events::UserClickAttack);
    };
    EXPECT_TRUE(answers(std::make_unique<OpenGround>(), true));
    EXPECT_FALSE(answers(std::make_unique<OpenGround>(), false));
    EXPECT_FALSE(answers(std::make_unique<Arena>(), true));
}

} // namespace
