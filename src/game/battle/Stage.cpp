/*
 * Runs the common course of a fight, which kinds of stage override in parts. The constructor fixes
 * section, plan and party; enter() puts headquarters and heroes on the field, and
 * startProduceMonster() sets the clock and the waves going. From then on update() spawns figures,
 * the two death callbacks count them down, and judge() derives the outcome from these counters,
 * the headquarters' hit points, the hero and the time. Much of it reads the scene or the
 * headquarters, so enter() has to come first.
 */
#include "game/battle/Stage.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/StageTitle.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/PlayerPetInfo.hpp"
#include "game/role/HeroSprite.hpp"
#include "game/role/MonsterSprite.hpp"
#include "game/role/RisingNumber.hpp"
#include "game/role/SlaveSprite.hpp"
#include "game/scenes/AssetManager.hpp"
#include "game/scenes/SceneManager.hpp"

#include <algorithm>
#include <utility>

static RoleData dataOf(int role)
{
    return RoleData(CardInfo::newByMonster(app.GameData->cards.get(role)));
}

Stage::Stage(const define::Key& section, Party party)
    : _section(app.GameData->sections.get(section)),
      _plan(StagePlan::read(_section)),
      _party(std::move(party))
{
    setWaves(_plan.waves);
}

void Stage::setWaves(define::Waves waves)
{
    // The result is dropped: the lookup is there so that an unknown monster shows up now and not
    // when its wave is due.
    for (const Wave& wave : waves) app.GameData->cards.get(wave.monster_id);
    _plan.waves = std::move(waves);
    _waves = Waves(_plan.waves);
    // Both counters start from the whole total, so calling this in the middle of a fight would
    // forget who is already on the field.
    _remain_enemies = _active_enemies = _waves.total();
}

// Raises the counters by all that the new waves hold: with 3 left, waves of 2 and 4 make 9. The
// plan stays as it is, so models() doesn't name these newcomers.
void Stage::callWaves(const define::Waves& waves)
{
    int total = 0;
    for (const Wave& wave : waves) total += wave.amount;
    _remain_enemies += total;
    _active_enemies += total;
    _waves.call(waves);
}

std::set<int> Stage::models() const
{
    // A set, since many waves share a model and each needs loading only once.
    std::set<int> models;
    const auto add = [&models](int role) {
        models.insert(RoleData::modelOf(app.GameData->cards.get(role)));
    };
    for (const int role : {heroHQ, monsterHQ}) add(role);
    for (const Wave& wave : _plan.waves) add(wave.monster_id);
    for (const FightCard& card : _party.cards) add(define::Card::id(card.star, card.card_type));
    if (_party.pet && _party.pet->define && _party.pet->define->model_icon)
        models.insert(*_party.pet->define->model_icon);
    return models;
}

// --- The beginning

void Stage::enter(BattleScene& scene)
{
    // Has to be first: both steps below make their sprites with the scene.
    _scene = &scene;
    enterHeadquarters();
    enterLineUp();
}

void Stage::enterHeadquarters()
{
    const bool attack = _section.getWinType() == Consts::StageWinType::Attack;
    RoleData ours = dataOf(heroHQ);
    RoleData theirs = dataOf(monsterHQ);
    // The goddess stands in for the headquarters that the fight is about: theirs in an attack,
    // otherwise the player's own.
    if (_section.goddess_id) (attack ? theirs : ours).standAsGoddess(_section.goddess_id);
    _heroEntry = std::make_unique<Headquarters>(
        _plan.hero, engine::make<SlaveSprite>(*_scene, std::move(ours), Consts::AIType::HeroHQ));
    _monsterEntry = std::make_unique<Headquarters>(
        _plan.enemy, engine::make<MonsterSprite>(*_scene, std::move(theirs)));
    _scene->join(_heroEntry->sprite());
    _scene->join(_monsterEntry->sprite());
    // Only what can fall is seen.
    const bool bonus = _section.getDrawType() == Consts::StageDrawType::BONUS;
    const bool defence = _section.getWinType() == Consts::StageWinType::Defense;
    _heroEntry->sprite()->setVisible(!attack && !bonus);
    _monsterEntry->sprite()->setVisible(!defence);
}

