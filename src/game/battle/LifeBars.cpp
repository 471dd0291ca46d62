/*
 * Draws the life bars of all figures in one go from a shared list, and puts a name over a hero as
 * a label that goes along with him.
 */
#include "game/battle/LifeBars.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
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
static constexpr float rim = 1.5f;

// Keeps a reference to the list, not a copy, so figures that come or go are seen at the next
// drawing. The list has to be there whenever this layer draws.
LifeBars::LifeBars(const std::vector<RoleSprite*>& roles) : roles_(roles)
{
    loop().pictures.loadSheet("ui/common.plist");
    back_ = loop().pictures.frame("life_back.png");
    ours_ = loop().pictures.frame("life_ours.png");
    theirs_ = loop().pictures.frame("life_theirs.png");
}

// However little is left, it has round ends.
void LifeBars::drawBar(Painter& painter, Vec2 middle, float share, bool own) const
{
    const Rect whole{middle.x - bar.width / 2, middle.y, bar.width, bar.height};
    painter.picture(back_, whole);
    // Inside the rim there is room for 55 by 6. Half the life is 27.5 wide; a twentieth would be
    // 2.75 and is widened to 6, the height.
    const float height = whole.height - 2 * rim;
    painter.picture(
        own ? ours_ : theirs_,
        {whole.x + rim, whole.y + rim, std::max(height, (whole.width - 2 * rim) * share), height});
}

void LifeBars::draw(Painter& painter)
{
    for (const RoleSprite* const role : roles_) {
        // A base of 0 counts as 1, so that the share can be divided.
        const int points = role->getCurrentHP(), most = std::max(role->getBaseHP(), 1);
        const bool own = role->getRoleType() != Consts::RoleType::Monster;
        if (points <= 0 || role->isBuilding() || !role->visible() || (!own && points >= most))
            continue;
        drawBar(painter, placeAbove(*role, role->head()),
                static_cast<float>(points) / static_cast<float>(most), own);
    }
}
