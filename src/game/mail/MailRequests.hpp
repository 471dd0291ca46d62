#pragma once

#include "game/common/PublicApi.hpp"

namespace pb {
class RewardResponse;
class ShowMailResponse;
} // namespace pb

namespace PublicApi {

// --- Mail. Id 0 stands for every mail.
void getMailInfo(Then<const pb::ShowMailResponse&> then);
void readMail(int mail_id, Then<bool> then);
void deleteMail(int mail_id, Then<bool> then);
void getMailReward(int id, Then<const pb::RewardResponse&> then);

} // namespace PublicApi