// The player's hero with the mercenaries of the line-up.
void Stage::enterLineUp()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const CardInfo& main = player.getMainCard();
    const auto hero = engine::make<HeroSprite>(
        *_scene, RoleData(main, _party.pet ? _party.pet->define : nullptr));
    hero->learn(main);
    hero->setPosition(rectOf(_plan.heroBirth).middle());
    _scene->setHero(hero);
    int place = 0;
    // Places are given only to mercenaries whose card is found, so they have no gaps: if the
    // second of three is missing, the third gets place 2.
    for (const int type : _party.slaves) {
        const CardInfo* const card = player.getSlaveCard(type);
        if (!card) continue;
        const auto slave = engine::make<SlaveSprite>(*_scene, RoleData(*card));
        slave->learn(*card);
        _scene->setServant(++place, slave);
    }
}

void Stage::onReady()
{
    _scene->startFightMove();
}

void Stage::startProduceMonster()
{
    _producing = true;
    // If the waves have nothing to start, the stage counts as cleared at once, as no death would
    // ever do it.
    _cleared = !_waves.start(endless());
}

// --- One frame

void Stage::update(double seconds)
{
    if (!_producing) return;
    _play_time += seconds;
    _waves.update(seconds, [this](const Wave& wave, int number, int count, int first) {
        // `first` is the index of the first figure of this batch: with first = 3 and count = 2 the
        // scene gets 3 and 4.
        for (int i = 0; i < count; ++i) _scene->spawn(wave, {number, first + i});
    });
}

CardInfo Stage::cardOf(const Wave& wave) const
{
    return CardInfo::newByMonster(app.GameData->cards.get(wave.monster_id));
}

std::shared_ptr<RoleSprite> Stage::makeMonster(const Wave& wave, int)
{
    return engine::make<MonsterSprite>(*_scene, RoleData(cardOf(wave)));
}

bool Stage::areEnemies(const RoleSprite& one, const RoleSprite& other) const
{
    using namespace Consts::RoleType;
    const auto isMonster = [](const RoleSprite& role) { return role.getRoleType() == Monster; };
    // Only a monster and a non-monster can be enemies, whichever way round they are passed.
    if (isMonster(one) == isMonster(other)) return false;
    // Buildings strike nobody.
    return !one.isBuilding() && (!other.isBuilding() || stronghold(other));
}

Headquarters* Stage::stronghold(const RoleSprite& building) const
{
    const bool attack = _section.getWinType() == Consts::StageWinType::Attack;
    // Compares addresses, so only this very sprite counts, not another building of the same kind.
    return attack && &building == _monsterEntry->sprite().get() ? _monsterEntry.get() : nullptr;
}

// Returns whether the target is a building at all, even if the blow did it no harm. Here attacker
// and damage don't matter: each blow on a stronghold costs it one point.
bool Stage::hitBuilding(RoleSprite& building, RoleSprite&, int)
{
    if (!building.isBuilding()) return false;
    if (Headquarters* const stormed = stronghold(building)) {
        stormed->lose(1);
        showNumber(building, 1, false);
        // With the stronghold() of this class it is always the monsters' one; the other branch
        // serves stages whose override returns the player's.
        if (stormed == _monsterEntry.get())
            _scene->hud().setMonsterEntryHp(stormed->hp(), stormed->maxHp());
        else
            _scene->hud().setHeroEntryHp(stormed->hp(), stormed->maxHp());
    }
    return true;
}

void Stage::onMonsterDied(RoleSprite& monster)
{
    // Active monsters go down at the death itself, the remaining ones only when its animation is
    // over. So a fight with nobody active may not be cleared yet.
    --_active_enemies;
    // Hit points left over tell a monster that reached the headquarters from one that was killed.
    // It costs the player's headquarters as much as its role data says.
    if (monster.getCurrentHP() > 0) { // it has got through
        _heroEntry->lose(monster.getRoleData().getEntryDestruct());
        _scene->hud().setHeroEntryHp(_heroEntry->hp(), _heroEntry->maxHp());
    }
    if (_waves.onDied(monster.wave().number)) ++_cleared_waves;
}

void Stage::onMonsterDiedActionEnd()
{
    // The last one to vanish clears the stage, so the victory waits until its animation has ended.
    if (--_remain_enemies == 0) _cleared = true;
}

