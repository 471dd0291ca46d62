#pragma once

#include "game/scenes/Screen.hpp"

#include <functional>
#include <memory>
#include <type_traits>

// How a screen comes over the one that opens it. Until then it stays unseen, and no touch reaches
// what lies below.
struct Opening
{
    // Boxes leave their opener in view.
    bool hidesOpener = true;
    // What the screen has to ask the server before there is anything to show. A no takes it away
    // again, and the opener goes on as if nothing had been.
    std::function<void(Then<bool> answered)> ask = {};
    std::function<void()> shown = {};
};

// Gives the screen that is open then: this one, or the same one if the opener had it open already.
Screen& openScreen(Screen& opener, std::shared_ptr<Screen> screen, Opening how);

// Opens a screen over another one: first a blurred picture of the view is put behind it, then it is
// shown and its opener hidden. Its exit brings the opener back. Whoever wants to open it again as
// it was keeps the pointer.
//     openOver(*this, make<UIRules>());
template <class T>
T& openOver(Screen& opener, std::shared_ptr<T> screen, Opening how = {})
{
    return static_cast<T&>(openScreen(opener, std::move(screen), std::move(how)));
}

// Asks the server first, and fills the screen with the reply if it agrees.
//     openOver(*this, make<UIMail>(), [](auto then) { PublicApi::getMailInfo(then); },
//              &UIMail::updateMail);
template <class T, class Base, class Reply>
T& openOver(Screen& opener, std::shared_ptr<T> screen,
            std::type_identity_t<std::function<void(Then<const Reply&>)>> request,
            void (Base::*fill)(const Reply&), Opening how = {})
{
    T* const asking = screen.get();
    how.ask = [=](Then<bool> answered) {
        request({asking, [=](const Reply& reply) {
                     const bool agreed = reply.response().result() == 1;
                     if (agreed) (asking->*fill)(reply);
                     answered(agreed);
                 }});
    };
    return openOver(opener, std::move(screen), std::move(how));
}

// The same for a request whose answer is in the player's records.
template <class T, class Base>
T& openOver(Screen& opener, std::shared_ptr<T> screen,
            std::type_identity_t<std::function<void(Then<bool>)>> request, void (Base::*fill)(),
            Opening how = {})
{
    T* const asking = screen.get();
    how.ask = [=](Then<bool> answered) {
        request({asking, [=](bool yes) {
                     if (yes) (asking->*fill)();
                     answered(yes);
                 }});
    };
    return openOver(opener, std::move(screen), std::move(how));
}
