#pragma once

#include <string>

namespace engine {

// Messages that the device shows later, also while the game is closed: energy is full, a draw is
// free. One of each key at a time. Only iPhones and iPads have them.
class localPushManager
{
public:
    virtual ~localPushManager() = default;

    virtual void addLocalNotificationWithKey(const std::string& /*key*/, double /*seconds*/) {}
    virtual void cancelLocalNotificationWithKey(const std::string& /*key*/) {}
};

} // namespace engine
