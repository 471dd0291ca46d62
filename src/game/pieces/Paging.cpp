/*
 * Keeps the arrows and dots around a page view in step with it. Taps ask the view to scroll, and
 * each turn the view reports runs through update(), which works out the signs anew from the page
 * count and the current page; only after that does the owner's handler hear of it. The free
 * function does the like for a list that scrolls sideways, by distance instead of pages.
 */
#include "game/pieces/Paging.hpp"

#include "engine/Image.hpp"

#include <algorithm>

using namespace engine;

Paging::Paging(PageView& pages, Widget& signs, float spacing)
    : pages_(pages),
      signs_(signs),
      spacing_(spacing),
      dots_{&signs.get<Widget>("page_dot")}
{
    signs.get<Widget>("previous").onTap([&pages] { pages.scrollToPage(pages.currentPage() - 1); });
    signs.get<Widget>("next").onTap([&pages] { pages.scrollToPage(pages.currentPage() + 1); });
    // The handler keeps this, so a Paging has to stay where it was built.
    pages.onTurn([this] {
        update();
        if (turned_) turned_();
    });
    update();
}

void Paging::update()
{
    const int count = pages_.count();
    const int current = pages_.currentPage();
    addDots();
    const float middle = signs_.size().width / 2;
    for (int i = 0; i < static_cast<int>(dots_.size()); ++i) {
        Widget& dot = *dots_[static_cast<std::size_t>(i)];
        dot.setVisible(count > 1 && i < count);
        // Centres the row: three pages at a spacing of 45 put their dots at -45, 0 and 45 from the
        // middle.
        dot.setPosition(middle +
                            (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * spacing_,
                        dot.y());
    }
    auto& now = signs_.get("page_now");
    now.setVisible(count > 1);
    if (count > 0) now.setPosition(dots_.at(static_cast<std::size_t>(current))->position());
    signs_.get("previous").setVisible(current > 0);
    signs_.get("next").setVisible(current + 1 < count);
}

void Paging::addDots()
{
    // The row only grows. When pages go, update() hides the dots beyond the count and they serve
    // again later.
    while (static_cast<int>(dots_.size()) < pages_.count())
        dots_.push_back(&signs_.add(copy(*dots_.front()), dots_.front()->order()));
}

void addScrollArrows(ScrollView& view, Widget& previous, Widget& next)
{
    const auto end = [&view] { return view.innerSize().width - view.size().width; };
    const auto show = [&view, &previous, &next, end] {
        previous.setVisible(view.offset().x < 0);
        next.setVisible(-view.offset().x < end());
    };
    const auto move = [&view, end](float way) {
        // Offsets run from 0 down to -end(). With 1000 inside and 400 in view, end() is 600: from
        // -300 a step on asks for 700 and is held at 600.
        const float to = std::clamp(-view.offset().x + way * view.size().width, 0.f, end());
        view.scrollTo({-to, 0});
    };
    previous.onTap([move] { move(-1); });
    next.onTap([move] { move(1); });
    view.everyFrame(show); // cells may still be on their way
    show();
}
