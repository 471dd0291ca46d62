/*
 * Runs the log-in of a distribution channel and passes its result to the game server. The platform
 * picks the channel's log-in function and number from one table. askChannel waits for the
 * channel's answer, loginAtServer sends it on, and a failure in either leads back to askChannel.
 * Success updates the start scene and takes this widget away.
 */
#include "game/login/ChannelLogin.hpp"

#include "engine/Loop.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "mox/Mox.hpp"

#include <map>

namespace {

struct Channel
{
    void (RData::*login)(RData::LoggedIn);
    int snid; // what the server knows it by
};

const Channel& channel()
{
    using namespace Consts::PlatformType;
    static const std::map<Consts::PlatformType::Value, Channel> channels{
        {Kesh, {&RData::loginKesh, 18}},
        {Tumo, {&RData::loginTumo, 19}},
        {Rilv, {&RData::loginRilv, 20}}};
    // `at` throws for a platform that isn't in the table, so a new channel needs its entry here.
    return channels.at(app.PlatformType);
}

} // namespace

ChannelLogin::ChannelLogin(StartGame& start) : start_(start)
{
    setSize(design);
    setAnchor({});
    setTouchEnabled(true);
    onTap([this] { askChannel(); });
    askChannel();
}

void ChannelLogin::askChannel()
{
    // Each opening gets its own number. After a tap opens a second log-in, asked_ is 2, and a
    // failure of the first, with asked 1, opens nothing more. An accepted log-in is taken from
    // whichever opening it comes.
    const auto take = [this, asked = ++asked_](const RData::Login& login) {
        if (login.accepted)
            loginAtServer(login);
        else if (asked == asked_)
            askChannel();
    };
    (*mox().RData.*channel().login)({this, take});
}

void ChannelLogin::loginAtServer(const RData::Login& login)
{
    app.GameSession->_snid = channel().snid;
    auto request = app.Proto->buildRequest(api::SnsLogin);
    request.mutable_api()->set_s(0);
    request.set_uin(login.user);
    request.set_sessionid(login.token);
    if (app.PlatformType == Consts::PlatformType::Rilv) {
        request.set_extparam1(login.payChannel);
        request.set_extparam2(login.time);
        request.set_extparam3(login.sign);
    }
    app.Proto->send(api::SnsLogin, request,
                    {this, [this, user = login.user](const pb::NetworkLoginResponse& reply) {
                         if (!agreed(reply) || !StartGame::accept(reply, user, ""))
                             return askChannel();
                         app.GameSession->getPlayerInfo().user_id = reply.user_id();
                         start_.updateUI();
                         // Removal comes last, since start_ and the rest of this widget are needed
                         // until then.
                         remove();
                     }});
}
