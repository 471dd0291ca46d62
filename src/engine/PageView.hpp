#pragma once

#include "engine/ListView.hpp"

#include <functional>

namespace engine {

// A list whose items are pages, of which one shows when nothing moves; a swipe turns one page at a
// time. It is the pages that move: the current one's x is at rest only while the view is. The view
// stays on its current page when others come or go before it.
class PageView : public ListView
{
public:
    explicit PageView(Size size = {});

    // Where the view stands or is on its way to; 0 while there is no page.
    int currentPage() const { return current_; }
    void scrollToPage(int index);
    // At once and without a page turn.
    void setPage(int index);

    // A swipe or a scroll to a page has come to its end, also if that page was the current one
    // before.
    void onTurn(std::function<void()> handler) { turned_ = std::move(handler); }

    bool roll(Vec2 way) override;
    void setSize(Size size) override;
    void arrange() override;

protected:
    PageView(const PageView& other);
    std::shared_ptr<Node> clone() const override;
    float extent(const Node&) const override { return size().width; }
    void place(Vec2 offset) override { layItems(offset); }
    void letGo(Vec2 velocity) override;
    void cameToRest() override;

private:
    void choose(int index);
    Vec2 rest() const { return {-static_cast<float>(current_) * size().width, 0}; }

    int current_ = 0;
    const Node* page_ = nullptr;
    std::weak_ptr<const void> pageLife_;
    Handler<> turned_;
};

} // namespace engine
