#pragma once

#include "mox/Mox.hpp"

#include <map>
#include <string>
#include <vector>

namespace engine {

// A phone for tests: it notes everything that the game tells its services, and answers as the test
// has set. Where no answer is set, none comes, as when a player closes the log-in window. The
// console shows the traffic only where TRAFFIC=1 is in the environment.
struct RecordingRData : RData
{
    struct Told
    {
        std::string what;
        Values values;
    };
    std::vector<Told> told;
    std::map<std::string, Login, std::less<>> logins; // by operation: "loginKesh"
    std::string rightCode;                            // the one that was sent by text message

    const Told* last(std::string_view what) const;
    void submitVerificationCode(const std::string& country, const std::string& phone,
                                const std::string& code, Then<bool> accepted) override;

protected:
    void tell(std::string_view what, const Values& values) override;
    void login(std::string_view with, LoggedIn then) override;
};

struct RecordingLogins : loginQQManager
{
    using loginQQManager::Outcome;
    Outcome next; // of the log-in that is started next
    std::string rightCode;

    void loginQQ() override { outcome_ = next; }
    void loginWX() override { outcome_ = next; }
    void loginSMS(const std::string&) override { outcome_ = next; }
    void commitSMSCode(const std::string& code, const std::string& phone) override;
};

struct RecordingPushes : localPushManager
{
    std::map<std::string, double> waiting; // seconds by key

    void addLocalNotificationWithKey(const std::string& key, double seconds) override
    {
        waiting[key] = seconds;
    }
    void cancelLocalNotificationWithKey(const std::string& key) override { waiting.erase(key); }
};

struct RecordingStore : Store
{
    std::vector<std::string> bought;
    std::string receipt; // none: the player thinks better of it

    void buy(const std::string& goods, Then<const std::string&> then) override;
};

class RecordingMox : public Mox
{
public:
    explicit RecordingMox(std::unique_ptr<engine::Native> native);

    RecordingRData& data;
    RecordingLogins& logins;
    RecordingPushes& pushes;
    RecordingStore& store;
};

} // namespace engine
