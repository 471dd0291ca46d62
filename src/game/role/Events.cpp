/*
 * Defines the kinds of event, each with its rank, the states it may interrupt, the state it leads
 * to and what becomes of the old one. An Event joins such a kind with the fields of one occasion.
 */
#include "game/role/Events.hpp"

// The fields are moved into the base first, so priority, keep and replace_same_event are read from
// there and win over the kind's values. The kind is kept by address, which is also how is()
// compares, so it has to outlive the event.
Event::Event(const EventKind& what, EventFields fields)
    : EventFields(std::move(fields)),
      kind(&what),
      rank(priority.value_or(what.priority)),
      keeps(keep.value_or(what.flags.keep)),
      replacesSame(replace_same_event.value_or(what.flags.replace_same_event))
{}

namespace Events {

using State = StateType;
using Change = EventKind::Transition;
namespace Rank = Priorities;

template <class... States>
static constexpr unsigned from(States... states)
{
    // Idle and Run are bits 0 and 1, which makes 3; with no states it is 0, and the event
    // interrupts nothing.
    return (0u | ... | (1u << static_cast<int>(states)));
}
static constexpr unsigned free = from(State::Idle, State::Run);
static constexpr unsigned busy = free | from(State::Attack);
// Nothing interrupts death.
static constexpr unsigned alive = busy | from(State::Hurt, State::Stop);

const EventKind Init{Rank::Lowest, from(), State::Idle, Change::Add, {.keep = true}};
const EventKind ForcedIdle{Rank::Highest, alive, State::Idle, Change::Add, {.keep = true}};
const EventKind Dead{Rank::Highest, alive, State::Dead, Change::Replace};
const EventKind UserClickMove{Rank::UserClickMove, busy, State::Run, Change::Change};
const EventKind UserClickSkill{Rank::UserSkillAttack, alive, State::Attack, Change::Add};
const EventKind UserClickAttack{Rank::StateAttack_UserClick, busy, State::Attack, Change::Change};
const EventKind AutoSkill{Rank::StateHurt_SkillAttack, busy, State::Attack, Change::Add};
// An attack isn't among the states it interrupts: an attacking figure doesn't flinch, and the
// refused event is dropped instead of coming up later.
const EventKind Hurt{Rank::PeventAI,
                     free,
                     State::Hurt,
                     Change::Add,
                     {.force_consume = true, .replace_same_event = true}};
const EventKind AIAttack{Rank::PeventAI, busy, State::Attack, Change::Change};
const EventKind SlaveFollow{Rank::PeventAI, free, State::Run, Change::Change};
const EventKind AIMove{Rank::Lowest, free, State::Run, Change::Change, {.block_wait = 2}};
const EventKind Stop{Rank::Highest, busy | from(State::Hurt), State::Stop, Change::Add};

} // namespace Events
