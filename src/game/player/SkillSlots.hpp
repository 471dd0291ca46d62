#pragma once

#include <vector>

// Something for each skill of a hero, by the places that skills have: slots 1 to 4 hold those that
// the player fires, 5 and 6 those that fire by themselves, 7 and 8 those that always work.
template <class Entry>
struct SkillSlots
{
    std::vector<Entry> active_skills;
    std::vector<Entry> auto_skills;
    std::vector<Entry> passive_skills;

    // What stands in a slot, or nothing for one that the hero does not have.
    Entry* slot(int index)
    {
        if (index <= 4) return at(active_skills, index);
        if (index <= 6) return at(auto_skills, index - 4);
        return at(passive_skills, index - 6);
    }

private:
    static Entry* at(std::vector<Entry>& list, int position)
    {
        const bool there = position >= 1 && position <= static_cast<int>(list.size());
        return there ? &list[static_cast<std::size_t>(position - 1)] : nullptr;
    }
};
