/*
 * Implements the tree that the whole picture is made of: who owns whom, where things stand, when
 * they run and how they are drawn. Parents own their children, and children point back without
 * owning. Setters merely mark the transform or the order as stale, and the next reader works it
 * out again. Entering and leaving the running scene pass down the tree through callbacks that may
 * change it, so those loops walk over copies. Timers and actions are handed to the running loop,
 * which must exist by then.
 */
#include "engine/Node.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"
#include "engine/Widget.hpp"

#include <fmt/format.h>

#include <algorithm>

namespace engine {

Node::Node() = default;

Node::~Node()
{
    // A child may outlive its parent when someone else holds it, and must not point back to a dead
    // one.
    for (const auto& child : children_) child->parent_ = nullptr;
}

Node::Node(const Node& other)
    : order_(other.order_),
      tag_(other.tag_),
      name_(other.name_),
      position_(other.position_),
      anchor_(other.anchor_),
      size_(other.size_),
      rotation_(other.rotation_),
      scaleX_(other.scaleX_),
      scaleY_(other.scaleY_),
      opacity_(other.opacity_),
      tint_(other.tint_),
      visible_(other.visible_)
{
    // Each child is copied through its virtual clone(), so it keeps its real type. The copy has no
    // parent and isn't running until it is added somewhere.
    for (const auto& child : other.children()) {
        children_.push_back(child->clone());
        children_.back()->parent_ = this;
    }
}

std::shared_ptr<Node> Node::clone() const
{
    return std::shared_ptr<Node>(new Node(*this));
}

std::shared_ptr<Node> copyOf(const Node& node)
{
    return node.clone();
}

// --- The tree

void Node::adopt(std::shared_ptr<Node> child, int order, int tag)
{
    if (child->parent_) throw Error(fmt::format("'{}' has a parent already", child->name_));
    child->parent_ = this;
    child->order_ = order;
    // Tag 0 means none was given, and the child keeps the one it has.
    if (tag) child->tag_ = tag;
    // Comparing with the last child is enough, because the list is either sorted or marked
    // already. After orders 0 and 5, a 3 marks it; another 5 doesn't.
    unsorted_ = unsorted_ || (!children_.empty() && order < children_.back()->order_);
    children_.push_back(child);
    if (running_) child->enter();
}

std::shared_ptr<Node> Node::remove()
{
    if (!parent_) return nullptr;
    auto& siblings = parent_->children_;
    const auto place = std::find_if(siblings.begin(), siblings.end(),
                                    [this](const auto& sibling) { return sibling.get() == this; });
    // Holds the node before its entry is erased, which may be the last reference to it.
    std::shared_ptr<Node> self = *place;
    siblings.erase(place);
    parent_ = nullptr;
    // Comes before leave(), so that the node outlasts the callbacks run there and the one that
    // asked for the removal.
    loop().keepUntilFrameEnds(self);
    leave();
    return self;
}

void Node::removeAllChildren()
{
    // Walks over a copy, since each remove() erases from the list itself.
    for (const auto& child : std::vector(content_->children_)) child->remove();
}

void Node::removeChild(int tag)
{
    if (Node* const child = childByTag(tag)) child->remove();
}

void Node::setOrder(int order)
{
    if (order == order_) return;
    order_ = order;
    // Sorting waits until the children are next read or drawn, so many changes of order cost one
    // sort.
    if (parent_) parent_->unsorted_ = true;
}

void Node::sortChildren() const
{
    if (!unsorted_) return;
    unsorted_ = false;
    // Stable, so that children of equal order stay as they were added.
    std::stable_sort(children_.begin(), children_.end(),
                     [](const auto& a, const auto& b) { return a->order_ < b->order_; });
}

Node* Node::childByTag(int tag) const
{
    for (const auto& child : content_->children())
        if (child->tag_ == tag) return child.get();
    return nullptr;
}

Node* Node::child(std::string_view name) const
{
    for (const auto& child : content_->children())
        if (child->name_ == name) return child.get();
    return nullptr;
}

Node* Node::search(std::string_view name) const
{
    for (const auto& child : children()) {
        if (child->name_ == name) return child.get();
        if (Node* const found = child->search(name)) return found;
    }
    return nullptr;
}

static std::string sourceOf(const Node& node)
{
    const auto* const widget = dynamic_cast<const Widget*>(&node);
    return widget ? widget->source() : "";
}

// The layout files that lie on a node which has none itself, such as a scene.
static void addSources(const Node& node, std::string& all)
{
    for (const auto& child : node.children()) {
        const std::string source = sourceOf(*child);
        if (source.empty())
            addSources(*child, all);
        else if (all.find(source) == std::string::npos)
            all += (all.empty() ? "" : ", ") + source;
    }
}

void Node::failToFind(std::string_view name, std::string_view why) const
{
    std::string where;
    // Takes the nearest layout source at or above this node for the message. If there is none, the
    // sources below it are gathered instead.
    for (const Node* node = this; node && where.empty(); node = node->parent_)
        where = sourceOf(*node);
    if (where.empty()) {
        addSources(*this, where);
        where = where.empty() ? name_ : fmt::format("{} ({})", name_, where);
    }
    throw Error(fmt::format("{}: {}: '{}'", where, why, name));
}

// --- Place and look

void Node::setPosition(Vec2 position)
{
    position_ = position;
    moved_ = true;
}

void Node::setRotation(float degrees)
{
    rotation_ = degrees;
    moved_ = true;
}

void Node::setScale(float x, float y)
{
    scaleX_ = x;
    scaleY_ = y;
    moved_ = true;
}

void Node::setAnchor(Vec2 anchor)
{
    anchor_ = anchor;
    moved_ = true;
}

void Node::setSize(Size size)
{
    size_ = size;
    moved_ = true;
}

const Affine& Node::transform() const
{
    if (!moved_) return transform_;
    moved_ = false;
    // Negated because rotation is given clockwise, while a positive angle turns the other way
    // here.
    const float angle = -rotation_ * radiansPerDegree;
    const float cosine = rotation_ == 0 ? 1 : std::cos(angle);
    const float sine = rotation_ == 0 ? 0 : std::sin(angle);
    transform_ = {cosine * scaleX_, sine * scaleX_, -sine * scaleY_, cosine * scaleY_, 0, 0};
    const Size extent = size();
    // With no shift set yet, this tells where the anchor lands after scaling and turning; the
    // shift then brings it to the position. For size 100 x 50, anchor 0.5, 0.5, scale 2 and
    // position 300, 200 the pivot is 100, 50 and the shift 200, 150.
    const Vec2 pivot = transform_({anchor_.x * extent.width, anchor_.y * extent.height});
    transform_.x0 = position_.x - pivot.x;
    transform_.y0 = position_.y - pivot.y;
    return transform_;
}

Affine Node::toScreen() const
{
    Affine way = transform();
    // Each parent is multiplied from the left, so the node's own transform applies first and the
    // root's last.
    for (const Node* node = parent_; node; node = node->parent_) way = node->transform() * way;
    return way;
}

Rect Node::bounds() const
{
    const Rect own = area();
    const Affine& way = transform();
    // All four corners are needed, since turning or mirroring may make any of them the lowest: 100
    // x 50 turned by 90 degrees covers 50 x 100.
    const Vec2 corners[] = {way({own.x, own.y}), way({own.x + own.width, own.y}),
                            way({own.x, own.y + own.height}),
                            way({own.x + own.width, own.y + own.height})};
    Vec2 low = corners[0];
    Vec2 high = corners[0];
    for (const Vec2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Node::covers(Vec2 screen) const
{
    // The point is brought into the node's own space, so a turned node is tested by its true shape
    // and not by its bounds.
    return area().contains(fromScreen(screen));
}

bool Node::shown() const
{
    for (const Node* node = this; node; node = node->parent_)
        if (!node->visible_) return false;
    return true;
}

// --- Time

TimerHandle Node::startTimer(double seconds, Tick tick, int times)
{
    return loop().timers.start(this, seconds, std::move(tick), times);
}

TimerHandle Node::afterFrames(int frames, Tick tick)
{
    return loop().timers.afterFrames(this, frames, std::move(tick));
}

void Node::run(Action action, int tag)
{
    loop().actions.run(*this, std::move(action), tag);
}
void Node::stopActions()
{
    loop().actions.stop(*this);
}
void Node::stopActions(int tag)
{
    loop().actions.stop(*this, tag);
}
bool Node::acting() const
{
    return loop().actions.acting(*this);
}

// --- Touches

void Node::listen(TouchListener listener)
{
    listeners_.push_back(std::make_shared<TouchListener>(std::move(listener)));
}

bool Node::lets(Vec2) const
{
    return true;
}

// --- Life

void Node::enter()
{
    // Set before onEnter(), so that children added there are entered by adopt() at once. The loop
    // below then passes over them.
    running_ = true;
    guard([this] { onEnter(); });
    // A callback may take out this node or a child, so both are checked again before each step.
    for (const auto& child : std::vector(children_))
        if (running_ && child->parent_ == this && !child->running_) child->enter();
}

void Node::leave()
{
    if (!running_) return;
    // Cleared first, so that a second leave() from within a callback does nothing. Children leave
    // before this node's own onExit().
    running_ = false;
    for (const auto& child : std::vector(children_))
        if (child->parent_ == this) child->leave();
    guard([this] { onExit(); });
}

std::weak_ptr<const void> Node::life() const
{
    // Made on first demand and held by the node alone, so the weak pointer expires when the node
    // is destroyed, not when it is removed.
    if (!life_) life_ = std::make_shared<char>();
    return life_;
}

void Node::visit(Painter& painter)
{
    if (!visible_ || opacity_ <= 0) return;
    const auto before = painter.enter(transform(), opacity_);
    drawAll(painter);
    painter.leave(before);
}

void Node::drawLayers(Painter& painter)
{
    sortChildren();
    // The index runs on through both loops: children below 0, then the node itself, then the rest.
    std::size_t i = 0;
    for (; i < children_.size() && children_[i]->order_ < 0; ++i) children_[i]->visit(painter);
    // What can't be drawn takes nothing else with it.
    const auto before = painter.state();
    guard([&] { draw(painter); });
    // Puts the painter back to where it was, whatever draw() left behind, before the other
    // children are drawn.
    painter.leave(before);
    for (; i < children_.size(); ++i) children_[i]->visit(painter);
}

} // namespace engine
