#pragma once

#include "game/App.hpp"
#include "game/player/GameData.hpp"
#include "game/role/MonsterSprite.hpp"
#include "rehearsal/Fight.hpp"

#include <gtest/gtest.h>

// A hero of level 10 on open ground, and whomever the test sends to him. No wave comes, and
// nothing ends.
class FightTest : public testing::Test
{
protected:
    class OpenGround : public Stage
    {
    public:
        OpenGround() : Stage(10101) {}
        void update(double) override {}
        std::optional<Outcome> judge() const override { return {}; }
    };

    FightTest() { fight.pass(1); } // until he has been called

    // To the right of the hero, so many tiles away.
    RoleSprite& monster(float tiles, int id = 13011)
    {
        const CardInfo card = CardInfo::newByMonster(app.GameData->cards.get(id));
        const auto one = engine::make<MonsterSprite>(fight.scene(), RoleData(card));
        one->setPosition(hero.position() + engine::Vec2{48 * tiles, 0});
        fight.scene().join(one);
        return *one;
    }

    Client client{player().withLevel(10)};
    Fight fight{client, std::make_unique<OpenGround>()};
    RoleSprite& hero = fight.hero();
};
