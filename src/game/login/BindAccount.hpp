#pragma once

#include "game/login/LoginScreen.hpp"

// Gives a guest a name and a password of its own. Its heroes stay.
class BindAccount : public LoginScreen
{
public:
    BindAccount();

private:
    void bind();
    void bind(const std::string& guest, const std::string& name, const std::string& password);
};
