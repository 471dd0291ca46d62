#pragma once

#include "game/guide/GuideStep.hpp"
#include "game/guide/Guides.hpp"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Explains each feature when it is first used: a few steps, of which each points at one control of
// a screen. The screens ask for a step when its time has come; it is shown once, in its order, and
// never while the new player's tutorial runs. The server remembers whose guides have begun.
class FunGuideManager
{
public:
    FunGuideManager();

    // Whether it was shown. Steps count from 1 on.
    bool toGuide(std::string_view feature, int step, const GuidePlace& place = {});

    // --- Whether a guide is done, or doesn't apply. One that nobody has written is done.
    bool getStatesByName(std::string_view feature) const;
    void setStatesByName(std::string_view feature, bool isDone);
    void setStatesById(int id, bool isDone);
    // The player has gone elsewhere: what is left of the guide that was shown last isn't shown.
    void setStatesByQuest();

private:
    struct Step : GuideStep
    {
        bool isShown = false;
    };
    struct Guide
    {
        int id = 0; // as the server knows it
        bool isDone = false;
        int level = 0; // from which it applies
        std::vector<Step> steps;
    };
    const char* refusal(const Guide& guide, int step) const;
    void send(std::string_view feature);

    std::map<std::string, Guide, std::less<>> FunGuideList;
    std::string nowDoFunName;
};

FunGuideManager& funGuides();
