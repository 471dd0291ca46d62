#include "game/scenes/Opening.hpp"

#include "engine/Loop.hpp"
#include "game/player/GameData.hpp"
#include "game/scenes/GameScene.hpp"

#include <typeinfo>

// A second press, or a guide on the same way, finds the screen open already.
static Screen* alreadyOpen(const Screen& opener, const Screen& wanted)
{
    for (const auto& node : opener.parent()->children()) {
        auto* const screen = dynamic_cast<Screen*>(node.get());
        if (screen && screen->opener() == &opener && typeid(*screen) == typeid(wanted) &&
            screen->source() == wanted.source())
            return screen;
    }
    return nullptr;
}

// Keeps touches from everything below until the screen is there, or has gone again. Another finger
// that is on something there already lets go of it.
static void coverWhileComing(Node& place, const Screen& screen)
{
    auto& cover = place.add(make<Widget>(), GameScene::screenOrder);
    cover.setSize(design);
    cover.setTouchEnabled(true);
    cover.everyFrame([&cover, &screen, life = screen.life()] {
        if (life.expired() || !screen.parent() || screen.visible()) cover.remove();
    });
}

Screen& openScreen(Screen& opener, std::shared_ptr<Screen> opened, Opening how)
{
    if (!opener.parent()) throw Error(opener.source() + ": has gone and can open nothing");
    if (Screen* const there = alreadyOpen(opener, *opened)) return *there;
    Node& place = *opener.parent();
    Screen& screen = place.add(std::move(opened), GameScene::screenOrder);
    screen.setVisible(false);
    screen.setOpener(opener, how.hidesOpener);
    screen.setTouchEnabled(true); // a tap beside what is on it reaches nothing below
    coverWhileComing(place, screen);

    const auto show = [&screen, how] {
        screen.show();
        Screen* const below = screen.opener();
        if (!below) return; // it has gone meanwhile, and what it had to say with it
        if (how.hidesOpener) below->hide();
        if (how.shown) how.shown();
    };
    const auto comeIn = [&screen, show] { GameData::addCapBlurEffect(screen, show); };
    if (how.ask)
        how.ask({&screen, [&screen, comeIn](bool yes) {
                     if (yes)
                         comeIn();
                     else
                         screen.remove();
                 }});
    else
        comeIn();
    return screen;
}
