/*
 * Sends a resting figure to a random spot beside one of the people in the city, by the same event
 * as a player's click.
 */
#include "game/role/CityWanderer.hpp"

#include "game/common/Random.hpp"
#include "game/role/RoleSprite.hpp"

static constexpr int thoughtsAtRest = 15;

void CityWanderer::update()
{
    // Only thoughts at rest are counted. After a reset to 1, fifteen pass and the sixteenth moves
    // on.
    if (!_role.getFSM().is(StateType::Idle) || _idle++ <= thoughtsAtRest) return;
    _idle = 1;
    const auto people = _role.getGameLayer().people();
    if (people.empty()) return;
    const int whom = Random::between(0, static_cast<int>(people.size()) - 1);
    const engine::Vec2 beside{static_cast<float>(64 * Random::between(-1, 2)),
                              static_cast<float>(64 * Random::between(0, 2) - 32)};
    const engine::Vec2 place = people[static_cast<std::size_t>(whom)] + beside;
    _role.handleEvent(Events::UserClickMove({.destination = place}));
}
