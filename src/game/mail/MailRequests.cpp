// What the client asks the server about the player's mail.

#include "game/mail/MailRequests.hpp"

#include "game/account/Rewards.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"

static constexpr int unreadState = 0;

// --- The marker of new mail, which goes with the last of it

static std::map<int, bool>& newMail()
{
    return app.GameSession->getPlayerInfo().getNewMail();
}

static void updateMarker()
{
    app.GameSession->getPlayerInfo().setHaveNewMail(!newMail().empty());
}

// One mail is no longer new, or all of those that `which` chooses.
static void seen(int id, const std::function<bool(bool full)>& which)
{
    std::erase_if(newMail(), [&](const auto& mail) {
        return id == 0 ? which(mail.second) : mail.first == id;
    });
    updateMarker();
}

// --- The requests

void PublicApi::getMailInfo(Then<const pb::ShowMailResponse&> then)
{
    const auto change = [](const pb::ShowMailResponse& reply) {
        newMail().clear();
        for (const pb::MailInfo& mail : reply.mailinfo())
            if (mail.states() == unreadState)
                newMail()[mail.mail_id()] = mail.reward_list_size() > 0;
        updateMarker();
    };
    ask(api::ShowMail, nothing, change, then);
}

static void handle(int mail_id, pb::HandleMailRequest::HandleType what,
                   const engine::Then<bool>& then)
{
    const auto fill = [=](pb::HandleMailRequest& request) {
        request.set_mail_id(mail_id);
        request.set_type_id(what);
    };
    const auto change = [=](const pb::CommonResponse&) {
        // Of all mails, those that hold something stay.
        const bool keepsFull = what == pb::HandleMailRequest::Delete;
        seen(mail_id, [keepsFull](bool full) { return !(keepsFull && full); });
    };
    ask(api::HandleMail, fill, change, then);
}

void PublicApi::readMail(int mail_id, Then<bool> then)
{
    handle(mail_id, pb::HandleMailRequest::Read, then);
}
void PublicApi::deleteMail(int mail_id, Then<bool> then)
{
    handle(mail_id, pb::HandleMailRequest::Delete, then);
}

void PublicApi::getMailReward(int id, Then<const pb::RewardResponse&> then)
{
    const auto fill = [id](pb::RewardRequest& request) {
        request.set_id(id);
        request.set_type(pb::RewardRequest::REWARD_TYPE_MAIL);
    };
    const auto change = [id](const pb::RewardResponse& reply) {
        takeRewards(reply.reward_list());
        // Which of all mails have kept theirs only the server knows, and is asked next.
        if (id != 0) seen(id, {});
    };
    ask(api::GetReward, fill, change, then);
}
