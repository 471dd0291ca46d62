/*
 * Logs in with a name and password fixed when the screen was made, and hands the server's reply to
 * StartGame. A guest that this server doesn't know is first offered a fresh start under the same
 * name.
 */
#include "game/login/LoginConfirm.hpp"

#include "game/common/AccountUserDefaults.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"
#include "game/scenes/networkconnections.hpp"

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
        // is_reg() is 1 for an account that the server knows. A guest without it gets the question
        // instead of entering; other accounts go on to StartGame::enter, which is given the reply.
        if (reply.is_reg() != 1 && AccountUserDefaults::isGuest(name_)) return offerNewStart();
        StartGame::enter(reply, name_, password_);
    });
}

// Another server may know this guest, so he keeps his name and his password.
void LoginConfirm::offerNewStart()
{
    add(networkconnections::itemTip("没有找到游客账号",
                                    "这个服务器上没有你的游客账号。要用同一个账号在这里"
                                    "从头开始吗？",
                                    [this] { signUp(name_, password_); }),
        boxOrder);
}
