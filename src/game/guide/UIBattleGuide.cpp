/*
 * Lies over the opening fight and plays its guide one step at a time. update() clears the last
 * step's marks, draws the new ones, sets the pause and starts whatever the step's id stands for.
 * Touches pass through began(), which decides whether the fight gets them too, and ended(), which
 * goes on or closes the step. Every move to another step goes through TOBATTLEGUIDEBYID(), also
 * from the callbacks of effects and view moves. The step is only pointed to, so it must outlive
 * its time on the screen.
 */
#include "game/guide/UIBattleGuide.hpp"

#include "engine/Actions.hpp"
#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/guide/BattleGuideManager.hpp"
#include "game/guide/Guides.hpp"
#include "game/guide/OpeningStage.hpp"
#include "game/pieces/Effect.hpp"
#include "game/pieces/UIRichText.hpp"
#include "game/role/LastingEffects.hpp"

#include <algorithm>
#include <map>
#include <string_view>

static constexpr const char* stun = "dizzy";
static constexpr float low = 305; // what lies below is pointed at from above

// _marks is emptied at each update, while _frames is only added to and lies beneath, so those
// frames outlast the step that brought them.
UIBattleGuide::UIBattleGuide(BattleScene& fight)
    : _fight(fight),
      _marks(add(make<Node>())),
      _frames(add(make<Node>(), -1))
{
    loop().pictures.loadSheet("ui/common.plist");
    listen({.began = [this](const Touch& touch) { return began(touch); },
            .ended = [this](const Touch&) { ended(); }});
}

void UIBattleGuide::update(const GuideStep* step)
{
    using Does = void (UIBattleGuide::*)();
    static const std::map<std::string_view, Does> actions{
        {"battle_buff_1", &UIBattleGuide::stunAll},
        {"battle_buff_2", &UIBattleGuide::freeAll},
        {"move_to_goddess", &UIBattleGuide::lookAtGate},
        {"move_to_monster", &UIBattleGuide::lookAtMonsters},
        {"move_to_hero", &UIBattleGuide::lookAtHero}};
    _marks.removeAllChildren();
    _step = step;
    if (!step) return;
    // began() clears this for some steps only, so each new step has to start with it set.
    _isCanDoTouch = true;
    if (step->pos) {
        setGuidePos();
        isAddGuideKuang();
    }
    if (!step->des.empty()) setDesUi();
    if (step->isPause) _fight.pause(*step->isPause);
    // Ids without an entry only show their marks and wait for a touch or for another caller.
    if (const auto action = actions.find(step->id); action != actions.end())
        (this->*action->second)();
    isBattleResultGuide();
}

// --- What is seen

// The hand stands where there is room for it.
void UIBattleGuide::setGuidePos()
{
    constexpr float away = 100;
    // With a height of 60, a target at y 200 gets the mirrored hand at 200 + 100 + 30 = 330, and
    // one at y 400 gets it upright at 400 - 30 - 100 - 5 = 265.
    const auto& [pos, half] = std::pair(*_step->pos, _step->size.height / 2);
    const bool above = pos.y < low;
    auto& hand = _marks.add(make<Sprite>(loop().pictures.frame("common_zhiyin.png")), 1);
    hand.setAnchor({0.5f, 0});
    hand.setScale(1, above ? -1.f : 1.f);
    hand.setPosition(pos.x, above ? pos.y + away + half : pos.y - half - away - 5);
    hand.run(repeatForever(sequence(moveBy(0.5, {0, 10}), moveBy(0.5, {0, -10}))));
}

struct Shape
{
    const char* hole;
    const char* frame;
    // Added once to the width and once to the height, so half of it shows on each side: 12 gives
    // 6.
    float rim; // of the frame around the hole
};

static Shape shapeOf(std::string_view step)
{
    if (step == "main_skill_1" || step == "main_pet") return {"common_yy.png", "common_gq.png", 12};
    if (step == "battle_ui_2") return {"common_guide_yy.png", "common_gq.png", 20};
    return {"common_guide_di.png", "common_guide_kuang.png", 30};
}

