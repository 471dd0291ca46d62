/*
 * Keeps one goddess in step with the server and hands out her runes by sid. Updates merge into
 * rune_list, while the removing methods move runes out to the caller, who has the only copy from
 * then on.
 */
#include "game/player/GoddessInfo.hpp"

#include "game/common/Find.hpp"
#include "rules/definitions/Goddess.hpp"

#include <algorithm>
#include <tuple>
#include <utility>

void GoddessInfo::update(const pb::GoddessInfo& source)
{
    type = source.type();
    level = source.level();
    states = source.states();
    form = source.form();
    love = source.love();
    marry = source.marry();
    for (const pb::RuneInfo& rune : source.rune_info()) rune_list[rune.sid()].update(rune);
}

const RuneInfo* GoddessInfo::getRune(const std::string& sid) const
{
    return findIn(rune_list, sid);
}

std::optional<RuneInfo> GoddessInfo::removeRune(const std::string& sid)
{
    // An unknown sid gives an empty node and so no rune; a known one has left the map here, even
    // if the caller drops the result.
    const auto worn = rune_list.extract(sid);
    if (worn.empty()) return {};
    return worn.mapped();
}

RuneMap GoddessInfo::removeAllRune()
{
    return std::exchange(rune_list, {});
}

std::vector<std::string> GoddessInfo::getRuneKeys() const
{
    std::vector<const RuneInfo*> runes;
    for (const auto& [sid, rune] : rune_list) runes.push_back(&rune);
    // Star counts before level: star 5 at level 1 comes before star 4 at level 30. Equal runes
    // keep the map's order by sid.
    std::ranges::stable_sort(runes, std::greater(), [](const RuneInfo* rune) {
        return std::tuple(rune->star, rune->level);
    });
    std::vector<std::string> keys;
    for (const RuneInfo* const rune : runes) keys.push_back(rune->sid);
    return keys;
}

std::string GoddessInfo::getGoddessId() const
{
    return define::Goddess::key(level, type);
}
std::string GoddessInfo::getGoddessNextId() const
{
    return define::Goddess::key(level + 1, type);
}
