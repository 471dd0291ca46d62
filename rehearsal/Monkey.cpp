#include "rehearsal/Monkey.hpp"

#include "game/App.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Random.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/scenes/Screen.hpp"
#include "game/tutorial/BattleGuideManager.hpp"
#include "game/tutorial/NewHandGuideManager.hpp"
#include "rehearsal/Balance.hpp"
#include "rehearsal/Newcomer.hpp"
#include "rehearsal/Opening.hpp"
#include "rehearsal/Screens.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

// So many steps are taken before a way on is looked for. A screen that was asked for is opened
// again after it.
static constexpr int stepsBetweenLooks = 50;
// The log-in and the loading scene ask again after ten and fifteen seconds.
static constexpr double patience = 60;
// Where nobody looks, frames may be as long as on a very old phone, and much sooner done.
static constexpr double aMoment = 0.1;

struct Monkey::Trick
{
    int weight;
    void (Monkey::*play)();
};

// Screens that it opens bring players of their own.
static constexpr const char* ownAccount = "monkey";
// Nobody else may have taken it before he registers.
static constexpr const char* newAccount = "newcomer";

Monkey::Monkey(Walk walk, Tell tell)
    : walk_(std::move(walk)),
      tell_(std::move(tell)),
      luck_(walk_.seed),
      client_({.opening = isNewcomer()}),
      road_(client_.server(), luck_, [this](const std::string& what) { tell_("    " + what); })
{
    Random::seed(walk_.seed);
    client_.server().random.seed(walk_.seed);
    client_.device().Native = std::make_unique<LocalSender>(
        [this](const auto& path, const auto& request) { return road_.carry(path, request); });
    static constexpr Device devices[]{Device::windows, Device::android, Device::iphone};
    client_.loop().device = oneOf(devices);
    if (isNewcomer()) {
        Newcomer::letThemCome();
        return;
    }
    player()
        .withLevel(30)
        .withCoins(1'000'000)
        .withDiamonds(5000)
        .withItem(20001, 20)
        .withWorn(1102)
        .withLineUp({1001, 1002, 1003}, 9001)
        .withStage(10110)
        .join(client_.server(), ownAccount);
    enterCity();
}

std::string Monkey::play()
{
    setStrict(true);
    failuresBefore_ = failures();
    if (auto fault = findFault(); !fault.empty()) return fault;
    for (step_ = 1; step_ <= walk_.steps; ++step_) {
        if (!walk_.screen.empty() && step_ % stepsBetweenLooks == 1) {
            begin();
            if (auto fault = findFault(); !fault.empty()) return fault;
        }
        step();
        if (auto fault = findFault(); !fault.empty()) return fault;
        if (step_ % stepsBetweenLooks != 0) continue;
        findWayOn();
        changeRoad(); // the good day is over
        if (auto fault = findFault(); !fault.empty()) return fault;
    }
    return {};
}

void Monkey::begin()
{
    haveGoodDay();
    if (isNewcomer())
        beLed();
    else
        openScreen();
    changeRoad();
}

void Monkey::openScreen()
{
    std::vector<const ScreenPath*> meant;
    for (const ScreenPath& path : screenPaths())
        if (path.name.starts_with(walk_.screen)) meant.push_back(&path);
    const auto itself = std::ranges::find(meant, walk_.screen, &ScreenPath::name);
    if (itself != meant.end()) meant = {*itself};
    if (meant.empty()) throw Error("there is no screen " + walk_.screen);
    const ScreenPath& path = *oneOf(meant);
    tell("opens " + path.name);
    path.open(client_);
    client_.pass(path.settle);
    if (client_.scene().name() == "BattleScene") watchFight();
}

// Much of a fight comes late: its bosses, its end, and what is shown then.
void Monkey::watchFight()
{
    const int seconds = between(0, 3) * 50;
    tell(fmt::format("watches the fight for {} s", seconds));
    for (int second = 0; second < seconds; ++second) {
        client_.pass(1);
        if (const Node* const story = client_.scene().find("nextBtn")) client_.tap(*story);
    }
}

// Nobody gets through the first hour by chance.
void Monkey::beLed()
{
    if (app.isGuideBattle) {
        const auto& step = oneOf(app.BattleGuideManager->script().guidebattleList);
        tell("plays the opening battle as far as " + step.id);
        return playOpening(client_, step.id);
    }
    enterCity();
    Newcomer newcomer(client_);
    for (int steps = between(0, 4); steps > 0; --steps) {
        const TutorialStep* const step = newcomer.look();
        if (!step) return;
        tell("does as it is told: " + step->guide_id);
        newcomer.follow();
    }
}