static std::shared_ptr<Image> plate(const char* frame, Vec2 middle, Size size)
{
    auto image = make<Image>(loop().pictures.frame(frame));
    image->setSize(size);
    image->setPosition(middle);
    return image;
}

// All but what the step points at is dimmed.
void UIBattleGuide::isAddGuideKuang()
{
    constexpr Color dusk{6, 9, 11, 80};
    const Shape shape = shapeOf(_step->id);
    const Vec2 middle = *_step->pos;
    const Size size = _step->size;
    // Order -1 keeps the dimming under the frame, the hand and the hint, which would be darkened
    // otherwise.
    _marks.add(make<Clipper>(plate(shape.hole, middle, size), true), -1)
        .add(make<ColorLayer>(dusk, design));
    _marks
        .add(plate(shape.frame, middle - Vec2{0, 1},
                   {size.width + shape.rim, size.height + shape.rim}))
        .run(repeatForever(sequence(fadeOut(1), fadeIn(1))));
}

void UIBattleGuide::isBattleResultGuide()
{
    for (const GuideStep::Frame& frame : _step->moreKuang) {
        _frames.add(plate("common_guide_kuang1.png", frame.pos, frame.size));
        if (frame.img.empty()) continue;
        auto& note = _frames.add(make<Sprite>(loop().pictures.frame(frame.img)));
        // Anchored at the middle of its left edge, the note begins at the frame's upper right
        // corner and runs on to the right.
        note.setAnchor({0, 0.5f});
        note.setPosition(frame.pos + Vec2{frame.size.width / 2, frame.size.height / 2});
    }
}

static const char* speakerOf(std::string_view step)
{
    // Goes by the first two letters: "mz_dialog_2" gives mz, "main_dialog_1" gives hero, and
    // "cy_dialog_4" falls through to npc.
    return step.starts_with("mz") ? "mz" : step.starts_with("ma") ? "hero" : "npc";
}

void UIBattleGuide::setDesUi()
{
    constexpr float furthestRight = 634;
    constexpr Vec2 ifNowhere{300, 450};
    const Vec2 pos = _step->pos.value_or(ifNowhere);
    const float half = _step->size.height / 2;
    auto& box = _marks.add(loop().layouts.load("UIGuide.ExportJson"), 2);
    box.setPosition(std::min(pos.x, furthestRight),
                    std::max(0.f, pos.y < low ? pos.y + 100 + half : pos.y - half - 315));

    const std::string picture = fmt::format("common_guide_{}", speakerOf(_step->id));
    box.get<Image>("Image_3").setPicture(loop().pictures.frame(picture + ".png"));
    box.get<Image>("Image_5").setPicture(loop().pictures.frame(picture + "_name.png"));
    box.get("Image_6").setVisible(_step->isAddBtn);
    std::string lines;
    for (const std::string& line : _step->des) lines += "<white>" + line + "</><newline/>";
    auto& panel = box.get("Panel_tex");
    // The text gets 2 less than the panel's width to wrap in.
    const Size room{panel.size().width - 2, panel.size().height};
    auto& text = panel.add(make<UIRichText>(lines, 23, room, 4));
    text.setPosition(panel.size().width / 2, panel.size().height / 2 - 5);
}

// --- What touches do

Claim UIBattleGuide::began(const Touch& touch)
{
    if (!_step) return Claim::no;
    // Without a position nothing is inside, so a step that lets through only touches on its target
    // then swallows them all.
    const bool inside = _step->pos &&
                        std::abs(touch.at.x - _step->pos->x) < _step->size.width / 2 &&
                        std::abs(touch.at.y - _step->pos->y) < _step->size.height / 2;
    switch (_step->isSwallowTouches) {
    case GuideStep::all: return Claim::share;
    case GuideStep::inside: return inside ? Claim::share : Claim::swallow;
    default:
        // For these two steps a tap counts only if it began on the target; elsewhere it is kept
        // from the fight but ended() still acts on it, wherever it fell.
        if (_step->id == "main_skill_1" || _step->id == "main_pet") _isCanDoTouch = inside;
        return Claim::swallow;
    }
}

