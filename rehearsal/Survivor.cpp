/*
 * Plays one guest in an endless loop and notes each deed in a file, once before it is tried and
 * once when it can be relied on. step() goes by the name of the running scene: it taps through the
 * menus to the city, where a fighter starts a fight that the battle scene then ends, and a shopper
 * pays, buys and sells. The process may be killed at any point, so the order of note, request and
 * note is what gives the file its meaning.
 */
#include "rehearsal/Survivor.hpp"

#include "game/App.hpp"
#include "game/account/LocalConfig.hpp"
#include "game/bag/BagRequests.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/battle/Stage.hpp"
#include "game/campaign/PveManager.hpp"
#include "game/hud/UIBattleResult.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/shop/RechargeRequests.hpp"
#include "game/shop/ShopRequests.hpp"
#include "rehearsal/Client.hpp"
#include "rules/Api.hpp"

#include <fmt/format.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sys/prctl.h>

using engine::forever;

Deeds::Deeds(const std::filesystem::path& device) : file_(device.string() + ".deeds") {}

// The file is opened and closed for each line, so that the line has left this process before the
// deed goes on, and a kill right afterwards doesn't take it back.
void Deeds::note(const std::string& line) const
{
    std::ofstream(file_, std::ios::app) << line + "\n";
}

std::map<std::string, int> Deeds::count() const
{
    std::map<std::string, int> lines;
    std::ifstream file(file_);
    for (std::string line; std::getline(file, line);) ++lines[line];
    return lines;
}

namespace {

class Survivor
{
public:
    Survivor(const std::filesystem::path& device, const std::string& url, bool fights)
        : deeds_(device),
          client_({.folder = device, .url = url}),
          fights_(fights)
    {
        app.canRecharge = true;
        checkUpdate();
    }

    // Does what the running scene asks for.
    void step()
    {
        // The name is read once, so one step does one thing at most, even if a tap changes the
        // scene at once.
        const std::string scene = client_.scene().name();
        if (scene == "MenuLogin") client_.tap("Button_guest_login");
        if (scene == "LoginConfirm") client_.tap("Button_login");
        if (scene == "StartGame") client_.tap("Button_start_game");
        if (scene == "MenuCharacterSelection") client_.tap("startGame");
        if (scene == "BattleScene") endFight();
        if (scene == "MainScene") liveInTheCity();
        client_.pass(0.2);
    }

private:
    // An update brings all of its files or none.
    void checkUpdate() const
    {
        const auto text = [](int number) {
            return engine::loop().files.read(fmt::format("season/{}.txt", number));
        };
        for (int number = 1; number < 100; ++number)
            if (text(number) != text(0)) return deeds_.note("half an update");
    }

    void liveInTheCity()
    {
        deeds_.note(fmt::format("player {}", app.GameSession->getPlayerID()));
        // A later battle may lie at the same address as the last one, and would then pass for
        // reported in endFight().
        reported_ = nullptr;
        if (fights_)
            fight();
        else
            shop();
    }

    void fight()
    {
        app.PveManager->startFight(survivor::stage);
        waitFor([this] { return client_.scene().name() != "MainScene"; });
    }

    // The enemies give in: the report is what counts here.
    void endFight()
    {
        auto& battle = dynamic_cast<BattleScene&>(client_.scene());
        if (client_.shown<UIBattleResult>()) {
            reported_ = nullptr;
            battle.leave();
            return waitFor([this] { return client_.scene().name() != "BattleScene"; });
        }
        // The exchange stores this battle and returns what was there before: null at first, so it
        // goes on to the report, and the battle itself in later steps, which end here. So each
        // battle is reported once.
        if (std::exchange(reported_, &battle) == &battle) return; // its answer isn't there yet
        deeds_.begin(Deeds::fight);
        battle.getStage().report({.code = Consts::BattleResult::WinMonsterAllDead, .won = true});
        // Sure as soon as report() has returned, without its answer. If that throws, the deed
        // stays begun and may have counted or not.
        deeds_.assure(Deeds::fight);
        battle.pause(true); // or it would come to another end
    }

    void shop()
    {
        // The order goes with forever and not with a node of this visit, so its answer may come
        // after shop() has returned. That is why this captures nothing but the survivor himself.
        const auto pay = [this](const pb::ProductPurchaseResponse& reply) {
            if (!agreed(reply)) return;
            const Purchase order{std::to_string(reply.sid()), std::to_string(survivor::pack),
                                 app.GameSession->getPlayerID()};
            deeds_.begin(Deeds::pay);
            PublicApi::sendToPurchaseValidate(order, "paid " + order.sid);
            deeds_.assure(Deeds::pay);
        };
        constexpr int yuan = 68, price = 2;
        PublicApi::sendToPurchaseDiamond(survivor::pack, yuan, {forever, pay});
        client_.pass(0.3);
        deal(Deeds::buy, [](const auto* patience, auto take) {
            PublicApi::sendToBuyGoods(survivor::goods, 1, price, {patience, take});
        });
        // He keeps every other one or so.
        if (++visits_ % 2)
            deal(Deeds::sell, [](const auto* patience, auto take) {
                PublicApi::sellItem(survivor::goods, 1, {patience, take});
            });
    }

    // A deed becomes sure here when the server says yes. If it refuses, or no answer comes in
    // time, the deed stays begun.
    template <class Ask>
    void deal(const std::string& deed, Ask ask)
    {
        const auto isInTheCity = [this] { return client_.scene().name() == "MainScene"; };
        if (!isInTheCity()) return;
        deeds_.begin(deed);
        bool answered = false;
        const auto take = [&](const auto& reply) {
            answered = true;
            if (agreed(reply)) deeds_.assure(deed);
        };
        // It also ends before the locals that take refers to, as it is declared after them; a late
        // answer would otherwise write to an answered that is gone.
        const engine::Node patience; // what comes later is for nobody
        ask(&patience, take);
        waitFor([&] { return answered || !isInTheCity(); });
    }

    // For a while: the server may be dead, and the scene another one when it is back.
    void waitFor(const std::function<bool()>& holds)
    {
        constexpr double patience = 15;
        // Time is that of the client's clock. It returns after 15 seconds even if nothing holds,
        // so callers can't rely on it, and the next step() looks at the scene anew.
        const double start = client_.clock().now();
        while (!holds() && client_.clock().now() < start + patience) client_.pass(0.05);
    }

    Deeds deeds_;
    Client client_;
    bool fights_;
    int visits_ = 0; // to the shop
    // The battle that was reported last. It is compared but not followed, so it may point to a
    // scene that is gone.
    const BattleScene* reported_ = nullptr;
};

} // namespace

void playUntilKilled(const std::filesystem::path& device, const std::string& url, bool fights)
{
    ::prctl(PR_SET_PDEATHSIG, SIGKILL); // nobody is left to end it
    // What it prints is for who looks for a fault.
    if (!std::freopen((device.string() + ".log").c_str(), "a", stdout)) std::abort();
    Survivor survivor(device, url, fights);
    while (true) engine::guard([&] { survivor.step(); });
}
