/*
 * Runs one figure in the fight: its state machine, brain, skills, buffs and hit points. Orders and
 * blows come in as events through handleEvent; what the present state refuses may wait in a queue
 * that update goes through in later frames. update also lets the brain think at intervals and pops
 * states that are over. Other classes steer the figure by attack, follow and useSkill, which end
 * in the same events, and damage and healing meet in setDamageX.
 */
#include "game/role/RoleSprite.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/role/EffectMark.hpp"
#include "game/role/RisingNumber.hpp"
#include "game/role/StateAttack.hpp"
#include "game/role/TapTarget.hpp"
#include "game/role/WalkMap.hpp"

#include <algorithm>
#include <cmath>
#include <limits>

using namespace engine;

static constexpr double betweenThoughts = 0.5;
static constexpr double betweenTurns = 0.1;
// How far a figure looks for somebody to strike at, in tiles.
static constexpr int windowWidth = 41;
static constexpr int windowHeight = 20;

static std::shared_ptr<Armature> makeArmature(const RoleData& data)
{
    // The file has to be loaded before an armature can be made from it by name.
    loop().armatures.load(data.armatureFile);
    return make<Armature>(data.armature);
}

RoleSprite::RoleSprite(GameLayer& layer, RoleData data, Consts::RoleType::Value side,
                       Consts::AIType::Value ai)
    : _layer(layer),
      _data(std::move(data)),
      _side(side),
      _ai(ai),
      _armature(add(makeArmature(_data)))
{
    resize(_data.myScale);
    // Asks for the state at each call, since states come and go while the callback stays, and
    // there may be none.
    _armature.onFrame([this](const FrameEvent& event) {
        if (BaseState* const state = _fsm.currentState()) state->onFrame(event);
    });
    _armature.onMovement([this](MovementEvent event, const std::string& movement) {
        if (BaseState* const state = _fsm.currentState()) state->onMovement(event, movement);
    });
    _normal_attack = Skill::create(_data.row->normal_attack, 1);
    if (_normal_attack)
        _normalAnimations = AttackAnimationMgr(_normal_attack->define().ani, _armature);
    if (side == Consts::RoleType::Monster || side == Consts::RoleType::Neutral) takeTaps(*this);
    if (_data.row->extra_monster &&
        _data.row->extra_monster->mst_type == Consts::AIType::PVEMonster)
        lightMohua(*this);
    // Comes last, since the brain may give orders as soon as it is made, and these need the
    // armature and the normal attack.
    init();
}

RoleSprite::~RoleSprite() = default;

void RoleSprite::init()
{
    setCurrentHP(getBaseHP());
    show("idle");
    // Sent before the brain is made: a brain such as RoadWalker's orders a walk in its
    // constructor, which must find the state machine started.
    handleEvent(Events::Init());
    _brain = createBrain(*this);
}

// All figures are drawn looking left.
void RoleSprite::resize(float scale)
{
    _data.myScale = scale;
    _armature.setScale(looksLeft() ? scale : -scale, scale);
    // The head moves with the scale, so its place is worked out anew after each change. Without
    // such a bone it stays as it was.
    if (const Bone* const head = _armature.findBone("blood"))
        _head = _armature.transform()(head->position());
}

void RoleSprite::revive()
{
    _fsm.clearState();
    // Buffs go before the attributes are restored, so whatever their end may change is
    // overwritten.
    _buffs.clear();
    _pendending_events.clear();
    _data.restore();
    _gone = _moving = false;
    _armature.setPosition(0, 0);
    init();
}

bool RoleSprite::isBoss() const
{
    using namespace Consts::AIType;
    return _ai == PassiveBoss || _ai == ActiveBoss || _ai == PVEMonster;
}

bool RoleSprite::isBuilding() const
{
    return _ai == Consts::AIType::MonsterHQ || _ai == Consts::AIType::HeroHQ;
}

// --- One frame

void RoleSprite::update(double seconds)
{
    // Figures that storm a building are drawn before it.
    constexpr Vec2 depth{0, 50};
    // A building at y 100 is sorted as if it stood at 150.
    setOrder(_layer.orderAt(isBuilding() ? position() + depth : position()));
    if (!isBuilding()) showPain();
    if (!_fsm.hasState()) return;
    // After the end of the fight nobody thinks or takes waiting orders, but the state below still
    // runs on, so movements can finish.
    if (!_layer.is_finish()) {
        if (_layer.isFight()) {
            _buffs.update();
            _autoSkills.update();
            handlePending();
        }
        think();
        _skillAnimation.update();
        keepOnGround();
    }
    // True means that the state is over. The question whether it was an attack has to come before
    // the pop, which takes that state away. Buildings never get this far, so their states aren't
    // advanced here.
    if (!isBuilding() && _fsm.update(seconds)) {
        // Otherwise it could stand about for up to half a second before it looks for the next
        // enemy.
        if (_fsm.is(StateType::Attack)) thinkAtOnce();
        _fsm.popState();
    }
    _foothold.update();
}

