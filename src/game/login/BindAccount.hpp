#pragma once

#include "game/login/LoginScreen.hpp"

// Gives a guest a name and a password of its own. Its heroes stay.
class BindAccount : public LoginScreen
{
public:
    BindAccount();

private:
    void bind();
};
