#include "game/login/MenuLogin.hpp"
#include "rehearsal/screens/Features.hpp"

std::vector<ScreenPath> cityScreens()
{
    return {
        {"MainScene",
         [](Client& client) {
             client.loop().scenes.replace(make<MenuLogin>());
             client.pass(0.1);
             client.enterCity();
         }},
    };
}
