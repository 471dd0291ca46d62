#include "game/scenes/Opening.hpp"

#include "engine/Touch.hpp"
#include "game/player/GameData.hpp"

// Nobody hears of some refusals. After so many seconds the player is free to do something else.
static constexpr double patience = 15;

void openScreen(Screen& opener, std::shared_ptr<Screen> opened, Opening how)
{
    Node& place = *opener.parent();
    Screen& screen = place.add(std::move(opened), how.order, how.tag);
    screen.setVisible(false);
    auto& lock = place.add(make<Node>(), how.order);
    lock.listen({.began = [](const Touch&) { return Claim::swallow; }});
    const auto giveUp = [&screen, &lock] {
        screen.remove();
        lock.remove();
    };
    lock.after(patience, giveUp);

    const auto show = [&opener, &screen, &lock, how] {
        lock.remove();
        screen.show();
        if (how.hidesOpener) {
            opener.hide();
            screen.setOpener({&opener, [&opener] { opener.show(); }});
        }
        if (how.shown) how.shown();
    };
    const auto comeIn = [&screen, show] { GameData::addCapBlurEffect(screen, show); };
    if (!how.ask) return comeIn();
    how.ask({&screen, [comeIn, giveUp](bool yes) { yes ? comeIn() : giveUp(); }});
}
