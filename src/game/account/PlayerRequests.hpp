#pragma once

#include "game/common/PublicApi.hpp"

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <optional>
#include <string>

namespace pb {
class PlayerCityPlayerResponse;
} // namespace pb

namespace PublicApi {

// --- The player
// If the report of this player's last fight still waits on this device, sends it. To be done after
// the log-in and before the records are asked for, which then hold what it has brought.
void sendWaitingReport(Then<> then);
void Send_Player_Login(Then<bool> then = {});
void Send_Player_Info(Then<bool> then = {});
void Send_Player_Info_Player(Then<bool> then = {});
void Send_Player_Info_Bag(Then<bool> then = {});
void Send_Player_Info_Chapter(Then<bool> then = {});
// All three at once.
void Send_Player_Info_Ext(Then<bool> then = {});
void Send_UserRegisterToken(std::int64_t user, const std::string& old_token,
                            const std::string& new_token, Then<bool> then = {});
// Without a step, asks how far the player is. If there is nothing new to tell, `then` hears a
// yes at once.
void Send_Player_Tutorial(std::optional<int> step, Then<bool> then = {});
void send_Player_Guide(int guide, Then<bool> then = {});
void getCityPlayer(Then<const pb::PlayerCityPlayerResponse&> then);
void Send_gList(const nlohmann::json& lineUp);
// The souls of heroes, and what the next star of each hero takes.
void Send_CardStar_List(Then<bool> then);

} // namespace PublicApi
