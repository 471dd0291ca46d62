/*
 * Follows bosses from their spawn until their role is lost. onSpawn() only notes them; update()
 * then drops the lost ones, gives a bar to whoever is in view without one, refreshes the hit
 * points and sets the sign that points off screen. Small bars are copies of one widget of the HUD,
 * made when their place is first needed and hidden, not removed, when their boss goes, so that the
 * next one at that place takes them over.
 */
#include "game/hud/BossBars.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "engine/TakeOut.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/player/Portraits.hpp"

#include <algorithm>

using namespace engine;

// From one small bar to the next. Thirty-six of them still leave the ground free.
static constexpr Vec2 step{124, 33};
// How near the sign that points to a boss comes to the edges. Skills and calls lie below it.
static constexpr float edge = 20;
static constexpr float aboveSkills = 150;
static constexpr float aboveCalls = 250;

BossBars::BossBars(Widget& hud, BattleScene& fight) : _hud(hud), _fight(fight)
{
    // The layout's own small bar holds place 0. It is also the model for the copies and the point
    // from which their positions are counted.
    _places[0] = &hud.get<Widget>("xBossHpBar");
}

void BossBars::onSpawn(RoleSprite& monster)
{
    // The AI type settles for good which kind of bar a boss may have; one kind is no substitute
    // for the other.
    if (monster.isBoss())
        _bosses.push_back({monster, monster.getAIType() == Consts::AIType::PVEMonster});
}

static Vec2 onScreen(const BattleScene& fight, const RoleSprite& role)
{
    return const_cast<BattleScene&>(fight).field().toScreen(role.position());
}

static bool offToTheSide(Vec2 place)
{
    // Height doesn't count: a boss above or below the view still passes for one in view.
    return place.x < 0 || place.x > design.width;
}

void BossBars::update()
{
    // This has to come first, because the loop below dereferences the role without a check.
    // Leaving the list also frees the boss's place or the large bar.
    for (const Boss& gone : takeOut(_bosses, [](const Boss& boss) { return boss.role.lost(); }))
        close(gone);
    // If several are off screen, the one that came last is pointed to, as later ones overwrite
    // this.
    const RoleSprite* hidden = nullptr;
    for (Boss& boss : _bosses) {
        const RoleSprite& role = *boss.role.get();
        if (offToTheSide(onScreen(_fight, role)))
            hidden = &role;
        else if (!boss.bar)
            open(boss);
        // A bar that has been opened stays and is kept up to date even when its boss walks out of
        // view.
        if (boss.bar)
            boss.bar->get<ProgressBar>("bar_hp_s")
                .setPercent(role.getCurrentHP(), role.getBaseHP());
    }
    // Where he isn't what the fight is about, nobody has to look for him.
    const bool sought = _fight.getStage().section().getDrawType() == Consts::StageDrawType::BOSS;
    pointTo(sought ? hidden : nullptr);
}

void BossBars::open(Boss& boss)
{
    // Null means that no bar is free. The boss then stays without one, and update() tries again at
    // the next tick while he is in view.
    boss.bar = boss.large ? takeLarge() : takePlace(boss);
    if (!boss.bar) return;
    boss.bar->get<Image>("boss_icon")
        .setPicture(loop().pictures.file(roundIconOf(*boss.role.get()->getRoleData().row)));
    boss.bar->setVisible(true);
    const double blink = boss.large ? 0.2 : 0.1;
    // A bar taken over from an earlier boss may still be blinking, and two blinks at once would
    // disturb each other.
    boss.bar->stopActions();
    boss.bar->run(repeat(3, sequence(fadeOut(blink), fadeIn(blink))));
}

// There is one, and whoever has it keeps it.
Widget* BossBars::takeLarge() const
{
    const bool taken =
        std::ranges::any_of(_bosses, [](const Boss& one) { return one.large && one.bar; });
    return taken ? nullptr : &_hud.get<Widget>("BossHpBar");
}

// Column by column, from the edge inwards. Beyond the last there is nothing to see.
Widget* BossBars::takePlace(Boss& boss)
{
    const auto taken = [this](int place) {
        return std::ranges::any_of(_bosses,
                                   [place](const Boss& one) { return one.place == place; });
    };
    // The lowest free number wins, so gaps left by lost bosses are filled before a new column is
    // begun.
    int place = 0;
    while (place < columns * rows && taken(place)) ++place;
    if (place == columns * rows) return nullptr;
    boss.place = place;
    // A reference, so that the copy made below is stored in the array for whoever gets this place
    // next.
    Widget*& bar = _places[static_cast<std::size_t>(place)];
    if (!bar) {
        const Widget& first = *_places[0];
        // Place 8 is in column 8 / 6 = 1 and row 8 % 6 = 2, which puts it 124 to the left of the
        // first bar and 66 below it.
        bar = &first.parent()->add(copy(first));
        bar->setPosition(first.x() - static_cast<float>(place / rows) * step.x,
                         first.y() - static_cast<float>(place % rows) * step.y);
    }
    return bar;
}

void BossBars::close(const Boss& boss)
{
    if (boss.bar) boss.bar->setVisible(false);
}

void BossBars::pointTo(const RoleSprite* boss)
{
    auto& sign = _hud.get<Widget>("BOSS");
    sign.setVisible(boss);
    if (!boss) return;
    const Vec2 place = onScreen(_fight, *boss);
    // The caller passes only bosses who are off to a side, so whoever isn't on the right is on the
    // left.
    const bool right = place.x > design.width;
    const Size half{sign.size().width / 2, sign.size().height / 2};
    // The sign follows the boss's height within limits. A sign 80 high stays between 190 and half
    // the screen's height plus 40 on the right, and starts from 290 on the left. The clamp needs
    // half the design height to be at least 250, or its bounds would cross.
    sign.setPosition(right ? design.width - half.width - edge : half.width + edge,
                     std::clamp(place.y, (right ? aboveSkills : aboveCalls) + half.height,
                                design.height / 2 + half.height));
    sign.get("BossPositionIconRight").setVisible(right);
    sign.get("BossPositionIconLeft").setVisible(!right);
    sign.get<Image>("boss_img")
        .setPicture(loop().pictures.file(roundIconOf(*boss->getRoleData().row)));
}
