/*
 * Applies effects and movement events to figures of a running fight and compares health,
 * attributes, position and state before and after some time. The short way hands a single effect
 * to Effects::apply; the longer one starts a real attack and runs a text of events in it, or casts
 * whole skills by a click. Times are chosen to fall between two ticks or well beside an end, so
 * that a frame more or less doesn't matter. Figures often live on from one case of a loop to the
 * next, so loops restore what the former case changed.
 */
#include "tests/FightTest.hpp"
#include "game/role/Effects.hpp"
#include "game/role/SkillEvents.hpp"
#include "game/role/SlaveSprite.hpp"
#include "game/role/StateAttack.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

// What skills do to those they reach, and when.

using namespace testing;

class SkillTest : public FightTest
{
protected:
    // Lets one effect work on somebody.
    void apply(RoleSprite& target, const std::string& id, double percent, double duration = 0)
    {
        SkillEffect effect;
        effect.effect_id = id;
        effect.percent = percent;
        if (duration > 0) effect.duration = duration;
        // A new Blow each time, so nothing that an earlier effect dealt is carried over. The hero
        // is the caster even when he is the target too.
        Blow blow{.caster = &hero};
        Effects::apply(blow, target, effect);
    }

    // Somebody who stands there, does nothing and takes long to fell.
    RoleSprite& dummy(float tiles)
    {
        RoleSprite& one = monster(tiles, sturdiest());
        one.getRoleData().attributes().pAtk = 0;
        one.getRoleData().attributes().movSpd = 0;
        return one;
    }

    // The card with the highest base health. Cards of another mst_type and those without a normal
    // attack rate as 0, so they lose to anybody who qualifies.
    static int sturdiest()
    {
        const auto health = [](const auto& card) {
            const bool walks =
                card.second.extra_monster && card.second.extra_monster->mst_type == 1;
            return walks && !card.second.normal_attack.empty() ? card.second.base_hp.low() : 0;
        };
        const auto& cards = app.GameData->cards;
        return std::stoi(std::ranges::max_element(cards, {}, health)->first);
    }

    // The hero in an attack whose movement says what the test wants.
    StateAttack& attacking(RoleSprite& enemy)
    {
        // He mustn't walk up to the enemy or miss, so that what is seen comes from the events the
        // test runs.
        hero.getRoleData().attributes().movSpd = 0;
        hero.getRoleData().attributes().rHit = 1e6;
        hero.changeDirectionTo(enemy.position());
        hero.handleEvent(Events::UserClickSkill({.target = enemy, .skill = hero.normalAttack()}));
        // The order must have led into an attack, or there is no state to return. Tests that come
        // here again pop the last attack first.
        return *hero.getFSM().getRecent<StateAttack>();
    }
};

TEST_F(SkillTest, AttributesChangeForAWhile)
{
    using Attributes = BattleAttributes;
    const struct
    {
        const char* effect;
        double Attributes::*attribute;
        // What 20 percent make of the value: 1 - 0.2 or 1 + 0.2.
        double factor;
    } cases[]{{"arm_decrease", &Attributes::pDef, 0.8},  {"mr_decrease", &Attributes::mDef, 0.8},
              {"ms_decrease", &Attributes::movSpd, 0.8}, {"as_decrease", &Attributes::atkSpd, 0.8},
              {"cs_increase", &Attributes::rCrt, 1.2},   {"pa_decrease", &Attributes::pAtk, 0.8},
              {"tgs_increase", &Attributes::rTgs, 1.2},  {"ma_decrease", &Attributes::mAtk, 0.8}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.effect);
        const double before = hero.getRoleData().getBaseData().*one.attribute;
        ASSERT_GT(before, 0);
        apply(hero, one.effect, 20, 2);
        fight.pass(1);
        EXPECT_NEAR(hero.getRoleData().get(one.attribute), before * one.factor, before * 1e-9);
        // The same again takes its place and begins anew.
        apply(hero, one.effect, 20, 2);
        // Now it is 2.5 s after the first, which would have ended at 2 s, and 1.5 s into the
        // second. Had the two added up, a decrease would give 0.64 instead of 0.8. The second ends
        // at 3 s, so at 3.5 s the old value is back.
        fight.pass(1.5);
        EXPECT_NEAR(hero.getRoleData().get(one.attribute), before * one.factor, before * 1e-9);
        fight.pass(1);
        EXPECT_NEAR(hero.getRoleData().get(one.attribute), before, before * 1e-9);
    }
}

