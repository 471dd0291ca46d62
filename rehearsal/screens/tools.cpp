#include "game/tools/Roster.hpp"
#include "game/tools/Sampler.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

std::vector<ScreenPath> toolScreens()
{
    return {
        {"Sampler", alone<Sampler>()},
        {"SamplerTexts", alone<Sampler>(2)},
        {"SamplerDrawing", alone<Sampler>(3)},
        {"SamplerShared", alone<Sampler>(4), 1.5},
        {"SamplerHeroes", alone<Sampler>(5), 2.3},
        {"Roster", alone<Roster>(Roster::Page::heroes)},
        {"RosterMonsters", alone<Roster>(Roster::Page::monsters)},
        {"RosterBosses", alone<Roster>(Roster::Page::bosses)},
        {"RosterCompanions", alone<Roster>(Roster::Page::companions)},
    };
}
