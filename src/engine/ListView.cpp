/*
 * Keeps the children of a scroll view's inner container in one line, and reports which of them was
 * tapped. Changes made through the list call arrange(), which measures the items, sets the inner
 * size and has layItems() place them. Changes made behind its back are caught by a timer that
 * compares the items' present extents with those stored at the last arranging. Taps arrive either
 * from a widget below or from the list's own touch, and both end in select().
 */
#include "engine/ListView.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {

ListView::ListView(Direction direction, Size size) : ScrollView(direction, size)
{
    watch();
}

ListView::ListView(const ListView& other)
    : ScrollView(other),
      gap_(other.gap_),
      margin_(other.margin_),
      extents_(other.extents_)
{
    // Timers aren't copied with a node, so the copy needs its own. The selection and its handler
    // stay behind too.
    watch();
}

std::shared_ptr<Node> ListView::clone() const
{
    return std::shared_ptr<ListView>(new ListView(*this));
}

// Items are removed, hidden in the middle of a tap, unfolded: the list looks after its order
// itself.
void ListView::watch()
{
    everyFrame([this] {
        if (!arranged()) arrange();
    });
}

Widget& ListView::item(int index) const
{
    const auto& items = content().children();
    if (index < 0 || index >= count())
        throw Error(fmt::format("'{}': no item {} among {}", name(), index, items.size()));
    return dynamic_cast<Widget&>(*items[static_cast<std::size_t>(index)]);
}

int ListView::indexOf(const Node& node) const
{
    // Climbs until the parent is the inner container. A node outside the list runs out of parents,
    // matches no item and gives -1.
    const Node* item = &node;
    while (item && item->parent() != &content()) item = item->parent();
    const auto& items = content().children();
    for (std::size_t i = 0; i < items.size(); ++i)
        if (items[i].get() == item) return static_cast<int>(i);
    return -1;
}

void ListView::insertWidget(std::shared_ptr<Widget> item, int index)
{
    if (index < 0 || index > count()) throw Error(fmt::format("'{}': no place {}", name(), index));
    // The order of drawing is the order in the list.
    const auto& items = content().children();
    // Opens a gap in the numbering: inserting at 1 among three items gives them 0, 2 and 3, and
    // the new one takes 1. This also closes gaps that removals left.
    for (std::size_t i = 0; i < items.size(); ++i)
        items[i]->setOrder(static_cast<int>(i) + (static_cast<int>(i) >= index));
    add(std::move(item), index);
    arrange();
}

std::shared_ptr<Widget> ListView::removeItem(int index)
{
    // The cast needs no check of its own, since item() throws for a bad index or a child that is
    // no Widget.
    auto removed = std::static_pointer_cast<Widget>(item(index).remove());
    arrange();
    return removed;
}

void ListView::clear()
{
    removeAllChildren();
    arrange();
}

void ListView::setGap(float gap)
{
    gap_ = gap;
    arrange();
}

void ListView::setMargin(float margin)
{
    margin_ = margin;
    arrange();
}

float ListView::extent(const Node& item) const
{
    return direction() == Direction::horizontal ? item.size().width * std::abs(item.scaleX())
                                                : item.size().height * std::abs(item.scaleY());
}

bool ListView::arranged() const
{
    return std::ranges::equal(content().children(), extents_, {},
                              [this](const auto& item) { return extent(*item); });
}

void ListView::setSize(Size size)
{
    ScrollView::setSize(size);
    // Named with its class so that an override doesn't run from here; PageView calls its own
    // arrange() afterwards.
    ListView::arrange();
}

void ListView::arrange()
{
    extents_.clear();
    for (const auto& item : content().children()) extents_.push_back(extent(*item));
    // An empty list counts as one item, or the unsigned subtraction would wrap around. Three items
    // of 100 with gap 10 and margin 5 make 300 + 20 + 10 = 330.
    const auto gaps = static_cast<float>(std::max<std::size_t>(1, extents_.size()) - 1);
    const float length =
        std::accumulate(extents_.begin(), extents_.end(), 2 * margin_ + gap_ * gaps);
    const bool across = direction() == Direction::horizontal;
    setInnerSize(across ? Size{length, size().height} : Size{size().width, length});
    layItems({});
}

void ListView::layItems(Vec2 shift)
{
    const bool across = direction() == Direction::horizontal;
    float at = across ? margin_ : innerSize().height - margin_;
    for (const auto& item : content().children()) {
        const float half = extent(*item) / 2;
        const Vec2 middle =
            across ? Vec2{at + half, size().height / 2} : Vec2{size().width / 2, at - half};
        // Moves the item by the distance between its present middle and the wanted one, so its
        // anchor and rotation need no special care.
        item->setPosition(item->position() + shift + middle - item->bounds().middle());
        at += (across ? 1.f : -1.f) * (2 * half + gap_);
    }
}

// --- Selecting

int ListView::selected() const
{
    // The life is asked first, because the pointer may dangle once the item is gone. An item that
    // was removed but still lives gives -1 through indexOf().
    return selectedLife_.expired() ? -1 : indexOf(*selectedItem_);
}

void ListView::select(int index)
{
    if (index < 0) return;
    selectedItem_ = &item(index);
    selectedLife_ = selectedItem_->life();
    selected_(index);
}

void ListView::hearBelow(Widget& widget, Press press, const Touch&)
{
    if (press == Press::ended) select(indexOf(widget));
}

// Items that take no touches themselves leave them to the list.
void ListView::onTouch(Press press, const Touch& touch)
{
    ScrollView::onTouch(press, touch);
    if (press != Press::ended || !isTap()) return;
    // Returns at the first hit, as the handler may change the very children this loop walks over.
    for (const auto& item : content().children())
        if (item->visible() && item->covers(touch.at)) return select(indexOf(*item));
}

} // namespace engine
