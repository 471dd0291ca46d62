/*
 * Shows a long list with only as many cell widgets as the view needs. place() works out which
 * indices an offset makes visible, moves cells that have left from shown_ to spare_, and lets
 * show() use them again for those that came in. setCells() comes first, then reload() with the
 * count. Both lists hold plain pointers to child nodes, so they must be emptied when the children
 * are removed.
 */
#include "engine/TableView.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

TableView::TableView(Direction direction, Size size) : ScrollView(direction, size) {}

// The cells belong to the screen that fills them: a copy starts without any.
TableView::TableView(const TableView& other) : ScrollView(other)
{
    removeAllChildren();
}

std::shared_ptr<Node> TableView::clone() const
{
    return std::shared_ptr<TableView>(new TableView(*this));
}

void TableView::setCells(Size cell, Make make, Fill fill)
{
    removeAllChildren();
    shown_.clear();
    spare_.clear();
    count_ = 0;
    cell_ = cell;
    make_ = std::move(make);
    fill_ = std::move(fill);
}

void TableView::reload(int count)
{
    count_ = count;
    // place() fills only indices missing from shown_, so emptying it gets each visible cell filled
    // anew.
    for (const auto& [index, cell] : std::exchange(shown_, {})) spare_.push_back(cell);
    const float length = static_cast<float>(count);
    const bool across = direction() == Direction::horizontal;
    setInnerSize(across ? Size{cell_.width * length, size().height}
                        : Size{size().width, cell_.height * length});
    halt();
    move(across ? Vec2{} : limit());
    place(offset());
}

void TableView::refill()
{
    // Goes through a copy, since fill_ may scroll or reload and so change shown_.
    for (const auto& [index, cell] : std::map(shown_)) fill_(*cell, index);
}

Widget* TableView::cell(int index) const
{
    const auto found = shown_.find(index);
    return found == shown_.end() ? nullptr : found->second;
}

void TableView::setOffset(Vec2 offset)
{
    halt();
    move(offset);
}

void TableView::setSize(Size size)
{
    ScrollView::setSize(size);
    // A larger view may uncover cells that aren't there yet.
    place(offset());
}

Rect TableView::area(int index) const
{
    const auto before = static_cast<float>(index);
    if (direction() == Direction::horizontal)
        return {before * cell_.width, 0, cell_.width, cell_.height};
    // y counts upwards: with an inner height of 1000 and cells of 100, cell 0 begins at 900.
    return {0, innerSize().height - (before + 1) * cell_.height, cell_.width, cell_.height};
}

void TableView::place(Vec2 offset)
{
    ScrollView::place(offset);
    if (!fill_) return;
    const bool across = direction() == Direction::horizontal;
    const float extent = across ? cell_.width : cell_.height;
    const float from = across ? -offset.x : innerSize().height + offset.y - size().height;
    const float to = from + (across ? size().width : size().height);
    // Ten cells of 100 in a view 250 high, at offset.y -750: from is 0 and to is 250, which gives
    // cells 0 to 2. A cell that only touches the edge isn't counted.
    const int first = std::max(0, static_cast<int>(std::floor(from / extent)));
    const int last = std::min(count_ - 1, static_cast<int>(std::ceil(to / extent)) - 1);
    for (auto cell = shown_.begin(); cell != shown_.end();) {
        const bool seen = cell->first >= first && cell->first <= last;
        if (!seen) spare_.push_back(cell->second);
        cell = seen ? std::next(cell) : shown_.erase(cell);
    }
    for (int index = first; index <= last; ++index)
        if (!shown_.contains(index)) show(index);
    for (Widget* const cell : spare_) cell->setVisible(false);
}

void TableView::show(int index)
{
    if (spare_.empty()) spare_.push_back(&add(make_()));
    Widget& cell = *spare_.back();
    spare_.pop_back();
    // Entered before fill_ runs, so that cell(index) already finds it.
    shown_[index] = &cell;
    cell.setVisible(true);
    const Rect place = area(index);
    const Rect now = cell.bounds();
    // Moves by the difference of the bounds, wherever the cell's anchor is.
    cell.setPosition(cell.position() + Vec2{place.x - now.x, place.y - now.y});
    fill_(cell, index);
}

} // namespace engine