std::vector<const RoleSprite*> Stage::landmarks() const
{
    if (_section.getDrawType() == Consts::StageDrawType::BONUS) return {};
    const bool attack = _section.getWinType() == Consts::StageWinType::Attack;
    return {(attack ? _monsterEntry : _heroEntry)->sprite().get()};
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
    // The order decides when several hold in the same frame: if the hero dies as the enemy's
    // headquarters falls, the fight is lost.
    static const Rules attack{dead, {WinMonsterHQDestroyed, true}, late};
    static const Rules defence{dead, overrun, cleared};
    // Neither the hero's death nor a fallen headquarters ends this kind; running out of time is a
    // victory here.
    static const Rules bonus{{WinBonus, true}, cleared};
    // Being cleared comes before being late, so a boss who is gone just as the time runs out still
    // counts as beaten.
    static const Rules boss{dead, overrun, cleared, late};
    // Before the waves start nothing is decided, whatever the hit points or the clock say.
    if (!_producing) return {};
    const int kind = _section.getDrawType();
    // The draw type goes first: a bonus or boss section keeps its own rules even if its win type
    // is Attack.
    const Rules& rules = kind == Consts::StageDrawType::BONUS                    ? bonus
                         : kind == Consts::StageDrawType::BOSS                   ? boss
                         : _section.getWinType() == Consts::StageWinType::Attack ? attack
                                                                                 : defence;
    for (const Outcome& outcome : rules)
        if (holds(outcome.code)) return outcome;
    return {};
}

void Stage::keep(const api::Operation& operation, const google::protobuf::Message& report)
{
    _kept = app.Proto->keepReport(operation, report);
}

// Of a fight that the player has left nobody hears. But until the server knows that he is home, it
// would take it for one that never took place, and give back what it has cost.
void Stage::leadOut() const
{
    // The key of the kept report is copied into the callback, which therefore doesn't need the
    // stage to be alive when it runs.
    app.SceneManager->replaceByMain([kept = _kept] {
        if (!kept.empty()) app.Proto->onReportSettled(kept);
    });
    app.AssetManager->remove(Consts::SceneType::Battle);
}

std::vector<FightCard> Stage::fighters() const
{
    // Works on a copy, so the party stays as it entered. A card whose figure isn't on the field
    // keeps the values it came with.
    std::vector<FightCard> cards = _party.cards;
    const auto look = [&cards](const RoleSprite* role) {
        for (FightCard& card : cards) {
            // Figures are matched to cards by card type. An empty place gives a null role and
            // changes nothing.
            if (!role || card.card_type != role->getRoleData().getCardType()) continue;
            card.total_hp = role->getBaseHP();
            card.current_hp = role->isDead() ? 0 : role->getCurrentHP();
            card.is_dead = role->isDead();
        }
    };
    look(_scene->getHero());
    for (int place = 1; place <= 4; ++place) look(_scene->getServant(place));
    return cards;
}

int Stage::starsBy(StarRule rule) const
{
    const auto rate = [](bool three, bool two) { return three ? 3 : two ? 2 : 1; };
    switch (rule) {
    case StarRule::base: {
        const int hp = _heroEntry->hp();
        const int full = _heroEntry->maxHp();
        // Of 10 points, 10 give three stars, 6 give two and 5 only one, as exactly half isn't more
        // than half.
        return rate(hp == full, hp * 2 > full);
    }
    case StarRule::time: {
        const double limit = _section.getPlaySecond();
        // With a limit of 100 seconds, less than 50 gives three stars, less than 90 two, and
        // anything longer one.
        return rate(_play_time < limit / 2, _play_time < limit * 0.9);
    }
    case StarRule::health: {
        const RoleSprite& hero = *_scene->getHero();
        // The cast keeps this from being an integer division, which would give 0 for any wounded
        // hero.
        const double health = static_cast<double>(hero.getCurrentHP()) / hero.getBaseHP();
        return rate(health > 0.9, health > 0.5);
    }
    }
    return 3;
}

int Stage::calculateStars() const
{
    int stars = 3;
    // The worst rule counts: 3, 2 and 3 make 2. A section without rules is worth all three stars.
    for (const StarRule rule : starRulesOf(_section)) stars = std::min(stars, starsBy(rule));
    return stars;
}

std::vector<StarRule> Stage::missedStars() const
{
    std::vector<StarRule> rules = starRulesOf(_section);
    // What remains are the rules that give fewer than three stars at this moment, so the answer
    // can change while the fight goes on.
    std::erase_if(rules, [this](StarRule rule) { return starsBy(rule) == 3; });
    return rules;
}

bool Stage::showsStars() const
{
    const int kind = _section.getDrawType();
    return kind == Consts::StageDrawType::PRIMARY || kind == Consts::StageDrawType::BOSS;
}

// --- What the screen over it asks

void Stage::leftAlone()
{
    _scene->leave();
}

std::string Stage::title() const
{
    return stageTitle(_section);
}

std::string Stage::playerName() const
{
    return app.GameSession->getPlayerInfo().nickname;
}