void UIBattleGuide::ended()
{
    if (!_step || !_isCanDoTouch) return;
    using Does = std::function<void(UIBattleGuide&)>;
    static const std::map<std::string_view, Does> actions{
        {"battle_ui_3", &UIBattleGuide::startFight},
        {"main_dialog_1", &UIBattleGuide::sendToGate},
        {"main_skill_1", [](UIBattleGuide& guide) { guide.useSkill(4); }},
        {"main_pet", [](UIBattleGuide& guide) { guide.useSkill(5); }},
        {"cy_dialog_4", &UIBattleGuide::tellTheEnd}};
    // Kept by reference, because ending the step below may change _step before the action is
    // looked up.
    const GuideStep& step = *_step;
    const auto next = app.BattleGuideManager->getNextGuideID(step.id);
    // A step that leads on returns here, so the table above serves only those that end without a
    // successor.
    if (step.toNextGuide && next) return TOBATTLEGUIDEBYID(*next);
    // Whatever leads nowhere lets the fight go on, or it would stand still for ever.
    if (step.isPause == true) _fight.pause(false);
    // The step is ended before its action runs, so the action meets a fight that this step no
    // longer holds.
    TOBATTLEGUIDEBYID();
    if (const auto action = actions.find(step.id); action != actions.end()) action->second(*this);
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

void UIBattleGuide::useSkill(int slot)
{
    _fight.hud().useSkillByIndex(slot);
}

void UIBattleGuide::tellTheEnd()
{
    // The cast is to a reference, so it throws on any stage but the opening one.
    dynamic_cast<OpeningStage&>(_fight.getStage()).startCreateDialog();
}

// --- What steps do when they come

std::vector<RoleSprite*> UIBattleGuide::heroes() const
{
    // The hero and the servants at places 1 to 4. Empty places come as null and are dropped with
    // the dead, so callers may use each pointer unchecked.
    std::vector<RoleSprite*> all{_fight.getHero()};
    for (int place = 1; place <= 4; ++place) all.push_back(_fight.getServant(place));
    std::erase_if(all, [](const RoleSprite* one) { return !one || one->isDead(); });
    return all;
}

// Nobody has done it, and only the story ends it.
void UIBattleGuide::stunAll()
{
    constexpr double seen = 1;
    // The buffs are laid on in the effect's callback, and heroes() is asked there, so whoever has
    // died by then is left out. The next step follows a moment later, to let the stun be seen.
    app.Effect->setXuanYunEffect(
        *this,
        {this, [this] {
             for (RoleSprite* const hero : heroes())
                 hero->buffs().applyBuff(createBuff(nullptr, *hero, {{.effect_id = stun}, {}}));
             after(seen, [] { TOBATTLEGUIDEBYID("mz_dialog_2"); });
         }});
}

void UIBattleGuide::freeAll()
{
    app.Effect->setJieXuanYunEffect(*this, {this, [this] {
                                                for (RoleSprite* const hero : heroes())
                                                    hero->buffs().end(stun);
                                                // Comes after the loop, so the heroes are free again
                                                // before the next step appears.
                                                TOBATTLEGUIDEBYID("cy_dialog_2");
                                            }});
}

void UIBattleGuide::lookAtGate()
{
    // Going on from the callback, and not right after the call, keeps the next step from showing
    // before the view has arrived.
    _fight.setViewMove(0.1, _fight.getHeroEntry()->position(),
                       {this, [] { TOBATTLEGUIDEBYID("qx_pause"); }});
}

void UIBattleGuide::lookAtMonsters()
{
    constexpr Vec2 ahead{800, 0};
    _fight.setViewMove(2.5, _fight.getHeroEntry()->position() + ahead,
                       {this, [this] {
                            // The pause waits for the view to arrive. The step that follows turns
                            // it back to the hero and then opens "cy_dialog_1".
                            _fight.pause(true);
                            after(2, [] { TOBATTLEGUIDEBYID("move_to_hero"); });
                        }});
}

void UIBattleGuide::lookAtHero()
{
    _fight.setViewMove(0.1, _fight.getHero()->position(),
                       {this, [] { TOBATTLEGUIDEBYID("cy_dialog_1"); }});
}