// Whoever is struck turns red for a moment. One who is fighting doesn't let that disturb him, but
// sways.
void RoleSprite::showPain()
{
    constexpr Color sore{255, 185, 175};
    constexpr float sway = 7;
    const bool hurts = _layer.time() < _soreUntil;
    const bool sways = hurts && _fsm.is(StateType::Attack);
    _armature.setTint(hurts ? sore : white);
    _armature.setRotation(!sways ? 0 : looksLeft() ? sway : -sway);
}

void RoleSprite::think()
{
    if (!_brain || _layer.time() < _nextThought) return;
    // Set even if the state below is too important to disturb; the next attempt then comes half a
    // second later.
    _nextThought = _layer.time() + betweenThoughts;
    if (_fsm.hasState() && _fsm.currentState()->getPriority() <= Priorities::Lowest)
        _brain->update();
}

void RoleSprite::thinkAtOnce()
{
    _nextThought = 0;
    _autoSkills.lookAtOnce();
}

// Dashes and blows may carry it where nobody can stand.
void RoleSprite::keepOnGround()
{
    if (!_fsm.is(StateType::Attack) && !_fsm.is(StateType::Hurt)) return;
    // The last good place is noted frame by frame, and the first frame off the ground puts the
    // figure back there.
    if (_layer.getTileMap().isValidPosition(position()))
        _lastValid = position();
    else if (_lastValid)
        setPosition(*_lastValid);
}

// --- Events

bool RoleSprite::handleEvent(const Event& event)
{
    // Older orders are dropped even if this one is refused as well, since it then waits in their
    // stead.
    forgetOrdersBefore(event);
    const bool accepted = _fsm.accepts(event);
    if (accepted)
        _fsm.follow(event);
    else if (!event.kind->flags.force_consume)
        _pendending_events.push_back({event, _layer.time()});
    // The brain hears of an event whether or not it was accepted, and once more when a waiting one
    // is handed in again.
    if (_brain) _brain->handleEvent(event);
    return accepted || event.kind->flags.force_consume;
}

// Of the orders that wait, only the newest counts, unless an older one matters more. Otherwise they
// would pile up while it is stunned, and chase it about afterwards.
void RoleSprite::forgetOrdersBefore(const Event& event)
{
    constexpr auto order = EventKind::Transition::Change;
    if (event.kind->transition != order) return;
    std::erase_if(_pendending_events, [&event](const Pending& one) {
        // A new order of rank 2 removes those of ranks 1 and 2 and leaves one of rank 3. Events
        // that aren't orders stay.
        return one.event.kind->transition == order && one.event.rank <= event.rank;
    });
}

