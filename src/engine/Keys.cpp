/*
 * Sends a pressed key to the open text, if there is one, and otherwise a released one to the
 * waiting listeners.
 */
#include "engine/Keys.hpp"

#include <algorithm>

namespace engine {

void Keys::pressed(Key key)
{
    Writing* const into = writing();
    if (!into) return;
    // Noted before the call: if the press closes the keyboard, the release must still not reach
    // the listeners.
    written_.push_back(key);
    guard([&] { into->press(key); });
}

void Keys::released(Key key)
{
    if (std::erase(written_, key) > 0 || writing()) return;
    std::erase_if(listeners_, [](const Then<Key>& listener) { return !listener.awaited(); });
    // A copy, since a listener may add others while it runs.
    const std::vector<Then<Key>> listeners = listeners_;
    for (const Then<Key>& listener : listeners)
        if (!listener.paused()) guard([&] { listener(key); });
}

void Keys::open(Writing& writing, const Node& owner)
{
    if (this->writing() == &writing) return;
    close();
    writing_ = &writing;
    owner_ = owner.life();
}

void Keys::close()
{
    Writing* const before = writing();
    writing_ = nullptr;
    owner_.reset();
    if (before) guard([&] { before->keyboardClosed(); });
}

} // namespace engine
