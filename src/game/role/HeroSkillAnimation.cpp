/*
 * Plays one movement of a figure at a time and keeps its sound, its extras and its steps in time
 * with it. play() starts the movement and notes the sound's frame and, for a few models, where the
 * root bone is. update() then sounds the movement once its frame is reached and moves the figure
 * after the root bone. The movement's end, or another movement taking over, leads to stand(),
 * which clears what was noted.
 */
#include "game/role/HeroSkillAnimation.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/Utils.hpp"
#include "game/player/GameData.hpp"
#include "game/role/RoleSprite.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <utility>

using namespace engine;

// --- What some models add to a movement

static constexpr const char* coinFile = "effect/goldencoin/goldencoin.ExportJson";
// The armature's name in throwHat() has to match the one in this file, which is loaded just before
// it is made.
static constexpr const char* hatFile = "bullet/hero_003/hero_003_skill_1.ExportJson";

// The hat stands beside the figure until its own movement launches it.
static void throwHat(RoleSprite& role, const Event& msg)
{
    loop().armatures.load(hatFile);
    auto& hat = role.getGameLayer().field().add(make<Armature>("hero_003_skill_1"), role.order());
    hat.setPosition(role.position());
    hat.setScale(role.armature().scaleX(), role.armature().scaleY());
    // Both callbacks are set before play(0), so that the hat's first events are heard. Whatever
    // movement event follows the start takes the hat off the field.
    hat.onMovement([&hat](MovementEvent event, const std::string&) {
        if (event != MovementEvent::start) hat.remove();
    });
    // The thrower is held by a RoleRef because he may die before the launch frame. In that case
    // the hat doesn't fly.
    hat.onFrame([&hat, thrower = RoleRef(role), skill = msg.skill](const FrameEvent& event) {
        constexpr float ahead = 320;
        constexpr double flight = 0.2;
        const RoleSprite* const from = thrower.living();
        // A frame's text may hold several words parted by semicolons, and only a whole word
        // "launch" counts. Without a target, the hat flies 320 the way the thrower looks.
        if (!from || std::ranges::count(split(event.text, ";"), "launch") == 0) return;
        const RoleSprite* const target = from->getAttackTarget(skill.get());
        hat.run(moveTo(flight,
                       target ? target->position()
                              : from->position() + Vec2{from->looksLeft() ? -ahead : ahead, 0}));
    });
    hat.play(0);
}

static void spillGold(RoleSprite& role, const Event&)
{
    constexpr const char* name = "goldencoin";
    // The gold stays on the figure under its name, so a second call finds and replays it instead
    // of adding another.
    auto* gold = role.find<Armature>(name);
    if (!gold) {
        loop().armatures.load(coinFile);
        gold = &role.add(make<Armature>(name), 1);
        gold->setName(name);
    }
    gold->setVisible(false);
    // The gold is hidden at once and shown only as it starts, a quarter of a second into the
    // movement.
    role.after(0.25, [gold] {
        gold->setVisible(true);
        gold->play(0);
    });
}

using Extra = void (*)(RoleSprite& role, const Event& msg);
// The key needs both the model and the movement: model 3 throws its hat at "skill_1" and at
// nothing else.
static const std::map<std::pair<int, std::string>, Extra> extras{{{3, "skill_1"}, throwHat},
                                                                 {{47, "dead"}, spillGold},
                                                                 {{48, "dead"}, spillGold},
                                                                 {{49, "dead"}, spillGold}};

// Movements whose steps carry the figure along, by model.
static const std::map<int, std::string> steps{
    {6, "attack_1_4"}, {14, "skill_1"}, {44, "attack_1_2"}};

// --- Playing

// The frame on which a movement is heard; 0 if it never is.
static int soundFrame(int model, const std::string& movement)
{
    // The audio table's keys have three digits, so model 3 is looked up as "003". A missing model
    // or movement ends in 0, which means silence.
    const auto* const movements =
        app.GameData->getHeroEffectAudio().find(fmt::format("{:03}", model));
    const auto* const sound = movements ? movements->find(movement) : nullptr;
    return sound ? sound->frameNum : 0;
}

void HeroSkillAnimation::play(const std::string& movement, const Event& msg)
{
    // This clears an interrupted movement and its offset first. Until _movement is set again
    // below, events that body.play() may send for other movements match nothing and are ignored.
    stand();
    Armature& body = _role.armature();
    const int model = _role.getRoleData().getModelID();
    if (body.hasMovement(movement)) {
        body.play(movement, false);
        _movement = movement;
        _soundFrame = soundFrame(model, movement);
        const auto stepping = steps.find(model);
        const Bone* const root = body.findBone("root");
        if (root && stepping != steps.end() && stepping->second == movement)
            _root = root->position().x;
    }
    // The extra runs even if the armature lacks the movement itself.
    const auto extra = extras.find({model, movement});
    if (extra != extras.end()) extra->second(_role, msg);
}

void HeroSkillAnimation::onMovement(MovementEvent event, const std::string& movement)
{
    if (event == MovementEvent::start || movement != _movement) return;
    // A last chance for a sound whose frame was reached after the latest update().
    sound();
    if (_root) {
        // The last stretch of the root bone has to be taken over before "idle" changes the pose,
        // or the figure would fall short by it.
        follow();
        _role.show("idle"); // the root is back, and the figure where it went
    }
    stand();
}

void HeroSkillAnimation::update()
{
    if (_movement.empty()) return;
    if (_role.armature().movement() != _movement) return stand(); // something else came between
    sound();
    if (_root) follow();
}

void HeroSkillAnimation::sound()
{
    // The test is "at or past", not "equal", because an update may skip frames.
    if (_soundFrame == 0 || _role.armature().frame() < _soundFrame) return;
    // Setting the frame to 0 while passing it on makes the sound play once for each movement.
    app.GameData->playEffectAudio(_role.getRoleData().getModelID(), _movement,
                                  std::exchange(_soundFrame, 0));
}

// What the root bone goes within the armature, the figure goes on the field.
void HeroSkillAnimation::follow()
{
    Armature& body = _role.armature();
    const float now = body.bone("root").position().x;
    // The bone moves in the armature's own space, so the scale turns and sizes its way. From 10 to
    // 25 at scale -1 the way is -15: the figure goes 15 to the left, and the body 15 to the right
    // within it, so that the step isn't seen twice.
    const float way = (now - *_root) * body.scaleX();
    _root = now;
    _role.setPosition(_role.x() + way, _role.y());
    body.setPosition(body.x() - way, body.y());
}

void HeroSkillAnimation::stand()
{
    _movement.clear();
    // Only x is put back. The height belongs to others, such as a throw through the air.
    if (_root) _role.armature().setPosition(0, _role.armature().y());
    _root.reset();
}
