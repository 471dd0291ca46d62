/*
 * Answers what a client asks around logging in: updates, notice, server list, registering, logging
 * in and binding or changing credentials. answerLogin registers a handler for each of these; those
 * that search for accounts do so through Accounts, which scans the server's table. Passwords from
 * requests are hashed inside server.meanwhile, during which other requests may change that table,
 * so the handlers check or look up again afterwards what they had found before. Refusals go
 * through require with a number, while a login with an unknown own name gets a normal reply with
 * is_reg unset.
 */
#include "server/login.hpp"

#include "rules/Api.hpp"
#include "rules/Cellphone.hpp"
#include "server/Features.hpp"
#include "server/Server.hpp"
#include "server/Updates.hpp"

#include <algorithm>
#include <array>
#include <cctype>

namespace server {

namespace {

// The game servers to choose from. All of them are this one; the roles on each are its own.
struct GameServer
{
    int id;
    const char* name;
    pb::DefineServerItem::Status status;
};
// The first entry is the one logIn gives to accounts that have no server yet, so its place
// matters. The status is a fixed label here, not a measured load.
constexpr std::array gameServers{
    GameServer{1, "云上书院", pb::DefineServerItem::IDL},
    GameServer{2, "听水滩", pb::DefineServerItem::NORM},
    GameServer{3, "月光台", pb::DefineServerItem::BUSY},
    GameServer{4, "晚安街", pb::DefineServerItem::FULL},
};

const GameServer* find(int id)
{
    const auto* found = std::ranges::find(gameServers, id, &GameServer::id);
    return found == gameServers.end() ? nullptr : found;
}

template <class List>
void fillServers(List& lists)
{
    for (const auto& game : gameServers) {
        auto& item = *lists.Add();
        item.set_server_id(game.id);
        item.set_name(game.name);
        item.set_status(game.status);
    }
}

constexpr std::array partners{15, 17, 18, 19, 20};

// Every client of the game sends the same 13 capitals and digits.
bool fromOurClient(const std::string& session_id)
{
    return session_id.size() == 13 && std::ranges::all_of(session_id, [](unsigned char c) {
               return std::isupper(c) || std::isdigit(c);
           });
}

bool isAccountName(const std::string& name)
{
    return name.size() >= 4 && name.size() <= 16 && std::ranges::all_of(name, [](unsigned char c) {
               return std::isalnum(c) || c == '_' || c == '-';
           });
}

bool isPassword(const std::string& password)
{
    return password.size() >= 6 && password.size() <= 19;
}

// Finds accounts by something other than their id. Each search walks the table until the first
// match, and add doesn't look for duplicates: callers have to do that before they add or change a
// name or number.
class Accounts
{
public:
    explicit Accounts(Server& server) : accounts_(server.accounts) {}

    // A name counts only together with its channel: 0 is for the game's own accounts, others are a
    // partner's number. The same name may therefore exist once per channel.
    Account* findByName(const std::string& name, int channel = 0)
    {
        return find([&](const Account& account) {
            return account.name() == name && account.channel() == channel;
        });
    }

    Account* findByCellphone(const std::string& number)
    {
        return find([&](const Account& account) { return account.cellphone() == number; });
    }

    Account& add(const std::string& name, int channel = 0)
    {
        const auto id = accounts_.nextId(1001);
        auto& account = accounts_.edit(id);
        account.set_user_id(id);
        account.set_name(name);
        account.set_channel(channel);
        return account;
    }

private:
    template <class Test>
    Account* find(Test test)
    {
        for (const auto& [id, account] : accounts_.all())
            if (test(account)) return &accounts_.edit(id);
        return nullptr;
    }

