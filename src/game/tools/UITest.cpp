/*
 * Remembers the node it is given and loads a layout without adding it; actor sets the visible area
 * to the design size.
 */
#include "game/tools/UITest.hpp"

#include "engine/Loop.hpp"

std::shared_ptr<UITest> UITest::create(Node& node)
{
    auto layer = make<UITest>();
    layer->init(node);
    return layer;
}

void UITest::init(Node& node)
{
    _visibleNode = &node;
    layout_ = loop().layouts.load("StageEnergyUI.ExportJson");
}

void UITest::actor()
{
    visibleSize = design;
    origin = {};
}
