/*
 * Holds the buffs of one figure, runs them each frame and passes damage through them in the order
 * in which they came. Their hooks may reach back into this list, so the loops here are written to
 * bear its changing under them.
 */
#include "game/role/Buffs.hpp"

#include "game/role/RoleSprite.hpp"

#include <algorithm>
#include <utility>

void Buffs::update()
{
    // What one does may end them all: its figure dies.
    for (std::size_t i = 0; i < _buff.size();) {
        // The copied pointer keeps the buff alive while it runs, even if the list is cleared
        // meanwhile. It is erased by value because the index may no longer be its own.
        const auto buff = _buff[i];
        if (buff->update(_role.getGameLayer().time()))
            std::erase(_buff, buff);
        else
            ++i;
    }
}

void Buffs::applyBuff(std::shared_ptr<Buff> buff)
{
    const SkillEffect& effect = buff->effect();
    // The lower number is the stronger: a running 1 turns away a new 2 of its group, while an
    // equal one doesn't.
    const auto stronger = [&effect](const auto& running) {
        const SkillEffect& other = running->effect();
        return effect.group_id && other.group_id == effect.group_id &&
               other.group_priority < effect.group_priority;
    };
    if (std::ranges::any_of(_buff, stronger)) return;
    end(effect.effect_id);
    _buff.push_back(std::move(buff));
}

int Buffs::filter(RoleSprite* attacker, int amount)
{
    // Counted anew in each round: a figure that its own blow has killed loses its buffs on the way.
    for (std::size_t i = 0; i < _buff.size(); ++i) {
        const auto buff = _buff[i];
        amount = buff->filter(attacker, amount);
    }
    return amount;
}

bool Buffs::isInvincible() const
{
    return std::ranges::any_of(_buff, [](const auto& buff) { return buff->isInvincible(); });
}

bool Buffs::has(const std::string& effect) const
{
    return std::ranges::any_of(
        _buff, [&effect](const auto& buff) { return buff->effect().effect_id == effect; });
}

void Buffs::end(const std::string& effect)
{
    std::erase_if(_buff, [&effect](const auto& buff) {
        const bool meant = buff->effect().effect_id == effect;
        if (meant) buff->exit();
        return meant;
    });
}

void Buffs::clear()
{
    // The list is emptied before the first exit(), so an onEnd() that looks at it, or clears it
    // again, doesn't disturb this loop.
    for (const auto& buff : std::exchange(_buff, {})) buff->exit();
}
