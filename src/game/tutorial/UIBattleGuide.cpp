/*
 * Shows the opening battle's guide step by step and turns taps into what each step leads to.
 * update replaces the marks, halts or releases the fight and may start an action of its own; ended
 * either asks for the next step or closes this one and runs the action that belongs to the tap.
 * Moves of the view and effects call for the following step when they are over. _step only points
 * at a step, which must therefore outlive its display.
 */
#include "game/tutorial/UIBattleGuide.hpp"

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideTarget.hpp"
#include "game/guide/Guides.hpp"
#include "game/hud/SkillButtons.hpp"
#include "game/pieces/Effect.hpp"
#include "game/role/LastingEffects.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "game/tutorial/OpeningStage.hpp"

#include <algorithm>
#include <map>
#include <string_view>

// stunAll applies the buff under this id and freeAll ends it by the same one, so the two must
// agree.
static constexpr const char* stun = "dizzy";
static constexpr int greatSkill = 4; // his slot for it

// For these two a tap counts only if it began on the target, and shapeOf gives them pictures of
// their own.
static bool isSkill(std::string_view step)
{
    return step == "main_skill_1" || step == "main_pet";
}

UIBattleGuide::UIBattleGuide(BattleScene& fight)
    : _fight(fight),
      _marks(add(make<Node>())),
      _frames(add(make<Node>(), -1))
{
    listen({.began = [this](const Touch& touch) { return began(touch); },
            .ended = [this](const Touch& touch) { ended(touch); }});
}

void UIBattleGuide::update(const BattleGuideStep* step)
{
    static const std::map<std::string_view, void (UIBattleGuide::*)()> actions{
        {"battle_buff_1", &UIBattleGuide::stunAll},
        {"battle_buff_2", &UIBattleGuide::freeAll},
        {"move_to_goddess", &UIBattleGuide::lookAtGate},
        {"move_to_monster", &UIBattleGuide::lookAtMonsters},
        {"move_to_hero", &UIBattleGuide::lookAtHero}};
    // Cleared before the check below, so that calling with nothing also takes the old step off the
    // screen.
    _marks.removeAllChildren();
    _step = step;
    if (!step) return;
    if (step->pos) setGuidePos();
    if (!step->des.empty()) setDesUi();
    // A step that says nothing about pausing leaves the fight as it is.
    if (step->isPause) _fight.pause(*step->isPause);
    if (const auto action = actions.find(step->id); action != actions.end())
        (this->*action->second)();
    isBattleResultGuide();
}

// --- What is seen

struct Shape
{
    const char* hole;
    const char* frame;
};

static Shape shapeOf(std::string_view step)
{
    if (isSkill(step)) return {"common_yy.png", "common_gq.png"};
    if (step == "battle_ui_2") return {"common_guide_yy.png", "common_gq.png"};
    return {"common_guide_di.png", "common_guide_kuang.png"};
}

// Needs a step with a place, which update checks before it calls.
void UIBattleGuide::setGuidePos()
{
    constexpr Color dusk{6, 9, 11, 80};
    const Shape shape = shapeOf(_step->id);
    const bool framedAbove = !_step->moreKuang.empty();
    GuideTarget{*_step->pos, _step->size, framedAbove}.show(_marks, shape.hole, shape.frame, dusk);
}

void UIBattleGuide::isBattleResultGuide()
{
    for (const BattleGuideStep::Frame& frame : _step->moreKuang) {
        auto& mark = _frames.add(make<Image>(loop().pictures.frame("common_guide_kuang1.png")));
        mark.setSize(frame.size);
        mark.setPosition(frame.pos);
        if (frame.img.empty()) continue;
        auto& note = _frames.add(make<Image>(loop().pictures.frame(frame.img)));
        // The note starts half a frame away from the middle: a frame of 100 by 60 at (200, 300)
        // puts the middle of its left edge at (250, 330).
        note.setAnchor({0, 0.5f});
        note.setPosition(frame.pos + Vec2{frame.size.width / 2, frame.size.height / 2});
    }
}

static const char* speakerOf(std::string_view step)
{
    // Goes by the first two letters alone: "mz_dialog_2" gives "mz", "main_skill_1" gives "hero"
    // because of its "ma", and "cy_dialog_1" falls through to "npc".
    return step.starts_with("mz") ? "mz" : step.starts_with("ma") ? "hero" : "npc";
}

void UIBattleGuide::setDesUi()
{
    constexpr Vec2 ifNowhere{300, 450};
    auto& hint = _marks.add(make<GuideHint>(), 2);
    hint.showSpeaker(speakerOf(_step->id));
    // A step that is only text gets its hint as if the target were at (300, 450).
    const GuideTarget target{_step->pos.value_or(ifNowhere), _step->size};
    hint.setPosition(target.hintPlace());
    hint.say(_step->des, _step->isAddBtn, target.middle);
}

// --- What touches do

static bool pointsAt(const BattleGuideStep& step, Vec2 place)
{
    return step.pos && GuideTarget{*step.pos, step.size}.contains(place);
}

