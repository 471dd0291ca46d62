#pragma once

#include "engine/Geometry.hpp"
#include "engine/Guard.hpp"
#include "engine/Timers.hpp"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Painter;
class Motion;
struct Touch;
struct TouchListener;
using Action = std::unique_ptr<Motion>;

template <class T, class... Arguments>
std::shared_ptr<T> make(Arguments&&... arguments)
{
    return std::make_shared<T>(std::forward<Arguments>(arguments)...);
}

// Something with a place on the screen, and the parent of what moves with it. A node lives in its
// parent; whoever takes it out may keep it and put it back. It may be removed at any time, also
// from inside its own callbacks: what was removed is let go at the end of the frame.
class Node
{
public:
    Node();
    virtual ~Node();
    Node& operator=(const Node&) = delete;

    // --- The tree. Children are drawn by their order, then as they were added; those below 0
    // behind what the node itself draws. The same tag may mean different things below different
    // parents.
    template <class T>
    T& add(std::shared_ptr<T> child, int order = 0, int tag = 0)
    {
        T& added = *child;
        content_->adopt(std::move(child), order, tag);
        return added;
    }
    std::shared_ptr<Node> remove();
    void removeAllChildren();
    void removeChild(int tag);

    Node* parent() const { return parent_; }
    // From the lowest to the topmost.
    const std::vector<std::shared_ptr<Node>>& children() const
    {
        sortChildren();
        return children_;
    }
    // Where children are put and looked for: the node itself, or the inner container of one that
    // scrolls.
    Node& content() const { return *content_; }

    int order() const { return order_; }
    void setOrder(int order);
    int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }

    // --- Looking around. `find` may give nothing; `get` gives what was asked for or throws an
    // error that names it. Both look everywhere below this node, depth first.
    Node* childByTag(int tag) const;
    Node* child(std::string_view name) const;
    template <class T = Node>
    T* find(std::string_view name) const
    {
        return dynamic_cast<T*>(search(name));
    }
    template <class T = Node>
    T& get(std::string_view name) const
    {
        Node* const found = search(name);
        if (!found) failToFind(name, "no such widget");
        if (T* const wanted = dynamic_cast<T*>(found)) return *wanted;
        failToFind(name, "a widget of another kind");
    }

    // --- Place and look. Rotation is clockwise, in degrees.
    Vec2 position() const { return position_; }
    void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
    float x() const { return position_.x; }
    float y() const { return position_.y; }
    float rotation() const { return rotation_; }
    void setRotation(float degrees);
    float scaleX() const { return scaleX_; }
    float scaleY() const { return scaleY_; }
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    Vec2 anchor() const { return anchor_; }
    void setAnchor(Vec2 anchor);
    Size size() const { return size_; }
    virtual void setSize(Size size);
    // What it covers, in its own space and in the parent's.
    virtual Rect area() const { return {0, 0, size_.width, size_.height}; }
    Rect bounds() const;

    bool visible() const { return visible_; }
    void setVisible(bool visible) { visible_ = visible; }
    float opacity() const { return opacity_; } // 0 to 1
    void setOpacity(float opacity) { opacity_ = opacity; }
    // Whether children fade with this node. They do unless switched off.
    Color tint() const { return tint_; } // not handed on to children
    void setTint(Color tint) { tint_ = tint; }

    const Affine& transform() const; // from this node's space to the parent's
    Affine toScreen() const;
    Vec2 toScreen(Vec2 inside) const { return toScreen()(inside); }
    Vec2 fromScreen(Vec2 screen) const { return toScreen().inverse()(screen); }
    // Whether a point on the screen lies on this node's rectangle.
    bool covers(Vec2 screen) const;
    // Visible here and all the way up.
    bool shown() const;

    // --- Time. Timers and actions stand still while the node is off the running scene.
    template <class Function>
    TimerHandle every(double seconds, Function tick)
    {
        return startTimer(seconds, Tick(std::move(tick)), Timers::endless);
    }
    template <class Function>
    TimerHandle everyFrame(Function tick)
    {
        return startTimer(0, Tick(std::move(tick)), Timers::endless);
    }
    template <class Function>
    TimerHandle after(double seconds, Function tick)
    {
        return startTimer(seconds, Tick(std::move(tick)), 1);
    }
    // On the next frame, or some frames later.
    TimerHandle afterFrames(int frames, Tick tick);

    void run(Action action, int tag = 0);
    void stopActions();
    void stopActions(int tag);
    // Holds the timers and actions of this node and of all below it, those started meanwhile as
    // well.
    void setStill(bool still) { still_ = still; }
    bool still() const { return still_; }
    bool acting() const;

    // --- Touches, in drawing order, topmost first. For buttons and their kin see Widget.
    void listen(TouchListener listener);
    const std::vector<std::shared_ptr<TouchListener>>& listeners() const { return listeners_; }
    // Whether a touch at this point can reach the children.
    virtual bool lets(Vec2 screen) const;

    // --- Life. A node runs while it stands on the running scene.
    bool running() const { return running_; }
    void enter();
    void leave();
    std::weak_ptr<const void> life() const;

    void visit(Painter& painter);

protected:
    // A copy has the same look and copies of the same children, but nobody's handlers or timers.
    Node(const Node& other);
    virtual std::shared_ptr<Node> clone() const;
    friend std::shared_ptr<Node> copyOf(const Node& node);

    void setContent(Node& content) { content_ = &content; }

    virtual void onEnter() {}
    virtual void onExit() {}
    virtual void draw(Painter&) {}
    // What stands around the drawing of this node and all its children: clipping, another target.
    virtual void drawAll(Painter& painter) { drawLayers(painter); }
    void drawLayers(Painter& painter);

private:
    void adopt(std::shared_ptr<Node> child, int order, int tag);
    void sortChildren() const;
    Node* search(std::string_view name) const;
    [[noreturn]] void failToFind(std::string_view name, std::string_view why) const;
    TimerHandle startTimer(double seconds, Tick tick, int times);

    Node* parent_ = nullptr;
    Node* content_ = this;
    mutable std::vector<std::shared_ptr<Node>> children_;
    mutable bool unsorted_ = false;
    int order_ = 0;
    int tag_ = 0;
    std::string name_;

    Vec2 position_;
    Vec2 anchor_;
    Size size_;
    float rotation_ = 0;
    float scaleX_ = 1;
    float scaleY_ = 1;
    float opacity_ = 1;
    Color tint_ = white;
    bool visible_ = true;
    bool running_ = false;
    bool still_ = false;
    mutable bool moved_ = true;
    mutable Affine transform_;

    std::vector<std::shared_ptr<TouchListener>> listeners_;
    mutable std::shared_ptr<const void> life_;
};

// A copy of a node with all below it: names, places, pictures, texts, states; never its handlers.
template <class T>
std::shared_ptr<T> copy(const T& node)
{
    return std::static_pointer_cast<T>(copyOf(node));
}

} // namespace engine
