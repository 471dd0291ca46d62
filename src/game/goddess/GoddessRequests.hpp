#pragma once

#include "game/common/PublicApi.hpp"

#include <optional>
#include <string>
#include <vector>

namespace pb {
class GoddessLoveListResponse;
} // namespace pb

namespace PublicApi {

// --- Goddesses. An id is that of her row, with the level in front.
void getGoddessList(Then<bool> then);
void getGoddessInfo(int id, int type, Then<bool> then);
void summonGoddess(int id, Then<bool> then);
void autoGoddess(int id, int cost_cash, Then<bool> then);
void formGoddess(int id, int type, Then<bool> then);
void goddessLoveList(Then<const pb::GoddessLoveListResponse&> then);
void addGoddessLove(int type, int item_id, Then<bool> then);

// --- Runes. The type is that of the goddess who wears one, if any.
void getRuneList(Then<bool> then);
void upgradeRune(const std::string& sid, std::optional<int> type, Then<bool> then);
void autoPiece(const std::string& sid, std::optional<int> type, int cost_cash, Then<bool> then);
void resolveRune(const std::string& sid, Then<bool> then);
void wearRune(int type, const std::vector<std::string>& on, const std::vector<std::string>& off,
              Then<bool> then);
void autoWearRune(int type, Then<bool> then);

} // namespace PublicApi
