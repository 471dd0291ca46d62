#pragma once

#include "game/login/LoginScreen.hpp"

// Logs the remembered account in with one tap.
class LoginConfirm : public LoginScreen
{
public:
    LoginConfirm();

private:
    void login();

    std::string name_;
    std::string password_;
};
