#pragma once

#include "game/scenes/Screen.hpp"
#include "mox/RData.hpp"

class StartGame;

// Lies over the start scene of builds for a distribution channel until its player has logged in
// with the channel, and then at our server. Whatever goes wrong opens the channel's log-in again,
// and so does a tap, since its window may close without a word.
class ChannelLogin : public Widget
{
public:
    explicit ChannelLogin(StartGame& start);

private:
    void askChannel();
    void loginAtServer(const RData::Login& login);

    StartGame& start_;
    int asked_ = 0;
};
