#include "engine/Display.hpp"
#include "engine/Label.hpp"
#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

using namespace engine;

int main(int, char** arguments)
{
    Loop loop(std::make_unique<SystemClock>());
    loop.files.searchLast(GAME_RESOURCES);
    loop.files.searchLast(GAME_SOURCES "/resource");
    Display display(Display::Kind::unseen, "game");
    auto scene = make<Scene>("Start");
    scene->add(make<ColorLayer>(Color{40, 60, 110, 255}, design));
    auto& label = scene->add(make<Label>("云游法师 128 400", loop.layouts.style("title")));
    label.setPosition(667, 375);
    label.setRotation(10);
    loop.scenes.replace(scene);
    loop.frame();
    display.save(*scene, arguments[1]);
}
