/*
 * Ties two arrows to a scroll view: each tap moves it by a step, or by what is left if that is
 * less, and each scroll decides anew which arrows are seen.
 */
#include "game/activity/ScrollArrows.hpp"

#include <algorithm>

using namespace engine;

void joinArrows(ScrollView& view, Widget& up, Widget& down, float step)
{
    // The offset is 0 at the bottom and negative above it. With 742 of content in a view of 530,
    // the top is at -212: nothing is above and 212 below, so a step of 530 down moves just 212.
    const auto above = [&view] {
        return view.innerSize().height - view.size().height + view.offset().y;
    };
    const auto below = [&view] { return -view.offset().y; };
    const auto show = [=, &up, &down] {
        constexpr float hardly = 5;
        up.setVisible(above() > hardly);
        down.setVisible(below() > hardly);
    };
    view.onScroll(show);
    up.onTap([=, &view] {
        view.scrollTo({view.offset().x, view.offset().y - std::min(step, above())});
    });
    down.onTap([=, &view] {
        view.scrollTo({view.offset().x, view.offset().y + std::min(step, below())});
    });
    // show() reads the inner size, so the view is arranged first. No scroll has happened yet that
    // would have set the arrows.
    view.arrange();
    show();
}
