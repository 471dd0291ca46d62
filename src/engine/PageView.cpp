/*
 * Shows a horizontal list one page at a time. The current page is kept both as an index and as a
 * node, so that it can be found again when pages are added or removed around it. Swipes, wheel
 * steps and calls all go through choose(), which keeps the index in range, and then the list jumps
 * or rides to rest().
 */
#include "engine/PageView.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

// A swipe turns the page when it went this part of its width, or was this fast (pixels per second).
static constexpr float farEnough = 0.25f;
static constexpr float fastEnough = 250;
static constexpr double turnSeconds = 0.35;

PageView::PageView(Size size) : ListView(Direction::horizontal, size) {}

PageView::PageView(const PageView& other) : ListView(other)
{
    // The base has copied the pages, so this points to the copy's own page and not to the other's.
    choose(other.current_);
}

std::shared_ptr<Node> PageView::clone() const
{
    return std::shared_ptr<PageView>(new PageView(*this));
}

void PageView::choose(int index)
{
    current_ = std::clamp(index, 0, std::max(0, count() - 1));
    // An empty view keeps index 0 and no page.
    page_ = empty() ? nullptr : &item(current_);
    pageLife_ = page_ ? page_->life() : std::weak_ptr<const void>{};
}

void PageView::setSize(Size size)
{
    ListView::setSize(size);
    arrange();
}

void PageView::arrange()
{
    // Looks for the page by its node. If one page was put before page 2, it is found at 3, and a
    // ride under way is shifted by one width to go on unbroken. If the page is gone, its index
    // stays, within range.
    const int place = pageLife_.expired() ? -1 : indexOf(*page_);
    const int shift = place < 0 ? 0 : place - current_;
    choose(place < 0 ? current_ : place);
    ListView::arrange();
    move(moving() ? offset() - Vec2{static_cast<float>(shift) * size().width, 0} : rest());
    layItems(offset());
}

void PageView::setPage(int index)
{
    choose(index);
    setOffset(rest());
}

void PageView::scrollToPage(int index)
{
    choose(index);
    rideTo([this] { return rest(); }, turnSeconds);
}

bool PageView::roll(Vec2 way)
{
    if (!touchEnabled() || !enabled()) return false;
    const float along = way.x != 0 ? way.x : -way.y;
    const int next = std::clamp(current_ + (along < 0 ? 1 : -1), 0, std::max(0, count() - 1));
    // At either end the step is refused. During a ride it is accepted but turns nothing.
    if (next == current_) return false;
    if (!moving()) scrollToPage(next);
    return true;
}

void PageView::letGo(Vec2 velocity)
{
    // Positive towards the next page. At width 400, a slow drag of 120 passes the limit of 100 and
    // turns, while 80 rides back.
    const float gone = rest().x - offset().x;
    const float way = std::abs(velocity.x) > fastEnough ? -velocity.x : gone;
    const bool turns =
        std::abs(gone) > size().width * farEnough || std::abs(velocity.x) > fastEnough;
    scrollToPage(current_ + (!turns ? 0 : way > 0 ? 1 : -1));
}

void PageView::cameToRest()
{
    if (empty()) return;
    guard(turned_);
}

} // namespace engine
