/*
 * Plans and cancels local notifications by key through the push manager, after checking that the
 * device is an iPhone or iPad.
 */
#include "game/player/Push.hpp"

#include "engine/Loop.hpp"
#include "mox/Mox.hpp"

namespace push {

static bool shown()
{
    const engine::Device device = engine::loop().device;
    return device == engine::Device::iphone || device == engine::Device::ipad;
}

void cancel(const std::string& key)
{
    if (shown()) engine::mox().localPushManager->cancelLocalNotificationWithKey(key);
}

void plan(const std::string& key, double seconds)
{
    if (!shown()) return;
    // Cancelled first, so that planning a key again does not leave its old message waiting.
    cancel(key);
    engine::mox().localPushManager->addLocalNotificationWithKey(key, seconds);
}

} // namespace push
