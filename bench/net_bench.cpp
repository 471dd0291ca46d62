#include "Silence.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/boot/Start.hpp"
#include "game/boot/StartScene.hpp"
#include "mox/Mox.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"

#include <benchmark/benchmark.h>

#include <filesystem>

using namespace engine;

// The bag of a player who has been around for some weeks.
static pb::PlayerBagInfoResponse bag()
{
    pb::PlayerBagInfoResponse reply;
    reply.mutable_response()->set_result(1);
    for (int i = 0; i < 150; ++i) {
        auto& item = *reply.mutable_player_bag()->mutable_item()->add_lists();
        item.set_item_id(70000 + i);
        item.set_bag_item_type(1);
        item.set_num(i);
        item.set_can_sell(1);
    }
    return reply;
}

static std::string answer(const std::string& body)
{
    static const auto reply = bag();
    pb::CommonRequest request;
    request.ParseFromString(body);
    return reply.SerializeAsString();
}

// What the messages alone take, written and read on both sides.
static void serialiseAndParse(benchmark::State& state)
{
    pb::CommonRequest request;
    request.mutable_api()->set_ticket("0123456789abcdef0123456789abcdef");
    for (auto _ : state) {
        pb::PlayerBagInfoResponse reply;
        reply.ParseFromString(answer(request.SerializeAsString()));
        benchmark::DoNotOptimize(reply);
    }
}

// The same through the client, with its log, the session and the frame that brings the answer: to
// be held within three times that.
static void askTheServer(benchmark::State& state)
{
    Loop loop(std::make_unique<ManualClock>());
    Mox device(std::make_unique<LocalSender>([](const std::string&, const std::string& request) {
        return LocalSender::Reply{.body = answer(request)};
    }));
    app.GameSession = std::make_unique<GameSession>();
    app.GameSession->_ticket = "0123456789abcdef0123456789abcdef";
    Proto proto(Proto::Mode::game, "http://server");
    int answered = 0;
    {
        const Silence silence;
        for (auto _ : state) {
            proto.send(api::PlayerBagInfo, proto.buildRequest(api::PlayerBagInfo),
                       {forever, [&](const pb::PlayerBagInfoResponse&) { ++answered; }});
            loop.frame();
        }
    }
    if (answered != state.iterations()) state.SkipWithError("not every request was answered");
    app.clear();
}

// From Play to the first scene, with nothing to update.
static void playToFirstScene(benchmark::State& state)
{
    const auto folder = std::filesystem::temp_directory_path() / "start-bench";
    const Silence silence;
    for ([[maybe_unused]] auto _ : state) {
        Loop loop(std::make_unique<ManualClock>());
        loop.files.setWritable(folder);
        loop.files.searchGame();
        Mox device(std::make_unique<LocalSender>([](const std::string&, const std::string&) {
            pb::HotUpdateResponse nothingNew;
            nothingNew.mutable_response()->set_result(1);
            nothingNew.set_resources_version(4);
            return LocalSender::Reply{.body = nothingNew.SerializeAsString()};
        }));
        loop.scenes.replace(make<StartScene>(pressPlay));
        loop.frame();
        pressPlay();
        while (loop.scenes.current()->name() == "StartScene") loop.frame();
        loop.frame(); // what the start alone needed goes
        loop.scenes.clear();
        app.clear();
    }
    std::filesystem::remove_all(folder);
}

BENCHMARK(serialiseAndParse);
BENCHMARK(askTheServer);
BENCHMARK(playToFirstScene)->Unit(benchmark::kMillisecond);
