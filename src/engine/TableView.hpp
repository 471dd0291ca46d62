#pragma once

#include "engine/ScrollView.hpp"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace engine {

// A long row of equal cells, of which only those exist that can be seen: a cell that has left the
// view is filled anew for the next one that comes in.
class TableView : public ScrollView
{
public:
    using Make = std::function<std::shared_ptr<Widget>()>;
    using Fill = std::function<void(Widget& cell, int index)>;

    explicit TableView(Direction direction = Direction::vertical, Size size = {});

    // How large the cells are, how to make one and what to show in it. Cells are counted from the
    // top or from the left.
    void setCells(Size cell, Make make, Fill fill);

    // Fills every cell anew and shows the first ones.
    void reload(int count);
    // Fills anew what can be seen, and stays where it is.
    void refill();
    // Moves no further than it takes to see this cell.
    void scrollToCell(int index) { setOffset(offsetToShow(area(index))); }

    int count() const { return count_; }
    // Null while it cannot be seen.
    Widget* cell(int index) const;

    // Code may draw the table beyond its ends.
    void setOffset(Vec2 offset) override;
    void setSize(Size size) override;

protected:
    TableView(const TableView& other);
    std::shared_ptr<Node> clone() const override;
    void place(Vec2 offset) override;

private:
    void show(int index);
    Rect area(int index) const;

    Size cell_;
    Make make_;
    Fill fill_;
    int count_ = 0;
    std::map<int, Widget*> shown_;
    std::vector<Widget*> spare_;
};

} // namespace engine
