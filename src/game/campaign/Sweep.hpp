#pragma once

#include <functional>

class PlayerPetInfo;
class PlayerSectionInfo;
class Screen;

// A sweep plays a stage again without a fight: the server tells at once what every round has won.

inline constexpr int sweepGuide = 117; // of questGuides.json
int sweepTickets();
// What a pet needs before so many rounds: it must be in the mood for fighting after them as well.
int moodForSweep(const PlayerPetInfo& pet, int num);

struct Sweep
{
    std::function<void()> swept = {}; // the opener has to be brought up to date
    std::function<void()> again = {}; // chooses a number anew; hell's roads are swept once a day
    std::function<void()> changePet = {}; // for one that is in the mood
};
// Shows what was won in a window over the opener, or what is lacking.
void sweepStage(Screen& opener, const PlayerSectionInfo& stage, int num, const Sweep& how);
