#include "game/login/LoginConfirm.hpp"

#include "game/common/AccountUserDefaults.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"

LoginConfirm::LoginConfirm()
    : LoginConfirm(AccountUserDefaults::username(), AccountUserDefaults::password())
{}

LoginConfirm::LoginConfirm(std::string name, std::string password)
    : LoginScreen("LoginConfirm", "UILoginConfirm.ExportJson"),
      name_(std::move(name)),
      password_(std::move(password))
{
    get("Panel_account").get<Label>("Label_text").setText(name_);
    onTap("Button_login", [this] { login(); });
    onTap("Image_switch_account", [] { go<MenuLogin>(); });
}

void LoginConfirm::login()
{
    logIn(name_, password_, [this](const pb::NetworkLoginResponse& reply) {
        StartGame::enter(reply, name_, password_);
    });
}
