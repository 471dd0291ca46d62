#include "game/battle/LifeBars.hpp"

#include "engine/Label.hpp"
#include "engine/Painter.hpp"
#include "game/role/RisingNumber.hpp"
#include "game/role/RoleSprite.hpp"

#include <algorithm>

using namespace engine;

void showOwner(RoleSprite& hero, const std::string& name)
{
    constexpr Vec2 overTheBar{0, 14};
    auto& label = hero.add(make<Label>(name, TextStyle{.size = 18, .outline = 2}), 1);
    label.setAnchor({0.5f, 0});
    label.setPosition(hero.head() + overTheBar);
}

static constexpr Size bar{58, 9};

static constexpr Color rim{26, 10, 4, 200};
// From top to bottom.
static constexpr Color ours[]{{190, 246, 120}, {78, 176, 52}};
static constexpr Color theirs[]{{255, 160, 120}, {214, 58, 40}};

// At this size corners are round when they are cut in two steps.
static void fillRound(Painter& painter, const Rect& area, Color top, Color bottom)
{
    const float step = std::min(2.f, area.width / 2);
    painter.fill({area.x + step, area.y, area.width - 2 * step, area.height}, top, bottom);
    for (const float x : {area.x, area.x + area.width - step})
        painter.fill({x, area.y + 2, step, area.height - 4}, top, bottom);
}

static void drawBar(Painter& painter, Vec2 middle, float share, bool own)
{
    const Rect whole{middle.x - bar.width / 2, middle.y, bar.width, bar.height};
    fillRound(painter, whole, rim, rim);
    const Color* const shades = own ? ours : theirs;
    fillRound(painter,
              {whole.x + 1.5f, whole.y + 1.5f, (whole.width - 3) * share, whole.height - 3},
              shades[0], shades[1]);
}

void LifeBars::draw(Painter& painter)
{
    for (const RoleSprite* const role : roles_) {
        const int points = role->getCurrentHP(), most = std::max(role->getBaseHP(), 1);
        const bool own = role->getRoleType() != Consts::RoleType::Monster;
        if (points <= 0 || role->isBuilding() || !role->visible() || (!own && points >= most))
            continue;
        drawBar(painter, placeAbove(*role, role->head()),
                static_cast<float>(points) / static_cast<float>(most), own);
    }
}