TEST_F(SkillTest, SomeEffectsWorkEverySecond)
{
    const int whole = hero.getBaseHP();
    for (const char* const effect : {"burn", "poison", "hp_decrease"}) {
        SCOPED_TRACE(effect);
        hero.setCurrentHP(whole);
        apply(hero, effect, 10, 3);
        // A tenth of the full health goes each second: one tick by 1.5 s leaves 0.9, and by 4.5 s
        // the three ticks leave 0.7. The tolerance grows with the ticks, as each may round.
        fight.pass(1.5);
        EXPECT_NEAR(hero.getCurrentHP(), 0.9 * whole, 1);
        fight.pass(3);
        EXPECT_NEAR(hero.getCurrentHP(), 0.7 * whole, 3);
    }
    hero.setCurrentHP(whole / 2);
    apply(hero, "hp_increase", 20, 5);
    // Two ticks of 20 percent lift half to 0.9. The other three would lead far beyond the whole,
    // where healing stops.
    fight.pass(2.5);
    EXPECT_NEAR(hero.getCurrentHP(), 0.9 * whole, 2);
    fight.pass(3);
    EXPECT_EQ(hero.getCurrentHP(), whole);
}

TEST_F(SkillTest, AStunnedFigureStandsUntilItIsOver)
{
    for (const char* const effect : {"dizzy", "bind"}) {
        SCOPED_TRACE(effect);
        hero.handleEvent(
            Events::UserClickMove({.destination = hero.position() + engine::Vec2{400, 0}}));
        apply(hero, effect, 0, 1);
        // A moment for the stun to take hold before the position is noted. At 0.9 s of 1 s he
        // still hasn't moved; at 1.3 s he is under way again, though nobody repeated the order.
        fight.pass(0.1);
        const float x = hero.x();
        fight.pass(0.8);
        EXPECT_EQ(hero.x(), x);
        fight.pass(0.4);
        EXPECT_GT(hero.x(), x);
        fight.pass(3);
    }
}

TEST_F(SkillTest, ShieldsThornsAndInvincibilityMeetDamage)
{
    RoleSprite& enemy = dummy(5);
    const auto loses = [&](int amount) {
        const int before = hero.getCurrentHP();
        hero.setDamageX(&enemy, amount, false, true);
        return before - hero.getCurrentHP();
    };
    // 40 percent are held off, so 100 cost 60. After 2.5 s the 2 s are over and the full 100
    // count.
    apply(hero, "dmg_resistance", 40, 2);
    EXPECT_EQ(loses(100), 60);
    fight.pass(2.5);
    EXPECT_EQ(loses(100), 100);

    const int whole = enemy.getCurrentHP();
    // He still loses the whole 50; the rebound takes 30 percent of it, 15, from the attacker.
    apply(hero, "dmg_rebound", 30, 2);
    EXPECT_EQ(loses(50), 50);
    EXPECT_EQ(enemy.getCurrentHP(), whole - 15);
    fight.pass(2.5);

    apply(hero, "invincible", 0, 2);
    EXPECT_EQ(loses(100), 0);
    // A negative amount heals. He has lost 60 + 100 + 50 = 210 points by now, so 100 would have
    // room to work, but being invincible keeps that out as well.
    EXPECT_EQ(loses(-100), 0);
    fight.pass(2.5);
    EXPECT_EQ(loses(100), 100);
}

