#pragma once

#include "game/login/CodePanel.hpp"
#include "game/login/LoginScreen.hpp"

#include <memory>

// A new password for the account of a phone that proves itself with a code.
class ChangePassword : public LoginScreen
{
public:
    ChangePassword(std::string account, std::string phone);

private:
    void confirm();
    void change(const std::string& password);

    std::string account_;
    std::string phone_;
    std::unique_ptr<CodePanel> code_;
};
