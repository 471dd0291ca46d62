#pragma once

#include "game/activity/ActivityPage.hpp"
#include "game/scenes/Screen.hpp"

#include <memory>
#include <string_view>
#include <vector>

namespace engine {
class ListView;
}

// The activities: a column of tabs, one for each that runs now, and beside it the page of the one
// that is chosen. It greets the player after every log-in.
class UIFtue : public Screen
{
public:
    // Opens with a tab ("dl", "tj", "sc", "yy"), or with the first if that isn't there any more.
    explicit UIFtue(std::string_view tab = {});

    void updateRedPoint();

private:
    struct Tab
    {
        std::string_view name;
        Widget* button;
        Widget* layer;
        std::unique_ptr<ActivityPage> page;
    };
    void addTabs();
    void choose(const Tab& chosen);

    ListView& column_;
    std::vector<Tab> title_array;
    const Tab* chosen_ = nullptr;
};
