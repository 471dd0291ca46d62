#include "game/heroes/UISkill.hpp"
#include "game/heroes/UISkillAtt.hpp"
#include "game/heroes/UITroupe.hpp"
#include "rehearsal/screens/Features.hpp"

#include <string>

// Somebody who has won every hero there is.
static SamplePlayer captain(const Definitions& rules)
{
    SamplePlayer sample = player().withLevel(40);
    for (const auto& [key, card] : rules.cards)
        if (card.star == 1 && card.card_type > 1000 && card.card_type < 2000)
            sample.withHero(card.card_type, 1 + card.card_type % 5, 5 + card.card_type % 30);
    return sample.withPet(9001, 2).withPet(9002).withLineUp({1003, 1005, 1008}, 9001);
}

static ScreenPath lineUp(const char* name, bool rich, const Errand& errand = {})
{
    return {name, [=](Client& client) {
                client.enterCity(rich ? captain(client.server().rules) : player());
                client.open<UITroupe>(errand);
                client.pass(0.5);
            }};
}

// With a slot, that skill of the main hero as well.
static ScreenPath skills(const char* name, bool rich, const char* slot = nullptr)
{
    return {name, [=](Client& client) {
                client.enterCity(rich ? captain(client.server().rules)
                                            .withCoins(128400)
                                            .withDiamonds(2350)
                                            .withSkill(1, 7)
                                            .withSkill(2, 3)
                                            .withSkill(5, 0)
                                            .withItem(80101, 9)
                                      : player());
                auto& screen = client.open<UISkill>();
                client.pass(1);
                if (!slot) return;
                client.tap(screen.get(slot));
                client.awaitScreen<UISkillAtt>();
            }};
}

std::vector<ScreenPath> heroScreens()
{
    return {
        lineUp("UITroupe", true),
        lineUp("UITroupeArena", true, {.page = "PVP"}),
        lineUp("UITroupeNew", false),
        skills("UISkill", true),
        skills("UISkillNew", false),
        skills("UISkillAtt", true, "slot_1"),
        skills("UISkillAttNew", false, "slot_2"),
    };
}
