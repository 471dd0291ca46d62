#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine {
class Armature;
}

// Which movement shows the next blow of a skill. A skill names one, or has several sequences of
// numbered blows, "3#1|2|3,3|1", of which one is drawn and played to its end.
class AttackAnimationMgr
{
public:
    AttackAnimationMgr() = default;
    AttackAnimationMgr(const std::string& ani, const engine::Armature& armature);

    const std::string& getCurrentAttackAnimation();
    // That one is over. Returns whether the sequence is complete.
    bool advance();
    void reset() { sequence_ = none; }
    bool isLastAnimationInSequence() const;

private:
    static constexpr std::size_t none = static_cast<std::size_t>(-1);

    std::string fixed_ = "attack_1_1";
    std::vector<std::vector<std::string>> sequences_;
    std::size_t sequence_ = none; // the one in progress
    std::size_t blow_ = 0;
};
