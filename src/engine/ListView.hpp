#pragma once

#include "engine/ScrollView.hpp"

#include <functional>
#include <memory>

namespace engine {

// A scroll view that keeps its items in a row, from the top down or from left to right. Items may
// be removed by any road and may change their size; those that are hidden keep their place.
class ListView : public ScrollView
{
public:
    explicit ListView(Direction direction = Direction::vertical, Size size = {});

    int count() const { return static_cast<int>(content().children().size()); }
    bool empty() const { return count() == 0; }
    Widget& item(int index) const;
    // The item that this is or lies in; -1 for none.
    int indexOf(const Node& node) const;

    template <class T>
    T& push(std::shared_ptr<T> item)
    {
        return insert(std::move(item), count());
    }
    template <class T>
    T& insert(std::shared_ptr<T> item, int index)
    {
        T& added = *item;
        insertWidget(std::move(item), index);
        return added;
    }
    std::shared_ptr<Widget> removeItem(int index);
    void clear();

    float gap() const { return gap_; }
    void setGap(float gap);
    // Room before the first item and after the last one.
    void setMargin(float margin);

    // An item, or something in it, was tapped. Comes before the item's own handlers.
    void onSelect(std::function<void(int index)> handler) { selected_ = std::move(handler); }
    // The item that was tapped last; -1 for none.
    int selected() const;

    void setSize(Size size) override;
    // Puts the items in their places. Needed only by who changes an item's size and reads places
    // within the same frame.
    void arrange() override;

protected:
    ListView(const ListView& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void hearBelow(Widget& widget, Press press, const Touch& touch) override;

    // The room that an item takes along the list.
    virtual float extent(const Node& item) const;
    void layItems(Vec2 shift);

private:
    void insertWidget(std::shared_ptr<Widget> item, int index);
    bool arranged() const;
    void watch();
    void select(int index);

    float gap_ = 0;
    float margin_ = 0;
    std::vector<float> extents_; // when the items were last put in their places
    Handler<int> selected_;
    std::weak_ptr<const void> selectedLife_;
    const Node* selectedItem_ = nullptr;
};

} // namespace engine
