#pragma once

#include "game/login/LoginScreen.hpp"

// Where players with accounts of our own log in: by name, as a guest, or with an account of QQ or
// WeChat.
class MenuLogin : public LoginScreen
{
public:
    MenuLogin();

private:
    void login();
    void loginAsGuest();
    void forgotPassword();
    void bindCellphone(const std::string& name);
    enum class Partner
    {
        QQ,
        WeChat
    };
    void loginWith(Partner partner);
    void takeOutcome();
    void loginAtServer(const std::string& openId, const std::string& token);

    int partnerLogins_ = 0; // only the last one counts
    TimerHandle outcome_;
};