TEST_F(SkillTest, ThornsPrickWhoHurtsHimself)
{
    // The hero casts both on himself. The first tick burns 60 percent and its rebound takes as
    // much again, 120 percent together, so one tick is enough. Without the rebound he'd have 40
    // percent left at 1.5 s.
    apply(hero, "dmg_rebound", 100, 9);
    apply(hero, "burn", 60, 9);
    fight.pass(1.5);
    EXPECT_TRUE(hero.isDead());
}

TEST_F(SkillTest, WhoDiesOnThornsDrinksNothing)
{
    RoleSprite& enemy = dummy(2);
    apply(enemy, "dmg_rebound", 1e6, 9);
    Blow blow{.caster = &hero};
    SkillEffect effect;
    effect.percent = 100;
    effect.effect_id = "p_damage";
    while (blow.dealt == 0) Effects::apply(blow, enemy, effect); // a blow may miss
    ASSERT_TRUE(hero.isDead());
    // The same blow goes on, with its dealt no longer zero, so there is something to drink from.
    // The healing mustn't bring the dead hero back.
    effect.effect_id = "suck_blood";
    Effects::apply(blow, enemy, effect);
    EXPECT_TRUE(hero.isDead());
}

// A shield that can take so much in all is gone when it has.
TEST_F(SkillTest, AShieldWearsOut)
{
    SkillEffect effect;
    effect.effect_id = "dmg_resistance";
    effect.value = 100;
    effect.duration = 60;
    Blow blow{.caster = &hero};
    Effects::apply(blow, hero, effect);
    const int whole = hero.getCurrentHP();
    hero.setDamageX(nullptr, 60, false, true);
    fight.pass(0.1);
    // 40 of the 100 are left, yet this blow of 60 is held off whole. It uses the shield up, and
    // the next one costs all its 60.
    hero.setDamageX(nullptr, 60, false, true);
    EXPECT_EQ(hero.getCurrentHP(), whole);
    fight.pass(0.1);
    hero.setDamageX(nullptr, 60, false, true);
    EXPECT_EQ(hero.getCurrentHP(), whole - 60);
}

TEST_F(SkillTest, OfOneGroupTheStrongerWorks)
{
    SkillEffect weak;
    weak.effect_id = "bind";
    weak.group_id = 1;
    weak.group_priority = 2;
    weak.duration = 2;
    SkillEffect strong = weak;
    strong.effect_id = "dizzy";
    strong.group_priority = 1;
    Blow blow{.caster = &hero};
    Effects::apply(blow, hero, strong);
    // The smaller group_priority is the stronger. The weaker effect comes second here and is
    // turned away.
    Effects::apply(blow, hero, weak);
    EXPECT_TRUE(hero.buffs().has("dizzy"));
    EXPECT_FALSE(hero.buffs().has("bind"));
}

TEST_F(SkillTest, WhatMovementsSayThrowsAndCarriesFigures)
{
    RoleSprite& enemy = dummy(2);
    const engine::Vec2 start = hero.position();
    const struct
    {
        const char* text;
        float x; // where the hero comes to, in tiles
    } cases[]{{"dash=0.2", 3.3f}, {"move=rush", 1}, {"jump=96,80", 2}};
    // A jump of 96 pixels is two tiles of 48, and a rush ends about one tile before the enemy, who
    // stands two away. Each is over within 0.7 s, with the figure back on the ground.
    for (const auto& one : cases) {
        SCOPED_TRACE(one.text);
        hero.setPosition(start);
        runSkillEvents(attacking(enemy), one.text);
        fight.pass(0.7);
        EXPECT_NEAR((hero.x() - start.x) / 48, one.x, 0.6);
        EXPECT_EQ(hero.armature().y(), 0);
        if (hero.getFSM().is(StateType::Attack)) hero.getFSM().popState();
        fight.pass(0.1);
    }

    hero.setPosition(start);
    // Nobody who strikes is thrown about.
    if (enemy.getFSM().is(StateType::Attack)) enemy.getFSM().popState();
    // The enemy is to land 120 pixels further off. At 0.15 s it is still in the air, higher than
    // 50, and at 1.15 s it has come down.
    runSkillEvents(attacking(enemy), "fly=120,90;hit");
    const float x = enemy.x();
    fight.pass(0.15);
    EXPECT_GT(enemy.armature().y(), 50);
    fight.pass(1);
    EXPECT_NEAR(enemy.x(), x + 120, 1);
    EXPECT_EQ(enemy.armature().y(), 0);
}

