#pragma once

#include "engine/Geometry.hpp"
#include "game/role/RoleRef.hpp"

#include <memory>
#include <optional>
#include <string>

class Skill;
class StackFSM;

// What a figure can be doing.
enum class StateType
{
    Idle,
    Run,
    Attack,
    Hurt,
    Stop,
    Dead
};

// Which event may interrupt which. A state keeps the priority of the event that led to it.
namespace Priorities {
enum Value
{
    Lowest = 0,
    PeventAI = 1, // whoever has it doesn't think
    StateAttack_PlayingAttackAnim = 5,
    StateHurt_SkillAttack = 6,
    UserClickMove = 7,
    StateAttack_UserClick = 7,
    UserSkillAttack = 90,
    Highest = 100
};
}

struct EventKind;

// What a blow does besides the damage: it throws its victim up, this far and this high, or one that
// is in the air down, this far.
struct Knock
{
    std::optional<engine::Vec2> fly{};
    std::optional<float> down{};

    explicit operator bool() const { return fly || down; }
};

// What an event may say besides its kind.
struct EventFields
{
    std::optional<engine::Vec2> destination{}; // to go to
    RoleRef follow{};                          // or whom to go after
    bool road = false;                         // along the road of the wave
    std::optional<float> range{};              // to stop at this distance

    RoleRef target{};
    std::shared_ptr<Skill> skill{};
    std::optional<double> duration{}; // seconds
    bool helpsHero = false;           // a mercenary who was called to the hero's attacker

    RoleRef attacker{};
    Knock knock{};
    std::string effect{}; // what stuns

    // In place of what the kind says.
    std::optional<int> priority{};
    std::optional<bool> keep{};
    std::optional<bool> replace_same_event{};
};

struct Event : EventFields
{
    Event(const EventKind& what, EventFields fields);

    const EventKind* kind;
    int rank; // its priority
    bool keeps;
    bool replacesSame;

    bool is(const EventKind& other) const { return kind == &other; }
};

// A kind of event: which states it may interrupt, where it leads, and what becomes of the state
// that it found.
struct EventKind
{
    enum class Transition
    {
        Add,     // it waits below the new one and goes on afterwards
        Replace, // all of them are forgotten
        Change   // it is over
    };

    int priority;
    unsigned fromState; // a bit for each
    StateType toState;
    Transition transition;
    struct Flags
    {
        bool keep = false;                  // its state stays below those that follow
        bool force_consume = false;         // refused, it is forgotten instead of waiting
        bool replace_same_event = false;    // takes the place of one of its own kind
        std::optional<double> block_wait{}; // seconds until a way is looked for again
    } flags{};

    bool interrupts(StateType state) const { return fromState >> static_cast<int>(state) & 1; }

    Event operator()(EventFields fields = {}) const { return {*this, std::move(fields)}; }
};

// All that can happen to a figure. Nothing else changes what it does.
namespace Events {

extern const EventKind Init;
extern const EventKind ForcedIdle;
extern const EventKind Dead;
extern const EventKind UserClickMove;
extern const EventKind UserClickSkill;
extern const EventKind UserClickAttack;
extern const EventKind AutoSkill;
extern const EventKind Hurt;
extern const EventKind AIAttack;
extern const EventKind SlaveFollow;
extern const EventKind AIMove;
extern const EventKind Stop;

} // namespace Events
