/*
 * Turns a guest account into a named one in two requests. The form is checked on the device first,
 * then a log-in as the guest shows that the server knows him, and only then is the new name asked
 * for. The binding is written down before that second request, so that LoginScreen can complete it
 * later if the answer never comes.
 */
#include "game/login/BindAccount.hpp"

#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Build.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "rules/Errors.hpp"

BindAccount::BindAccount() : LoginScreen("BindAccount", "UIBindAccount.ExportJson")
{
    input("Panel_temporary_account").setText(AccountUserDefaults::guest());
    sayRange("Panel_temporary_account", LoginCommon::accountRange());
    sayRange("Panel_new_account", LoginCommon::accountRange());
    sayRange("Panel_password", LoginCommon::passwordRange());
    onTap("Button_bind", [this] { bind(); });
    form({"Panel_temporary_account", "Panel_new_account", "Panel_password"}, [this] { bind(); });
    onTap("Button_back", [] { go<MenuLogin>(); });
}

void BindAccount::bind()
{
    const std::string guest = text("Panel_temporary_account");
    const std::string name = text("Panel_new_account");
    const std::string password = text("Panel_password");
    if (!LoginCommon::checkTemporaryAccount(guest, error()) ||
        !LoginCommon::checkNewAccount(name, error()) ||
        !LoginCommon::checkPassword(password, error()))
        return;
    error().setVisible(false);
    // Only its owner may take the guest over.
    const std::string kept = AccountUserDefaults::guestPassword(guest);
    // A stored guest password goes before the typed one. With "abc123" stored and "xyz789" typed,
    // the log-in uses "abc123", and "xyz789" becomes the password of the new name. With none
    // stored, the typed one has to serve for both.
    logIn(guest, kept.empty() ? password : kept, [=, this](const pb::NetworkLoginResponse& reply) {
        if (reply.is_reg() == 1)
            bind(guest, name, password);
        else
            PublicApi::setErrorNoticeMessage("被绑定账号不存在");
    });
}

void BindAccount::bind(const std::string& guest, const std::string& name,
                       const std::string& password)
{
    auto request = app.Proto->buildRequest(api::BindAccount);
    request.set_uin(name);
    request.set_password(password);
    request.set_guestuin(guest);
    request.set_session_id(build::sessionId);
    // This has to come before the request is sent: LoginScreen::logIn looks the binding up by the
    // guest's name and tries the new account with it.
    AccountUserDefaults::setBinding(guest, {name, password});
    const auto take = [=](const pb::CommonResponse& reply) {
        // A taken name is somebody else's. Any other refusal may mean that the guest has already
        // got his new one, and only the answer was lost.
        if (agreed(reply) || reply.response().error() == error::nameTaken)
            AccountUserDefaults::forgetBinding();
        // After a refusal the screen stays open, and the remembered account and guest are left as
        // they were.
        if (!agreed(reply)) return;
        AccountUserDefaults::setAccount(name, password);
        AccountUserDefaults::forgetGuest(guest);
        go<MenuLogin>();
    };
    app.Proto->send(api::BindAccount, request, {this, take});
}
