#pragma once

#include <cstdint>
#include <memory>
#include <optional>

// Looks after a client that its player has left alone: after a while it leaves the battle or brings
// the city up to date, and after a long absence the player logs in anew.
class IdleWatch
{
public:
    IdleWatch();

    // The player is here.
    void setEndTouchTime();
    // Since when he has not touched anything.
    std::int64_t idleSeconds() const;

private:
    void check();
    void enterForeground();
    // Where a phone has its home button, a desktop has two keys: "-" to leave and "=" to return.
    void simulateHomeButton();

    double endTouchTime = 0; // on the clock of what was played
    std::optional<std::int64_t> backgroundTime;
    std::shared_ptr<int> life_ = std::make_shared<int>(); // gone with this object
};
