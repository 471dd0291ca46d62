/*
 * Puts a fight on the screen and drives it frame by frame, by the rules of a stage. The
 * constructor builds the layers, lets the stage bring in the figures and hides them until
 * startFightMove calls them in beams of light. From then on a tick updates the stage, the figures
 * and their hits, reports the dead, and asks the stage for a verdict until there is one. Figures
 * that die are put on _died and _buried and dealt with late in the tick, so the list of figures
 * doesn't shrink while it is gone through.
 */
#include "game/battle/BattleScene.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/App.hpp"
#include "game/battle/LifeBars.hpp"
#include "game/battle/Scenery.hpp"
#include "game/common/Random.hpp"
#include "game/common/Sounds.hpp"
#include "game/player/PlayerInfo.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

static constexpr int fieldOrder = 1;
static constexpr int foregroundOrder = 2;
static constexpr int hudOrder = 1;
static constexpr int overAll = 1 << 20;    // on the field, where orders are places
static constexpr double longestTick = 0.1; // seconds. When the device halts, so does the fight.
static constexpr float overTheFeet = 85;   // is what the camera looks at
// Places of the mercenaries behind a hero who looks right.
static constexpr Vec2 places[]{{-96, 48}, {-96, -48}, {-192, 96}, {-192, -96}};

// The light that a hero comes in, the ring under the player's own, and what a tap leaves.
static constexpr const char* calling = "guangshu";
static constexpr const char* ring = "role_selected";
static constexpr const char* tapped = "click";

static std::shared_ptr<Armature> effect(const char* name)
{
    loop().armatures.load(fmt::format("effect/{0}/{0}.ExportJson", name));
    return make<Armature>(name);
}

// What is behind the hero in his great moment: night all around, and light on him and his enemies.
static std::shared_ptr<Node> spotlight()
{
    constexpr Color night{20, 29, 74};
    constexpr Vec2 feet{500, 164}; // in the picture
    auto light = make<Node>();
    light->setVisible(false);
    if (!loop().display) return light; // nobody looks
    auto& dark = light->add(make<ColorLayer>(night, Size{design.width * 3, design.height * 3}));
    dark.setPosition(-dark.size().width / 2, -dark.size().height / 2);
    auto& ground = light->add(make<Sprite>(loop().pictures.file("scene/spotlight.png")));
    ground.setAnchor({});
    // Shifted by -500 and -164, the picture has its feet point at the node's origin, so
    // startCloseUp only has to put the node where the figure stands.
    ground.setPosition(Vec2{} - feet);
    return light;
}

BattleScene::BattleScene(std::shared_ptr<Stage> stage, std::shared_ptr<BattleHud> hud)
    : GameScene("BattleScene"),
      _stage(std::move(stage)),
      _view(add(make<Node>())),
      _map(_view.add(make<WalkMap>(_stage->section().getMap()))),
      _spotlight(_view.add(spotlight())),
      _field(_view.add(make<Node>(), fieldOrder)),
      _foreground(_view.add(make<Node>(), foregroundOrder)),
      _hud(std::move(hud)),
      _camera(_view, Scenery::ground(_stage->section().getMapID(), _map.size()))
{
    _field.add(make<LifeBars>(_roles), overAll);
    add(_hud, hudOrder);
    everyFrame([this](double seconds) { // before all figures
        // Only the fight's step is cut: after a halt of 3 seconds it goes on by 0.1, while the
        // camera gets all 3. The camera's update stands outside the condition, so the view also
        // moves in a pause.
        if (goesOn()) update(std::min(seconds, longestTick));
        _camera.update(seconds);
    });
    Scenery(_stage->section().getMapID(), _map, _foreground);
    // The stage has to set the hero in here, since the camera is centred on him below. The figures
    // that it brings are in _roles by then and can be hidden.
    _stage->enter(*this);
    listenToTaps();
    for (RoleSprite* const role : _roles)
        if (!role->isBuilding()) role->setVisible(false); // until they are called
    _camera.setCenter(_hero->position() + Vec2{0, overTheFeet});
    _camera.update(0);
    _hud->enter(*this);
}

BattleScene::~BattleScene() = default;

// --- Who takes part

void BattleScene::join(std::shared_ptr<RoleSprite> role)
{
    _roles.push_back(role.get());
    role->foothold().update();
    _field.add(std::move(role));
}

void BattleScene::setHero(std::shared_ptr<RoleSprite> hero)
{
    _hero = hero;
    showOwner(*hero, app.GameSession->getPlayerInfo().nickname);
    if (_stage->takesTaps()) hero->add(effect(ring), -1).play(0);
    if (const RoleSprite* const entry = getMonsterEntry())
        hero->changeDirectionTo(entry->position());
    join(std::move(hero));
}

