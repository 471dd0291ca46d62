/*
 * Leads from the log-in form to the scene that fits what the player has: a typed account, a guest
 * or a partner's account. Typed accounts are asked of the server first, guests with a kept
 * password go straight on, and both arrive at LoginConfirm. A partner's user and token come back
 * through a callback on Android or a timer on Apple; both meet in loginAtServer, which hands an
 * agreed reply to StartGame. The lost-password path asks for the bound phone number and goes on to
 * a new password or to binding a phone.
 */
#include "game/login/MenuLogin.hpp"

#include "engine/Loop.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Build.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/BindAccount.hpp"
#include "game/login/CellphoneRegisterOrBind.hpp"
#include "game/login/ChangePassword.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/login/Register.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Looks.hpp"
#include "mox/Mox.hpp"

// How the server tells log-ins with a partner's account apart.
static constexpr int partnerOnAndroid = 15;
static constexpr int partnerOnApple = 17;

MenuLogin::MenuLogin() : LoginScreen("MenuLogin", "UILogin.ExportJson")
{
    // The flag is static, so the session is cleared for the first of these screens in a run of the
    // program; coming back here later keeps it.
    static bool firstOfRun = true;
    if (std::exchange(firstOfRun, false)) app.GameSession->clear();
    app.haveAroto = false;
    input("Panel_account").setText(AccountUserDefaults::username());
    input("Panel_password").setText(AccountUserDefaults::password());

    onTap("Button_login", [this] { login(); });
    form({"Panel_account", "Panel_password"}, [this] { login(); });
    onTap("Button_guest_login", [this] { loginAsGuest(); });
    onTap("Button_register", [] { go<Register>(); });
    onTap("Image_bind_account", [] { go<BindAccount>(); });
    onTap("Image_forget_password", [this] { forgotPassword(); });
    onTap("Image_icon_1", [this] { loginWith(Partner::QQ); });
    onTap("Image_icon_2", [this] { loginWith(Partner::WeChat); });
    for (const char* const onPhones : {"Image_forget_password", "Image_icon_1", "Image_icon_2"})
        PublicApi::setButtonState(get(onPhones), LoginCommon::isPhone());
}

void MenuLogin::login()
{
    const std::string name = text("Panel_account");
    const std::string password = text("Panel_password");
    // The name is checked first, and a bad one ends the check there, so a single fault is shown at
    // a time.
    if (!LoginCommon::checkAccount(name, error(), true) ||
        !LoginCommon::checkPassword(password, error(), true))
        return;
    error().setVisible(false);
    // A wrong password is told here, where it can be mended.
    logIn(name, password, [name, password](const pb::NetworkLoginResponse& reply) {
        // The name and password that go on are copies of what was sent, so editing the fields
        // while the request is out changes nothing.
        if (reply.is_reg() == 1)
            go<LoginConfirm>(name, password);
        else
            PublicApi::setErrorNoticeMessage("未注册用户，请先注册");
    });
}

void MenuLogin::loginAsGuest()
{
    const std::string guest = AccountUserDefaults::guest();
    // The password is looked up by the guest's name, so the name has to be tested first, and only
    // then whether a password is kept with it.
    if (guest.empty())
        signUpGuest();
    else if (AccountUserDefaults::guestPassword(guest).empty())
        offerNewGuest(guest);
    else
        go<LoginConfirm>(guest, AccountUserDefaults::guestPassword(guest));
}

void MenuLogin::forgotPassword()
{
    const std::string name = text("Panel_account");
    if (name.empty()) return PublicApi::setErrorNoticeMessage("请输入账号");
    auto request = app.Proto->buildRequest(api::GetBindCellphoneNum);
    request.set_user_name(name);
    request.set_session_id(build::sessionId);
    const auto take = [this, name](const pb::GetBindCellphoneNumResponse& reply) {
        if (!agreed(reply)) return;
        // No number means that no phone is bound yet, so the player is led to binding one instead
        // of to a new password.
        if (reply.cellphone_num().empty())
            bindCellphone(name);
        else
            go<ChangePassword>(name, reply.cellphone_num());
    };
    app.Proto->send(api::GetBindCellphoneNum, request, {this, take});
}

// Only the owner may tie a phone to an account, since the phone opens it from then on.
void MenuLogin::bindCellphone(const std::string& name)
{
    // A guest password kept on this device goes before the one in the form, so a guest's owner can
    // prove it with the field left empty.
    const std::string kept = AccountUserDefaults::guestPassword(name);
    logIn(name, kept.empty() ? text("Panel_password") : kept,
          [name](const pb::NetworkLoginResponse&) {
              go<CellphoneRegisterOrBind>(CellphoneRegisterOrBind::Mode::bind, name);
          });
}

void MenuLogin::loginWith(Partner partner)
{
    // Numbers each try, so that a late verdict can be told from the last one: after two taps the
    // count is 2, and a verdict that carries 1 is dropped.
    const int login = ++partnerLogins_;
    if (loop().device == Device::android)
        return mox().RData->loginQQ({this, [this, login](const RData::Login& verdict) {
                                         if (verdict.accepted && login == partnerLogins_)
                                             loginAtServer(verdict.user, verdict.token);
                                     }});
    if (!LoginCommon::isApple()) return;
    outcome_.cancel();
    loginQQManager& manager = *mox().loginQQManager;
    // An earlier result has to go before the new log-in starts, or takeOutcome could take it for
    // the new one.
    manager.removeLoginResult();
    if (partner == Partner::QQ)
        manager.loginQQ();
    else
        manager.loginWX();
    // The game stands still until the player has come back from there.
    outcome_ = after(1, [this] { takeOutcome(); });
}

void MenuLogin::takeOutcome()
{
    loginQQManager& manager = *mox().loginQQManager;
    // An error goes before a result. With neither, nothing is sent and the player stays on the
    // form.
    if (!manager.getErrorMes().empty())
        PublicApi::setErrorNoticeMessage(manager.getErrorMes());
    else if (manager.getLoginResult())
        loginAtServer(manager.getOpenId(), manager.getAccessToken());
    // Cleared last, since the branches above still read from the manager.
    manager.removeLoginResult();
}

void MenuLogin::loginAtServer(const std::string& openId, const std::string& token)
{
    // loginWith turns away devices that are neither Android nor Apple, so whatever isn't Android
    // here is Apple.
    app.GameSession->_snid = loop().device == Device::android ? partnerOnAndroid : partnerOnApple;
    auto request = app.Proto->buildRequest(api::SnsLogin);
    request.mutable_api()->set_s(0);
    request.set_uin(openId);
    request.set_sessionid(token);
    // The open id is copied for the reply, as it takes the place of the account name from there
    // on.
    const auto take = [openId](const pb::NetworkLoginResponse& reply) {
        if (agreed(reply)) StartGame::enter(reply, openId, "");
    };
    app.Proto->send(api::SnsLogin, request, {this, take});
}
