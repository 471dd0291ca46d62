#pragma once

#include "game/quest/QuestInfo.hpp"
#include "rehearsal/Client.hpp"

#include <string>

namespace pb {
class StartFightResponse;
}

// A player who follows the story from wherever he is, without ever spending a diamond. He takes
// what fights and quests give him, sleeps when his energy is used up, and fights again where he
// lacks experience or things. Fights are won at once: their reports are those of the client.
//
// Whatever stops him is an error that says what he was at.
class Storyline
{
public:
    explicit Storyline(Client& client) : client_(client) {}
    virtual ~Storyline() = default;

    // How one quest went.
    struct Step
    {
        int quest = 0;
        int level = 0;       // when it was finished
        int wins = 0;        // in stages that were new
        int repetitions = 0; // for experience, or for what the quest asks for
        double days = 0;
    };
    // Plays the quest that the story is at, from its first word to its reward.
    Step playQuest();
    bool isOver() const;

protected:
    // How a fight went that the server had agreed to.
    struct Battle
    {
        bool won = true;
        int stars = 3;
        int seconds = 60;
    };
    virtual Battle battle(int stage, bool again);
    // What he does about a defeat, before he tries again.
    virtual void takeHeart() {}
    // Sees to it that there is so much energy.
    virtual void rest(int energy);

    void press(const char* button, QuestState wanted);
    void followGuide();

    // --- What quests ask for
    void doTask(int task, int target);
    void wear();
    void forge();
    void draw();
    void lineUp();
    void learn();
    void raiseStar();
    void sweep(int stage);
    void callPet();
    void callGoddess();
    void duel();
    void faceWorldBoss();
    void winHell();

    // --- How he gets what he needs
    void grow(int level);
    void earn(int coins);
    void gather(int item, int num);
    void makeRoom();
    void win(int stage);
    virtual bool fight(int stage, bool again); // returns whether he has won
    void report(const pb::StartFightResponse& start, const Battle& battle);
    void spend(int seconds);
    void returnHome();

    // Sends a request and waits until it is answered, which must be a yes.
    template <class Send>
    void ask(const std::string& what, Send send);
    // Where he grows: the newest stage of the story that he has won pays best.
    virtual int practiceStage() const;

    Client& client_;

private:
    Step step_;
};
