#include "game/App.hpp"
#include "game/login/AccountUserDefaults.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/StartGame.hpp"
#include "game/scenes/LoginScene.hpp"

std::shared_ptr<Scene> createFirstScene()
{
    if (app.PlatformType != Consts::PlatformType::OWN) return make<StartGame>();
    if (AccountUserDefaults::username().empty()) return make<MenuLogin>();
    return make<LoginConfirm>();
}

std::shared_ptr<Scene> createLoginScene(bool withNotice)
{
    LoginCommon::is_login = withNotice;
    if (app.PlatformType != Consts::PlatformType::OWN) return make<StartGame>();
    return make<MenuLogin>();
}
