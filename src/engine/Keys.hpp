#pragma once

#include "engine/Then.hpp"

#include <string>
#include <vector>

namespace engine {

enum class Key { other, back, menu, enter, backspace, equals, minus, space };

// The keyboard and a phone's own buttons. Listeners hear of a key when it is released.
class Keys
{
public:
    void listen(Then<Key> listener) { listeners_.push_back(std::move(listener)); }
    void released(Key key);

    // Text goes to the one text field that is being written in.
    void write(Then<const std::string&> field) { field_ = std::move(field); }
    void typed(const std::string& text);

private:
    std::vector<Then<Key>> listeners_;
    Then<const std::string&> field_;
};

} // namespace engine
