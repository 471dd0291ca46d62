#include "rehearsal/Client.hpp"

#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/activity/UIFtue.hpp"
#include "game/boot/Start.hpp"
#include "game/boot/StartScene.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/guide/Guides.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoginScene.hpp"
#include "mox/HttpSender.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rehearsal/Zone.hpp"

#include <fmt/format.h>

#include <chrono>
#include <cstdlib>
#include <cxxabi.h>
#include <thread>
#include <unistd.h>

using namespace engine;

static constexpr double frameSeconds = 1 / 60.0;
static constexpr int toastTag = 100005;

static std::filesystem::path newFolder()
{
    static int number = 0;
    const auto folder =
        std::filesystem::temp_directory_path() / fmt::format("rehearsal-{}-{}", getpid(), ++number);
    std::filesystem::remove_all(folder);
    return folder;
}

// A server of its own, which tells the time by the client's clock and keeps its players in memory.
static std::unique_ptr<server::Server> newServer(const Clock& clock)
{
    static const auto rules = server::readRules(builtResources());
    constexpr unsigned quickPasswords = 16;
    return std::make_unique<server::Server>(
        server::Settings{.rules = rules,
                         .clock = [&clock] { return clock.seconds(); },
                         .folder = {},
                         .passwordCost = quickPasswords});
}

// Counts what is on its way over the network, which needs real time.
class CountingSender : public HttpSender
{
public:
    static inline int underWay = 0;
    static inline int framesWaited = 0;

    void SendProtoBuf(const std::string& url, std::string request, Repeat repeat,
                      Answer answer) override
    {
        ++underWay;
        HttpSender::SendProtoBuf(url, std::move(request), repeat,
                                 {forever, [answer](int status, std::string body) {
                                      --underWay;
                                      answer(status, std::move(body));
                                  }});
    }
    ~CountingSender() override { underWay = 0; }
};

static std::unique_ptr<Native> roadTo(server::Server& server, const std::string& zone, bool http)
{
    if (http) return std::make_unique<CountingSender>();
    return std::make_unique<LocalSender>(
        [&server, zone](const std::string& path, const std::string& request) {
            const Zone there(zone);
            server::Answer answer = server.handle(path, request);
            return LocalSender::Reply{answer.status, std::move(answer.body), answer.delay};
        });
}

Client::Client(Setup setup)
    : ownClock_(std::make_unique<ManualClock>()),
      clock_(*ownClock_),
      loop_(std::move(ownClock_)),
      folder_(setup.folder.empty() ? newFolder() : setup.folder),
      ownFolder_(setup.folder.empty()),
      http_(!setup.url.empty()),
      ownServer_(setup.server ? nullptr : newServer(clock_)),
      server_(setup.server ? *setup.server : *ownServer_),
      mox_(roadTo(server_, setup.zone, http_))
{
    if (http_) app.server = setup.url;
    setenv("SDL_AUDIODRIVER", "dummy", 0); // nobody listens
    loop_.files.searchGame();
    loop_.files.setWritable(folder_);
    if (!setup.opening) loop_.settings.set("isStartGuideBattle", 0);
    loop_.scenes.replace(make<StartScene>(pressPlay));
    pass(frameSeconds);
    tap("MainLayerPlayButton");
    passUntil([this] { return scene().name() != "StartScene"; });
    pass(frameSeconds); // what the start alone needed goes
    // Most players have other plans than to be led. Those who begin as Newcomers don't.
    app.NowHandGuide = false;
    forgetGuides();
}

Client::Client(const SamplePlayer& player) : Client(Setup{})
{
    enterCity(player);
}

void Client::enterCity(const SamplePlayer& player)
{
    const std::string account =
        SamplePlayer::account + (players_ ? std::to_string(players_) : std::string());
    ++players_;
    player.join(server_, account);
    AccountUserDefaults::setAccount(account, SamplePlayer::password);
    app.NowHandGuide = false;               // somebody who has played before needs no tutorial
    app.MapEditor = app.RoleEditor = false; // and is no designer, whatever was shown before
    // Out of the opening battle nobody comes along.
    if (std::exchange(app.isGuideBattle, false)) app.GameSession->emptyRecords();
    loop_.scenes.replace(createFirstScene());
    returnToCity();
}

// The activities greet whoever comes to the city, except for those whose tutorial begins there.
// Only their own tests want to stay with them.
static void closeGreeting(Client& client)
{
    constexpr int framesToCome = 10;
    for (int frame = 0; frame < framesToCome && !client.shown<UIFtue>(); ++frame)
        client.pass(frameSeconds);
    if (auto* const panel = client.shown<UIFtue>()) panel->exit();
    client.pass(frameSeconds);
}