// Share lets the fight have the touch as well, swallow keeps it from the fight. A step of the kind
// inside that has no place swallows everything, since pointsAt is false without one.
Claim UIBattleGuide::began(const Touch& touch)
{
    if (!_step) return Claim::no;
    switch (_step->isSwallowTouches) {
    case BattleGuideStep::all: return Claim::share;
    case BattleGuideStep::inside: return pointsAt(*_step, touch.at) ? Claim::share : Claim::swallow;
    default: return Claim::swallow;
    }
}

void UIBattleGuide::ended(const Touch& touch)
{
    // What counts is where the finger came down, so sliding off the target still presses the skill
    // and sliding onto it doesn't.
    if (!_step || (isSkill(_step->id) && !pointsAt(*_step, touch.start))) return;
    static const std::map<std::string_view, void (UIBattleGuide::*)()> actions{
        {"battle_ui_3", &UIBattleGuide::startFight},
        {"main_dialog_1", &UIBattleGuide::sendToGate},
        {"main_skill_1", &UIBattleGuide::useGreatSkill},
        {"main_pet", &UIBattleGuide::callPet},
        {"cy_dialog_4", &UIBattleGuide::tellTheEnd}};
    // Taken now because the call that ends the step clears _step, while the id is still needed to
    // find the action.
    const BattleGuideStep& step = *_step;
    const auto next = app.BattleGuideManager->getNextGuideID(step.id);
    if (step.toNextGuide && next) return TOBATTLEGUIDEBYID(*next);
    // Whatever leads nowhere lets the fight go on, or it would stand still for ever.
    if (step.isPause == true) _fight.pause(false);
    // The step ends before its action runs; the other way round, a step that the action brings
    // would be closed at once.
    TOBATTLEGUIDEBYID();
    if (const auto action = actions.find(step.id); action != actions.end())
        (this->*action->second)();
}

void UIBattleGuide::startFight()
{
    _fight.startFightMove();
}

// In front of the gate there is room for his great skill.
void UIBattleGuide::sendToGate()
{
    const Vec2 place = _fight.getHeroEntry()->position() - Vec2{0, 50};
    _fight.getHero()->handleEvent(Events::UserClickMove({.destination = place}));
}

// However far he has come on his way, this is the place for it.
void UIBattleGuide::useGreatSkill()
{
    RoleSprite& hero = *_fight.getHero();
    // His own position as the new destination takes the place of the one that sendToGate gave him.
    hero.handleEvent(Events::UserClickMove({.destination = hero.position()}));
    _fight.hud().useSkillByIndex(greatSkill);
}

void UIBattleGuide::callPet()
{
    _fight.hud().useSkillByIndex(SkillButtons::petSlot);
}

void UIBattleGuide::tellTheEnd()
{
    // The cast throws if the fight has another stage, so a step with this action belongs in the
    // opening battle only.
    dynamic_cast<OpeningStage&>(_fight.getStage()).startCreateDialog();
}

// --- What steps do when they come

std::vector<RoleSprite*> UIBattleGuide::heroes() const
{
    // Gathered anew at each call. Empty places and the dead are dropped, so callers may use each
    // pointer unchecked.
    std::vector<RoleSprite*> all{_fight.getHero()};
    for (int place = 1; place <= 4; ++place) all.push_back(_fight.getServant(place));
    std::erase_if(all, [](const RoleSprite* one) { return !one || one->isDead(); });
    return all;
}

// Nobody has done it, and only the story ends it.
void UIBattleGuide::stunAll()
{
    constexpr double seen = 1;
    const auto struck = [this] {
        SkillEffect dizziness;
        dizziness.effect_id = stun;
        for (RoleSprite* const hero : heroes())
            hero->buffs().applyBuff(createBuff(nullptr, *hero, dizziness));
        // The stunned heroes stay in view for a second before the story goes on.
        after(seen, [] { TOBATTLEGUIDEBYID("mz_dialog_2"); });
    };
    app.Effect->setXuanYunEffect(*this, {this, struck});
}

void UIBattleGuide::freeAll()
{
    const auto awake = [this] {
        // Covers those alive at this moment, which may be fewer than were stunned.
        for (RoleSprite* const hero : heroes()) hero->buffs().end(stun);
        TOBATTLEGUIDEBYID("cy_dialog_2");
    };
    app.Effect->setJieXuanYunEffect(*this, {this, awake});
}

void UIBattleGuide::lookAtGate()
{
    const auto there = [] { TOBATTLEGUIDEBYID("qx_pause"); };
    // Nearly a jump at 0.1, where the way to the monsters takes 2.5 so that the player can follow
    // it.
    _fight.setViewMove(0.1, _fight.getHeroEntry()->position(), {this, there});
}

void UIBattleGuide::lookAtMonsters()
{
    constexpr Vec2 ahead{800, 0};
    const auto there = [this] {
        // The fight halts once the view has arrived. Two seconds later "move_to_hero" brings it
        // back through lookAtHero, which goes on to "cy_dialog_1".
        _fight.pause(true);
        after(2, [] { TOBATTLEGUIDEBYID("move_to_hero"); });
    };
    _fight.setViewMove(2.5, _fight.getHeroEntry()->position() + ahead, {this, there});
}

void UIBattleGuide::lookAtHero()
{
    const auto there = [] { TOBATTLEGUIDEBYID("cy_dialog_1"); };
    _fight.setViewMove(0.1, _fight.getHero()->position(), {this, there});
}
