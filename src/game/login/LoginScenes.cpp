/*
 * Picks the scene that a log-in begins with, at the start of the game or on coming back to it.
 * Both ways begin a new age in Proto and set is_login before a scene is made.
 */
#include "game/App.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/StartGame.hpp"
#include "game/scenes/LoginScene.hpp"

std::shared_ptr<Scene> createFirstScene()
{
    app.Proto->beginAge();
    LoginCommon::is_login = false;
    if (app.PlatformType != Consts::PlatformType::OWN) return make<StartGame>();
    // Accounts of QQ and WeChat have no password of ours: one tap can't open them.
    if (AccountUserDefaults::password().empty()) return make<MenuLogin>();
    return make<LoginConfirm>();
}

std::shared_ptr<Scene> createLoginScene(bool withNotice)
{
    app.Proto->beginAge();
    // Here the caller decides about is_login, while the first scene always clears it.
    LoginCommon::is_login = withNotice;
    if (app.PlatformType != Consts::PlatformType::OWN) return make<StartGame>();
    return make<MenuLogin>();
}
