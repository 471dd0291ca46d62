#pragma once

class Client;
struct TutorialStep;

// A new player who does nothing but what the tutorial's hand points at.
class Newcomer
{
public:
    explicit Newcomer(Client& client) : client_(client) {}

    // Before the log-in: whoever begins now is led through the tutorial.
    static void letThemCome();
    // The step on display, if there is one.
    static const TutorialStep* told();

    // Waits until a step is on display. None is when the tutorial is over.
    const TutorialStep* look();
    // Does what it says, and waits until it is no longer there.
    void follow();
    // Whoever loses the connection has to log in again.
    bool isLoggedOut() const;

private:
    void wait();

    Client& client_;
};
