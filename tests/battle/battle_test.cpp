/*
 * Runs fights by the clock alone and checks that a hero wins his first stage and that the seed
 * decides the course of a fight.
 */
#include "engine/Guard.hpp"
#include "rehearsal/Fight.hpp"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <string>

// Fights without a window, from the first wave to the end.
namespace {

std::unique_ptr<Stage> stage(int section)
{
    return std::make_unique<Stage>(section);
}

// Everything that luck could change, told every tenth of a second.
std::string story(Client& client, std::uint32_t seed)
{
    Fight fight(client, stage(10101), seed);
    std::string told;
    // Three hundred steps of 0.1 make thirty seconds. Health and place of each figure go into one
    // long text, so two fights are compared by comparing strings.
    for (int i = 0; i < 300; ++i) {
        fight.pass(0.1);
        for (const RoleSprite* const role : fight.scene().roles())
            told += fmt::format("{} {} {:.2f} {:.2f}|", role->getRoleData().getRoleID(),
                                role->getCurrentHP(), role->x(), role->y());
    }
    return told;
}

TEST(Battle, AHeroDefendsHisHeadquarters)
{
    // The count goes on through the whole process, so what earlier tests left in it is taken as
    // the start.
    const int before = engine::failures();
    Client client(player().withLevel(10));
    Fight fight(client, stage(10101));
    EXPECT_EQ(fight.play(), (Outcome{Consts::BattleResult::WinMonsterAllDead, true}));
    EXPECT_EQ(fight.scene().getStage().getRemainMonsters(), 0);
    EXPECT_EQ(engine::failures(), before);
}

TEST(Battle, OneSeedIsOneFight)
{
    Client client(player().withLevel(5));
    const std::string once = story(client, 7);
    EXPECT_EQ(once, story(client, 7));
    EXPECT_NE(once, story(client, 8));
}

} // namespace
