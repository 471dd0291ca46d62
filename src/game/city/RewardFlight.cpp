/*
 * Puts icons of a quest's rewards over the city and sends them shrinking to the portrait, where
 * they remove themselves.
 */
#include "game/city/RewardFlight.hpp"

#include "engine/Actions.hpp"
#include "game/city/MainScene.hpp"
#include "game/pieces/Goods.hpp"

#include <algorithm>

static constexpr int order = 101; // over all controls
static constexpr std::size_t most = 5;
static constexpr Vec2 start{691, 300};
static constexpr float between = 91;
static constexpr Vec2 portrait{54, 677};
static constexpr Size iconSize{90, 90};

void flyToHeader(MainScene& city, const std::vector<define::Reward>& rewards)
{
    Vec2 place = start;
    // At most five are shown, at x = 691, 782, 873, 964 and 1055; further rewards get no icon.
    for (std::size_t i = 0; i < std::min(most, rewards.size()); ++i, place.x += between) {
        const Goods goods = Goods::reward(rewards[i].type, rewards[i].id);
        auto& icon = city.add(make<Image>(Picture()), order);
        icon.setSize(iconSize);
        showIcon(icon, goods);
        icon.setPosition(place);
        // Runs alongside the move below and takes the same second, so the icon arrives at a fifth
        // of its size.
        icon.run(scaleTo(1, 0.2f));
        icon.run(sequence(moveTo(1, portrait), removeSelf()));
    }
}
