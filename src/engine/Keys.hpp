#pragma once

#include "engine/Geometry.hpp"
#include "engine/Then.hpp"

#include <memory>
#include <string>
#include <vector>

namespace engine {

enum class Key
{
    other,
    back,
    menu,
    enter,
    backspace,
    erase,
    left,
    right,
    home,
    end,
    equals,
    minus,
    space
};

// What is written in: it has the keyboard to itself until it closes it.
class Writing
{
public:
    virtual void type(const std::string& text) = 0;
    // Letters that are still being chosen: to be seen, but no part of the text yet.
    virtual void compose(const std::string& text) = 0;
    virtual void press(Key key) = 0; // comes again while the key is held
    virtual void keyboardClosed() = 0;
    // Where the writing stands on the screen, so that the choice of letters opens beside it.
    virtual Rect caretOnScreen() const = 0;

protected:
    ~Writing() = default;
};

// The keyboard and a phone's own buttons. Listeners on the running scene, and services, hear of a
// key when it is released, except for those that went into a text.
class Keys
{
public:
    void listen(Then<Key> listener) { listeners_.push_back(std::move(listener)); }
    void pressed(Key key);
    void released(Key key);

    // Opens the keyboard for one text; whoever had it loses it.
    void open(Writing& writing, const Node& owner);
    void close();
    Writing* writing() const { return owner_.expired() ? nullptr : writing_; }

private:
    std::vector<Then<Key>> listeners_;
    Writing* writing_ = nullptr;
    std::weak_ptr<const void> owner_;
    std::vector<Key> written_; // held keys whose release is nobody else's affair
};

} // namespace engine