TEST_F(SkillTest, AnArrowNeedsItsTimeAndHitsWhoIsInItsWay)
{
    RoleSprite& enemy = dummy(8);
    const auto shoot = [&](const RoleSprite& victim) {
        const int before = victim.getCurrentHP();
        runSkillEvents(attacking(enemy), "fire=" + hero.getRoleData().armature + "_shot,1");
        fight.pass(0.05);
        EXPECT_EQ(victim.getCurrentHP(), before);
        fight.pass(0.22);
        EXPECT_LT(victim.getCurrentHP(), before);
        if (hero.getFSM().is(StateType::Attack)) hero.getFSM().popState();
    };
    shoot(enemy);
    const int left = enemy.getCurrentHP();
    // The attack still aims at the enemy eight tiles away, but the newcomer at four stands in
    // between and takes the arrow, so the first loses nothing.
    shoot(dummy(4));
    EXPECT_EQ(enemy.getCurrentHP(), left);
}

TEST_F(SkillTest, BulletsOfEachKindHitWhomTheyShould)
{
    RoleSprite& near = dummy(2);
    RoleSprite& far = dummy(4);
    const struct
    {
        int kind;
        // Whether the one at two tiles and the one at four lose health. The bullet is aimed at the
        // near one, so hitsFar tells whether others are hit too. Kinds 7 and 8 hurt neither in the
        // time given.
        bool hitsNear, hitsFar;
    } cases[]{{1, true, false}, {2, true, true},  {3, true, true},   {4, true, true},
              {5, true, false}, {6, true, false}, {7, false, false}, {8, false, false}};
    const auto storm = Skill::create("skill_zs_7", 1);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.kind);
        StateAttack& attack = attacking(near);
        const int nearHad = near.getCurrentHP();
        const int farHad = far.getCurrentHP();
        const std::string bullet = hero.getRoleData().armature + "_strike";
        attack.role().hits().fireBullet({bullet, one.kind, "attack_mark", {}, {}}, storm, &near);
        fight.pass(0.25); // his own blow falls after that
        EXPECT_EQ(near.getCurrentHP() < nearHad, one.hitsNear);
        EXPECT_EQ(far.getCurrentHP() < farHad, one.hitsFar);
        if (hero.getFSM().is(StateType::Attack)) hero.getFSM().popState();
    }
}

TEST_F(SkillTest, ABlowIsHeardWhenItFalls)
{
    RoleSprite& enemy = dummy(1);
    attacking(enemy);
    const int before = enemy.getCurrentHP();
    // Goes frame by frame, since the sound mustn't come before the health drops. The limit of 10 s
    // ends a fight in which no blow lands.
    while (enemy.getCurrentHP() == before) {
        EXPECT_THAT(client.loop().sound.lastEffect(), Not(HasSubstr("effectaudio/attack_")));
        fight.pass(1 / 60.0);
        ASSERT_LT(fight.scene().time(), 10);
    }
    fight.pass(2 / 60.0);
    EXPECT_THAT(client.loop().sound.lastEffect(), HasSubstr("effectaudio/attack_"));
}

