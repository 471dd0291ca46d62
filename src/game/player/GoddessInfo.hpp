#pragma once

#include "game/player/RuneInfo.hpp"

#include <map>
#include <optional>
#include <string>
#include <vector>

using RuneMap = std::map<std::string, RuneInfo>; // by their sids

// A goddess that the player has met, and the runes she wears.
class GoddessInfo
{
public:
    int type = 0;
    int level = 0;
    int states = 0; // see pb::GoddessInfo::States
    int form = 0;
    int love = 0;
    bool marry = false;

    // Runes that the message does not name stay on.
    void update(const pb::GoddessInfo& source);

    const RuneMap& getRuneList() const { return rune_list; }
    const RuneInfo* getRune(const std::string& sid) const;
    void addRune(const RuneInfo& rune) { rune_list.try_emplace(rune.sid, rune); }
    void updateRune(const pb::RuneInfo& rune) { rune_list[rune.sid()].update(rune); }
    std::optional<RuneInfo> removeRune(const std::string& sid);
    RuneMap removeAllRune();
    // The best first.
    std::vector<std::string> getRuneKeys() const;

    // Of her row, and of the next level's.
    std::string getGoddessId() const;
    std::string getGoddessNextId() const;

private:
    RuneMap rune_list;
};
