#include "game/battle/Stage.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "game/role/HeroSprite.hpp"
#include "game/role/MonsterSprite.hpp"
#include "game/role/SlaveSprite.hpp"

#include <map>

static CardInfo cardOf(int role)
{
    return CardInfo::newByMonster(app.GameData->cards.get(role));
}

Stage::Stage(const define::Key& section)
    : _section(app.GameData->sections.get(section)),
      _plan(StagePlan::read(_section)),
      _waves(_plan.waves, _section.section_id == Consts::moon_section_id),
      _remain_enemies(_waves.total()),
      _active_enemies(_remain_enemies)
{
    for (const Wave& wave : _plan.waves) app.GameData->cards.get(wave.monster_id);
}

// --- The beginning

void Stage::enter(BattleScene& scene)
{
    _scene = &scene;
    enterHeadquarters();
    enterLineUp();
}

void Stage::enterHeadquarters()
{
    const bool attack = _section.getWinType() == Consts::StageWinType::Attack;
    RoleData ours(cardOf(heroHQ));
    RoleData theirs(cardOf(monsterHQ));
    if (_section.goddess_id) (attack ? theirs : ours).standAsGoddess(_section.goddess_id);
    _heroEntry = std::make_unique<Headquarters>(
        _plan.hero, engine::make<SlaveSprite>(*_scene, std::move(ours), Consts::AIType::HeroHQ));
    _monsterEntry = std::make_unique<Headquarters>(
        _plan.enemy, engine::make<MonsterSprite>(*_scene, std::move(theirs)));
    _scene->join(_heroEntry->sprite());
    _scene->join(_monsterEntry->sprite());
    (attack ? _heroEntry : _monsterEntry)->sprite()->setVisible(false);
}

// The player's hero with the mercenaries of the campaign's line-up.
void Stage::enterLineUp()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const PlayerPetInfo* const pet = app.GameSession->getMainPet();
    const CardInfo& main = player.getMainCard();
    const auto hero =
        engine::make<HeroSprite>(*_scene, RoleData(main, pet ? pet->define : nullptr));
    hero->learn(main);
    hero->setPosition(rectOf(_plan.heroBirth).middle());
    _scene->setHero(hero);
    int place = 0;
    for (const int type : app.GameSession->getPVEslaves().value_or(std::vector<int>{})) {
        const CardInfo* const card = player.getSlaveCard(type);
        if (!card) continue;
        const auto slave = engine::make<SlaveSprite>(*_scene, RoleData(*card));
        slave->learn(*card);
        _scene->setServant(++place, slave);
    }
}

void Stage::startProduceMonster()
{
    _producing = true;
    _cleared = !_waves.start();
}

// --- One frame

void Stage::update(double seconds)
{
    if (!_producing) return;
    _play_time += seconds;
    _waves.update(seconds, [this](const Wave& wave, int number, int count, int first) {
        for (int i = 0; i < count; ++i) _scene->spawn(wave, {number, first + i});
    });
}

std::shared_ptr<RoleSprite> Stage::makeMonster(const Wave& wave)
{
    return engine::make<MonsterSprite>(*_scene, RoleData(cardOf(wave.monster_id)));
}

bool Stage::areEnemies(const RoleSprite& one, const RoleSprite& other) const
{
    using namespace Consts::RoleType;
    const auto isMonster = [](const RoleSprite& role) { return role.getRoleType() == Monster; };
    if (isMonster(one) == isMonster(other)) return false;
    // Buildings strike nobody, and only that of the enemy can be stormed.
    if (one.isBuilding()) return false;
    return !other.isBuilding() || (_section.getWinType() == Consts::StageWinType::Attack &&
                                   &other == _monsterEntry->sprite().get());
}

bool Stage::hitBuilding(RoleSprite& building, RoleSprite&, int)
{
    if (!building.isBuilding()) return false;
    if (&building == _monsterEntry->sprite().get() &&
        _section.getWinType() == Consts::StageWinType::Attack) {
        _monsterEntry->lose(1);
        _scene->hud().setMonsterEntryHp(_monsterEntry->hp(), _monsterEntry->maxHp());
    }
    return true;
}

void Stage::onMonsterDied(RoleSprite& monster)
{
    --_active_enemies;
    if (monster.getCurrentHP() > 0) { // it has got through
        _heroEntry->lose(monster.getRoleData().getEntryDestruct());
        _scene->hud().setHeroEntryHp(_heroEntry->hp(), _heroEntry->maxHp());
    }
    _waves.onDied(monster.wave().number);
}

void Stage::onMonsterDiedActionEnd()
{
    if (--_remain_enemies == 0) _cleared = true;
}

// --- The end

bool Stage::holds(int code) const
{
    using namespace Consts::BattleResult;
    switch (code) {
    case LoseHeroDead: return _scene->getHero()->isDead();
    case LoseMyHpZero: return _heroEntry->fallen();
    case WinMonsterHQDestroyed: return _monsterEntry->fallen();
    case WinMonsterAllDead: return _cleared;
    case LoseTimesUp:
    case WinBonus: return timeLeft() <= 0;
    default: return false;
    }
}

// What ends a fight of each kind. The first that holds counts.
std::optional<Outcome> Stage::judge() const
{
    using namespace Consts::BattleResult;
    using Rules = std::vector<Outcome>;
    static const Outcome dead{LoseHeroDead, false};
    static const Outcome overrun{LoseMyHpZero, false};
    static const Outcome late{LoseTimesUp, false};
    static const Outcome cleared{WinMonsterAllDead, true};
    static const Rules attack{dead, {WinMonsterHQDestroyed, true}, late};
    static const Rules defence{dead, overrun, cleared};
    static const Rules bonus{{WinBonus, true}, cleared};
    static const Rules boss{dead, overrun, cleared, late};
    if (!_producing) return {};
    const int kind = _section.getDrawType();
    const Rules& rules = kind == Consts::StageDrawType::BONUS                    ? bonus
                         : kind == Consts::StageDrawType::BOSS                   ? boss
                         : _section.getWinType() == Consts::StageWinType::Attack ? attack
                                                                                 : defence;
    for (const Outcome& outcome : rules)
        if (holds(outcome.code)) return outcome;
    return {};
}

void Stage::report(const Outcome&) {}
