/*
 * Keeps the one Mox that mox() returns: the constructor enters it, the destructor takes it out,
 * and without one mox() throws.
 */
#include "mox/Mox.hpp"

#include "engine/Guard.hpp"

namespace engine {

static Mox* standing = nullptr;

Mox& mox()
{
    if (!standing) throw Error("the device's services have not been set up");
    return *standing;
}

Mox::Mox(std::unique_ptr<engine::Native> native)
    : Native(std::move(native)),
      Downloads(std::make_unique<HttpDownloads>()),
      RData(std::make_unique<engine::RData>()),
      loginQQManager(std::make_unique<engine::loginQQManager>()),
      localPushManager(std::make_unique<engine::localPushManager>()),
      Store(std::make_unique<engine::Store>())
{
    // No destructor runs after a constructor that throws, so the first one goes on standing.
    if (standing) throw Error("the device's services are set up already");
    standing = this;
}

Mox::~Mox()
{
    standing = nullptr;
}

} // namespace engine
