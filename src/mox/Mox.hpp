#pragma once

#include "mox/Downloads.hpp"
#include "mox/Native.hpp"
#include "mox/RData.hpp"
#include "mox/Store.hpp"
#include "mox/localPushManager.hpp"
#include "mox/loginQQManager.hpp"

#include <memory>

namespace engine {

// What the game needs of the device beyond screen, speakers and files. Every service exists on
// every build, so nobody asks first; those that a build lacks are idle. One stands for the whole
// run.
class Mox
{
public:
    explicit Mox(std::unique_ptr<engine::Native> native);
    ~Mox();
    Mox(const Mox&) = delete;

    std::unique_ptr<engine::Native> Native;
    std::unique_ptr<engine::Downloads> Downloads;
    std::unique_ptr<engine::RData> RData;
    std::unique_ptr<engine::loginQQManager> loginQQManager;
    std::unique_ptr<engine::localPushManager> localPushManager;
    std::unique_ptr<engine::Store> Store;

    // Whether the console shows what the game and its server tell each other.
    bool showsTraffic = true;
};

// The one that stands.
Mox& mox();

} // namespace engine
