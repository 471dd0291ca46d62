/*
 * Turns a skill's animation text into movement names and hands them out blow by blow. The
 * constructor parses the text once; getCurrentAttackAnimation draws a sequence at random when none
 * is in progress and then repeats the same blow until advance moves on. After the last blow, or a
 * reset, the next call draws anew.
 */
#include "game/role/AttackAnimationMgr.hpp"

#include "engine/Armature.hpp"
#include "game/common/Random.hpp"
#include "game/common/Utils.hpp"

#include <cstdlib>

AttackAnimationMgr::AttackAnimationMgr(const std::string& ani, const engine::Armature& armature)
{
    const std::size_t hash = ani.find('#');
    if (hash == std::string::npos) {
        if (!ani.empty()) fixed_ = ani;
        return;
    }
    const std::string stem = "attack_1_";
    // atoi stops at the '#', so "3#1|2|3,3|1" gives 3. Only attack_1_3 is looked up in the figure;
    // the other numbers must merely not exceed 3.
    const int most = std::atoi(ani.c_str());
    bool known = armature.hasMovement(stem + std::to_string(most));
    for (const std::string& sequence : split(ani.substr(hash + 1), ",")) {
        auto& blows = sequences_.emplace_back();
        for (const std::string& number : split(sequence, "|")) {
            known = known && std::atoi(number.c_str()) <= most;
            blows.push_back(stem + number);
        }
        known = known && !blows.empty();
    }
    // A figure that lacks one of them keeps to the plain blow.
    if (!known) sequences_.clear();
}

const std::string& AttackAnimationMgr::getCurrentAttackAnimation()
{
    if (sequences_.empty()) return fixed_;
    if (sequence_ == none) {
        sequence_ =
            static_cast<std::size_t>(Random::between(0, static_cast<int>(sequences_.size()) - 1));
        blow_ = 0;
    }
    return sequences_[sequence_][blow_];
}

bool AttackAnimationMgr::advance()
{
    if (sequences_.empty() || sequence_ == none) return true;
    // With blows 1|2|3 the first two calls return false and the third returns true.
    if (++blow_ < sequences_[sequence_].size()) return false;
    reset();
    return true;
}

bool AttackAnimationMgr::isLastAnimationInSequence() const
{
    return sequences_.empty() || sequence_ == none || blow_ + 1 == sequences_[sequence_].size();
}
