/*
 * Keeps one bar of the mailbox in step with the state of its mail. The constructor fills in the
 * texts and gifts once and copies the id and the flags, as the mail itself isn't kept. Each setter
 * changes a flag and ends in updateMailItem(), which derives the whole look from the flags.
 */
#include "game/mail/MailBar.hpp"

#include "MailRecords.pb.h"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/pieces/Goods.hpp"
#include "game/pieces/Looks.hpp"
#include "game/pieces/RewardCells.hpp"
#include "rules/Limits.hpp"

#include <fmt/format.h>

#include <ctime>

using namespace engine;

// What the server says of a mail.
static constexpr int unread = 0;
static constexpr int emptied = 3;

static constexpr float closedHeight = 97, openHeight = 230;
static constexpr Size oneLine{450, 28}, wholeLetter{670, 90};

static std::string dateOf(std::time_t sent)
{
    // strftime returns 0 when the text doesn't fit, which gives an empty date.
    char text[32];
    const std::size_t length = std::strftime(text, sizeof text, "%x", std::localtime(&sent));
    return {text, length};
}

bool MailBar::holdsSomething(const pb::MailInfo& mail)
{
    // The list of gifts can still be there after they were taken, so its size alone doesn't tell.
    return mail.reward_list_size() > 0 && mail.states() != emptied;
}

// A mail with two gifts and state 3 has haveReward_ true and canReward_ false: its gifts are still
// shown, but gray.
MailBar::MailBar(Widget& bar, const pb::MailInfo& mail)
    : bar_(bar),
      mail_id_(mail.mail_id()),
      haveReward_(mail.reward_list_size() > 0),
      canReward_(holdsSomething(mail)),
      isRead_(mail.states() != unread)
{
    bar_.get<Label>("label_title").setText(mail.title());
    bar_.get<Label>("label_content").setText(mail.content());
    bar_.get<Label>("label_time").setText(dateOf(mail.timestamp()));
    showReward(mail);
    updateMailItem();
}

void MailBar::showReward(const pb::MailInfo& mail)
{
    std::vector<Goods> rewards;
    for (const pb::DefineRewardItem& line : mail.reward_list())
        rewards.push_back(Goods::reward(line.type(), std::atoi(line.id().c_str()), line.num()));
    showRewards(bar_, "reward_open{}", rewards);
    // With 2 gifts the slots from reward_open3 on are blanked. Opacity is used because
    // updateMailItem() sets the visibility of all slots alike and would bring the empty ones back.
    for (int i = static_cast<int>(rewards.size()); i < limit::gifts; ++i)
        bar_.get(fmt::format("reward_open{}", i + 1)).setOpacity(0);
}

void MailBar::setOpen(bool open)
{
    isOpen_ = open;
    updateMailItem();
}

void MailBar::setRead()
{
    isRead_ = true;
    updateMailItem();
}

void MailBar::setTaken()
{
    // Has to change before setRead(), which redraws the bar.
    canReward_ = false;
    setRead();
}

void MailBar::updateMailItem()
{
    const float height = isOpen_ ? openHeight : closedHeight;
    bar_.setSize({bar_.size().width, height});
    // The head moves by the height gained: 230 - 97 = 133 when open, 0 when closed.
    bar_.get("mail_head").setPosition(0, height - closedHeight);
    bar_.get<Label>("label_content").setSize(isOpen_ ? wholeLetter : oneLine);
    bar_.get("button_control").setRotation(isOpen_ ? 180.f : 0.f);
    const auto frame = [](const char* name) { return loop().pictures.frame(name); };
    bar_.get<Image>("image_state").setPicture(frame(isOpen_ ? "mail_yd.png" : "mail_wd.png"));
    bar_.get<Image>("image_is_read").setPicture(frame(isRead_ ? "mail_dh.png" : "common_hd.png"));
    for (const char* const name : {"image_is_read", "label_time"})
        bar_.get(name).setVisible(!isOpen_);
    bar_.get("reward_close").setVisible(!isOpen_ && haveReward_);
    for (int i = 1; i <= limit::gifts; ++i) {
        auto& slot = bar_.get<Widget>(fmt::format("reward_open{}", i));
        slot.setVisible(isOpen_ && haveReward_);
        PublicApi::makeImageGray(slot, !canReward_);
    }
    // An open bar shows exactly one of the two buttons, so a letter can't be thrown away from its
    // bar while gifts are in it.
    bar_.get("button_receive").setVisible(isOpen_ && canReward_);
    bar_.get("button_delete").setVisible(isOpen_ && !canReward_);
}
