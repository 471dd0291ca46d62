#include "game/net/Proto.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/net/MessageText.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/scenes/GameScene.hpp"
#include "game/scenes/LoadingStatus.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/scenes/networkconnections.hpp"
#include "mox/Mox.hpp"
#include "rules/Api.hpp"
#include "rules/Errors.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr double retrySeconds = 10;
static constexpr int updateTries = 4; // then the game starts with what it has
static constexpr double readingSeconds = 2;

static constexpr int loadingTag = 1006;
static constexpr int hintOrder = 1000; // over the log-in

static constexpr int success = 1;

// A request on its way. It may travel several times, but its sender hears of it once.
struct Proto::Exchange
{
    const api::Operation& operation;
    std::string request;
    std::string text; // what the log shows of the request
    const Message& emptyReply;
    const int age;
    std::function<void(const Message&)> then;
    std::string report = {}; // of a fight, as it is kept
    bool late = false;       // the report has waited since an earlier log-in

    void answer(const Message& reply)
    {
        if (const auto once = std::exchange(then, {})) once(reply);
    }
};

// Every reply has its result as the first field, whatever else it holds.
static const pb::ApiResponse& resultOf(const google::protobuf::Message& reply)
{
    const auto* const field = reply.GetDescriptor()->FindFieldByNumber(1);
    return static_cast<const pb::ApiResponse&>(reply.GetReflection()->GetMessage(reply, field));
}
static bool hasResult(const google::protobuf::Message& reply)
{
    return reply.GetReflection()->HasField(reply, reply.GetDescriptor()->FindFieldByNumber(1));
}

static bool settles(const pb::ApiResponse& result)
{
    return result.result() == success || result.error() >= error::firstAboutFights;
}

static std::string withoutHeader(const google::protobuf::Message& request)
{
    const std::unique_ptr<google::protobuf::Message> bare(request.New());
    bare->CopyFrom(request);
    bare->GetReflection()->ClearField(bare.get(), bare->GetDescriptor()->FindFieldByName("api"));
    return bare->SerializePartialAsString();
}

// What a fight asks for every few seconds, to show how others are doing. One answer less is not
// worth the log-in, and with it the fight.
static bool isNewsOfFight(const api::Operation& operation)
{
    const Scene* const scene = loop().scenes.current();
    return operation.cover == api::Cover::no && operation.repeat == api::Repeat::yes && scene &&
           scene->name() == "BattleScene";
}

static Node* onScene(int tag)
{
    const Scene* const scene = loop().scenes.current();
    return scene ? scene->childByTag(tag) : nullptr;
}

static void hideOverlay()
{
    if (auto* const overlay = dynamic_cast<LoadingStatus*>(onScene(loadingTag))) overlay->hide();
}

// Puts a box on the running scene, unless one of its kind is there.
static void showBox(int tag, const std::function<std::shared_ptr<Screen>()>& make)
{
    Scene* const scene = loop().scenes.current();
    if (scene && !scene->childByTag(tag)) scene->add(make(), GameScene::boxOrder, tag);
}

Proto::Proto(Mode mode, std::string server) : mode_(mode), server_(std::move(server)) {}

Proto::~Proto()
{
    retry_.cancel();
    leaving_.cancel();
}

void Proto::fillHeader(pb::ApiRequest& header) const
{
    if (mode_ == Mode::game)
        app.GameSession->buildApiRequest(header);
    else
        header.set_snid(1);
}

Proto::SharedExchange Proto::prepare(const api::Operation& operation, const Message& request,
                                     const Message& emptyReply,
                                     std::function<void(const Message&)> then)
{
    if (&operation == &api::SnsLogin) beginAge();
    if (!request.IsInitialized())
        throw Error(fmt::format("{}: the request lacks {}", operation.name,
                                request.InitializationErrorString()));
    auto exchange =
        std::make_shared<Exchange>(Exchange{operation, request.SerializeAsString(),
                                            logText(request), emptyReply, age_, std::move(then)});
    if (operation.repeat == api::Repeat::first) exchange->report = keepReport(operation, request);
    return exchange;
}

std::string Proto::keepReport(const api::Operation& operation, const Message& report) const
{
    std::string kept = withoutHeader(report);
    if (onReport) onReport(operation, kept);
    return kept;
}

void Proto::sendLate(const api::Operation& operation, const std::string& report, Then<> then)
{
    // Every request begins with its header, and a message may come in parts.
    pb::CommonRequest header;
    fillHeader(*header.mutable_api());
    send(std::make_shared<Exchange>(Exchange{operation, header.SerializeAsString() + report,
                                             logText(header),
                                             pb::CommonResponse::default_instance(), age_,
                                             [then](const Message&) { then(); }, report, true}));
}

