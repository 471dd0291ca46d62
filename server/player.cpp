/*
 * Creates the roles of an account, lets them log in and answers what a player asks about himself
 * and the people in town. An account may have one role on each game server, and roleOn finds it by
 * going through all players. Registration checks everything first, then addRole stores and equips
 * the new role. Registration and login both end in enter, which ties the account to the role and
 * fills the reply. The remaining requests show passers-by, remember how far the guide and the
 * tutorial have come, and pass on announcements.
 */
#include "server/player.hpp"

#include "rules/Api.hpp"
#include "rules/Goods.hpp"
#include "server/Belongings.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Time.hpp"
#include "server/arena.hpp"
#include "server/fights.hpp"
#include "server/heroes.hpp"
#include "server/login.hpp"
#include "server/mail.hpp"

#include <algorithm>
#include <array>
#include <cstring>

namespace server {

namespace {

// Names are four to sixteen letters wide; a Chinese character is as wide as two.
void checkNickname(const std::string& name)
{
    int width = 0, missing = 0; // bytes of the character that has begun
    // Read as unsigned, because the bytes of a Chinese character could be negative in a plain char
    // and would fail the comparison with the space.
    for (const unsigned char byte : name) {
        // The comparison comes first also because strchr would find a zero byte at the end of its
        // list.
        require(byte >= ' ' && !std::strchr("|<>/&,;=\x7f", byte), 2008);
        const bool goesOn = (byte & 0xC0) == 0x80;
        // A byte that continues a character must come exactly when one is due. This refuses a
        // character that breaks off early as well as a continuation without a beginning.
        require(goesOn == (missing > 0), 2008);
        if (goesOn) {
            --missing;
            continue;
        }
        // The first byte tells how many follow: 0xE4, which begins many Chinese characters, is
        // followed by 2, and a plain letter by none.
        missing = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : byte >= 0xC0 ? 1 : 0;
        // Whatever takes more than one byte counts as two wide, accented letters too.
        width += missing ? 2 : 1;
    }
    // The loop can't notice a name that ends in the middle of a character.
    require(missing == 0, 2008);
    // Two Chinese characters are just enough, and eight are the most.
    require(width >= 4 && width <= 16, 2007);
}

void checkNicknameIsFree(const Server& server, int server_id, const std::string& name)
{
    // The same name may exist on another game server. Names are compared exactly, so a different
    // case makes a different name.
    for (const auto& [id, other] : server.players.all())
        require(other.server_id() != server_id || other.info().nickname() != name, 2019);
}

// The one role that an account may have on a game server.
const Player* roleOn(const Server& server, const Account& account, int server_id)
{
    for (const auto& [id, player] : server.players.all())
        if (player.info().user_id() == account.user_id() && player.server_id() == server_id)
            return &player;
    // No role is an ordinary answer here; registration depends on it.
    return nullptr;
}

// The plainest weapon of the hero's trade.
int firstWeaponFor(const Definitions& rules, const pb::CardPB& hero)
{
    constexpr int weapon = 1, plain = 1;
    const int trade = rules.cards.get(define::Card::id(hero.star(), hero.card_type())).role_type;
    // The first match in the order of the rules is taken.
    for (const auto& [id, equip] : rules.equips)
        if (equip.type == weapon && equip.quality == plain && equip.role_type == trade)
            return equip.equip_id;
    // A trade without a plain weapon is a gap in the rules and not the player's mistake, so this
    // isn't one of the numbered refusals.
    throw std::runtime_error("no weapon to start with");
}

constexpr int fullEnergy = 100;
constexpr int secondMercenary = firstMercenary + 1;

// What a new player starts with: a hero with a weapon, a friend at its side and another who waits
// to be asked, and a present to open.
void equip(const Definitions& rules, Player& player, int card_type, std::int64_t now)
{
    auto& info = *player.mutable_info();
    info.set_level(1);
    info.set_energy(fullEnergy);
    info.set_default_max_energy(fullEnergy);
    info.set_energy_update_time(static_cast<int>(now));
    info.set_create_time(static_cast<int>(now));

    Belongings belongings(rules, player);
    auto& hero = *info.mutable_maincard()->mutable_cardinfo();
    hero = newHero(rules, card_type, 1, belongings.newSid());
    addHero(rules, player, firstMercenary, 1);
    addHero(rules, player, secondMercenary, 1);
    // Only the first mercenary gets a place beside the hero; the second is owned but not in the
    // formation.
    auto& place = *player.mutable_formation()->mutable_normal()->add_formation();
    place.set_position(1);
    place.set_id(std::to_string(firstMercenary));

    belongings.give(pb::DefineRewardItem::COIN, 0, 2000);
    belongings.give(pb::DefineRewardItem::PROP, item::activationGift, 1);
    // Gives the weapon to the player's equipment first, so that it is made like any other; the
    // next lines move it to the hero.
    belongings.give(pb::DefineRewardItem::EQPT, firstWeaponFor(rules, hero), 1);
    *hero.add_card_equip() = player.equipment(0);
    // The hero has a copy now, so the original must go or the weapon would exist twice. Clearing
    // the whole list is right only for a new player, who owns no other equipment.
    player.clear_equipment();
}

void showToOthers(const Player& player, pb::PlayerInfo& view)
{
    // Copied field by field, so that others see nothing beyond these; the user id, for example,
    // stays out. A new field of the player's info remains hidden until it is added here.
    view.set_player_id(player.info().player_id());
    view.set_nickname(player.info().nickname());
    view.set_level(player.info().level());
    view.set_vip(player.info().vip());
    view.set_normal_def_pet_id(player.info().normal_def_pet_id());
    auto& hero = *view.mutable_maincard()->mutable_cardinfo();
    hero.set_card_type(player.info().maincard().cardinfo().card_type());
    hero.set_star(player.info().maincard().cardinfo().star());
}

void enter(Account& account, const Player& player, pb::PlayerLoginResponse& reply)
{
    // The account remembers which role it plays, and on which server.
    account.set_player_id(player.info().player_id());
    account.set_server_id(player.server_id());
    reply.set_ticket(account.ticket());
    *reply.mutable_playerinfo() = player.info();
}

} // namespace

// Checks neither the name nor the hero, nor whether the account has a role there already; the
// caller has to, as RegisterRole does. The result refers to the stored role, so later changes to
// it are kept.
Player& addRole(Server& server, const Account& account, int server_id, const std::string& nickname,
                int card_type)
{
    const auto id = server.players.nextId(10001);
    auto& role = server.players.edit(id);
    role.set_server_id(server_id);
    role.mutable_info()->set_user_id(account.user_id());
    role.mutable_info()->set_player_id(id);
    role.mutable_info()->set_nickname(nickname);
    equip(server.rules, role, card_type, server.now());
    // Comes last, when the level and the clocks that equip sets are in place.
    letTimePass(server.rules, role, server.now());
    return role;
}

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
        // The role is looked up by account and server, and the id in the request must agree with
        // it, so nobody gets in with somebody else's id.
        require(role && role->info().player_id() == request.player_id(), 2002);
        enter(account, *role, reply);
        reply.set_systime(static_cast<int>(server.now()));
    });

    server.on(api::RegisterRole, [&](Account& account, const pb::PlayerRegisterRequest& request,
                                     pb::PlayerLoginResponse& reply) {
        // All checks come before addRole, so a refused registration leaves no role behind.
        require(isGameServer(request.server_id()), 2015);
        require(!roleOn(server, account, request.server_id()), 2014);
        require(std::ranges::count(mainHeroes, request.card_type()), 2015);
        checkNickname(request.nickname());
        checkNicknameIsFree(server, request.server_id(), request.nickname());
        auto& player =
            addRole(server, account, request.server_id(), request.nickname(), request.card_type());
        // Sent before enter, which copies the player's info into the reply; that way the marker
        // for new mail is already set in it.
        sendWelcome(player, server.now());
        enter(account, player, reply);
        reply.set_systime(static_cast<int>(server.now()));
    });

    server.on(api::PlayerInfo,
              [&](Player& player, const pb::CommonRequest&, pb::PlayerInfoResponse& reply) {
                  // This may change the player, so it has to happen before the info is copied.
                  comeHome(server.rules, player, server.now());
                  *reply.mutable_player() = player.info();
                  *reply.mutable_player_formation() = player.formation();
              });

    server.on(api::PlayerCityPlayer, [&](Player& player, const pb::PlayerCityPlayerRequest& request,
                                         pb::PlayerCityPlayerResponse& reply) {
        for (const auto& [id, other] : server.players.all())
            if (&other != &player && other.server_id() == player.server_id() &&
                reply.lists_size() < request.request_player_num())
                showToOthers(other, *reply.add_lists());
        // Where few play, some of the arena's house take a walk, and others after a while.
        constexpr int last = 100, between = 7;
        // The first rank moves on by one every minute and starts over after seven. With a
        // remainder of 3 the visitors are 4, 11, 18 and so on, up to rank 100, so the house sends
        // 15 at most.
        for (int rank = 1 + static_cast<int>(server.now() / 60 % between);
             rank <= last && reply.lists_size() < request.request_player_num(); rank += between) {
            const auto& fan = houseAt(server.rules, rank);
            auto& visitor = *reply.add_lists();
            showToOthers(fan, visitor);
            // They dress up as the hero they are fans of.
            const auto& idol = fan.info().slavelist(0).cardinfo();
            // Written after showToOthers, which has filled in the fan's own hero. The first entry
            // of the slave list must exist.
            visitor.mutable_maincard()->mutable_cardinfo()->set_card_type(idol.card_type());
            visitor.mutable_maincard()->mutable_cardinfo()->set_star(idol.star());
        }
    });

    server.on(api::PlayerGuide,
              [](Player& player, const pb::PlayerGuideRequest& request, pb::PlayerGuideResponse&) {
                  auto& seen = *player.mutable_info()->mutable_guiderecord();
                  // A guide that is shown again isn't noted twice, so the list doesn't grow.
                  if (!std::ranges::count(seen, request.guideid())) seen.Add(request.guideid());
              });

    server.on(api::PlayerTutorial, [](Player& player, const pb::PlayerTutorialRequest& request,
                                      pb::PlayerTutorialResponse& reply) {
        auto& info = *player.mutable_info();
        // The tutorial never goes back: if step 3 arrives after step 5, it stays at 5, and the
        // reply says so.
        info.set_tutorialstep(std::max(info.tutorialstep(), request.tutorialstep()));
        reply.set_tutorialstep(info.tutorialstep());
    });

    // Everybody is told once.
    server.on(api::BroadCast,
              [&, heard = std::make_shared<std::map<std::int64_t, std::size_t>>()](
                  Player& player, const pb::CommonRequest&, pb::BroadCastResponse& reply) {
                  // A player who asks for the first time starts at 0 and hears all announcements
                  // so far. This is a reference, so the loop itself records how far the player has
                  // come. The map belongs to the handler and isn't saved with the player, so after
                  // a restart of the server everything is told again. Announcements must only be
                  // added at the end, or the positions no longer fit.
                  auto& next = (*heard)[player.info().player_id()];
                  for (; next < server.announcements.size(); ++next)
                      *reply.add_broadcast_list() = server.announcements[next];
                  reply.set_timestamp(static_cast<int>(server.now()));
              });
}

} // namespace server
