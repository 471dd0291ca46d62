#pragma once

#include "engine/Geometry.hpp"

#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Node;

// One finger or the mouse button, in screen coordinates.
struct Touch
{
    int finger = 0;
    Vec2 start;
    Vec2 previous;
    Vec2 at;
};

// What a listener makes of a touch that begins.
enum class Claim
{
    no,      // not mine
    swallow, // mine alone
    share,   // mine, but what lies below may have it as well
};

// Follows single touches. Only a touch that was claimed comes again, and then exactly one of
// `ended` and `cancelled` is its last word.
struct TouchListener
{
    std::function<Claim(const Touch&)> began{};
    std::function<void(const Touch&)> moved{};
    std::function<void(const Touch&)> ended{};
    std::function<void(const Touch&)> cancelled{};
};

// Hands touches to who should have them: fixed listeners by priority, then the nodes of the running
// scene from the topmost down. A held touch is taken back from a node that is hidden, removed or
// covered, and from a pressed widget whose scroll view starts to move.
class Touches
{
public:
    void began(int finger, Vec2 at);
    void moved(int finger, Vec2 at);
    void ended(int finger, Vec2 at);
    void cancelled(int finger);
    // The mouse's wheel, in pixels that the content should move.
    void rolled(Vec2 at, Vec2 way);

    // Listeners before all nodes; lower priorities first. They live for the run, or with their
    // owner.
    void listenFirst(const Node* owner, int priority, TouchListener listener);

    // Called after every touch has ended, whoever had it.
    void observeEnds(std::function<void()> observer) { observers_.push_back(std::move(observer)); }

    // Takes touches back whose holder can no longer have them.
    void settle();
    void cancelAll();

private:
    struct Fixed
    {
        int priority;
        const Node* owner;
        std::weak_ptr<const void> life;
        std::shared_ptr<TouchListener> listener;
    };
    struct Holder
    {
        std::shared_ptr<TouchListener> listener;
        Node* node; // none for fixed listeners
        std::weak_ptr<const void> life;
    };
    struct Held
    {
        Touch touch;
        std::vector<Holder> holders;
    };

    std::shared_ptr<Held> held(int finger) const;
    std::shared_ptr<Held> take(int finger);
    static bool offer(Node& node, Held& held);
    static bool offerTo(const Holder& one, Held& held);
    void letScrollsTakeOver(Held& held);
    static void call(const Holder& holder, std::function<void(const Touch&)> TouchListener::*what,
                     const Touch& touch);
    static bool stillThere(const Holder& holder, const Touch& touch);

    std::shared_ptr<const void> forever_ = std::make_shared<char>(); // the life of services
    std::vector<std::shared_ptr<Held>> held_;
    std::vector<Fixed> fixed_;
    std::vector<std::function<void()>> observers_;
};

} // namespace engine
