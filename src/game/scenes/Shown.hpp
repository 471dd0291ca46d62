#pragma once

#include "engine/Node.hpp"

#include <ranges>

// The topmost screen of a kind that is seen on a scene, or none.
template <class T>
T* shownOn(const engine::Node& scene)
{
    for (const auto& node : scene.children() | std::views::reverse)
        if (auto* const screen = dynamic_cast<T*>(node.get()); screen && screen->visible())
            return screen;
    return nullptr;
}