void Proto::send(const SharedExchange& exchange)
{
    const std::string url = fmt::format("{}{}", server_, exchange->operation.path);
    const bool covers = exchange->operation.cover == api::Cover::yes;
    if (mox().showsTraffic)
        fmt::print("send proto,api:{} isShowLoading::{} {}\n", url, covers, exchange->text);
    if (covers) {
        ++covering_;
        Scene* const scene = loop().scenes.current();
        if (scene && !scene->childByTag(loadingTag))
            scene->add(make<LoadingStatus>(), GameScene::loadingOrder, loadingTag);
    }
    if (exchange->operation.repeat == api::Repeat::first) report_ = exchange;
    const bool changes = exchange->operation.repeat != api::Repeat::yes;
    changes_ += changes;
    changing_ += changes;
    const auto arrive = [this, exchange, covers, changes](int status, const std::string& body) {
        const auto outdated = [&] { return exchange->age != age_; };
        if (outdated()) return;
        changing_ -= changes;
        guard([&] { arrived(exchange, status, body); });
        if (outdated()) return;
        if (covers && --covering_ == 0) hideOverlay();
        if (changing_ == 0)
            for (const auto& what : std::exchange(onceQuiet_, {})) guard(what);
    };
    const auto repeat = exchange->operation.repeat == api::Repeat::no ? Native::Repeat::harmful
                                                                      : Native::Repeat::harmless;
    mox().Native->SendProtoBuf(url, exchange->request, repeat, {&life_, arrive});
}

void Proto::arrived(const SharedExchange& exchange, int status, const std::string& body)
{
    if (mox().showsTraffic) fmt::print("statusCode:{}\n", status);
    if (status < 200 || status > 400) {
        lost(exchange, status);
        return;
    }
    if (Node* const box = onScene(networkconnections::noConnectionTag)) box->remove();
    answered(exchange, parse(*exchange, body));
}

void Proto::lost(const SharedExchange& exchange, int status)
{
    if (isNewsOfFight(exchange->operation)) return;
    ++lost_;
    ++changing_; // until the log-in: it may have been the start of a fight
    retryLater(exchange);
    if (mode_ == Mode::update) return;
    if (status > 400)
        showBox(networkconnections::maintenanceTag, networkconnections::maintenance);
    else
        showBox(networkconnections::noConnectionTag, networkconnections::noConnection);
}

static bool isNotice(const api::Operation& operation)
{
    return &operation == &api::Notice;
}

// The server is in maintenance. A notice says why, and can be had all the same.
void Proto::closed(const SharedExchange& exchange, const Reply& reply)
{
    maintenance_ = true;
    retryLater(exchange);
    if (isNotice(exchange->operation))
        exchange->answer(*reply);
    else if (mode_ == Mode::game)
        askForNotice();
}

// The first answer after the server was away. The notice is shown on the log-in scene, which runs
// from the next frame on. All other answers are for a scene that goes.
void Proto::comeBack(const SharedExchange& exchange, const Reply& reply)
{
    const bool notice = isNotice(exchange->operation);
    returnToLogin(notice);
    if (notice) return loop().post([exchange, reply] { exchange->answer(*reply); });
    exchange->then = {};
    loop().post(
        [] { loop().scenes.current()->add(networkconnections::connectedAgain(), hintOrder); });
}

void Proto::answered(const SharedExchange& exchange, const Reply& reply)
{
    const int error = resultOf(*reply).error();
    if (!exchange->report.empty() && settles(resultOf(*reply)) && onReportSettled)
        onReportSettled(exchange->report);
    const bool wasDown = lost_ > 0 || maintenance_;
    // What nobody could read doesn't tell what the player owns by now. The next log-in does.
    const bool inDoubt =
        exchange->operation.repeat != api::Repeat::yes && !exchange->late && !hasResult(*reply);
    if (inDoubt) ++changing_;
    if (error == error::underMaintenance && !wasDown && isNewsOfFight(exchange->operation)) return;
    if (error == error::underMaintenance && (lost_ == 0 || exchange == report_))
        return closed(exchange, reply);
    if (exchange == report_) report_.reset();
    if (wasDown && report_) { // whose answer will lead to the log-in
        if (isNotice(exchange->operation)) exchange->answer(*reply);
        exchange->then = {};
        return;
    }
    lost_ = 0;
    maintenance_ = false;
    retry_.cancel();

    if (mode_ == Mode::update) {
        exchange->answer(*reply);
    } else if (wasDown) {
        comeBack(exchange, reply);
    } else if (error == error::noToken || error == error::onOtherDevice || inDoubt) {
        if (!leaving_.active())
            leaving_ = loop().timers.start(
                nullptr, readingSeconds, [this] { returnToLogin(false); }, 1);
    } else {
        if (std::exchange(reconnecting_, false))
            mox().RData->setNEvent("断线重连成功", "reconnection_successful", "断线重连成功");
        exchange->answer(*reply);
    }
}