void Client::returnToCity()
{
    loop_.scenes.settle(); // or the scene before it might still lead elsewhere
    passUntilScene("LoginConfirm");
    tap("Button_login");
    passUntilScene("StartGame");
    tap("Button_start_game");
    passUntilScene("MainScene");
    closeGreeting(*this);
}

server::Player& Client::player()
{
    return server_.players.edit(app.GameSession->getPlayerInfo().player_id);
}

Client::~Client()
{
    loop_.scenes.clear();
    app.clear();
    if (ownFolder_) std::filesystem::remove_all(folder_);
}

// Half a second passes as it does for players. After that the game's clock stands still, or on a
// busy machine an answer from the network would come too late for the game.
void Client::awaitAnswers()
{
    constexpr int longestWait = 30;
    if (CountingSender::underWay == 0) CountingSender::framesWaited = 0;
    if (CountingSender::underWay == 0 || ++CountingSender::framesWaited < longestWait) return;
    while (CountingSender::underWay > 0) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        loop_.frame();
    }
}

void Client::pass(double seconds)
{
    for (double passed = 0; passed < seconds; passed += frameSeconds) {
        clock_.advance(frameSeconds);
        loop_.frame();
        // The network takes its time, and so do pictures, however fast ours runs.
        if (http_ || loop_.display) std::this_thread::sleep_for(std::chrono::microseconds(500));
        awaitAnswers();
    }
}

void Client::passUntil(const std::function<bool()>& holds)
{
    using Clock = std::chrono::steady_clock;
    constexpr double patience = 60;
    // A server of its own has its own time, as pictures do, and both may be slow on a busy machine.
    const auto giveUp = Clock::now() + std::chrono::minutes(http_ || loop_.display ? 10 : 0);
    for (double passed = 0; !holds(); passed += frameSeconds) {
        if (passed > patience && Clock::now() > giveUp)
            throw Error(fmt::format("nothing happens on {}", scene().name()));
        pass(frameSeconds);
    }
    // The overlay of an answer goes one frame after it, sooner than a player can tap.
    pass(frameSeconds);
}

void Client::passUntilScene(std::string_view name)
{
    passUntil([this, name] { return scene().name() == name; });
}

void Client::passUntilAnswered()
{
    passUntil([] { return CountingSender::underWay == 0; });
}

std::string Client::toast() const
{
    const Node* const box = scene().childByTag(toastTag);
    if (!box || !box->visible() || box->children().empty()) return {};
    const auto* const label = dynamic_cast<const Label*>(box->children().front().get());
    return label ? label->text() : "";
}

// Ways are known by the names of their classes.
void Client::openFromCity(const std::type_info& screen, const Errand& errand)
{
    const std::unique_ptr<char, decltype(&std::free)> name(
        abi::__cxa_demangle(screen.name(), nullptr, nullptr, nullptr), &std::free);
    if (!ways().contains(Door{name.get()}))
        throw Error(fmt::format("no way leads to {}", name.get()));
    openWay(*dynamic_cast<GameScene&>(scene()).gameLayer, Door{name.get()}, errand);
}

void Client::tap(const Node& widget)
{
    tap(widget.toScreen({widget.size().width / 2, widget.size().height / 2}));
}

void Client::tap(Vec2 screen)
{
    loop_.touches.began(0, screen);
    pass(frameSeconds);
    loop_.touches.ended(0, screen);
    pass(frameSeconds);
}

void Client::write(std::string_view panel, const std::string& text)
{
    Node& place = get<Node>(panel);
    auto* const field = dynamic_cast<TextField*>(&place);
    (field ? *field : place.get<TextField>("TextField_input_box")).setText(text);
}

void Client::enterCity(const std::string& account, const std::string& nickname)
{
    tap("Button_register");
    passUntilScene("Register");
    write("Panel_account", account);
    write("Panel_password", "pillows");
    write("Panel_confirm_password", "pillows");
    tap("Button_register");
    passUntilScene("LoginConfirm");
    tap("Button_login");
    passUntilScene("StartGame");
    tap("Button_start_game");
    passUntilScene("MenuCharacterSelection");
    tap("Button_pre");
    write("rollName", nickname);
    tap("startGame");
    passUntilScene("MainScene");
    closeGreeting(*this);
}