void BattleScene::setServant(int place, std::shared_ptr<RoleSprite> servant)
{
    // Place 1 is index 0. A place of 0 becomes -1 and, without a sign, a huge number, so one
    // comparison turns away what is too low as well as what is too high.
    const auto index = static_cast<std::size_t>(place - 1);
    if (index >= _servants.size()) return;
    // Stored before the position is asked for, because getDefaultPostionForSlave looks for the
    // servant in this array and otherwise answers with the position he already has.
    _servants[index] = servant;
    servant->setPosition(getDefaultPostionForSlave(*servant));
    servant->changeDirectionTo(servant->position() +
                               (_hero->looksLeft() ? Vec2{-1, 0} : Vec2{1, 0}));
    _hero->slaves.emplace_back(servant.get());
    join(std::move(servant));
}

Vec2 BattleScene::getDefaultPostionForSlave(const RoleSprite& slave) const
{
    for (std::size_t i = 0; i < _servants.size(); ++i) {
        if (_servants[i].get() != &slave) continue;
        const Vec2 way = places[i];
        // With the hero at (500, 200) looking right, place 1 is at (404, 248). When he looks left,
        // x is mirrored and it is at (596, 248).
        return _hero->position() + Vec2{_hero->looksLeft() ? -way.x : way.x, way.y};
    }
    return slave.position();
}

RoleSprite* BattleScene::getServant(int place) const
{
    const auto index = static_cast<std::size_t>(place - 1);
    return index < _servants.size() ? _servants[index].get() : nullptr;
}

RoleSprite& BattleScene::spawn(const Wave& wave, RoleSprite::WavePlace place)
{
    const auto monster = _stage->makeMonster(wave, place.number);
    const Rect where = rectOf(wave.location.value_or(_stage->plan().enemy.location));
    const auto within = [](float from, float size) {
        return from + size * static_cast<float>(Random::uniform());
    };
    const Vec2 point{within(where.x, where.width), within(where.y, where.height)};
    monster->setPosition(_map.freePlaceNear(_map.tileAt(point)));
    monster->setWave(place);
    monster->road() = {wave.enemyLineIndex, static_cast<std::size_t>(wave.enemyLinePos)};
    monster->changeDirectionTo(_hero->position());
    join(monster);
    _hud->onSpawn(*monster);
    return *monster;
}

void BattleScene::revive(RoleSprite& fallen)
{
    // Whoever has been taken off the field has no parent and is no longer in _roles, so he joins
    // again, at the end of the list. If he is still on the field, he only gets up. For a monster
    // nothing happens.
    const auto comesBack = [&](const std::shared_ptr<RoleSprite>& one) {
        if (one.get() != &fallen) return;
        if (!one->parent()) join(one);
        one->revive();
    };
    comesBack(_hero);
    for (const auto& servant : _servants) comesBack(servant);
}

// --- The start

void BattleScene::onEnter()
{
    const std::string music = _stage->music();
    if (!music.empty()) playMusic(music, true);
}

void BattleScene::onExit()
{
    loop().clock().setScale(1); // whoever leaves in a close-up
}

void BattleScene::start()
{
    const auto countDown = [this] { _hud->countDown({this, [this] { _stage->onReady(); }}); };
    speak(_stage->plan().dialog.spoken(false), {this, countDown});
}

void BattleScene::speak(const define::Dialog& lines, Then<> then)
{
    if (lines.empty())
        then();
    else
        _hud->speak(lines, std::move(then));
}

void BattleScene::startFightMove()
{
    _running = true;
    for (RoleSprite* const role : _roles) {
        if (role->isBuilding()) continue;
        role->setVisible(true);
        auto& light = _field.add(effect(calling), orderAt(role->position()) + 1);
        light.setPosition(role->position());
        light.onMovement([this, &light, role](MovementEvent event, const std::string&) {
            // The start is reported here too and must not remove the light. Of all the beams only
            // the hero's sets off the waves, so they don't begin once per figure.
            if (event == MovementEvent::start) return;
            light.remove();
            if (role == _hero.get()) _stage->startProduceMonster();
        });
        light.play(0, false);
    }
}

// The hero walks to where the player taps.
void BattleScene::listenToTaps()
{
    auto& mark = _field.add(effect(tapped), fieldOrder);
    mark.setVisible(false);
    const auto began = [this, &mark](const Touch& touch) {
        if (!takesTaps() || !_stage->isOpen(_field.fromScreen(touch.at))) return Claim::no;
        mark.setPosition(_field.fromScreen(touch.at));
        mark.setVisible(true);
        mark.play(0, false);
        return Claim::swallow;
    };
    _view.listen({.began = began, .ended = [this](const Touch& touch) {
                      // The finger may have slid since it came down, so the goal is where it is
                      // lifted, and that place is checked anew.
                      const Vec2 place = _view.fromScreen(touch.at);
                      if (_stage->isOpen(place))
                          _hero->handleEvent(Events::UserClickMove({.destination = place}));
                  }});
}

void BattleScene::setViewMove(double seconds, Vec2 point, Then<> then)
{
    // While this way lasts, it wins over following the hero: the tick sets the centre to him, but
    // the camera's update, which comes after, puts its own point there.
    _camera.setViewMove(seconds, point + Vec2{0, overTheFeet}, std::move(then));
}

