#pragma once

#include "game/login/LoginScreen.hpp"

// Logs an account in with one tap: the remembered one, or one that has just been named.
class LoginConfirm : public LoginScreen
{
public:
    LoginConfirm();
    LoginConfirm(std::string name, std::string password);

private:
    void login();
    void offerNewStart();

    std::string name_;
    std::string password_;
};
