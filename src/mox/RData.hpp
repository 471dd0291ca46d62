#pragma once

#include "engine/Then.hpp"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What phone builds bring of other companies' services: usage statistics, the distribution
// channels' log-ins and payments, codes by text message. Statistics and payments answer nothing,
// the game server hears of a payment by itself. A desktop has none of this: all is idle, and no
// answer ever comes.
class RData
{
public:
    // In the order that the service wants them.
    using Values = std::vector<std::string>;

    struct Login
    {
        bool accepted = false;
        std::string user;
        std::string token;
        // Rilv's alone
        std::string payChannel;
        std::string time;
        std::string sign;
    };
    using LoggedIn = Then<const Login&>;

    virtual ~RData() = default;

    void setNEvent(std::string title, std::string key, std::string label)
    {
        tell("setNEvent", {std::move(title), std::move(key), std::move(label)});
    }
    void setNRegisterWithAccountID(const Values& values)
    {
        tell("setNRegisterWithAccountID", values);
    }
    void setLoginWithAccountID(const Values& values) { tell("setLoginWithAccountID", values); }
    void setPlayerExtDataRilv(const Values& values) { tell("setPlayerExtDataRilv", values); }
    void enterGameTumo(const Values& values) { tell("enterGameTumo", values); }
    void exitGameTumo(const Values& values) { tell("exitGameTumo", values); }
    void exitGameRilv() { tell("exitGameRilv", {}); }
    void rechargeKesh(const Values& values) { tell("rechargeKesh", values); }
    void rechargeTumo(const Values& values) { tell("rechargeTumo", values); }
    void rechargeRilv(const Values& values) { tell("rechargeRilv", values); }
    void setPayment(const Values& values) { tell("setPayment", values); }

    void loginQQ(LoggedIn then) { login("loginQQ", std::move(then)); }
    void loginKesh(LoggedIn then) { login("loginKesh", std::move(then)); }
    void loginTumo(LoggedIn then) { login("loginTumo", std::move(then)); }
    void loginRilv(LoggedIn then) { login("loginRilv", std::move(then)); }

    void getVerificationCode(const std::string& country, const std::string& phone)
    {
        tell("getVerificationCode", {country, phone});
    }
    virtual void submitVerificationCode(const std::string& /*country*/,
                                        const std::string& /*phone*/, const std::string& /*code*/,
                                        Then<bool> /*accepted*/)
    {}

protected:
    virtual void tell(std::string_view /*what*/, const Values&) {}
    virtual void login(std::string_view /*with*/, LoggedIn) {}
};

} // namespace engine
