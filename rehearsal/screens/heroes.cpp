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

std::vector<ScreenPath> heroScreens()
{
    return {
        lineUp("UITroupe", true),
        lineUp("UITroupeArena", true, {.page = "PVP"}),
        lineUp("UITroupeNew", false),
    };
}
