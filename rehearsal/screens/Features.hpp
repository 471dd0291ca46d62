/*
 * Declares the functions that give the lists of screens, one for each feature. An element of such
 * a list pairs a name with a function that brings a client to that screen, as activityScreens()
 * shows.
 */
#pragma once

#include "rehearsal/Screens.hpp"

// The screens of each feature, which are in the file of its name. A new function also gets its
// line in screenPaths().
std::vector<ScreenPath> toolScreens();
std::vector<ScreenPath> bootScreens();
std::vector<ScreenPath> loginScreens();
std::vector<ScreenPath> loadingScreens();
std::vector<ScreenPath> cityScreens();
std::vector<ScreenPath> questScreens();
std::vector<ScreenPath> battleScreens();
std::vector<ScreenPath> hudScreens();
std::vector<ScreenPath> fightScreens();
std::vector<ScreenPath> overlayScreens();
std::vector<ScreenPath> bulletinScreens();
std::vector<ScreenPath> heroScreens();
std::vector<ScreenPath> bagScreens();
std::vector<ScreenPath> goddessScreens();
std::vector<ScreenPath> shopScreens();
std::vector<ScreenPath> lotteryScreens();
// One screen may come in several states, which its names tell apart, as UIFtue and UIFtueDlFull
// do.
std::vector<ScreenPath> activityScreens();
std::vector<ScreenPath> mailScreens();
std::vector<ScreenPath> guideScreens();
std::vector<ScreenPath> pieceScreens();
std::vector<ScreenPath> campaignScreens();
std::vector<ScreenPath> towerScreens();
// This list also holds the battle that a challenge leads to.
std::vector<ScreenPath> arenaScreens();
std::vector<ScreenPath> effectScreens();
std::vector<ScreenPath> worldBossScreens();
std::vector<ScreenPath> petScreens();
std::vector<ScreenPath> campScreens();
