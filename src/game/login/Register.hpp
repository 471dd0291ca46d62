#pragma once

#include "game/login/LoginScreen.hpp"

// Makes a new account with a name and a password.
class Register : public LoginScreen
{
public:
    Register();

private:
    void registerAccount();
};
