/*
 * Runs the mailbox: updateMail() makes a bar for each mail, and the buttons lead to requests whose
 * answers change the bars. Reading, taking and deleting go to the server first, and a bar changes
 * only after a yes. The handlers hold references to the bars, which works because a std::list
 * never moves its elements. After a change refreshListView() lays everything out again.
 */
#include "game/mail/UIMail.hpp"

#include "Mail.pb.h"
#include "PublicMethod.pb.h"
#include "engine/Button.hpp"
#include "engine/ListView.hpp"
#include "engine/Slider.hpp"
#include "game/App.hpp"
#include "game/account/Rewards.hpp"
#include "game/mail/MailRequests.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/player/PlayerInfo.hpp"

#include <algorithm>

static constexpr int everyMail = 0;

UIMail::UIMail()
    : Screen("UIMail.ExportJson"),
      listView(get<ListView>("mail_list")),
      item_templet(takeTemplate<Widget>("mail_item"))
{
    get<Button>("button_exit").onTap([this] { exit(); });
    get<Button>("button_receive_all").onTap([this] { receive(everyMail); });
    get<Button>("button_delete_all").onTap([this] { remove(everyMail); });
    joinHandle(listView, get<Widget>("slider_bar"));
    // There are no bars yet, so the sign for an empty mailbox shows until updateMail() has added
    // some.
    refreshListView();
}

void UIMail::updateMail(const pb::ShowMailResponse& reply)
{
    // Bars are added to those already there, so a second call with the same mails would show them
    // twice.
    for (const pb::MailInfo& mail : reply.mailinfo()) {
        MailBar& bar = bars_.emplace_back(listView.push(copy(*item_templet)), mail);
        Widget& item = bar.widget();
        item.onTap([this, &bar] { tap(bar); });
        item.get<Button>("button_receive").onTap([this, &bar] { receive(bar.mail_id()); });
        item.get<Button>("button_delete").onTap([this, &bar] { remove(bar.mail_id()); });
    }
    refreshListView();
}

// A new mail opens once the server knows that it is read.
void UIMail::tap(MailBar& bar)
{
    if (bar.isRead()) return open(bar);
    // The callback uses the bar, which remove() can erase before the answer comes, so it is tied
    // to the bar's widget and not to the screen.
    PublicApi::readMail(bar.mail_id(), {&bar.widget(), [this, &bar](bool yes) {
                                            if (!yes) return;
                                            bar.setRead();
                                            open(bar);
                                        }});
}

void UIMail::open(MailBar& bar)
{
    // Noted before the loop, which closes this bar too; asked afterwards, a tap on an open bar
    // would open it again.
    const bool opens = !bar.isOpen();
    for (MailBar& other : bars_)
        if (other.isOpen()) other.setOpen(false);
    if (opens) bar.setOpen(true);
    refreshListView();
    // Comes after the layout, since the offset depends on where the bars lie with their new
    // heights.
    if (opens) listView.scrollTo(listView.offsetToShow(bar.widget()));
}

void UIMail::receive(int mail_id)
{
    PublicApi::getMailReward(
        mail_id, {this, [this, mail_id](const pb::RewardResponse& reply) {
                      if (!agreed(reply)) return;
                      PublicApi::setRewardMessage(rewardLines(reply.reward_list()));
                      // The answer doesn't tell which mails were emptied, so the bars can't be
                      // marked from it.
                      if (mail_id == everyMail) return findKept();
                      for (MailBar& bar : bars_)
                          if (bar.canReward() && mail_id == bar.mail_id()) bar.setTaken();
                      refreshListView();
                  }});
}

// Of all mails, those keep their gifts that found no room. Only the server knows which.
void UIMail::findKept()
{
    PublicApi::getMailInfo({this, [this](const pb::ShowMailResponse& reply) {
                                if (!agreed(reply)) return;
                                // If three mails held gifts and the server now calls two of them
                                // emptied, those two turn gray and the third keeps its button.
                                // Bars are neither added nor removed here.
                                for (const pb::MailInfo& mail : reply.mailinfo())
                                    for (MailBar& bar : bars_)
                                        if (bar.mail_id() == mail.mail_id() && bar.canReward() &&
                                            !MailBar::holdsSomething(mail))
                                            bar.setTaken();
                                refreshListView();
                            }});
}

// Of all mails, those stay that still hold something.
void UIMail::remove(int mail_id)
{
    PublicApi::deleteMail(mail_id, {this, [this, mail_id](bool yes) {
                                        if (!yes) return;
                                        bars_.remove_if([&](MailBar& bar) {
                                            // For all mails the gifts decide and not whether a
                                            // mail was read: an unread letter without gifts goes,
                                            // a read one with gifts stays.
                                            const bool goes = mail_id == everyMail
                                                                  ? !bar.canReward()
                                                                  : mail_id == bar.mail_id();
                                            // The bar only refers to its widget, so the widget has
                                            // to be taken out of the list view before the bar is
                                            // erased.
                                            if (goes) bar.widget().remove();
                                            return goes;
                                        });
                                        refreshListView();
                                    }});
}

void UIMail::refreshListView()
{
    // Comes first because the size of the content, compared next with that of the view, is only
    // right after the layout. The sign for new mail follows the session's marker, which the
    // requests keep up to date.
    listView.arrange();
    get("Image_28").setVisible(listView.innerSize().height > listView.size().height);
    get("nothing").setVisible(bars_.empty());
    get("mail_new").setVisible(app.GameSession->getPlayerInfo().have_new_mail);
}
