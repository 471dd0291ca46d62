#pragma once

#include <string>

namespace engine {

// Log-ins and codes by text message as iPhones and iPads have them: started here, then asked for
// their outcome until there is one. Idle wherever else.
class loginQQManager
{
public:
    virtual ~loginQQManager() = default;

    virtual void loginQQ() {}
    virtual void loginWX() {}
    virtual void loginSMS(const std::string& /*phone*/) {}
    virtual void commitSMSCode(const std::string& /*code*/, const std::string& /*phone*/) {}

    bool getLoginResult() const { return outcome_.accepted; }
    const std::string& getErrorMes() const { return outcome_.error; } // empty if all is well
    const std::string& getOpenId() const { return outcome_.openId; }
    const std::string& getAccessToken() const { return outcome_.accessToken; }
    void removeLoginResult() { outcome_ = {}; }

protected:
    struct Outcome
    {
        bool accepted = false;
        std::string error;
        std::string openId;
        std::string accessToken;
    };
    Outcome outcome_;
};

} // namespace engine
