#pragma once

#include <algorithm>
#include <vector>

namespace engine {

// Takes what is over out of a list and hands it on, so that it ends after the list is whole again:
// what it holds on to may use the list as it goes.
template <class Entry, class IsOver>
[[nodiscard]] std::vector<Entry> takeOut(std::vector<Entry>& entries, IsOver isOver)
{
    const auto over = std::stable_partition(entries.begin(), entries.end(),
                                            [&](const Entry& entry) { return !isOver(entry); });
    std::vector<Entry> taken(std::make_move_iterator(over), std::make_move_iterator(entries.end()));
    entries.erase(over, entries.end());
    return taken;
}

} // namespace engine
