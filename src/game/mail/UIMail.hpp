#pragma once

#include "game/mail/MailBar.hpp"
#include "game/scenes/Screen.hpp"

#include <list>

namespace engine {
class ListView;
}
namespace pb {
class ShowMailResponse;
}

// The mailbox: one bar per mail, of which one at a time is open.
class UIMail : public Screen
{
public:
    UIMail();

    // After the server has listed the mails.
    void updateMail(const pb::ShowMailResponse& reply);

private:
    void tap(MailBar& bar);
    void open(MailBar& bar);
    void receive(int mail_id);
    void findKept();
    void remove(int mail_id);
    void refreshListView();

    engine::ListView& listView;
    const std::shared_ptr<Widget> item_templet;
    std::list<MailBar> bars_;
};
