#pragma once

#include "game/login/CodePanel.hpp"
#include "game/login/LoginScreen.hpp"

#include <memory>

// Makes an account out of a phone number, or ties a number to an account that has none. Either way
// the phone has to prove itself with a code.
class CellphoneRegisterOrBind : public LoginScreen
{
public:
    enum class Mode
    {
        registration = 1,
        bind = 2
    };
    CellphoneRegisterOrBind(Mode mode, std::string account);

private:
    void confirm();
    void registerPhone(const std::string& phone);
    void bindPhone(const std::string& phone);

    Mode mode_;
    std::string account_; // that the phone is for
    std::unique_ptr<CodePanel> code_;
};