    Table<Account>& accounts_;
};

void setPassword(Account& account, const Passwords::Kept& kept)
{
    account.set_salt(kept.salt);
    account.set_password(kept.hash);
}

// Takes a password that is hashed already, so the name check and the adding follow each other
// without a wait in which somebody else could take the name.
Account& addAccount(Server& server, const std::string& name, const Passwords::Kept& password)
{
    Accounts accounts(server);
    require(!accounts.findByName(name), 2012);
    auto& account = accounts.add(name);
    setPassword(account, password);
    return account;
}

// Takes a moment in which others are served.
Passwords::Kept keep(Server& server, const std::string& password)
{
    // Refuses a bad length before the costly hashing starts.
    require(isPassword(password), 2011);
    return server.meanwhile([&] { return server.passwords.keep(password); });
}

bool fits(Server& server, const std::string& password, const Passwords::Kept& kept)
{
    return server.meanwhile([&] { return server.passwords.fits(password, kept); });
}

// Own accounts come with their password. Nothing for a name that nobody has.
Account* ownAccount(Server& server, const pb::NetworkLoginRequest& request)
{
    Accounts accounts(server);
    require(fromOurClient(request.sessionid()), 1001);
    const Account* const account = accounts.findByName(request.uin());
    if (!account) return nullptr;
    // Salt and hash are copied out because account may no longer be valid once fits has let other
    // requests in.
    const Passwords::Kept password{account->salt(), account->password()};
    require(fits(server, request.password(), password), 2023);
    // Looks the name up afresh, since the account may have been renamed or given another password
    // while the hash was computed. If the stored hash is no longer the one that was checked, the
    // login is refused with the same 2023 as a wrong password.
    Account* const same = accounts.findByName(request.uin());
    require(same && same->password() == password.hash, 2023);
    return same;
}

// Those of the partners come with a token that the partner has given to the player, and are made
// when they first appear.
Account* partnersAccount(Server& server, const pb::NetworkLoginRequest& request)
{
    const int partner = request.api().snid();
    require(std::ranges::count(partners, partner) && !request.uin().empty() &&
                !request.sessionid().empty(),
            3001);
    Accounts accounts(server);
    // Searched under the partner's number, so moon42 from 15 and moon42 from 17 are two accounts,
    // and neither is the game's own moon42 in channel 0.
    Account* const known = accounts.findByName(request.uin(), partner);
    return known ? known : &accounts.add(request.uin(), partner);
}

// Both kinds of account end up here as a pointer, and null can only come from ownAccount: a
// partner's account is made on the spot and counts as registered at once.
void logIn(Server& server, const pb::NetworkLoginRequest& request, pb::NetworkLoginResponse& reply)
{
    const bool isPartners = request.api().s() == 0;
    Account* const account =
        isPartners ? partnersAccount(server, request) : ownAccount(server, request);
    if (!account) return; // is_reg stays 0: the client offers to register
    server.open(*account, request.api().snid());
    // An account without a server is put on server 1; otherwise the stored one is kept.
    if (!account->server_id()) account->set_server_id(gameServers[0].id);
    reply.set_ticket(account->ticket());
    reply.set_access_token(account->access_token());
    reply.set_user_id(account->user_id());
    reply.set_is_reg(1);
    reply.set_server_id(account->server_id());
    // find gives null for an unknown id, so whatever writes server_id must keep to the ids in
    // gameServers; isGameServer can check that.
    reply.set_server_name(find(account->server_id())->name);
}

} // namespace

bool isGameServer(int id)
{
    return find(id) != nullptr;
}

Account& addAccount(Server& server, const std::string& name, const std::string& password)
{
    return addAccount(server, name, server.passwords.keep(password));
}

void answerLogin(Server& server)
{
    server.on(api::HotUpdate, [&](const pb::HotUpdateRequest& request,
                                  pb::HotUpdateResponse& reply) {
        // The last update becomes the client's version, so the versions must come in rising order.
        // With updates 7 and 8 the client is told 7.zip, 8.zip and version 8; with none it gets
        // its own version back.
        const auto updates = updatesSince(request.resources_version(), server.updates());
        reply.set_resources_version(updates.empty() ? request.resources_version() : updates.back());
        for (const int version : updates) reply.add_file_list(std::to_string(version) + ".zip");
    });

    server.on(api::Notice, [&](const pb::CommonRequest&, pb::GetNoticeResponse& reply) {
        reply.set_subtitle1("系统公告");
        reply.set_subtitle2("停机维护");
        reply.set_text1("<yellow>亲爱的玩家：</><newline/><white>服务器正在维护，请稍后再来。</>");
    });

    server.on(api::ListServer,
              [&](const pb::ServerListRequest& request, pb::ServerListResponse& reply) {
                  fillServers(*reply.mutable_lists());
                  // The list can be asked for before login, when there is no ticket to find an
                  // account by; then last_server_id stays unset.
                  if (request.api().has_ticket())
                      reply.set_last_server_id(server.account(request.api()).server_id());
              });

    server.on(api::UserRegister,
              [&](const pb::UserRegisterRequest& request, pb::UserLoginResponse& reply) {
                  Accounts accounts(server);
                  require(fromOurClient(request.sessionid()), 1001);
                  require(isAccountName(request.user_name()), 2007);
                  // Checked here so that a taken name is refused before any hashing, and again in
                  // addAccount, since somebody else may register it during the wait in keep.
                  require(!accounts.findByName(request.user_name()), 2012);
                  const auto password = keep(server, request.password());
                  auto& account = addAccount(server, request.user_name(), password);
                  if (rules::isCellphone(request.user_name())) {
                      require(!accounts.findByCellphone(request.user_name()), 2018);
                      account.set_cellphone(request.user_name());
                  }
                  reply.set_systime(static_cast<int>(server.now()));
                  reply.mutable_userinfo()->set_user_id(account.user_id());
                  reply.mutable_userinfo()->set_user_name(account.name());
                  fillServers(*reply.mutable_lists());
              });

    server.on(api::SnsLogin,
              [&](const pb::NetworkLoginRequest& request, pb::NetworkLoginResponse& reply) {
                  logIn(server, request, reply);
              });

    // A guest becomes a named account and keeps its roles. Only whoever is logged in with it may
    // say so: its name is no secret.
    server.on(api::BindAccount, [&](Account& guest, const pb::NetworkBindRequest& request,
                                    pb::CommonResponse&) {
        Accounts accounts(server);
        require(fromOurClient(request.session_id()), 1001);
        require(request.guestuin().starts_with("guest_"), 3004);
        // The new name may not start with guest_, so an account goes through this only once:
        // afterwards the check above refuses its name.
        require(isAccountName(request.uin()) && !request.uin().starts_with("guest_"), 3007);
        // The guest must be the account that is logged in, and in channel 0, since a partner's
        // account could carry a guest_ name too.
        require(request.guestuin() == guest.name() && !guest.channel(), 3005);
        require(!accounts.findByName(request.uin()), 3006);
        const auto password = keep(server, request.password());
        // Somebody may have taken the name while keep was hashing.
        require(!accounts.findByName(request.uin()), 3006);
        // Fetched again through the request, as the reference guest may not outlast the wait.
        auto& named = server.account(request.api());
        named.set_name(request.uin());
        setPassword(named, password);
    });

    server.on(api::BindCellphoneNum,
              [&](Account& account, const pb::BindCellphoneNumRequest& request,
                  pb::BindCellphoneNumResponse&) {
                  Accounts accounts(server);
                  require(fromOurClient(request.session_id()), 1001);
                  require(rules::isCellphone(request.cellphone_number()), 1001);
                  require(request.user_name() == account.name() && !account.channel(), 3005);
                  // Else whoever knows a name could have the password sent to their own phone.
                  require(account.cellphone().empty() &&
                              !accounts.findByCellphone(request.cellphone_number()),
                          2018);
                  account.set_cellphone(request.cellphone_number());
              });

    // The client asks before anybody has logged in, with nothing but a name. A server for the
    // public would have to check the code that was sent to the phone before it tells the number.
    server.on(api::GetBindCellphoneNum, [&](const pb::GetBindCellphoneNumRequest& request,
                                            pb::GetBindCellphoneNumResponse& reply) {
        require(fromOurClient(request.session_id()), 1001);
        const auto* account = Accounts(server).findByName(request.user_name());
        require(account, 3007);
        reply.set_cellphone_num(account->cellphone());
    });

    // The client has had the number verified by then. No message carries a proof of it, so the
    // server has to take the client's word. A server for the public would have to check the code
    // that was sent to the phone.
    server.on(api::ChangePassword,
              [&](const pb::ChangePasswordRequest& request, pb::ChangePasswordResponse&) {
                  Accounts accounts(server);
                  require(rules::isCellphone(request.cellphone_number()), 3005);
                  require(accounts.findByCellphone(request.cellphone_number()), 3005);
                  const auto password = keep(server, request.password());
                  // A second look, because the account may have changed during the wait; the first
                  // one spares the hashing for an unknown number.
                  auto* account = accounts.findByCellphone(request.cellphone_number());
                  require(account, 3005);
                  setPassword(*account, password);
                  account->clear_ticket();
              });

    server.on(
        api::UserRegisterToken,
        [](Account& account, const pb::UserRegisterTokenRequest& request, pb::CommonResponse&) {
            // The user id has to be that of the logged-in account, whose device token is the one
            // that gets replaced.
            require(request.user_id() == account.user_id(), 1001);
            account.set_device_token(request.new_devicetoken());
        });
}

} // namespace server
