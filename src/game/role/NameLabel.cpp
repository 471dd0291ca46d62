/*
 * Makes a figure's name label and sets it just above the armature, at a size that doesn't depend
 * on the figure's scale.
 */
#include "game/role/NameLabel.hpp"

#include "game/common/Consts.hpp"
#include "game/role/RoleSprite.hpp"

#include <cmath>

using namespace engine;

static constexpr float gap = 2;

static constexpr float width = 166;

NameLabel::NameLabel(const std::string& name, Color color)
    : Label(name, {.font = Consts::DefaultFont,
                   .size = 30,
                   .color = color,
                   .outline = 2,
                   .outlineColor = Consts::OutlineColor,
                   .align = Align::middle,
                   .box = {width, 0}})
{
    setScale(0.8f);
    setAnchor({0.5f, 0});
}

void NameLabel::standOver(const RoleSprite& role)
{
    const Armature& body = role.armature();
    // On a figure of scale 2, 0.8 becomes 0.4. Each call divides again, so a label should be
    // placed once.
    setScale(scaleX() / role.scaleX()); // names are as large as everybody else's
    // An area from -10 with height 160 at scale 0.5 puts the label at 77.
    setPosition(0, (body.area().y + body.area().height) * std::abs(body.scaleY()) + gap);
}