void RoleSprite::handlePending()
{
    // Counts by index because entries are erased on the way; after that, i already points at the
    // next one.
    for (std::size_t i = 0; i < _pendending_events.size();) {
        Pending& one = _pendending_events[i];
        const double waited = _layer.time() - one.since;
        const bool stopIsOver = one.event.is(Events::Stop) && one.event.duration <= waited;
        // Whoever is dead drops all that waits, and an event whose target or attacker has died is
        // pointless. One that never named anybody isn't lost.
        if (isDead() || one.event.target.lost() || one.event.attacker.lost() || stopIsOver) {
            _pendending_events.erase(_pendending_events.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        if (!_fsm.accepts(one.event)) {
            ++i;
            continue;
        }
        // Taken out and erased before it is handled: handleEvent may add to or remove from this
        // same list, which would leave the reference dangling.
        Event event = std::move(one.event);
        // Time spent waiting counts: a stop of 2 seconds that waited for 0.5 holds for 1.5.
        if (event.is(Events::Stop) && event.duration) *event.duration -= waited;
        _pendending_events.erase(_pendending_events.begin() + static_cast<std::ptrdiff_t>(i));
        handleEvent(event);
    }
}

void RoleSprite::attack(EventFields order)
{
    // An order against the dead, or without a skill, is dropped silently and never waits.
    if (order.target.living() && order.skill) handleEvent(Events::AIAttack(std::move(order)));
}

void RoleSprite::follow(Vec2 place)
{
    moveTo({.destination = place, .keep = false, .replace_same_event = true});
}

void RoleSprite::follow(RoleSprite& whom)
{
    moveTo({.follow = whom, .keep = false, .replace_same_event = true});
}

// --- Where it is

TileCoord RoleSprite::getTile() const
{
    return _layer.getTileMap().tileAt(position());
}

void RoleSprite::changeDirectionTo(Vec2 point)
{
    // A point straight above or below says nothing about left or right.
    if (point.x == x()) return;
    const auto towards = point.x < x() ? Consts::Direction::LEFT : Consts::Direction::RIGHT;
    if (towards == _direction) return;
    _direction = towards;
    // Noted for mayTurn, which callers such as RoleMover ask first; this method itself turns at
    // any time. The pause keeps a figure from flickering between two sides.
    _turned = _layer.time();
    // All figures are drawn looking left.
    _armature.setScale(looksLeft() ? _data.myScale : -_data.myScale, _data.myScale);
}

bool RoleSprite::mayTurn() const
{
    return _layer.time() - _turned >= betweenTurns;
}

void RoleSprite::show(const char* movement)
{
    // An armature that lacks the movement goes on with the one it has.
    if (_armature.movement() != movement && _armature.hasMovement(movement))
        _armature.play(movement);
}

// --- Whom it sees

// How far two tiles are apart, if that is within a window around the first.
static std::optional<int> distanceWithin(TileCoord from, TileCoord to, int width, int height)
{
    const int x = to.x - from.x;
    const int y = to.y - from.y;
    // A width of 41 reaches 20 tiles to each side, a height of 20 only 9 up and down, as 2 * 10 is
    // no longer below 20.
    if (2 * std::abs(x) >= width || 2 * std::abs(y) >= height) return {};
    // The square is enough to compare by: 3 across and 4 up give 25.
    return x * x + y * y;
}

RoleSprite* RoleSprite::findTheNearestEnemy(int width, int height) const
{
    const TileCoord here = getTile();
    RoleSprite* nearest = nullptr;
    int best = std::numeric_limits<int>::max();
    for (RoleSprite* const role : _layer.roles()) {
        if (role->isDead() || !_layer.areEnemies(*this, *role)) continue;
        const auto distance = distanceWithin(here, role->getTile(), width, height);
        if (!distance) continue;
        // Buildings wait until nobody else is near.
        constexpr int beyondAll = 1 << 20;
        // In a window of 41 by 20 the squares reach 481 at most, so the million added here puts
        // any building behind any other enemy.
        const int worth = *distance + (role->isBuilding() ? beyondAll : 0);
        // Of two equally near, the one that the layer lists first wins.
        if (worth >= best) continue;
        best = worth;
        nearest = role;
    }
    return nearest;
}

std::vector<RoleSprite*> RoleSprite::enemiesInWindow() const
{
    const TileCoord here = getTile();
    std::vector<std::pair<int, RoleSprite*>> found;
    for (RoleSprite* const role : _layer.roles()) {
        if (role->isDead() || !_layer.areEnemies(*this, *role)) continue;
        if (const auto distance = distanceWithin(here, role->getTile(), windowWidth, windowHeight))
            found.emplace_back(*distance, role);
    }
    // Nearest first, with equals in the layer's order. Buildings get no handicap here, unlike in
    // findTheNearestEnemy.
    std::ranges::stable_sort(found, {}, [](const auto& one) { return one.first; });
    std::vector<RoleSprite*> enemies;
    for (const auto& [distance, role] : found) enemies.push_back(role);
    return enemies;
}

bool RoleSprite::isInAttackRange(const RoleSprite& target, const Skill* skill, int further) const
{
    if (!skill) skill = skillInUse();
    if (!skill) return false;
    const int aim = skill->define().aim_type.value_or(0);
    // A skill without an aim type counts as 0, and one outside these kinds reaches nobody.
    if (aim < Consts::SkillAimType::Point || aim > Consts::SkillAimType::CircleArea) return false;
    const TileCoord here = getTile();
    const TileCoord there = target.getTile();
    // Positive in front and negative behind: from column 10 an enemy in column 7 is 3 ahead of one
    // who looks left, but -3 for one who looks right.
    const int ahead = looksLeft() ? here.x - there.x : there.x - here.x;
    const auto covers = [further](const define::Reach& reach, int distance) {
        // The extra tiles widen both ends: a reach of 1 to 3 becomes 0 to 4 with one further.
        return reach.from - further <= distance && distance <= reach.to + further;
    };
    // The first range counts along the line of sight, the second across it in rows.
    return covers(skill->define().affect_range, ahead) &&
           covers(skill->define().target_range, here.y - there.y);
}

RoleSprite* RoleSprite::getAttackTarget(const Skill* skill) const
{
    const auto* const fight = _fsm.getRecent<StateAttack>();
    // A fight with an enemy settles the answer: either he is in reach or there is nobody, and no
    // other is looked for.
    if (RoleSprite* const enemy = fight ? fight->target() : nullptr) {
        // For a designer it strikes only once it is there.
        const Skill* const reach = !skill && app.RoleEditor && fight->msg().skill == _normal_attack
                                       ? _normal_attack.get()
                                       : skill;
        return !reach || isInAttackRange(*enemy, reach) ? enemy : nullptr;
    }
    // Asked without a skill, the method just tells whether there is a fight, which is how
    // PlayerBrain uses it.
    if (!skill) return nullptr;
    for (RoleSprite* const enemy : enemiesInWindow())
        if (isInAttackRange(*enemy, skill)) return enemy;
    return nullptr;
}

RoleSprite* RoleSprite::getCurrentEnemy() const
{
    // Only a fight that is going on right now counts, whereas getAttackTarget takes the most
    // recent one on the state machine. The check also comes before the pointer is used, since
    // there may be no such state.
    return _fsm.is(StateType::Attack) ? _fsm.getRecent<StateAttack>()->target() : nullptr;
}

// --- Skills

void RoleSprite::learn(const CardInfo& card)
{
    const auto skills = [](const std::vector<std::shared_ptr<SkillData>>& known) {
        Skills list;
        for (const auto& one : known) {
            // A locked skill leaves an empty entry, so that the slots after it keep their numbers.
            list.push_back(one->is_unlocked ? Skill::create(one->skill_id, one->level) : nullptr);
        }
        return list;
    };
    _active = skills(card.active_skills);
    _autoSkills.set(skills(card.auto_skills));
}

std::shared_ptr<Skill> RoleSprite::activeSkill(int slot) const
{
    // Slots count from 1. Nothing comes back for a number outside the list or for a locked skill.
    const bool there = slot >= 1 && slot <= static_cast<int>(_active.size());
    return there ? _active[static_cast<std::size_t>(slot - 1)] : nullptr;
}

const Skill* RoleSprite::getUsingSkill() const
{
    const BaseState* const fight = _fsm.getRecentState(StateType::Attack);
    return fight ? fight->msg().skill.get() : nullptr;
}

const Skill* RoleSprite::skillInUse() const
{
    const Skill* const using_ = getUsingSkill();
    return using_ ? using_ : _normal_attack.get();
}

bool RoleSprite::canUseSkill() const
{
    // The event is only a question here and is never sent.
    return _fsm.accepts(Events::UserClickSkill());
}

bool RoleSprite::useSkill(int slot)
{
    auto skill = activeSkill(slot);
    if (!skill) skill = _autoSkills.skill(slot);
    // An empty slot counts as done, so false is left for a skill that exists but couldn't be fired
    // now.
    if (!skill) return true;
    RoleSprite* const enemy = findTheNearestEnemy(windowWidth, windowHeight);
    // Without an enemy only what the player fires himself does anything.
    const bool fires = skill->type() == Consts::SkillType::Manual && !app.RoleEditor;
    if (!enemy && !fires) return false;
    const Event event = Events::UserClickSkill({.target = enemy, .skill = skill});
    // Asked first because handleEvent would put a refused event in the queue, and the skill would
    // go off later, unbidden.
    return _fsm.accepts(event) && handleEvent(event);
}

bool RoleSprite::attackIsReady() const
{
    // The first attack needs no wait. After that an attack speed of 1500 in the table means 1.5
    // seconds between them.
    return !_lastAttack || _layer.time() >= *_lastAttack + _data.getAtkSpd();
}

void RoleSprite::restartAttackInterval()
{
    _lastAttack = _layer.time();
}

// --- Hit points

void RoleSprite::setDamageX(RoleSprite* attacker, int amount, bool critical, bool filtered)
{
    // Healing passes through here as well, so an invincible figure gains nothing either.
    if (_buffs.isInvincible()) return;
    if (filtered) amount = _buffs.filter(attacker, amount);
    setDamage(amount, critical);
    // Reports what the buffs left of the amount, which may be more than the hit points that were
    // there.
    _layer.onDamage(*this, attacker, amount);
}

void RoleSprite::setDamage(int amount, bool critical)
{
    constexpr double smarts = 0.12;
    if (amount > 0) _soreUntil = _layer.time() + smarts;
    // A negative amount heals. The number shown is the whole blow: 50 against 30 hit points leaves
    // 0 and still reads -50.
    setCurrentHP(_hp - amount);
    showNumber(*this, amount, critical);
}

void RoleSprite::heal(double amount)
{
    if (isDead()) return; // by the thorns of whom it has just struck
    // Rounded up, then cut to what is missing: 12.3 heals 13, but only 5 at 95 of 100. At full
    // health nothing is shown or reported.
    const int points = std::min(static_cast<int>(std::ceil(amount)), getBaseHP() - _hp);
    if (points > 0) setDamageX(this, -points, false, false);
}

void RoleSprite::setGone()
{
    _gone = true;
    // Frees its place on the ground for others.
    _foothold.leave();
}

void RoleSprite::setCurrentHP(int points)
{
    _hp = std::clamp(points, 0, getBaseHP());
}
