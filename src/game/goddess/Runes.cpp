/*
 * Turns the place of a rune into its live record, from the bag or from the goddess who wears it,
 * and reads upgrade step, icon and name from the define tables.
 */
#include "game/goddess/Runes.hpp"

#include "game/App.hpp"
#include "game/common/Find.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"

const RuneInfo* RunePlace::find() const
{
    PlayerInfo& player = app.GameSession->getPlayerInfo();
    if (!goddess) return findIn(player.getRuneList(), sid);
    const GoddessInfo* const wearer = player.getGoddess(*goddess);
    // An unknown goddess gives null, so callers must test the result.
    return wearer ? wearer->getRune(sid) : nullptr;
}

const define::RuneUpgrade& stepOf(const RuneInfo& rune)
{
    return app.GameData->getRuneUpgradeDefine().get(rune.star).get(rune.level);
}
std::string runeIcon(const RuneInfo& rune)
{
    return app.GameData->getRuneDefine().get(rune.rune_id).icon;
}
std::string runeName(const RuneInfo& rune)
{
    return app.GameData->getRuneDefine().get(rune.rune_id).name;
}