void Monkey::step()
{
    static constexpr Trick tricks[]{
        {60, &Monkey::tapWidget}, {8, &Monkey::tapAnywhere},    {10, &Monkey::drag},
        {3, &Monkey::pinch},      {10, &Monkey::write},         {3, &Monkey::pressKey},
        {5, &Monkey::wait},       {2, &Monkey::leave},          {1, &Monkey::rest},
        {5, &Monkey::changeRoad}, {1, &Monkey::useOtherDevice}, {3, &Monkey::startAgain},
    };
    int drawn = 0;
    for (const Trick& trick : tricks) drawn += trick.weight;
    drawn = between(1, drawn);
    for (const Trick& trick : tricks)
        if ((drawn -= trick.weight) <= 0) return (this->*trick.play)();
}

void Monkey::tell(const std::string& what)
{
    const Scene* const scene = client_.loop().scenes.current();
    tell_(fmt::format("#{} {}: {}", step_, scene->name(), what));
}

// --- What it can do

static bool onScreen(const Node& node)
{
    const Size size = node.size();
    return Rect{0, 0, design.width, design.height}.contains(
        node.toScreen({size.width / 2, size.height / 2}));
}

template <class T>
static void collect(Node& node, std::vector<T*>& found)
{
    if (!node.visible()) return;
    if (auto* const one = dynamic_cast<T*>(&node); one && one->touchEnabled() && onScreen(*one))
        found.push_back(one);
    for (const auto& child : node.children()) collect(*child, found);
}

// What can be seen and takes touches, as far as nothing covers it.
template <class T = Widget>
static std::vector<T*> touchable(Scene& scene)
{
    std::vector<T*> found;
    collect(scene, found);
    return found;
}

static std::string nameOf(const Node& node)
{
    for (const Node* one = &node; one; one = one->parent())
        if (!one->name().empty()) return one->name();
    return "something";
}

Vec2 Monkey::somewhere()
{
    return {static_cast<float>(between(0, static_cast<int>(design.width))),
            static_cast<float>(between(0, static_cast<int>(design.height)))};
}

Vec2 Monkey::somewhereOn(const Node& node)
{
    const auto part = [this] { return static_cast<float>(between(5, 95)) / 100; };
    return node.toScreen({node.size().width * part(), node.size().height * part()});
}

void Monkey::tap(Vec2 at, double seconds)
{
    client_.loop().touches.began(0, at);
    client_.pass(seconds);
    client_.loop().touches.ended(0, at);
    client_.pass(seconds);
}

void Monkey::tapWidget()
{
    const auto widgets = touchable(client_.scene());
    if (widgets.empty()) return between(1, 4) == 1 ? rest() : tapAnywhere();
    const Widget& widget = *oneOf(widgets);
    const Vec2 at = somewhereOn(widget);
    // Once, or as often as a finger that has lost patience.
    const int times = between(1, 10) == 1 ? 3 : 1;
    tell(fmt::format("taps {} at {:.0f}, {:.0f}{}", nameOf(widget), at.x, at.y,
                     times > 1 ? " three times" : ""));
    for (int i = 0; i < times; ++i) tap(at, 0.03);
    client_.pass(0.1);
}

void Monkey::tapAnywhere()
{
    const Vec2 at = somewhere();
    tell(fmt::format("taps at {:.0f}, {:.0f}", at.x, at.y));
    tap(at, 0.03);
}

void Monkey::drag()
{
    const auto widgets = touchable(client_.scene());
    const Vec2 from = widgets.empty() ? somewhere() : somewhereOn(*oneOf(widgets));
    const Vec2 to = somewhere();
    tell(fmt::format("drags from {:.0f}, {:.0f} to {:.0f}, {:.0f}", from.x, from.y, to.x, to.y));
    constexpr int moves = 5;
    client_.loop().touches.began(0, from);
    for (int i = 1; i <= moves; ++i) {
        client_.pass(0.02);
        client_.loop().touches.moved(0, from + (to - from) * (static_cast<float>(i) / moves));
    }
    client_.loop().touches.ended(0, to);
    client_.pass(0.1);
}

