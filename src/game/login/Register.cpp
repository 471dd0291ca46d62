/*
 * Takes a name and a password typed twice, checks them before anything is sent and has
 * LoginScreen's signUp do the rest. The button and Enter both end in registerAccount.
 */
#include "game/login/Register.hpp"

#include "engine/Button.hpp"
#include "engine/Loop.hpp"
#include "game/login/CellphoneRegisterOrBind.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/net/Ask.hpp"
#include "game/pieces/Looks.hpp"

Register::Register() : LoginScreen("Register", "UIRegister.ExportJson")
{
    sayRange("Panel_account", LoginCommon::accountRange());
    sayRange("Panel_password", LoginCommon::passwordRange());
    sayRange("Panel_confirm_password", LoginCommon::passwordRange());
    onTap("Button_register", [this] { registerAccount(); });
    form({"Panel_account", "Panel_password", "Panel_confirm_password"},
         [this] { registerAccount(); });
    onTap("Button_close", [] { go<MenuLogin>(); });
    onTap("Button_cellphone_register",
          [] { go<CellphoneRegisterOrBind>(CellphoneRegisterOrBind::Mode::registration, ""); });
    auto& byPhone = get<Button>("Button_cellphone_register");
    PublicApi::setButtonState(byPhone, LoginCommon::isPhone());
}

void Register::registerAccount()
{
    const std::string name = text("Panel_account");
    const std::string password = text("Panel_password");
    // The checks stop at the first that fails, so the error line tells of one fault at a time. The
    // repeated password is compared only once the password itself has passed.
    if (!LoginCommon::checkNewAccount(name, error()) ||
        !LoginCommon::checkPassword(password, error()) ||
        !LoginCommon::checkConfirmPassword(text("Panel_confirm_password"), password, error()))
        return;
    // Takes away the fault that an earlier try may have left.
    error().setVisible(false);
    signUp(name, password);
}
