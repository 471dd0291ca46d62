/*
 * Squeezes the card to no width, swaps its panels at that moment, when neither can be seen, and
 * widens it again.
 */
#include "game/pieces/TurnedCard.hpp"

#include "engine/Actions.hpp"

using namespace engine;

static constexpr double halfTurnSeconds = 0.1;

void turnCard(Widget& card, bool toBack)
{
    // A card that is still moving ignores the call, so two turns can't mix.
    if (card.acting()) return;
    card.run(sequence(scaleTo(halfTurnSeconds, 0, 1), call([&card, toBack] {
                          card.get("front").setVisible(!toBack);
                          card.get("back").setVisible(toBack);
                      }),
                      scaleTo(halfTurnSeconds, 1, 1)));
}
