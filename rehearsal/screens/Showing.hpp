#pragma once

#include "engine/Display.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "rehearsal/Client.hpp"

#include <utility>

// Shows a scene.
template <class T, class... Arguments>
auto scene(Arguments... arguments)
{
    return [=](Client& client) { client.loop().scenes.replace(engine::make<T>(arguments...)); };
}

// Shows a screen on a scene of its own.
template <class T, class... Arguments>
auto alone(Arguments... arguments)
{
    return [=](Client& client) {
        auto scene = engine::make<engine::Scene>("Pictures");
        scene->add(engine::make<T>(arguments...));
        client.loop().scenes.replace(scene);
    };
}

// Opens a small box over a bright picture.
template <class Open>
auto over(Open open)
{
    return [open](Client& client) {
        client.loop().scenes.replace(engine::make<engine::Scene>("Boxes"));
        client.pass(0.1);
        auto& scene = client.scene();
        auto& back = scene.add(
            engine::make<engine::Image>(engine::loop().pictures.file("splash/play_bg.png")));
        back.setPosition(engine::design.width / 2, engine::design.height / 2);
        open(scene);
    };
}
