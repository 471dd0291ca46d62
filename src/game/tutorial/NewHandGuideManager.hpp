#pragma once

#include "game/tutorial/TutorialStep.hpp"

#include <optional>
#include <string_view>
#include <vector>

class MainScene;
class UINewHandGuide;

// The tutorial that leads a new player through his first hour, step by step. Each step points at
// one thing to touch; when what follows is on the screen, the screens say so and the next step
// comes. The server remembers how far he is, and he goes on from there whenever he comes back.
class NewHandGuideManager
{
public:
    NewHandGuideManager();

    // Whether it runs. Until the city is there, nobody knows, and it may.
    bool isDoNowHand;
    // Steps are counted from 1 on. Before the first it is 0, after the last it stays at the end.
    int nowGuideID = 0;

    // --- Going on
    void toGuide(int position);
    void toNextGuide();
    // What the hand points at was used, and something comes of it.
    void begun();
    // What a touch leads to is on the screen. Some screens say so twice.
    void touched();
    // The player taps where a tap leads on, or where nothing has come for too long.
    void tapped();
    // The player has touched what the hand points at, a frame ago.
    void followed();
    // Whether a step is on display and can be followed. Otherwise every touch waits for the next.
    bool isShown() const { return state_ == State::shown && !isUnderWay(); }
    // The step was followed, and the next one is about to come.
    bool isUnderWay() const;

    // --- Beginning, and going on after a break
    // The server's record of the player has come.
    void takeTutorialStep(int step);
    // The position for the server's number, where there is one. It may be the end.
    std::optional<int> getDataByNewId(int step);
    // Decides whether there is a tutorial for this player, and where it goes on.
    void isCanToGuide(MainScene& city);
    // The player comes out of a fight.
    void comeBack(MainScene& city);

    // --- What others ask
    // The player has not come far enough to be led to a finished quest by itself.
    bool isGuanZiReward() const;
    // There is no free draw, so nothing points at it.
    void setLotteryNextId();

    const std::vector<TutorialStep>& guideList() const { return guideList_; }
    int getIdByGuideId(std::string_view guide_id) const; // or 0

private:
    const TutorialStep* find(int position) const;
    void report(int position);
    void reported(int position, bool agreed);
    void show(int position);
    void showPresent();
    void draw();
    void exit();
    void finish();
    void leadAnew();

    int beginningOf(int new_id) const;
    void resume(MainScene& city, int group);
    void resumeQuest(MainScene& city, const TutorialStep& step);
    void waitFor(std::string_view guide_id);

    std::vector<TutorialStep> guideList_;
    int endGuideId;
    enum class State
    {
        shown,
        reporting, // the server is told, and what is drawn is still the step before
        refused,   // it didn't want to hear: the next tap asks again
        waiting,   // for somebody who walks or shows something
        returning, // to the city, to begin there anew
    };
    State state_ = State::waiting;
    int coming_ = 0;    // the step that is reported
    int awaited_ = 0;   // the step that comes next, if not the one that follows
    int lastTouch_ = 0; // the frame in which a screen has told last
    int strayedAt_ = 0; // the step from which the player was led anew
    double waitsSince_ = 0;
    // Of the step on display: when it was used, and when that was tried in vain.
    std::optional<double> begunAt_, missedAt_;
};

// The one of the role that plays now, see Guides.cpp.
NewHandGuideManager& newHandGuide();