void BattleScene::pause(bool paused)
{
    _paused = paused;
    _field.setStill(paused);
}

// --- The way out

void BattleScene::leave(std::optional<Consts::BackToMainScene::Value> opens)
{
    if (!opens) opens = _stage->leadsTo();
    if (opens) app.GameSession->setEnterMainScentype(*opens);
    app.GameSession->setPVEEnterStageType(Consts::PVEEnterStageType::BACK);
    _stage->leadOut();
}

void BattleScene::leaveFor(int section)
{
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::NextSection);
    app.GameSession->setNextSectionId(section);
    _stage->leadOut();
}

void BattleScene::leaveWhenRead()
{
    constexpr double reading = 2;
    // Holds the field still, but the timer is the scene's own, so the 2 seconds pass during the
    // pause.
    pause(true);
    after(reading, [this] { leave(); });
}

void BattleScene::leftAlone()
{
    _stage->leftAlone();
}

// --- The tick

void BattleScene::update(double seconds)
{
    _time += seconds;
    if (!_outcome) _stage->update(seconds);
    // By number, since figures that join during this tick are updated in it as well.
    for (std::size_t i = 0; i < _roles.size(); ++i) _roles[i]->update(seconds);
    for (RoleSprite* const role : _roles) role->hits().update(seconds);
    // Comes before the verdict, so that the stage has heard of everyone who fell in this tick when
    // it judges.
    tellDeaths();
    if (!_outcome && (_outcome = _stage->judge())) {
        endCloseUp();
        _stage->report(*_outcome);
    }
    _marker.update(*_hero);
    if (_stage->followsHero()) _camera.setCenter(_hero->position() + Vec2{0, overTheFeet});
    showState();
}

void BattleScene::showState()
{
    _hud->update(_stage->timeLeft());
    if (!_stage->showsStars() || _outcome) return;
    const int stars = _stage->calculateStars();
    // The HUD hears of stars only when their number changes. _stars begins at 0, so a count of 0
    // at the outset is not announced.
    if (stars != std::exchange(_stars, stars)) _hud->showStars(stars);
}

// --- The hero's great moment

// Only he and his enemies are left in the light, and time goes slowly.
void BattleScene::startCloseUp(RoleSprite& role)
{
    constexpr Size seen{800, 450};
    constexpr double quick = 0.2;
    constexpr double slow = 0.7;
    const Vec2 corner =
        role.position() + Vec2{0, overTheFeet} - Vec2{seen.width / 2, seen.height / 2};
    _spotlight.setPosition(role.position());
    showSurroundings(false);
    // Time slows only on arrival, so the approach itself takes its 0.2 seconds at full pace.
    _camera.focusArea({corner.x, corner.y, seen.width, seen.height}, quick,
                      {this, [] { loop().clock().setScale(slow); }});
}

void BattleScene::endCloseUp()
{
    // May be called when no close-up is on; then the clock stays at 1 and what is in sight is
    // shown again. If the camera is still on its way in, its callback is dropped, so nothing slows
    // the clock afterwards.
    loop().clock().setScale(1);
    _camera.unFocusArea({this, [this] { showSurroundings(true); }});
}

void BattleScene::showSurroundings(bool shown)
{
    _map.setVisible(shown);
    _foreground.setVisible(shown);
    _spotlight.setVisible(!shown);
    for (const auto& servant : _servants)
        if (servant) servant->setVisible(shown);
}

// --- What figures tell

void BattleScene::enterEntry(RoleSprite& monster)
{
    monster.getFSM().clearState();
    // Marked as gone before its death is told, so tellDeaths gives no bonus for it. It goes on
    // both lists, so that one telling reports it and also takes it off the field.
    monster.setGone();
    _died.push_back(&monster);
    _buried.push_back(&monster);
}

void BattleScene::onDamage(RoleSprite& target, RoleSprite*, int amount)
{
    _hud->onDamage(target, amount);
}

// Told once everybody has had his turn, in the order in which they fell.
void BattleScene::tellDeaths()
{
    // The list is emptied before it is gone through, so a death that the telling itself causes
    // waits for the next tick.
    for (RoleSprite* const role : std::exchange(_died, {})) {
        if (role == _hero.get()) endCloseUp(); // he may have been in the middle of it
        if (role->getRoleType() != Consts::RoleType::Monster) continue;
        if (!role->isGone()) _hud->addShowBonusItem(role->getRoleData().getModelID(), 1);
        _stage->onMonsterDied(*role);
    }
    // Has to come second: a monster that reached the entry is on both lists, and leaveField may
    // destroy it.
    for (RoleSprite* const role : std::exchange(_buried, {})) {
        if (role->getRoleType() == Consts::RoleType::Monster) _stage->onMonsterDiedActionEnd();
        leaveField(*role);
    }
}

void BattleScene::leaveField(RoleSprite& role)
{
    role.setGone();
    // _roles holds bare pointers. The figure is taken out first, because remove may give up the
    // last share in it.
    std::erase(_roles, &role);
    role.remove();
}
