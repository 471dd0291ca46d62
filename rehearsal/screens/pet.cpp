/*
 * Shows the pets from a first visit to a full collection, and the screens behind a single pet.
 * Each path enters the city with a sample player, changes his data where needed and only then
 * opens UIPet, so that the screen is built from the finished data.
 */
#include "game/pet/UIPet.hpp"
#include "game/pet/UIPetDetaile.hpp"
#include "game/pet/UIPetSkillUp.hpp"
#include "rehearsal/screens/Features.hpp"

// An experienced player with four pets. Pet 9001 is added first, and the paths below rely on that
// when they change entry 0 of the pet list and then tap 9001.
static SamplePlayer petLover()
{
    return player()
        .withLevel(30)
        .withCoins(100000)
        .withItem(130002, 130)
        .withItem(130004, 44)
        .withItem(140001, 12)
        .withItem(140002, 3)
        .withPet(9001, 2)
        .withPet(9003, 1)
        .withPet(9006, 3)
        .withPet(9009, 1);
}

std::vector<ScreenPath> petScreens()
{
    return {
        {"UIPet",
         [](Client& client) {
             client.enterCity(player().withLevel(10).withItem(130002, 88));
             client.open<UIPet>();
         }},
        {"UIPetVeteran",
         [](Client& client) {
             client.enterCity(petLover());
             client.open<UIPet>();
         }},
        {"UIPetComplete",
         [](Client& client) {
             SamplePlayer collector = player().withLevel(40);
             // The second value runs through 2, 3, 1 and over again: 9001 % 3 is 1 and gives 2,
             // 9002 gives 3, 9003 gives 1. The calls change collector itself, as their results are
             // not kept.
             for (int pet = 9001; pet <= 9009; ++pet) collector.withPet(pet, 1 + pet % 3);
             client.enterCity(collector);
             client.open<UIPet>();
         }},
        {"UIPetSummoned",
         [](Client& client) {
             client.enterCity(player().withLevel(10).withItem(130002, 88));
             auto& meadow = client.open<UIPet>();
             // The point lies 50 by 50 inside the button and is turned into screen coordinates,
             // which is what the touches expect.
             const Vec2 material = meadow.get("Button_2").toScreen({50, 50});
             client.loop().touches.began(0, material);
             // The finger stays down for three seconds, so this is a long press and not a tap. It
             // is lifted at the same point under the same touch number 0, before the summon button
             // is tapped.
             client.pass(3);
             client.loop().touches.ended(0, material);
             client.tap(meadow.get("Button_summon"));
         }},
        {"UIPetDetaile",
         [](Client& client) {
             client.enterCity(petLover());
             // Entry 0 exists only because the player entered with pets; without one this access
             // would be out of range.
             client.player().mutable_info()->mutable_petlist(0)->set_mood(64);
             client.tap(client.open<UIPet>().get("btn_pet_9001"));
             client.awaitScreen<UIPetDetaile>();
         }},
        {"UIPetDetaileHungry",
         [](Client& client) {
             client.enterCity(player().withLevel(10).withPet(9004));
             // This player has a single pet, 9004, so entry 0 can be no other. The low mood is
             // what sets this path apart from the one before.
             client.player().mutable_info()->mutable_petlist(0)->set_mood(12);
             client.tap(client.open<UIPet>().get("btn_pet_9004"));
             client.awaitScreen<UIPetDetaile>();
         }},
        {"UIPetSkillUp",
         [](Client& client) {
             client.enterCity(petLover());
             client.player().mutable_info()->mutable_petlist(0)->set_level(20);
             client.tap(client.open<UIPet>().get("btn_pet_9001"));
             // awaitScreen waits for the detail screen and returns it, so the skill is looked for
             // there and not in the meadow behind.
             client.tap(client.awaitScreen<UIPetDetaile>().get("Image_skill_1"));
             client.awaitScreen<UIPetSkillUp>();
         }},
    };
}
