// What the client asks the server about the player's mail.

#include "game/net/Ask.hpp"

void PublicApi::getMailInfo(Then<const pb::ShowMailResponse&> then)
{
    ask(api::ShowMail, then);
}

static void handle(int mail_id, pb::HandleMailRequest::HandleType what,
                   const engine::Then<const pb::CommonResponse&>& then)
{
    const auto fill = [=](pb::HandleMailRequest& request) {
        request.set_mail_id(mail_id);
        request.set_type_id(what);
    };
    ask(api::HandleMail, fill, then);
}

void PublicApi::readMail(int mail_id, Then<const pb::CommonResponse&> then)
{
    handle(mail_id, pb::HandleMailRequest::Read, then);
}
void PublicApi::deleteMail(int mail_id, Then<const pb::CommonResponse&> then)
{
    handle(mail_id, pb::HandleMailRequest::Delete, then);
}

void PublicApi::getMailReward(int id, Then<const pb::RewardResponse&> then)
{
    const auto fill = [id](pb::RewardRequest& request) {
        request.set_id(id);
        request.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
    };
    ask(api::GetReward, fill, then);
}
