/*
 * Measures how long the player has been idle on the clock of played time, and how long the app was
 * in the background on the clock of seconds. A timer and the end of each touch drive the first,
 * the loop's foreground and background events the second.
 */
#include "game/IdleWatch.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/boot/Start.hpp"
#include "game/guide/Guides.hpp"
#include "game/scenes/GameScene.hpp"

#include <algorithm>

using namespace engine;

// All in whole seconds.
static constexpr std::int64_t idleLimit = 5 * 60;
static constexpr std::int64_t absenceForRoot = 30 * 60;
static constexpr std::int64_t absenceForLogin = 8 * 60 * 60;

IdleWatch::IdleWatch()
{
    setEndTouchTime();
    // The loop may keep these callbacks longer than this object lives, so each tests life_ before
    // it touches this.
    const auto whileAlive = [this](void (IdleWatch::*what)()) {
        return [this, what, life = std::weak_ptr(life_)] {
            if (!life.expired()) (this->*what)();
        };
    };
    loop().timers.start(nullptr, 1, Tick(whileAlive(&IdleWatch::check)));
    loop().touches.observeEnds(whileAlive(&IdleWatch::setEndTouchTime));
    loop().onForeground(whileAlive(&IdleWatch::enterForeground));
    loop().onBackground([this, life = std::weak_ptr(life_)] {
        if (!life.expired()) backgroundTime = loop().clock().seconds();
    });
    if (loop().device == Device::windows) simulateHomeButton();
}

void IdleWatch::simulateHomeButton()
{
    loop().keys.listen({forever, [life = std::weak_ptr(life_)](Key key) {
                            if (life.expired()) return;
                            if (key == Key::equals) loop().enterForeground();
                            if (key == Key::minus) loop().enterBackground();
                        }});
}

void IdleWatch::setEndTouchTime()
{
    endTouchTime = loop().clock().played();
}

std::int64_t IdleWatch::idleSeconds() const
{
    return static_cast<std::int64_t>(loop().clock().played() - endTouchTime);
}

void IdleWatch::check()
{
    if (idleSeconds() <= idleLimit) return;
    // Starts the count again even if a guide holds the scene back, so the next attempt comes five
    // minutes later, not at the next tick.
    setEndTouchTime();
    if (isDoNowHand()) return;
    if (auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current())) scene->leftAlone();
}

void IdleWatch::enterForeground()
{
    if (!backgroundTime || app.MapEditor) return; // a designer has no log-in to go back to
    const std::int64_t away = loop().clock().seconds() - *backgroundTime;
    // Away for 600 seconds, a player idle for 60 now counts as idle for 660. The max ignores a
    // device clock that was set back.
    endTouchTime -= static_cast<double>(std::max<std::int64_t>(0, away)); // no frame has counted it
    if (away > absenceForRoot) loop().scenes.popToRoot();
    if (away > absenceForLogin) restart();
}
