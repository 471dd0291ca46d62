/*
 * Keeps the player's mailbox, newest mail first, and answers the requests that list, read, delete
 * and open its letters. A letter is put together with letter and enclose and then handed to
 * sendMail, which gives it an id and a time; giveOrSend goes that way for whatever finds no room
 * in the bag. Opening a letter moves its gifts into the player's belongings and marks it emptied,
 * and from then on it may be deleted. The states of the mails also decide the marker for new mail
 * in the player's info, so code that changes a state has to call updateMarker afterwards. The gift
 * codes and the rewards of other features are handed out here as well.
 */
#include "server/mail.hpp"

#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "rules/Limits.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/camp.hpp"
#include "server/tower.hpp"
#include "server/worldboss.hpp"

#include <algorithm>
#include <array>
#include <string_view>

namespace server {

namespace {

struct GiftCode
{
    std::string_view code;
    int item;
};
constexpr std::array giftCodes{GiftCode{"CLOUD2026A", item::activationGift},
                               GiftCode{"GOODNIGHT1", 70016}};

// Kept in the mail as plain numbers. A letter fresh from letter has no state set and counts as
// unread through the field's default.
enum State
{
    unread = 0,
    read = 1,
    emptied = 3,
};

// A mail by its id, or all of them for 0.
template <class Function>
void forMails(Player& player, int id, Function function)
{
    // Asking for all mails succeeds even with an empty box, while an id that isn't there is
    // refused with 9204.
    bool found = id == 0;
    for (auto& mail : *player.mutable_mails())
        if (id == 0 || mail.mail_id() == id) {
            function(mail);
            found = true;
        }
    require(found, 9204);
}

bool holdsSomething(const pb::MailInfo& mail)
{
    // An emptied letter keeps its reward list so that it can still be shown; the state alone tells
    // that the gifts are gone.
    return mail.reward_list_size() > 0 && mail.states() != emptied;
}

// Of all mails, those that still hold something stay.
void remove(Player& player, int id)
{
    // This pass only checks. A single mail that still holds gifts is refused with 9205 before
    // anything is erased; with id 0 such mails are passed over.
    forMails(player, id,
             [&](const auto& mail) { require(id == 0 || !holdsSomething(mail), 9205); });
    auto& mails = *player.mutable_mails();
    mails.erase(std::remove_if(mails.begin(), mails.end(),
                               [&](const auto& mail) {
                                   // The gifts are asked for again because with id 0 full letters
                                   // get this far and must stay.
                                   return (id == 0 || mail.mail_id() == id) &&
                                          !holdsSomething(mail);
                               }),
                mails.end());
}

// A letter keeps all of its gifts until there is room for them.
template <class Lines>
void open(const Definitions& rules, Player& player, int id, Lines* lines)
{
    // With id 0 the letters are opened in the order of the box, so the newest gets at the free
    // room first.
    Belongings belongings(rules, player);
    bool isFull = false;
    forMails(player, id, [&](auto& mail) {
        if (!holdsSomething(mail)) return;
        const auto fits = [&](const pb::DefineRewardItem& gift) {
            return belongings.hasRoomFor(gift.type(), std::atoi(gift.id().c_str()), gift.num());
        };
        if (!std::ranges::all_of(mail.reward_list(), fits)) {
            // One letter that doesn't fit doesn't stop the others; this is remembered only to
            // choose the error at the end.
            isFull = true;
            return;
        }
        for (const auto& gift : mail.reward_list())
            *lines->Add() =
                belongings.giveWhatFits(gift.type(), std::atoi(gift.id().c_str()), gift.num());
        // This also ends the unread state, so a letter opened without being read no longer raises
        // the marker.
        mail.set_states(emptied);
    });
    // The lines in the reply show whether anything was given. If nothing was, 6603 means that a
    // letter didn't fit and 9204 that no letter held anything. One opened letter is enough for
    // success, even if another had to wait.
    require(!lines->empty(), isFull ? 6603 : 9204);
}

void updateMarker(Player& player)
{
    player.mutable_info()->set_have_new_mail(std::ranges::any_of(
        player.mails(), [](const auto& mail) { return mail.states() == unread; }));
}

} // namespace

pb::MailInfo letter(const char* title, const char* content)
{
    pb::MailInfo mail;
    mail.set_title(title);
    mail.set_content(content);
    return mail;
}

// Equal gifts share one line: 3 and then 2 of the same type and id become a single line of 5. The
// id is kept as text, hence the conversions here and in open.
void enclose(pb::MailInfo& mail, int type, int id, int num)
{
    for (auto& line : *mail.mutable_reward_list())
        if (line.type() == type && line.id() == std::to_string(id))
            return line.set_num(line.num() + num);
    auto& line = *mail.add_reward_list();
    line.set_type(type);
    line.set_id(std::to_string(id));
    line.set_num(num);
}

void sendMail(Player& player, pb::MailInfo mail, std::int64_t now)
{
    int last = 0;
    // One more than the highest id in the box: with 3 and 7 there, the new mail gets 8. An empty
    // box starts at 1, which keeps 0 free to mean all mails.
    for (const auto& other : player.mails()) last = std::max(last, other.mail_id());
    mail.set_mail_id(last + 1);
    mail.set_timestamp(static_cast<int>(now));
    // The newest is on top.
    *player.add_mails() = std::move(mail);
    // The mail was added at the end. Turning the reversed list by one brings it to the front and
    // keeps the order of the others: A B C N becomes N A B C.
    std::rotate(player.mutable_mails()->rbegin(), player.mutable_mails()->rbegin() + 1,
                player.mutable_mails()->rend());
    updateMarker(player);
}

pb::DefineRewardItem giveOrSend(const Definitions& rules, Player& player, int type, int id, int num)
{
    auto line = Belongings(rules, player).giveWhatFits(type, id, num);
    // Of 5 won with room for 2, the line says 2 and the other 3 go into a letter.
    const int rest = num - line.num();
    if (rest <= 0) return line;
    auto& mails = *player.mutable_mails();
    // The title also serves to recognise an earlier letter of this kind, so both places must use
    // the same text.
    constexpr auto title = "背包里挤不下了";
    // Since open gives a letter whole or not at all, one line without room holds back the rest. A
    // line that would grow past limit::stack therefore starts a new letter.
    const auto isFull = [&](const pb::DefineRewardItem& gift) { // no bag could take more
        return gift.id() == line.id() && gift.num() + rest > limit::stack;
    };
    // One letter for all that is brought at the same moment.
    if (mails.empty() || mails[0].title() != title || mails[0].timestamp() != player.seen() ||
        mails[0].states() != unread || std::ranges::any_of(mails[0].reward_list(), isFull))
        sendMail(player, letter(title, "这些先放在邮局，腾出地方再来拿，不收保管费。"),
                 player.seen());
    // Whether the letter was there before or has just been sent, it is the first one, because
    // sendMail puts new mail in front.
    enclose(mails[0], type, id, rest);
    return line;
}

void sendWelcome(Player& player, std::int64_t now)
{
    constexpr int energyCandy = 40001;
    sendMail(player,
             letter("厨房的告示", "半夜来偷包子的那位：包子是数过的。下次请把门带上，猫会跟进来。"),
             now);
    auto gift = letter("欢迎来到云端",
                       "听说你来了，街坊们凑了点心意，收下吧。到活动里输入兑换码 GOODNIGHT1，"
                       "还有一块给你留的蛋糕。");
    enclose(gift, pb::DefineRewardItem::COIN, 0, 3000);
    enclose(gift, pb::DefineRewardItem::PROP, energyCandy, 2);
    enclose(gift, pb::DefineRewardItem::PROP, item::lotteryTicket, 1);
    // Sent after the other letter, so the one with the gifts lies on top.
    sendMail(player, gift, now);
}

void answerMail(Server& server)
{
    server.on(api::ShowMail,
              [](Player& player, const pb::CommonRequest&, pb::ShowMailResponse& reply) {
                  *reply.mutable_mailinfo() = player.mails();
              });

    server.on(api::HandleMail,
              [](Player& player, const pb::HandleMailRequest& request, pb::CommonResponse&) {
                  // Every type_id other than Delete counts as reading.
                  if (request.type_id() == pb::HandleMailRequest::Delete)
                      remove(player, request.mail_id());
                  else
                      forMails(player, request.mail_id(), [](auto& mail) {
                          // An emptied letter must not go back to read, or holdsSomething would
                          // find its gifts again and they could be taken twice.
                          if (mail.states() == unread) mail.set_states(read);
                      });
                  updateMarker(player);
              });

    // A code opens the gift that is printed beside it, once for each player.
    server.on(
        api::Cdkey, [&](Player& player, const pb::cdkeyRequest& request, pb::cdkeyResponse& reply) {
            const auto* const gift = std::ranges::find(giftCodes, request.cdkey(), &GiftCode::code);
            require(gift != giftCodes.end(), 9801);
            // The codes a player has used are kept with the player, so the same code still works
            // for somebody else.
            require(!std::ranges::count(player.gift_codes(), request.cdkey()), 9805);
            player.add_gift_codes(request.cdkey());
            *reply.add_reward_list() =
                Belongings(server.rules, player).give(pb::DefineRewardItem::PROP, gift->item, 1);
        });

    server.on(api::GetReward,
              [&](Player& player, const pb::RewardRequest& request, pb::RewardResponse& reply) {
                  switch (request.type()) {
                  case pb::RewardRequest::REWARD_TYPE_MAIL:
                      open(server.rules, player, request.id(), reply.mutable_reward_list());
                      updateMarker(player);
                      break;
                  // For this and the next two kinds the feature itself works out what is due, and
                  // Belongings writes the lines into the reply. The mailbox isn't touched, so the
                  // marker needs no update.
                  case pb::RewardRequest::REWARD_TYPE_WORLD_BOSS:
                      Belongings(server.rules, player)
                          .give(takeWorldBossReward(server, player), reply.mutable_reward_list());
                      break;
                  case pb::RewardRequest::REWARD_TYPE_HEAVEN_GATE:
                      Belongings(server.rules, player)
                          .give(takeCampReward(server, player), reply.mutable_reward_list());
                      break;
                  case pb::RewardRequest::REWARD_TYPE_HEAVEN_RUSH_TOWER:
                      Belongings(server.rules, player)
                          .give(takeTowerReward(server, player), reply.mutable_reward_list());
                      break;
                  default: refuse(9600);
                  }
              });
}

} // namespace server
