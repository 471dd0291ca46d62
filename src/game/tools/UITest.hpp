#pragma once

#include "game/scenes/Screen.hpp"

#include <vector>

// A layer without anything on it, for whoever wants to try something. The game never opens it.
class UITest : public Node
{
public:
    static std::shared_ptr<UITest> create(Node& node);

    // What can be seen, for those who place things by it.
    void actor();

    std::vector<TimerHandle> scheduleEntries;
    std::shared_ptr<Screen> buyWinLayer;
    Size visibleSize;
    Vec2 origin;

private:
    void init(Node& node);

    Node* _visibleNode = nullptr;
    std::shared_ptr<Widget> layout_; // loaded, but not shown
};