void Proto::onceQuiet(std::function<void()> what)
{
    if (changing_ == 0)
        what();
    else
        onceQuiet_.push_back(std::move(what));
}

void Proto::beginAge()
{
    ++age_;
    lost_ = 0;
    maintenance_ = false;
    noticeAsked_ = false;
    retry_.cancel();
    leaving_.cancel();
    report_.reset();
    covering_ = 0;
    changing_ = 0;
    onceQuiet_.clear();
    hideOverlay();
}

void Proto::returnToLogin(bool showNotice)
{
    loop().scenes.replace(createLoginScene(showNotice));
}

void Proto::askForNotice()
{
    if (std::exchange(noticeAsked_, true)) return;
    send(api::Notice, buildRequest(api::Notice),
         {&life_, [this](const pb::GetNoticeResponse& reply) {
              noticeAsked_ = false;
              if (reply.response().result() == 0) fmt::print("网络无返回\n");
              // An empty notice is shown as well: the player needs its button to go on.
              showBox(networkconnections::serverNoticeTag,
                      [&] { return networkconnections::serverNotice(reply.text1()); });
          }});
}

// Whatever the server sends, there is a reply to go on with: an empty one has not succeeded.
Proto::Reply Proto::parse(const Exchange& exchange, const std::string& body) const
{
    const std::shared_ptr<Message> reply(exchange.emptyReply.New());
    // A refusal may lack what a success must have.
    const bool whole = reply->ParsePartialFromString(body) &&
                       (reply->IsInitialized() || resultOf(*reply).result() != success);
    if (!whole) {
        fmt::print("{}: {} bytes that are no reply\n", reply->GetTypeName(), body.size());
        reply->Clear();
        if (mode_ == Mode::game) PublicApi::setErrorNoticeMessage("服务器连接错误");
        return reply;
    }
    const int error = resultOf(*reply).error();
    if (mox().showsTraffic)
        fmt::print("************  RESPONSE START  ************\n{}\n"
                   "************  RESPONSE END  ************\n错误码：：{}\n",
                   logText(*reply), error);
    if (error != 0 && !(exchange.late && settles(resultOf(*reply)))) showError(error);
    if (mode_ == Mode::game) takeOver(*reply);
    return reply;
}

void Proto::showError(int error) const
{
    if (mode_ == Mode::game && error != error::underMaintenance)
        PublicApi::setErrorNoticeMessage(std::to_string(error), "#RED", true);
    if (auto* const scene = dynamic_cast<GameScene*>(loop().scenes.current()))
        scene->hideLoadingStatus();
}

// Any reply may bring new credentials or the player's record, a refusal as well.
void Proto::takeOver(const Message& reply) const
{
    const auto* const reflection = reply.GetReflection();
    const auto set = [&](const char* name) {
        const auto* const field = reply.GetDescriptor()->FindFieldByName(name);
        return field && reflection->HasField(reply, field) ? field : nullptr;
    };
    GameSession& session = *app.GameSession;
    if (const auto* const field = set("ticket"))
        session._ticket = reflection->GetString(reply, field);
    if (const auto* const field = set("access_token"))
        session._access_token = reflection->GetString(reply, field);
    if (const auto* const field = set("user_id"))
        session._user_id = reflection->GetInt64(reply, field);
    if (const auto* const field = set("playerInfo"); field && onPlayerInfo)
        onPlayerInfo(static_cast<const pb::PlayerInfo&>(reflection->GetMessage(reply, field)));
}

// A lost request may have reached the server all the same. What must not happen twice is not sent
// again: a question that changes nothing finds out as well when the server is back.
Proto::SharedExchange Proto::repeatable(const SharedExchange& exchange)
{
    if (exchange->operation.repeat != api::Repeat::no) return exchange;
    return prepare(api::BroadCast, buildRequest(api::BroadCast),
                   pb::BroadCastResponse::default_instance(), {});
}

void Proto::retryLater(const SharedExchange& exchange)
{
    if (retry_.active() && exchange->operation.repeat != api::Repeat::first) return;
    retry_.cancel();
    const auto again = [this, copy = repeatable(exchange), tries = 0]() mutable {
        if (mode_ == Mode::update && ++tries >= updateTries) {
            retry_.cancel();
            copy->answer(copy->emptyReply);
            return;
        }
        reconnecting_ = true;
        mox().RData->setNEvent("断线重连", "reconnection", "断线重连");
        send(copy);
    };
    retry_ = loop().timers.start(nullptr, retrySeconds, again);
}
