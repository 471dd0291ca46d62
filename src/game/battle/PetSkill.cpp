/*
 * Plays the pet's attack over the field and lets the animation's own timeline drive the fight.
 * cast() stills the field, darkens it and starts the figure; frame events in the animation then
 * shake the view or call strike(), and the first movement event other than the start removes the
 * figure and calls end(). The _playing flag spans all of this, so another cast is refused until
 * end() has undone the stillness and the shadow.
 */
#include "game/battle/PetSkill.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/common/Utils.hpp"
#include "game/role/Effects.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr const char* movement = "full_screen_attack";
static constexpr Color dusk{0, 0, 0, 180};
static constexpr int overTheGround = 0;
static constexpr int overTheHud = 100;
static constexpr double trembles = 0.9;    // seconds
static constexpr int besideTheHero = 9003; // where this one strikes from

bool PetSkill::cast()
{
    const Party& party = _fight.getStage().party();
    const PlayerPetInfo* const pet = party.pet;
    // The order of the tests matters: petFights is asked before the pet is dereferenced, since
    // without a pet the pointer is null.
    if (_playing || !party.petFights || !pet->define) return false;
    const std::string model = fmt::format("{:03}", pet->define->model_icon.value_or(0));
    loop().armatures.load(fmt::format("hero/{0}/hero_{0}.ExportJson", model));
    _playing = true;
    // This comes before markVictims(), so the marks, which become children of the field too,
    // aren't stilled and can play.
    hold(true);
    _shadow = &_view.add(make<ColorLayer>(dusk, _fight.getTileMap().size()), overTheGround);
    markVictims();

    auto& figure = _view.add(make<Armature>("hero_" + model), overTheHud);
    standBy(figure);
    figure.onFrame([this](const FrameEvent& event) {
        if (event.text == "shaking") _fight.shake(trembles);
        if (event.text == "pet_skill_hit") strike();
    });
    figure.onMovement([this, &figure](MovementEvent event, const std::string&) {
        // Whatever follows the start ends the attack, so a movement that stops and one that
        // completes are treated alike.
        if (event == MovementEvent::start) return;
        figure.remove();
        end();
    });
    figure.play(movement, false);
    playEffect(PETHURTAUDIO);
    return true;
}

// Most are so large that they need the side of the screen that the hero turns his back to.
void PetSkill::standBy(Node& figure) const
{
    constexpr Vec2 left{400, 300};
    constexpr Vec2 right{934, 300};
    const RoleSprite& hero = *_fight.getHero();
    const bool mirrored = hero.getDirection() == Consts::Direction::RIGHT;
    const bool near = _fight.getStage().party().pet->pet_id == besideTheHero;
    const float size = near ? 1 : 1.4f;
    // A hero who looks right gets the figure at the left point with scale -1.4, which mirrors it;
    // one who looks left gets it at the right point with 1.4. The pet that strikes from beside him
    // keeps size 1 and stands at his own position.
    figure.setScale(mirrored ? -size : size, size);
    figure.setPosition(near ? hero.position() : _view.fromScreen(mirrored ? left : right));
}

static std::vector<RoleSprite*> victims(const BattleScene& fight)
{
    std::vector<RoleSprite*> enemies = fight.getHero()->enemiesInWindow();
    std::erase_if(enemies, [](const RoleSprite* enemy) { return enemy->isBuilding(); });
    return enemies;
}

void PetSkill::markVictims()
{
    if (!loop().display) return; // nobody looks
    loop().armatures.load("effect/beigongji/beigongji.ExportJson");
    for (const RoleSprite* const enemy : victims(_fight)) {
        // One above the enemy's own order, so that the mark is drawn over it.
        auto& mark = _fight.field().add(make<Armature>("beigongji"), enemy->order() + 1);
        mark.setPosition(enemy->position());
        mark.onMovement([&mark](MovementEvent event, const std::string&) {
            if (event != MovementEvent::start) mark.remove();
        });
        mark.play(0, false);
    }
}

// Runs at each hit event of the animation. The victims are looked up anew here, so the marks have
// no say in who is struck.
void PetSkill::strike()
{
    const PlayerPetInfo& pet = *_fight.getStage().party().pet;
    const auto skill = Skill::create(pet.active_skill.skill_id, pet.active_skill.level);
    if (!skill) return;
    const auto hit = [&](RoleSprite& target) {
        Blow blow{.pet = &pet};
        // Each effect is rolled separately for each target. The probability is in percent: 35
        // becomes 0.35, and a missing one counts as 100.
        for (const SkillEffect& effect : skill->effects())
            if (roll(effect.probability.value_or(100) * 0.01)) Effects::apply(blow, target, effect);
    };
    // A skill without a target type strikes the enemies. Types other than Self and Enemies do
    // nothing.
    const int whom = skill->define().target_type.value_or(Consts::SkillTargetType::Enemies);
    if (whom == Consts::SkillTargetType::Self) hit(*_fight.getHero());
    if (whom != Consts::SkillTargetType::Enemies) return;
    for (RoleSprite* const enemy : victims(_fight)) hit(*enemy);
}

// Only who is there by now: the numbers that rise from the struck don't wait.
void PetSkill::hold(bool still)
{
    for (const auto& one : _fight.field().children()) one->setStill(still);
}

void PetSkill::end()
{
    std::exchange(_shadow, nullptr)->remove();
    hold(false);
    _playing = false;
}
