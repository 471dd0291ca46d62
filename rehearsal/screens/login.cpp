/*
 * Sets up the screens a player meets before he is in the game, from login to the choice of a
 * character. Stored account and server values are shared through AccountUserDefaults, so a path
 * writes what it needs before it makes its scene. Plain scenes come from the scene<T>() helper,
 * and the others replace the running scene by hand.
 */
#include "game/App.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/login/BindAccount.hpp"
#include "game/login/CellphoneRegisterOrBind.hpp"
#include "game/login/ChangePassword.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/login/MenuCharacterSelection.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/Register.hpp"
#include "game/login/ServerList.hpp"
#include "game/login/StartGame.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

// As a player who is new here.
static void createHero(Client& client)
{
    // The server is chosen before the scene is made, as there is no server list on this path to
    // choose it.
    app.GameSession->setServerID(1);
    client.loop().scenes.replace(make<MenuCharacterSelection>());
}

std::vector<ScreenPath> loginScreens()
{
    using Phone = CellphoneRegisterOrBind::Mode;
    // Paths that depend on an account or server set it themselves, so they do not rely on what an
    // earlier path left behind.
    return {
        {"MenuLogin", scene<MenuLogin>()},
        {"LoginConfirm",
         [](Client& client) {
             AccountUserDefaults::setAccount("moonlight_88", "pillows");
             client.loop().scenes.replace(make<LoginConfirm>());
         }},
        {"ConnectedAgain",
         [](Client& client) {
             AccountUserDefaults::setAccount("moonlight_88", "pillows");
             auto scene = make<LoginConfirm>();
             // The notice is put into the login scene before that scene becomes the current one,
             // so both appear together.
             scene->add(networkconnections::connectedAgain(), 1000);
             client.loop().scenes.replace(scene);
         }},
        {"Register", scene<Register>()},
        {"BindAccount",
         [](Client& client) {
             AccountUserDefaults::setAccount("guest_5e1f0c77ab", "");
             client.loop().scenes.replace(make<BindAccount>());
         }},
        {"CellphoneRegister", scene<CellphoneRegisterOrBind>(Phone::registration, "")},
        {"ChangePassword", scene<ChangePassword>("moonlight", "13812345678")},
        {"StartGame",
         [](Client& client) {
             // Stored before StartGame is constructed, so the name is there from its first moment.
             AccountUserDefaults::setServer(1, "云上书院");
             client.loop().scenes.replace(make<StartGame>());
         }},
        {"ServerList",
         [](Client& client) {
             client.loop().scenes.replace(make<ServerList>());
             // The list gets half a second before its panel is searched for the second server's
             // label. Without the label there would be nothing to tap.
             client.pass(0.5);
             client.tap(client.get<Widget>("Panel_server_list").get("Label_server_2"));
         }},
        {"MenuCharacterSelection", createHero, 0.8},
    };
}
