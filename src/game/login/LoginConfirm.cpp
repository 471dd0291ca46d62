#include "game/login/LoginConfirm.hpp"

#include "game/boot/Build.hpp"
#include "game/login/AccountUserDefaults.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"

LoginConfirm::LoginConfirm()
    : LoginScreen("LoginConfirm", "UILoginConfirm.ExportJson"),
      name_(AccountUserDefaults::username()),
      password_(AccountUserDefaults::password())
{
    get("Panel_account").get<Label>("Label_text").setText(name_);
    onTap("Button_login", [this] { login(); });
    onTap("Image_switch_account", [] { go<MenuLogin>(); });
}

void LoginConfirm::login()
{
    auto request = app.Proto->buildRequest(api::SnsLogin);
    request.set_uin(name_);
    request.set_sessionid(build::sessionId);
    request.set_password(password_);
    app.Proto->send(api::SnsLogin, request, {this, [this](const pb::NetworkLoginResponse& reply) {
                                                 if (agreed(reply))
                                                     StartGame::enter(reply, name_, password_);
                                             }});
}
