#pragma once

#include "engine/PageView.hpp"

#include <functional>
#include <vector>

// The signs around a page view: an arrow to either side as long as there is a page that way, and
// below it a dot for each page. A single page has none of them.
class Paging
{
public:
    // A copy of the fragment "paging"; both outlive this.
    Paging(engine::PageView& pages, engine::Widget& signs, float spacing = 45);
    Paging(const Paging&) = delete;

    // The view's own handler is taken; whoever wants to hear of turns says so here.
    void onTurn(std::function<void()> handler) { turned_ = std::move(handler); }
    // After pages have come or gone.
    void update();

private:
    void addDots();

    engine::PageView& pages_;
    engine::Widget& signs_;
    float spacing_;
    std::vector<engine::Widget*> dots_;
    std::function<void()> turned_;
};

// The same arrows beside a list that scrolls sideways: each moves it by what is in view.
void addScrollArrows(engine::ScrollView& view, engine::Widget& previous, engine::Widget& next);