// Two fingers that know nothing of each other.
void Monkey::pinch()
{
    const auto widgets = touchable(client_.scene());
    if (widgets.empty()) return;
    const Vec2 first = somewhereOn(*oneOf(widgets)), second = somewhereOn(*oneOf(widgets));
    tell(fmt::format("taps at {:.0f}, {:.0f} and {:.0f}, {:.0f} together", first.x, first.y,
                     second.x, second.y));
    client_.loop().touches.began(0, first);
    client_.loop().touches.began(1, second);
    client_.pass(0.03);
    client_.loop().touches.ended(0, first);
    client_.loop().touches.ended(1, second);
    client_.pass(0.1);
}

void Monkey::write()
{
    static const std::string texts[]{
        ownAccount, SamplePlayer::password,   "monkey_1", "13812345678", "1234",
        "小满",     "a'; drop table players", "%s%n{}",   "🐒🐒🐒",         " ",
        "",         std::string(300, 'x')};
    const auto fields = touchable<TextField>(client_.scene());
    if (fields.empty()) return tapWidget();
    TextField& field = *oneOf(fields);
    const std::string& text = oneOf(texts);
    tell(fmt::format("writes \"{}\" into {}", text.substr(0, 30), nameOf(field)));
    tap(field.toScreen({field.size().width / 2, field.size().height / 2}), 0.03);
    Keys& keys = client_.loop().keys;
    if (!keys.writing()) return;
    for (int i = between(0, 20); i > 0; --i) keys.pressed(Key::backspace);
    keys.writing()->type(text);
    if (between(0, 1)) keys.pressed(Key::enter);
    client_.pass(0.05);
}

void Monkey::pressKey()
{
    static constexpr Key keys[]{Key::back, Key::menu, Key::enter, Key::other};
    const Key key = oneOf(keys);
    tell(fmt::format("presses key {}", static_cast<int>(key)));
    client_.loop().keys.pressed(key);
    client_.loop().keys.released(key);
    client_.pass(0.1);
}

void Monkey::wait()
{
    const int seconds = between(1, 12);
    tell(fmt::format("waits for {} s", seconds));
    client_.pass(seconds);
}

// Something else is more interesting for a while.
void Monkey::leave()
{
    static constexpr int minutes[]{0, 7, 31, 9 * 60};
    const int away = oneOf(minutes);
    tell(fmt::format("leaves the game for {} minutes", away));
    client_.loop().enterBackground();
    client_.clock().advance(60.0 * away + 3);
    road_.standStill(60.0 * away + 3);
    client_.loop().enterForeground();
    client_.pass(0.1);
}

// Whoever only taps at random seldom gets past the log-in. Whatever has happened before: on a good
// day the way into the city is open.
void Monkey::enterCity()
{
    tell("goes into the city on the straight way");
    haveGoodDay();
    letPass(patience, aMoment); // what is on its way arrives, and what was lost is asked for again
    if (isNewcomer() && !std::exchange(registered_, true)) return registerNewcomer();
    AccountUserDefaults::setAccount(isNewcomer() ? newAccount : ownAccount, SamplePlayer::password);
    AccountUserDefaults::setServer(1, "云上书院");
    client_.loop().scenes.replace(createFirstScene());
    client_.returnToCity();
}

void Monkey::registerNewcomer()
{
    AccountUserDefaults::setAccount("", "");
    client_.loop().scenes.replace(createFirstScene());
    client_.passUntilScene("MenuLogin");
    client_.enterCity(newAccount, "新同学");
}

// From anywhere, as long as the player could have gone on there as well.
void Monkey::startAgain()
{
    findWayOn();
    if (!deadEnd_.empty()) return;
    if (walk_.screen.empty())
        enterCity();
    else
        begin();
}

// Leaves the game alone until it notices. Frames are long meanwhile.
void Monkey::rest()
{
    tell("lets the game stand for six minutes");
    letPass(6 * 60, 1);
}

void Monkey::letPass(double seconds, double frame)
{
    for (double passed = 0; passed < seconds; passed += frame) {
        client_.clock().advance(frame);
        client_.loop().frame();
    }
}

