#include "game/role/RisingNumber.hpp"

#include "engine/Actions.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/role/RoleSprite.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int inFront = 1 << 20;
static constexpr float overTheHead = 16;

// Blows that fall together would hide each other's numbers. Those of neighbours start at different
// heights, those of one figure side by side.
static Vec2 aside(const RoleSprite& role, int amount)
{
    constexpr int places = 5;
    constexpr float apart = 17;
    constexpr float line = 30;
    const int column = std::abs(amount) % places - places / 2;
    return {apart * static_cast<float>(column), role.getTile().x % 2 == 0 ? 0 : line};
}

void showNumber(const RoleSprite& role, int amount, bool critical)
{
    if (!loop().display || amount == 0) return; // nobody looks
    TextStyle style = loop().layouts.style("white");
    style.size = critical ? 44 : 30;
    if (critical) style.color = {255, 211, 58};
    if (amount < 0) style.color = {140, 240, 90};
    const std::string text =
        critical ? fmt::format("暴击 {}", amount) : fmt::format("{:+}", -amount);
    auto& number = role.getGameLayer().field().add(make<Label>(text, style), inFront);
    number.setAnchor({0.5f, 0});
    const Armature& body = role.armature();
    number.setPosition(role.position() + aside(role, amount) +
                       Vec2{0, body.y() + body.bounds().height + overTheHead});
    number.setScale(0.5f);
    const double stays = critical ? 0.6 : 0.4;
    number.run(sequence(easeBackOut(scaleTo(0.16, 1)), delay(stays), fadeOut(0.25), removeSelf()));
    number.run(easeOut(moveBy(stays + 0.4, {0, critical ? 84.f : 64.f}), 2));
}
