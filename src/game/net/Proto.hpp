#pragma once

#include "engine/Then.hpp"
#include "game/common/Build.hpp"
#include "rules/Entry.hpp"

#include <google/protobuf/message.h>

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace pb {
class ApiRequest;
class PlayerInfo;
} // namespace pb

// The client's only road to the game server. Requests go out with the session's credentials,
// replies bring new ones back, and a refusal is shown to the player before its sender hears of it.
//
// When a transfer fails, the server is asked again every ten seconds until anything answers. Nobody
// knows by then what the server has made of the requests that were lost, so the player logs in
// anew; but not before the report of a fight has been answered, if there is one on its way. Whoever
// closes the game instead finds the report sent after his next log-in.
//
// Each log-in is an age of its own. What was asked in an earlier one is dropped when it is
// answered: it may be about another player.
class Proto
{
public:
    // The update before the game loads has no session, nothing to show a message on and no scene to
    // return to: whatever comes back goes to whoever has asked.
    enum class Mode
    {
        update,
        game
    };

    explicit Proto(Mode mode, std::string server = build::serverUrl);
    ~Proto();

    // Told of every player record that a reply brings.
    std::function<void(const pb::PlayerInfo&)> onPlayerInfo;
    // Told of every report of a fight before it leaves, and again when the server has decided on
    // it. A report is told without the credentials of the session.
    std::function<void(const api::Operation&, const std::string& report)> onReport;
    std::function<void(const std::string& report)> onReportSettled;

    template <class Request, class Response>
    Request buildRequest(const api::Entry<Request, Response>&) const
    {
        Request request;
        fillHeader(*request.mutable_api());
        return request;
    }

    // How many requests have been sent that change the player's records.
    int changes() const { return changes_; }
    // Runs it as soon as none of them is under way. After a lost one that is never: the player will
    // log in anew, and whoever asks for records before has left the fight that he may be in.
    void onceQuiet(std::function<void()> what);

    // The player is about to log in: forgets whatever is under way, and what has gone wrong so far.
    void beginAge();

    // The answer is heard at most once. Whether the server agreed stands in its `response`.
    template <class Request, class Response>
    void send(const api::Entry<Request, Response>& entry, const Request& request,
              std::type_identity_t<engine::Then<const Response&>> then = {})
    {
        send(prepare(entry, request, Response::default_instance(),
                     [then](const Message& reply) { then(static_cast<const Response&>(reply)); }));
    }

    // Has a report kept that isn't due yet, in case the game ends before it is. It is told like any
    // other, and returned as it was told.
    std::string keepReport(const api::Operation& operation,
                           const google::protobuf::Message& report) const;

    // Sends a report that has waited since an earlier log-in. Whoever waits hears of its end, and
    // nobody of a refusal: the records that come after it tell what it has brought.
    void sendLate(const api::Operation& operation, const std::string& report, engine::Then<> then);

private:
    using Message = google::protobuf::Message;
    using Reply = std::shared_ptr<const Message>;
    struct Exchange;
    using SharedExchange = std::shared_ptr<Exchange>;

    void fillHeader(pb::ApiRequest& header) const;
    SharedExchange prepare(const api::Operation& operation, const Message& request,
                           const Message& emptyReply, std::function<void(const Message&)> then);
    void send(const SharedExchange& exchange);

    void arrived(const SharedExchange& exchange, int status, const std::string& body);
    void lost(const SharedExchange& exchange, int status);
    void answered(const SharedExchange& exchange, const Reply& reply);
    void closed(const SharedExchange& exchange, const Reply& reply);
    void comeBack(const SharedExchange& exchange, const Reply& reply);
    void returnToLogin(bool showNotice);
    void askForNotice();

    Reply parse(const Exchange& exchange, const std::string& body) const;
    void showError(int error) const;
    void takeOver(const Message& reply) const;

    SharedExchange repeatable(const SharedExchange& exchange);
    void retryLater(const SharedExchange& exchange);

    const Mode mode_;
    const std::string server_;
    const engine::Node life_; // answers are dropped once this has gone

    int age_ = 0;
    int covering_ = 0; // requests under way that cover the screen
    int changes_ = 0;
    int changing_ = 0; // of these, how many are under way, or in doubt until the next log-in
    std::vector<std::function<void()>> onceQuiet_;
    SharedExchange report_; // of a fight, and not yet answered
    int lost_ = 0;          // transfers that have failed since the last answer
    bool maintenance_ = false;
    bool noticeAsked_ = false;  // of a server in maintenance, and not yet there
    bool reconnecting_ = false; // has asked again, and is not yet back to normal
    engine::TimerHandle retry_;
    engine::TimerHandle leaving_; // for the log-in, once the player has read why
};
