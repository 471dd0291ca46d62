/*
 * Answers requests one at a time from accounts and players that are held in memory and written to
 * a database. handle() looks up the handler of a path, and the wrapper that on() puts around it
 * runs the work through attempt(), which saves all edits or takes them back. account() and
 * player() check the session and give out records for editing, so they belong inside such work.
 * keepHouse() takes the same lock for its turns at the database.
 */
#include "server/Server.hpp"

#include "rules/Api.hpp"
#include "rules/Errors.hpp"
#include "server/Console.hpp"
#include "server/Features.hpp"
#include "server/Time.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <optional>
#include <stdexcept>

namespace server {

namespace {

std::filesystem::path databaseIn(const std::filesystem::path& folder)
{
    // An empty path makes the database live in memory only.
    if (folder.empty()) return {};
    std::error_code failure; // is told when the database can't be written
    std::filesystem::create_directories(folder / "updates", failure);
    // Whoever reads a ticket could play as its owner, and older servers let everybody read.
    using std::filesystem::perms, std::filesystem::perm_options;
    // The beginning of the name also matches the log and the copy beside the database, which hold
    // the same records.
    for (const auto& file : std::filesystem::directory_iterator(folder, failure))
        if (file.path().filename().string().starts_with("players.sqlite"))
            std::filesystem::permissions(file, perms::owner_read | perms::owner_write,
                                         perm_options::replace | perm_options::nofollow, failure);
    return folder / "players.sqlite";
}

bool isOperation(std::string_view path)
{
    return std::ranges::any_of(api::all, [&](const auto* entry) { return entry->path == path; });
}

// Every reply starts with its result, so this one serves for all of them.
std::string refusal()
{
    pb::CommonResponse reply;
    reply.mutable_response()->set_result(0);
    reply.mutable_response()->set_error(1001);
    return reply.SerializeAsString();
}

} // namespace

std::shared_ptr<const Definitions> readRules(const std::filesystem::path& resources)
{
    return std::make_shared<const Definitions>([&](const std::string& name) {
        std::ifstream file(resources / name, std::ios::binary);
        std::optional<std::string> text;
        // A file that can't be opened gives no text at all, while an empty one gives an empty
        // text.
        if (file)
            text.emplace(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>());
        return text;
    });
}

// Members are set up in the order the class declares them, not the order here. The rules and the
// cost are read before settings is moved from, and settings_ then keeps the rules alive. The
// tables come last, because they read from the open database.
Server::Server(Settings settings)
    : rules(*settings.rules),
      passwords(settings.passwordCost),
      settings_(std::move(settings)),
      database_(databaseIn(settings_.folder)),
      accounts(database_, "accounts"),
      players(database_, "players")
{
    answerLogin(*this);
    answerPlayer(*this);
    answerHeroes(*this);
    answerBag(*this);
    answerCampaign(*this);
    answerQuests(*this);
    answerActivities(*this);
    answerMail(*this);
    answerPets(*this);
    answerShop(*this);
    answerLottery(*this);
    answerGoddesses(*this);
    answerArena(*this);
    answerHell(*this);
    answerWorldBoss(*this);
    answerCamp(*this);
    answerRecharge(*this);
    answerMoon(*this);
    answerTower(*this);
}

// Whatever looks for an operation later, such as the report of a fight, looks in that list.
void Server::answer(std::string_view path, Handler handler)
{
    if (!isOperation(path)) throw std::logic_error(fmt::format("api::all lacks {}", path));
    // A second handler for the same path replaces the first.
    handlers_[std::string(path)] = std::move(handler);
}

Answer Server::handle(const std::string& path, const std::string& body)
{
    const std::lock_guard lock(one_);
    // Neither of these two reaches a handler, so the request changes nothing.
    if (trouble.unreachable) return {.status = -1};
    if (trouble.status != 200) return {.status = trouble.status, .delay = trouble.delay};

    const auto handler = handlers_.find(path);
    if (handler == handlers_.end()) {
        if (!isOperation(path)) return {.status = 404};
        tell(path + " is not answered yet");
    }
    // A handler that is given an error skips its work and only reports it, so the notice gets 0
    // and is answered as usual.
    const int error = path == api::Notice.path ? 0 : trouble.error;
    // A refusal still goes out with status 200: the error lies in the body.
    auto reply = handler == handlers_.end() ? refusal() : handler->second(body, error);
    if (trouble.forge) trouble.forge(reply);
    return {200, std::move(reply), trouble.delay};
}

void Server::keepHouse()
try {
    constexpr int minute = 60;
    bool copied = false;
    {
        const std::lock_guard lock(one_);
        // Due at the 60th call, the 120th and so on.
        if (++seconds_ % minute == 0) database_.writeBack();
        copied = database_.copySome();
    }
    // Done without the lock, because checking the copy reads all its records and requests would
    // have to wait.
    if (copied) database_.keepCopy();
} catch (const std::exception& failure) {
    tell(failure.what());
}

int Server::attempt(int error, const std::function<void()>& work)
{
    if (error) return error;
    // Until the work is done, an unexpected failure counts as 1001. After that only saving can
    // fail, and the code becomes underMaintenance. A Refusal brings its own code in either case.
    int otherwise = 1001;
    try {
        save(); // what tests changed by hand is there to stay, whatever becomes of the request
        work();
        // With a full disk nothing is decided. The client asks again until it is.
        otherwise = error::underMaintenance;
        save();
        return 0;
    } catch (const Refusal& refusal) {
        error = refusal.error;
    } catch (const std::exception& failure) {
        tell(failure.what());
        error = otherwise;
    }
    // Goes back to what was last kept. If the first save succeeded, that includes the changes made
    // by hand.
    accounts.takeBack();
    players.takeBack();
    return error;
}

void Server::save()
{
    // One transaction for both tables, so that an account never gets onto the disk without the
    // player saved along with it. The earlier states are dropped only after the commit: if it
    // throws, takeBack() still needs them.
    database_.together([this] {
        accounts.write();
        players.write();
    });
    accounts.keep();
    players.keep();
}

Account& Server::account(const pb::ApiRequest& session)
{
    // A ticket begins with its owner, so that one who was thrown out can be told why.
    std::int64_t id = 0;
    const auto& ticket = session.ticket();
    // Reading stops at the dash, so "42-ab" gives 42. Without a number in front, id stays 0.
    std::from_chars(ticket.data(), ticket.data() + ticket.size(), id);
    // Has to come before edit(), which would add an account for an unknown number.
    require(accounts.has(id), error::noToken);
    auto& account = accounts.edit(id);
    require(ticket == account.ticket(), error::onOtherDevice);
    require(session.access_token() == account.access_token() && session.s() == 1 &&
                session.snid() == account.snid(),
            error::noToken);
    return account;
}

Player& Server::player(const pb::ApiRequest& session)
{
    const auto& owner = account(session);
    // Here too edit() would add a player that doesn't exist.
    require(players.has(owner.player_id()) && session.player_id() == owner.player_id(), 2002);
    auto& player = players.edit(owner.player_id());
    player.set_ticket(owner.ticket());
    // Comes after edit(), so that what it changes is saved or taken back with the rest of the
    // request.
    letTimePass(rules, player, now());
    return player;
}

void Server::open(Account& account, int snid)
{
    // Account 42 gets "42-" and 48 hexadecimal digits. The earlier ticket still leads to the
    // account but no longer matches, which account() answers with onOtherDevice.
    account.set_ticket(fmt::format("{}-{}", account.user_id(), secret()));
    account.set_access_token(secret());
    account.set_snid(snid);
    account.set_player_id(0);
}

} // namespace server
