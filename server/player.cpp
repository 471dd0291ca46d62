#include "rules/Api.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"

#include <algorithm>
#include <array>
#include <cstring>

namespace server {

namespace {

constexpr std::array mainHeroes{1, 4, 5};

// Names are four to sixteen letters wide; a Chinese character is as wide as two.
void checkNickname(const std::string& name)
{
    int width = 0;
    for (const unsigned char byte : name) {
        require(byte >= ' ' && !std::strchr("|<>/&,;=\x7f", byte), 2008);
        if (byte < 0x80) width += 1;
        if (byte >= 0xC0) width += 2;
    }
    require(width >= 4 && width <= 16, 2007);
}

void checkNicknameIsFree(const Server& server, int server_id, const std::string& name)
{
    for (const auto& [id, other] : server.players.all())
        require(other.server_id() != server_id || other.info().nickname() != name, 2019);
}

// The one role that an account may have on a game server.
const Player* roleOn(const Server& server, const Account& account, int server_id)
{
    for (const auto& [id, player] : server.players.all())
        if (player.info().user_id() == account.user_id() && player.server_id() == server_id)
            return &player;
    return nullptr;
}

constexpr int firstEnergy = 100;

void create(Player& player, const Account& account, const pb::PlayerRegisterRequest& wish,
            std::int64_t id, std::int64_t now)
{
    player.set_server_id(wish.server_id());
    auto& info = *player.mutable_info();
    info.set_user_id(account.user_id());
    info.set_player_id(id);
    info.set_nickname(wish.nickname());
    info.set_level(1);
    info.set_energy(firstEnergy);
    info.set_default_max_energy(firstEnergy);
    info.set_energy_update_time(static_cast<int>(now));
    info.set_create_time(static_cast<int>(now));
    auto& hero = *info.mutable_maincard()->mutable_cardinfo();
    hero.set_card_type(wish.card_type());
    hero.set_star(1);
    hero.set_level(1);
    hero.set_id("1");
}

void enter(Account& account, const Player& player, pb::PlayerLoginResponse& reply)
{
    account.set_player_id(player.info().player_id());
    account.set_server_id(player.server_id());
    reply.set_ticket(account.ticket());
    *reply.mutable_playerinfo() = player.info();
}

} // namespace

void answerPlayer(Server& server)
{
    server.on(api::ListRole, [&](Account& account, const pb::PlayerListRequest& request,
                                 pb::PlayerListResponse& reply) {
        reply.set_server_id(request.server_id());
        if (const auto* role = roleOn(server, account, request.server_id()))
            *reply.add_lists() = role->info();
    });

    server.on(api::LoginRole, [&](Account& account, const pb::PlayerLoginRequest& request,
                                  pb::PlayerLoginResponse& reply) {
        const auto* role = roleOn(server, account, request.server_id());
        require(role && role->info().player_id() == request.player_id(), 2002);
        enter(account, *role, reply);
        reply.set_systime(static_cast<int>(server.now()));
    });

    server.on(api::RegisterRole, [&](Account& account, const pb::PlayerRegisterRequest& request,
                                     pb::PlayerLoginResponse& reply) {
        require(!roleOn(server, account, request.server_id()), 2014);
        require(std::ranges::count(mainHeroes, request.card_type()), 2015);
        checkNickname(request.nickname());
        checkNicknameIsFree(server, request.server_id(), request.nickname());
        const auto id = server.players.nextId(10001);
        auto& role = server.players.edit(id);
        create(role, account, request, id, server.now());
        enter(account, role, reply);
        reply.set_systime(static_cast<int>(server.now()));
    });

    server.on(api::PlayerInfo,
              [](Player& player, const pb::CommonRequest&, pb::PlayerInfoResponse& reply) {
                  *reply.mutable_player() = player.info();
                  *reply.mutable_player_formation() = player.formation();
              });

    server.on(api::PlayerBagInfo,
              [](Player& player, const pb::CommonRequest&, pb::PlayerBagInfoResponse& reply) {
                  *reply.mutable_player_bag() = player.bag();
              });

    server.on(api::BroadCast, [](Player&, const pb::CommonRequest&, pb::BroadCastResponse&) {});
}

} // namespace server
