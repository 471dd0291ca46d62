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
    void loginWith(bool weChat);
    void loginAtServer(const std::string& openId, const std::string& token);
};
