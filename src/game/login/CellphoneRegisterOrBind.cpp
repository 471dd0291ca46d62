/*
 * Lets a phone number prove itself and then takes one of two ways, by mode_. Registration signs up
 * a new account under the number itself, while binding sends the number for account_ and goes on
 * to ChangePassword. Both share the same form, and CodePanel has to report a right code before
 * either request is sent.
 */
#include "game/login/CellphoneRegisterOrBind.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "game/common/Build.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/ChangePassword.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/Register.hpp"
#include "game/net/Ask.hpp"

CellphoneRegisterOrBind::CellphoneRegisterOrBind(Mode mode, std::string account)
    : LoginScreen("CellphoneRegisterOrBind", "UICellphoneRegisterOrBind.ExportJson"),
      mode_(mode),
      account_(std::move(account))
{
    // The layout's own title and button text serve for registration, so only binding replaces
    // them.
    if (mode_ == Mode::bind) {
        get<Label>("Image_title").setText("绑定手机");
        get<Button>("Button_register_or_bind").setTitle("绑定");
    }
    // The number is read anew at each request for a code, since the player may still edit the
    // field between two of them.
    code_ = std::make_unique<CodePanel>(get("Panel_verification_code"), error(),
                                        [this] { return text("Panel_cellphone_num"); });
    onTap("Button_register_or_bind", [this] { confirm(); });
    form({"Panel_cellphone_num", "Panel_verification_code"}, [this] { confirm(); });
    onTap("Button_back", [this] {
        if (mode_ == Mode::bind)
            go<MenuLogin>();
        else
            go<Register>();
    });
}

void CellphoneRegisterOrBind::confirm()
{
    const std::string phone = text("Panel_cellphone_num");
    const std::string code = text("Panel_verification_code");
    if (!LoginCommon::checkCellphoneNumber(phone, error()) ||
        !LoginCommon::checkSMSVerificationCode(code, error()))
        return;
    error().setVisible(false);
    // The verdict is for this number, which can't be changed meanwhile.
    TextField& field = input("Panel_cellphone_num");
    field.setTouchEnabled(false);
    code_->check(phone, code, [this, phone, &field](bool right) {
        // The field opens again before the verdict is looked at, so that after a wrong code the
        // player can correct the number as well.
        field.setTouchEnabled(true);
        if (!right) return;
        if (mode_ == Mode::bind)
            bindPhone(phone);
        else
            registerPhone(phone);
    });
}

// The number becomes the account's name. The random password is stored by signUp once the server
// agrees, so the player needn't see it to log in on this device.
void CellphoneRegisterOrBind::registerPhone(const std::string& phone)
{
    // The phone is the key to this account: whoever forgets the password proves the number again.
    signUp(phone, LoginCommon::randomPassword());
}

void CellphoneRegisterOrBind::bindPhone(const std::string& phone)
{
    auto request = app.Proto->buildRequest(api::BindCellphoneNum);
    request.set_user_name(account_);
    request.set_cellphone_number(phone);
    request.set_session_id(build::sessionId);
    app.Proto->send(api::BindCellphoneNum, request,
                    {this, [this, phone](const pb::BindCellphoneNumResponse& reply) {
                         // The same number goes along, because ChangePassword shows it and asks
                         // for a code of its own. A refusal leaves the player here.
                         if (agreed(reply)) go<ChangePassword>(account_, phone);
                     }});
}
