/*
 * Takes an account into the city in two requests: the list of its roles on the server, then the
 * log-in of the first one. After that the waiting reports go out, arrive tells the channel and the
 * statistics, and openCity replaces the scene. An account without a role goes to
 * MenuCharacterSelection, which joins the way again at openCity.
 */
#include "game/login/RoleEntry.hpp"

#include "engine/Loop.hpp"
#include "game/account/PlayerRequests.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuCharacterSelection.hpp"
#include "game/net/Ask.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/SceneManager.hpp"

using Consts::PlatformType::Rilv;
using Consts::PlatformType::Tumo;

static constexpr int roleEntered = 1003; // for the channel's report

void RoleEntry::enter(LoginScreen& from, int server, bool report)
{
    // The flag stays set through both requests, since login goes on under it. A refusal of either
    // one clears it, so the player can press again.
    if (std::exchange(underWay_, true)) return;
    app.GameSession->setServerID(server);
    auto request = app.Proto->buildRequest(api::ListRole);
    request.set_server_id(server);
    app.Proto->send(api::ListRole, request,
                    {&from, [this, &from, report](const pb::PlayerListResponse& reply) {
                         underWay_ = agreed(reply);
                         if (!underWay_) return;
                         if (reply.lists().empty())
                             loop().scenes.replace(make<MenuCharacterSelection>());
                         else
                             login(from, reply.lists(0), report);
                     }});
}

void RoleEntry::login(LoginScreen& from, const pb::PlayerInfo& role, bool report)
{
    // The request's header already speaks for the role.
    app.GameSession->getPlayerInfo().player_id = role.player_id();
    app.GameSession->getPlayerInfo().create_time = role.create_time();
    auto request = app.Proto->buildRequest(api::LoginRole);
    request.set_server_id(app.GameSession->getServerID().value_or(0));
    request.set_player_id(role.player_id());
    const auto take = [this, &from, report](const pb::PlayerLoginResponse& reply) {
        underWay_ = agreed(reply);
        if (!underWay_) return;
        // The city is opened from this callback and not beside it, so the waiting reports have
        // their turn first.
        PublicApi::sendWaitingReport({&from, [report] { arrive(report); }});
    };
    app.Proto->send(api::LoginRole, request, {&from, take});
}

void RoleEntry::arrive(bool report)
{
    const PlayerInfo& role = app.GameSession->getPlayerInfo();
    if (app.PlatformType == Tumo) LoginCommon::reportTumo();
    // Without `report` the Rilv channel and the statistics are passed over; Tumo has been told by
    // now either way.
    if (!report) return openCity();
    if (app.PlatformType == Rilv) role.setPlayerExtDataRilv(roleEntered);
    // The id and level are copied into the callback, so it needs no reference to the role when it
    // runs later.
    openCity([user = role.user_id, level = role.level] { LoginCommon::reportRole(user, level); });
}

void RoleEntry::openCity(std::function<void()> arrived)
{
    app.haveAroto = false;
    app.GameSession->setEnterMainScentype(Consts::BackToMainScene::Back);
    app.SceneManager->replaceByMain(std::move(arrived));
}
