/*
 * Declares the calls that start and end fights against waves, one pair for ordinary sections and
 * one for the endless night.
 */
#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
// Named only, which is enough for references and spares the includers the generated headers.
class EndFightRequest;
class EndFightResponse;
class HeavenEndlessEndFightRequest;
class HeavenEndlessEndFightResponse;
class HeavenEndlessStartFightResponse;
class StartFightResponse;
} // namespace pb
struct Party;

namespace PublicApi {

// --- Fights against waves. Stages ask for them and report them, see battle/Stage.
void sendStartFight(int section, const Party& party, Then<const pb::StartFightResponse&> then);
// The caller builds and signs the report; it is sent as it stands.
void sendEndFight(const pb::EndFightRequest& report, Then<const pb::EndFightResponse&> then);
void Send_HeavenEndlessStartFight(const Party& party,
                                  Then<const pb::HeavenEndlessStartFightResponse&> then);
void Send_HeavenEndlessEndFight(const pb::HeavenEndlessEndFightRequest& report,
                                Then<const pb::HeavenEndlessEndFightResponse&> then);

} // namespace PublicApi