void Monkey::changeRoad()
{
    static constexpr double shares[]{0, 0.1, 0.3, 0.6, 1};
    const double roughness = oneOf(shares);
    const bool maintenance = between(1, 5) == 1;
    tell(fmt::format("{:.0f} % of all requests will meet with trouble{}", roughness * 100,
                     maintenance ? ", and the server is under repair" : ""));
    road_.setRoughness(roughness);
    road_.setMaintenance(maintenance);
}

void Monkey::haveGoodDay()
{
    road_.setRoughness(0);
    road_.setMaintenance(false);
}

// The same player logs in on another device and spends something there.
void Monkey::useOtherDevice()
{
    auto& server = client_.server();
    const auto id = app.GameSession->getPlayerID();
    if (!server.players.has(id)) return wait();
    tell("plays on another device");
    auto& info = *server.players.edit(id).mutable_info();
    info.set_coin(info.coin() - info.coin() / 10);
    server.open(server.accounts.edit(info.user_id()), 1);
    road_.loseTrack();
}

// --- What it finds

std::string Monkey::findFault()
{
    if (failures() > failuresBefore_) return "the errors above";
    if (!deadEnd_.empty()) return "nothing leads on from " + deadEnd_;
    return checkBalance();
}

// Whoever arrives in the city has just heard everything anew. From then on the device keeps count
// itself, and may only be wrong where it could not hear the server.
std::string Monkey::checkBalance()
{
    Scene& scene = client_.scene();
    if (scene.name() != "MainScene") return {};
    const bool arrived = city_.expired();
    if (arrived) {
        city_ = scene.life();
        road_.forgetLostAnswers();
    } else if (!road_.quiet() || road_.hasLostAnswers()) {
        return {};
    }
    return differenceOf(app.GameSession->getPlayerInfo(), client_.server());
}

// The scene and the screens that are open on it, and what the tutorial points at. Toasts come and
// go by themselves.
static std::string placeOf(const Scene& scene)
{
    std::string place = scene.name();
    for (const auto& child : scene.children())
        if (const auto* const screen = dynamic_cast<const Screen*>(child.get());
            screen && screen->visible())
            place += " > " + screen->source();
    if (const TutorialStep* const step = Newcomer::told()) place += ", told " + step->guide_id;
    return place;
}

// A piece that is shown by itself leads nowhere, and neither does a fight that nobody looks at.
// A designer's series goes from fight to fight until its last one.
static bool isSample(const Scene& scene)
{
    const bool fights = scene.name() == "BattleScene" || scene.name() == "LoadResourceScene";
    if (fights && app.MapEditor && !app.RoleEditor) return true;
    const auto* const fight = dynamic_cast<const BattleScene*>(&scene);
    return scene.name() == "Pictures" || scene.name() == "Boxes" ||
           (fight && typeid(fight->hud()) == typeid(BattleHud));
}

// On a good day, and with all that can be tapped, another place must be reached.
void Monkey::findWayOn()
{
    tell("looks for a way on");
    haveGoodDay();
    // Out of the battle that opens the game only its end leads.
    if (app.isGuideBattle) return playOpening(client_);
    const std::string place = placeOf(client_.scene());
    letPass(patience, aMoment);
    if (isSample(client_.scene())) return;
    constexpr int rounds = 3;
    for (int round = 0; round < rounds && placeOf(client_.scene()) == place; ++round)
        tryEverything();
    // Some fights can't be left, but all end.
    constexpr int longestFight = 10 * 60;
    for (int seconds = 0; seconds < longestFight && placeOf(client_.scene()) == place &&
                          client_.scene().name() == "BattleScene";
         seconds += 10) {
        client_.pass(10);
        tryEverything();
    }
    if (placeOf(client_.scene()) == place) deadEnd_ = place;
}

void Monkey::tryEverything()
{
    const std::string place = placeOf(client_.scene());
    const auto tried = [&](const std::string& what, Vec2 at) {
        tell("    tries " + what);
        client_.tap(at);
        client_.pass(1);
        return placeOf(client_.scene()) != place;
    };
    if (const TutorialStep* const step = Newcomer::told();
        step &&
        tried(step->guide_id, step->pos.value_or(Vec2{design.width / 2, design.height / 2})))
        return;
    for (std::size_t i = 0; i < touchable(client_.scene()).size(); ++i) {
        const Widget& widget = *touchable(client_.scene())[i];
        const Size size = widget.size();
        if (tried(nameOf(widget), widget.toScreen({size.width / 2, size.height / 2}))) return;
    }
}
