/*
 * Keeps a figure's states on a stack, of which only the top one is updated. follow() makes room as
 * the event's transition says and pushes a state made from it, without asking accepts() itself.
 * States that leave wait in _gone until the next update, so one can end itself while its own code
 * still runs.
 */
#include "game/role/StackFSM.hpp"

#include "game/role/States.hpp"

#include <ranges>

bool StackFSM::accepts(const Event& event) const
{
    if (!hasState()) return event.is(Events::Init);
    const BaseState& top = *currentState();
    // Equal ranks pass the test below, so this alone keeps one skill of the player from breaking
    // off another.
    if (top.msg().rank == Priorities::UserSkillAttack && event.rank == Priorities::UserSkillAttack)
        return false;
    return event.kind->interrupts(top.type()) && top.getPriority() <= event.rank;
}

void StackFSM::follow(const Event& event)
{
    using enum EventKind::Transition;
    const auto transition = event.kind->transition;
    if (transition == Replace) clearState();
    if (transition == Change && hasState() && !currentState()->msg().keeps) popState();
    if (event.replacesSame && hasState() && currentState()->msg().is(*event.kind)) popState();
    pushState(event);
}

void StackFSM::pushState(const Event& event)
{
    if (hasState()) currentState()->interrupt();
    _states.push_back(createState(_role, event));
}

void StackFSM::popState()
{
    if (!hasState()) return;
    _gone.push_back(std::move(_states.back()));
    _states.pop_back();
    // The old state is interrupted before the one beneath resumes.
    _gone.back()->interrupt();
    if (hasState()) currentState()->resume();
}

void StackFSM::clearState()
{
    std::ranges::move(_states, std::back_inserter(_gone));
    _states.clear();
}

bool StackFSM::update(double seconds)
{
    _gone.clear();
    return hasState() && currentState()->update(seconds);
}

BaseState* StackFSM::getRecentState(StateType type) const
{
    for (const auto& state : std::views::reverse(_states))
        if (state->type() == type) return state.get();
    return nullptr;
}
