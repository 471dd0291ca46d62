#pragma once

#include "engine/Widget.hpp"

namespace pb {
class MailInfo;
}

// A mail in the mailbox: closed it is one line, open it shows the whole letter, what is enclosed
// and a button that takes it out or, once nothing is left in it, throws the letter away.
class MailBar
{
public:
    // Something is enclosed that wasn't taken yet.
    static bool holdsSomething(const pb::MailInfo& mail);

    // A copy of the layout's bar, which outlives this.
    MailBar(engine::Widget& bar, const pb::MailInfo& mail);

    engine::Widget& widget() { return bar_; }
    int mail_id() const { return mail_id_; }
    bool isRead() const { return isRead_; }
    bool isOpen() const { return isOpen_; }
    bool canReward() const { return canReward_; }

    void setOpen(bool open);
    void setRead();
    void setTaken();

private:
    void showReward(const pb::MailInfo& mail);
    void updateMailItem();

    engine::Widget& bar_;
    const int mail_id_;
    const bool haveReward_;
    bool canReward_;
    bool isRead_;
    bool isOpen_ = false;
};
