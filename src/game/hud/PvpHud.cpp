/*
 * Fills the layout of a fight between players and keeps its clock and skills current; enter() has
 * to come before update() and useSkillByIndex(), which use _skills without a check.
 */
#include "game/hud/PvpHud.hpp"

#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/hud/BattleProgressBar.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/TimeText.hpp"

void PvpHud::enter(BattleScene& fight)
{
    BattleHud::enter(fight);
    _skills = std::make_unique<SkillButtons>(get<Widget>("Panel_skills"), fight);
    auto& strip = get("Panel_thumbnail");
    strip.add(make<BattleProgressBar>(fight, strip.size()));
    // The clock is right from the start, before the first regular update.
    update(fight.getStage().timeLeft());
}

void PvpHud::countDown(Then<> then)
{
    app.Effect->stratCountina(*this, std::move(then));
}

void PvpHud::update(double timeLeft)
{
    _skills->update();
    get<Label>("BitmapLabel_count_down_num").setText(fightText(timeLeft));
}
