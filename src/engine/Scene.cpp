#include "engine/Scene.hpp"

#include "engine/Loop.hpp"

namespace engine {

Scene::Scene(std::string name)
{
    setName(std::move(name));
    setSize(design);
}

void Scenes::replace(std::shared_ptr<Scene> scene)
{
    asked_.push_back([this, scene] {
        if (!stack_.empty()) stack_.pop_back();
        stack_.push_back(scene);
    });
}

void Scenes::push(std::shared_ptr<Scene> scene)
{
    asked_.push_back([this, scene] { stack_.push_back(scene); });
}

void Scenes::pop()
{
    asked_.push_back([this] {
        if (stack_.size() > 1) stack_.pop_back();
    });
}

void Scenes::popToRoot()
{
    asked_.push_back([this] {
        if (stack_.size() > 1) stack_.resize(1);
    });
}

// Only the scene that runs before and the one that runs after a change are told of it.
void Scenes::change(const std::function<void()>& change)
{
    const std::shared_ptr<Scene> before = stack_.empty() ? nullptr : stack_.back();
    change();
    if (before.get() == current()) return;
    if (before) before->leave();
    if (current()) current()->enter();
}

void Scenes::settle()
{
    // Entering a scene may already ask for the next one: that is the next frame's affair.
    for (const auto& asked : std::exchange(asked_, {})) change(asked);
}

void Scenes::clear()
{
    asked_.clear();
    change([this] { stack_.clear(); });
}

} // namespace engine
