#pragma once

#include "engine/Node.hpp"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// A whole screenful, the root of what is shown. One runs at a time; others may wait below it.
class Scene : public Node
{
public:
    explicit Scene(std::string name = {});
};

// The stack of scenes. What is asked for here happens at the end of the frame.
class Scenes
{
public:
    // The scene that runs. Before the first one there is none.
    Scene* current() const { return stack_.empty() ? nullptr : stack_.back().get(); }
    std::size_t depth() const { return stack_.size(); }

    void replace(std::shared_ptr<Scene> scene); // also starts the first one
    void push(std::shared_ptr<Scene> scene);
    void pop();
    void popToRoot();

    void settle();
    void clear();

private:
    void change(const std::function<void()>& change);

    std::vector<std::shared_ptr<Scene>> stack_;
    std::vector<std::function<void()>> asked_;
};

} // namespace engine