// Between two blows a hero is free for one frame only. He mustn't miss it, whatever his rhythm is.
TEST_F(SkillTest, HeroesCastByThemselvesAsSoonAsTheyCan)
{
    RoleSprite& enemy = dummy(7);
    for (const int id : {10001, 10004, 10005}) {
        SCOPED_TRACE(id);
        const define::Card& row = app.GameData->cards.get(id);
        const auto one =
            engine::make<SlaveSprite>(fight.scene(), RoleData(CardInfo::newByMonster(row, 10)));
        const auto skill = Skill::create(row.auto_skills.front(), 1);
        skill->setLastUseTime(fight.scene().time());
        one->autoSkills().set({skill});
        one->setPosition(hero.position());
        fight.scene().join(one);
        for (int i = 0; i < 60 * 30; ++i) {
            // Refilled before each frame, or the enemy could fall within the half minute and leave
            // nobody to cast at.
            enemy.setCurrentHP(enemy.getBaseHP());
            fight.pass(1 / 60.0);
            // Negative while the skill cools down, then the seconds it has been ready in vain. A
            // hero who keeps missing his free frame lets this grow to 5.
            ASSERT_LT(fight.scene().time() - skill->readyAt(), 5);
        }
        fight.scene().enterEntry(*one);
        fight.pass(1 / 60.0);
    }
}

TEST_F(SkillTest, TimeGoesOnWhenAHeroFallsInHisGreatMoment)
{
    ASSERT_TRUE(hero.useSkill(1));
    fight.pass(0.4);
    ASSERT_LT(client.clock().scale(), 1);
    hero.setDamage(hero.getCurrentHP(), false);
    // His death must end the slow motion too, or the fight would crawl on without him.
    hero.handleEvent(Events::Dead());
    fight.pass(0.5);
    EXPECT_EQ(client.clock().scale(), 1);
    EXPECT_TRUE(fight.scene().getTileMap().visible());
}

// --- What some models add to their movements

TEST_F(SkillTest, StepsOfAMovementCarryTheFigure)
{
    const auto archer = engine::make<SlaveSprite>(
        fight.scene(), RoleData(CardInfo::newByMonster(app.GameData->cards.get(10004))));
    archer->setPosition(hero.position() - engine::Vec2{96, 0});
    fight.scene().join(archer);
    RoleSprite& enemy = dummy(6);
    archer->changeDirectionTo(enemy.position());
    const float x = archer->x();
    const engine::Armature& body = archer->armature();
    archer->handleEvent(Events::UserClickSkill({.target = enemy, .skill = archer->normalAttack()}));
    float farthest = 0;
    for (int i = 0; i < 600; ++i) { // one of her two ways to shoot does it
        fight.pass(1 / 60.0);
        // She steps back from the enemy, to the left, so this difference grows.
        farthest = std::max(farthest, x - archer->x());
        // The body may be off its figure during attack_1_2 alone. In another movement the offset
        // has to be zero, or she'd be drawn beside the place where she stands.
        EXPECT_TRUE(body.movement() == "attack_1_2" || body.x() == 0);
        if (!archer->getFSM().is(StateType::Attack))
            archer->handleEvent(
                Events::UserClickSkill({.target = enemy, .skill = archer->normalAttack()}));
    }
    EXPECT_NEAR(farthest, 34, 2);
}

TEST_F(SkillTest, SomeLeaveGoldBehind)
{
    const auto& cards = app.GameData->cards;
    const auto purse =
        std::ranges::find_if(cards, [](const auto& card) { return card.second.model_icon == 48; });
    ASSERT_NE(purse, cards.end());
    RoleSprite& victim = monster(4, std::stoi(purse->first));
    victim.handleEvent(Events::Dead());
    // The coin waits: it is hidden 0.1 s after the death and plays at 0.35 s.
    fight.pass(0.1);
    EXPECT_FALSE(victim.get<engine::Armature>("goldencoin").visible());
    fight.pass(0.25);
    EXPECT_TRUE(victim.get<engine::Armature>("goldencoin").playing());
}

// --- The skills of our content

