/*
 * Paints the battlefield as a strip: a role's x on the tile map is scaled to the strip's width,
 * and its height above the ground is ignored. Nothing is kept between two draws, since the marks
 * are worked out anew from the scene's landmarks and roles. The order of painting decides who lies
 * on top: landmarks first, then dots, then portraits.
 */
#include "game/hud/BattleProgressBar.hpp"

#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/player/Portraits.hpp"

using namespace engine;

static constexpr float dot = 18;
static constexpr float face = 38; // of the hero, and of bosses
static constexpr float home = 34; // of a headquarters

// What a side has to hold: a castle, whose figure there are two of, or a goddess.
static const char* signOf(const PlayerSectionInfo& section, const RoleSprite& building)
{
    // A goddess in the section outranks the building's model, so the model is looked at only where
    // there is none.
    constexpr int castle = 50;
    if (section.goddess_id) return "qb_godde_lt.png";
    return building.getRoleData().row->model_icon == castle ? "qb_xiaochengbao1.png"
                                                            : "qb_xiaochengbao2.png";
}

BattleProgressBar::BattleProgressBar(BattleScene& fight, Size size) : _fight(fight)
{
    setSize(size);
}

void BattleProgressBar::draw(Painter& painter)
{
    // With a strip of 400 over a map of 4000 this is 0.1, and a role at x 1000 gets its mark at
    // 100.
    const float length = size().width / _fight.getTileMap().size().width;
    const auto mark = [&](const RoleSprite& role, const Picture& picture, float width) {
        const Vec2 middle{role.x() * length, size().height / 2};
        painter.picture(picture, {middle.x - width / 2, middle.y - width / 2, width, width});
    };
    const Stage& stage = _fight.getStage();
    for (const RoleSprite* const building : stage.landmarks())
        mark(*building, loop().pictures.frame(signOf(stage.section(), *building)), home);
    const Picture ours = loop().pictures.frame("qb_mark_1.png");
    const Picture theirs = loop().pictures.frame("qb_mark_2.png");
    // Portraits wait here until the dots are done, or a dot that comes later in the list would
    // cover a face.
    std::vector<const RoleSprite*> faces;
    for (const RoleSprite* const role : _fight.roles()) {
        if (!role->visible() || role->isBuilding() || role->isDead()) continue;
        if (role == _fight.getHero() || role->isBoss())
            faces.push_back(role);
        else
            mark(*role, role->getRoleType() == Consts::RoleType::Monster ? theirs : ours, dot);
    }
    for (const RoleSprite* const role : faces)
        mark(*role, loop().pictures.file(roundIconOf(*role->getRoleData().row)), face);
}
