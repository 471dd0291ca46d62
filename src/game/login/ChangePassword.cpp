/*
 * Sets a new password for an account through its phone number. The form is checked first, then
 * CodePanel checks the code, and only a right code leads to the request. Once the server agrees,
 * the new password replaces the remembered one and the log-in menu opens.
 */
#include "game/login/ChangePassword.hpp"

#include "game/common/AccountUserDefaults.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/net/Ask.hpp"

ChangePassword::ChangePassword(std::string account, std::string phone)
    : LoginScreen("ChangePassword", "UIChangePassword.ExportJson"),
      account_(std::move(account)),
      phone_(std::move(phone))
{
    get("Panel_cellphone_num").get<Label>("Label_text").setText(phone_);
    sayRange("Panel_password", LoginCommon::passwordRange());
    sayRange("Panel_confirm_password", LoginCommon::passwordRange());
    // The number is fixed for this screen, so each code goes to phone_ and there is no field to
    // lock during the check.
    code_ = std::make_unique<CodePanel>(get("Panel_verification_code"), error(),
                                        [this] { return phone_; });
    onTap("Button_confirm", [this] { confirm(); });
    form({"Panel_verification_code", "Panel_password", "Panel_confirm_password"},
         [this] { confirm(); });
    onTap("Button_back", [] { go<MenuLogin>(); });
}

void ChangePassword::confirm()
{
    const std::string code = text("Panel_verification_code");
    const std::string password = text("Panel_password");
    // The checks stop at the first failure, so the label names one fault at a time, in this order.
    if (!LoginCommon::checkCellphoneNumber(phone_, error()) ||
        !LoginCommon::checkSMSVerificationCode(code, error()) ||
        !LoginCommon::checkPassword(password, error()) ||
        !LoginCommon::checkConfirmPassword(text("Panel_confirm_password"), password, error()))
        return;
    error().setVisible(false);
    // The password is copied when the check starts. What is typed into the field afterwards
    // doesn't change what is sent.
    code_->check(phone_, code, [this, password](bool right) {
        if (right) change(password);
    });
}

void ChangePassword::change(const std::string& password)
{
    auto request = app.Proto->buildRequest(api::ChangePassword);
    // The server finds the account by the number; account_ serves only for remembering it on the
    // device below.
    request.set_cellphone_number(phone_);
    request.set_password(password);
    app.Proto->send(api::ChangePassword, request,
                    {this, [this, password](const pb::ChangePasswordResponse& reply) {
                         if (!agreed(reply)) return;
                         AccountUserDefaults::setAccount(account_, password);
                         go<MenuLogin>();
                     }});
}
