#pragma once

#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "game/scenes/Screen.hpp"
#include "rehearsal/Client.hpp"

// Shows a scene.
template <class T, class... Arguments>
auto scene(Arguments... arguments)
{
    return [=](Client& client) { client.loop().scenes.replace(make<T>(arguments...)); };
}

// Shows a screen on a scene of its own.
template <class T, class... Arguments>
auto alone(Arguments... arguments)
{
    return [=](Client& client) {
        auto scene = make<Scene>("Pictures");
        scene->add(make<T>(arguments...));
        client.loop().scenes.replace(scene);
    };
}

// Opens a small box over a bright picture.
template <class Open>
auto over(Open open)
{
    return [open](Client& client) {
        client.loop().scenes.replace(make<Scene>("Boxes"));
        client.pass(0.1);
        auto& scene = client.scene();
        auto& back = scene.add(make<Image>(loop().pictures.file("splash/play_bg.png")));
        back.setPosition(design.width / 2, design.height / 2);
        open(scene);
    };
}
