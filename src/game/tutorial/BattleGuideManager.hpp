#pragma once

#include "engine/Then.hpp"
#include "game/tutorial/BattleGuideScript.hpp"

#include <optional>
#include <string>
#include <string_view>

// The battle that opens the game: whoever starts it for the first time on this device is led
// through a fight of grown heroes before any log-in. No server hears of it.
class BattleGuideManager
{
public:
    // Whether it is still due. It counts as played only once it has been left by its result.
    bool isStartGuideBattle() const;
    // `then` hears whether it begins.
    void start(engine::Then<bool> then);

    // Shows a step, once in a run of the battle.
    void toGuide(std::string_view id, engine::Node* scene = nullptr);
    // The step after this one in the script; the second for one that isn't in it. Nothing after the
    // last.
    std::optional<std::string> getNextGuideID(std::string_view id) const;

    // Whether the camera follows the hero. Some steps lead it themselves.
    bool isCanMove() const;
    // The hero stands where his great skill is worth showing, and it is next.
    bool isCanSkillDo() const;

    // Back to the beginning: the log-in.
    void guideBattleEnd();

    const BattleGuideScript& script() const { return _script; }
    const std::string& nowGuideID() const { return _nowGuideID; } // shown last

private:
    void setGuideBattleDefault();
    void sendHeroesHome();

    BattleGuideScript _script;
    std::string _nowGuideID;
};
