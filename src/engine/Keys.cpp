#include "engine/Keys.hpp"

namespace engine {

void Keys::released(Key key)
{
    std::erase_if(listeners_, [](const Then<Key>& listener) { return !listener.awaited(); });
    const std::vector<Then<Key>> listeners = listeners_;
    for (const Then<Key>& listener : listeners) guard([&] { listener(key); });
}

void Keys::typed(const std::string& text)
{
    const auto field = field_;
    guard([&] { field(text); });
}

} // namespace engine