class EverySkill : public SkillTest
{
protected:
    // Friends of all occupations, since some effects are for one kind only.
    EverySkill()
    {
        for (const int id : {11001, 11002, 11003}) join(id).setPosition(hero.position());
    }

    RoleSprite& join(int id)
    {
        const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(id));
        const auto one = engine::make<SlaveSprite>(fight.scene(), RoleData(card));
        fight.scene().join(one);
        return *one;
    }

    // Casts it until all its effects have been seen on somebody; some need luck. Returns those that
    // never were.
    std::set<std::string> unseen(RoleSprite& caster, RoleSprite& foe, const std::string& id)
    {
        const auto skill = Skill::create(id, 10);
        // An unknown id is reported like an effect that was missed, so the caller's check fails
        // with a name to read.
        if (!skill) return {"the skill"};
        std::set<std::string> missing;
        for (const SkillEffect& effect : skill->effects()) missing.insert(effect.effect_id);
        // Up to eight casts of 80 frames, about 10.7 s in all, and fewer once nothing is missing.
        for (int tries = 0; tries < 8 && !missing.empty(); ++tries) {
            for (RoleSprite* const one : fight.scene().roles()) {
                // Old buffs would pass for effects of the new cast, and at half health both damage
                // and healing can show.
                one->buffs().clear();
                one->setCurrentHP(one->getBaseHP() / 2);
            }
            caster.changeDirectionTo(foe.position());
            caster.handleEvent(Events::UserClickSkill({.target = foe, .skill = skill}));
            watch(caster, foe, missing);
        }
        return missing;
    }

private:
    // Damage and drained blood are told by health: the foe below what he had, the caster above. An
    // effect also counts as seen once anybody, friend or foe, has a buff of that name. It looks
    // after every frame, as a buff may be gone by the end of the 80.
    void watch(const RoleSprite& caster, const RoleSprite& foe, std::set<std::string>& missing)
    {
        const int foeHad = foe.getCurrentHP();
        const int had = caster.getCurrentHP();
        for (int i = 0; i < 80; ++i) {
            fight.pass(1 / 60.0);
            if (foe.getCurrentHP() < foeHad) {
                missing.erase("p_damage");
                missing.erase("m_damage");
            }
            if (caster.getCurrentHP() > had) missing.erase("suck_blood");
            std::erase_if(missing, [&](const std::string& effect) {
                return std::ranges::any_of(fight.scene().roles(), [&effect](RoleSprite* one) {
                    return one->buffs().has(effect);
                });
            });
        }
    }
};

TEST_F(EverySkill, OfEveryFigureDoesWhatItSays)
{
    const engine::Vec2 place = hero.position(); // he drifts to the gate, where foes vanish
    std::set<std::string> cast;                 // with the model that shows it
    for (const auto& [id, row] : app.GameData->cards) {
        std::vector<std::string> skills = row.active_skills;
        skills.insert(skills.end(), row.auto_skills.begin(), row.auto_skills.end());
        if (!row.normal_attack.empty()) skills.push_back(row.normal_attack);
        // insert says whether model and skill are new together. A pair seen before is dropped, so
        // each is played once; a card without model_icon counts as 0.
        std::erase_if(skills, [&](const std::string& skill) {
            return !cast.insert(fmt::format("{} {}", row.model_icon.value_or(0), skill)).second;
        });
        if (skills.empty()) continue;

        RoleSprite& caster = join(std::stoi(id));
        hero.setPosition(place);
        caster.setPosition(place);
        RoleSprite& foe = dummy(1);
        foe.getRoleData().attributes().rEva = 0;
        for (const std::string& skill : skills)
            EXPECT_THAT(unseen(caster, foe, skill), IsEmpty()) << id << ' ' << skill;
        fight.scene().enterEntry(caster);
        fight.scene().enterEntry(foe);
        fight.pass(1 / 60.0);
    }
    // With hardly any cards read, the loop would pass without having shown much.
    EXPECT_GT(cast.size(), 150u);
}
