#pragma once

#include "engine/Armature.hpp"
#include "engine/TileLayer.hpp"
#include "game/role/AttackAnimationMgr.hpp"
#include "game/role/AutoSkills.hpp"
#include "game/role/Brain.hpp"
#include "game/role/Buffs.hpp"
#include "game/role/Foothold.hpp"
#include "game/role/GameLayer.hpp"
#include "game/role/HeroSkillAnimation.hpp"
#include "game/role/RoleData.hpp"
#include "game/role/Skill.hpp"
#include "game/role/SkillHits.hpp"
#include "game/role/StackFSM.hpp"

#include <memory>
#include <optional>
#include <vector>

// A figure that walks, fights and dies. What it does is a stack of states, which only events
// change; its brain looks at the field now and then and raises events as a player would.
class RoleSprite : public engine::Node
{
public:
    RoleSprite(GameLayer& layer, RoleData data, Consts::RoleType::Value side,
               Consts::AIType::Value ai);
    ~RoleSprite() override;

    // One frame.
    void update(double seconds);

    // --- Who it is
    RoleData& getRoleData() { return _data; }
    const RoleData& getRoleData() const { return _data; }
    Consts::RoleType::Value getRoleType() const { return _side; }
    Consts::AIType::Value getAIType() const { return _ai; }
    bool isBoss() const;
    bool isBuilding() const; // a headquarters, which stands and never thinks
    GameLayer& getGameLayer() const { return _layer; }
    engine::Armature& armature() const { return _armature; }
    engine::Vec2 head() const { return _head; } // the place over it, in this node's space

    // --- What it does
    StackFSM& getFSM() { return _fsm; }
    const StackFSM& getFSM() const { return _fsm; }
    bool canHandleEvent(const Event& event) const { return _fsm.accepts(event); }
    // Returns whether it was taken. One that is refused waits for its time.
    bool handleEvent(const Event& event);
    // The orders that brains give.
    void attack(EventFields order);
    void moveTo(EventFields order) { handleEvent(Events::AIMove(std::move(order))); }
    void follow(engine::Vec2 place);
    void follow(RoleSprite& whom);
    // As after each attack, which leaves it free for a single frame: it waits neither its half
    // second to think nor for its turn to cast.
    void thinkAtOnce();

    // --- Where it is
    engine::TileCoord getTile() const;
    Consts::Direction::Value getDirection() const { return _direction; }
    bool looksLeft() const { return _direction == Consts::Direction::LEFT; }
    void changeDirectionTo(engine::Vec2 point);
    bool mayTurn() const; // or it would jitter on a winding way
    // On its way, as opposed to standing in it.
    bool isMoving() const { return _moving; }
    void setMoving(bool moving) { _moving = moving; }
    Foothold& foothold() { return _foothold; }
    // How large it stands from now on.
    void resize(float scale);
    // Plays a movement unless it plays already.
    void show(const char* movement);
    // The road that its wave comes on, and the corner that it is going to.
    struct Road
    {
        int line = 1;
        std::size_t corner = 0;
        std::optional<float> lane{}; // so far above its middle
    };
    Road& road() { return _road; }
    // Which of its wave a monster is, both counted from 1.
    struct WavePlace
    {
        int number = 0;
        int index = 0;
    };
    const WavePlace& wave() const { return _wave; }
    void setWave(WavePlace place) { _wave = place; }

    // --- Whom it sees. Windows are in tiles, with the figure in the middle.
    RoleSprite* findTheNearestEnemy(int width, int height) const;
    std::vector<RoleSprite*> enemiesInWindow() const; // nearest first
    // The one test of reach. Without a skill it is the one in use. Some may be so many tiles
    // further away.
    bool isInAttackRange(const RoleSprite& target, const Skill* skill = nullptr,
                         int further = 0) const;
    // Whom it fights. With a skill, only somebody within its reach.
    RoleSprite* getAttackTarget(const Skill* skill = nullptr) const;
    RoleSprite* getCurrentEnemy() const; // of the state on top

    // --- Skills. Slots 1 to 4 are the player's to fire, auto skills fire by themselves.
    using Skills = std::vector<std::shared_ptr<Skill>>;
    // What the card has unlocked; the places of all others stay empty.
    void learn(const CardInfo& card);
    const std::shared_ptr<Skill>& normalAttack() const { return _normal_attack; }
    std::shared_ptr<Skill> activeSkill(int slot) const;
    const Skill* getUsingSkill() const;
    // That one, or else the normal attack.
    const Skill* skillInUse() const;
    bool canUseSkill() const;
    bool useSkill(int slot);
    AutoSkills& autoSkills() { return _autoSkills; }
    SkillHits& hits() { return _hits; }
    HeroSkillAnimation& skillAnimationController() { return _skillAnimation; }
    // Of the normal attack, which goes on where the last one ended.
    AttackAnimationMgr& normalAnimations() { return _normalAnimations; }
    // Between two normal attacks lies the time that the role needs.
    bool attackIsReady() const;
    void restartAttackInterval();

    // --- Hit points
    bool isDead() const { return _hp <= 0 || _gone; }
    int getCurrentHP() const { return _hp; }
    int getBaseHP() const { return static_cast<int>(_data.getBaseData().HP); }
    // The way of all damage, past what protects the figure. Below 0 it heals.
    void setDamageX(RoleSprite* attacker, int amount, bool critical, bool filtered);
    // Past everything.
    void setDamage(int amount, bool critical);
    void heal(double amount); // no more than it lacks
    void setCurrentHP(int points);
    Buffs& buffs() { return _buffs; }
    // Whether the figure has left the field, alive or dead.
    void setGone();
    bool isGone() const { return _gone; }
    // Stands up with full strength, as if it had just come.
    void revive();

    int combo = 0; // until the counter on the screen runs out
    // Mercenaries, on their hero.
    std::vector<RoleRef> slaves;

private:
    void init();
    void forgetOrdersBefore(const Event& event);
    void handlePending();
    void showPain();
    void think();
    void keepOnGround();

    GameLayer& _layer;
    RoleData _data;
    const Consts::RoleType::Value _side;
    const Consts::AIType::Value _ai;
    engine::Armature& _armature;
    engine::Vec2 _head;

    StackFSM _fsm{*this};
    std::unique_ptr<Brain> _brain;
    AutoSkills _autoSkills{*this};
    SkillHits _hits{*this};
    HeroSkillAnimation _skillAnimation{*this};
    Buffs _buffs{*this};
    AttackAnimationMgr _normalAnimations;

    int _hp = 0;
    double _soreUntil = 0;
    bool _gone = false;
    Consts::Direction::Value _direction = Consts::Direction::LEFT;
    double _turned = -1;
    std::optional<engine::Vec2> _lastValid; // while it fights or is thrown about
    bool _moving = false;
    Foothold _foothold{*this};
    Road _road;
    WavePlace _wave;

    std::shared_ptr<Skill> _normal_attack;
    Skills _active;
    std::optional<double> _lastAttack;
    double _nextThought = 0;

    // Refused so far, the oldest first.
    struct Pending
    {
        Event event;
        double since;
    };
    std::vector<Pending> _pendending_events;
};
