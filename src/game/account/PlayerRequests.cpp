// What the client asks the server about the player.

#include "game/account/PlayerRequests.hpp"

#include "game/account/LocalConfig.hpp"
#include "game/common/PublicApi.hpp"
#include "game/net/Ask.hpp"
#include "game/player/Bags.hpp"
#include "game/player/FormationData.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/StarManager.hpp"
#include "game/player/Troupe.hpp"

#include <algorithm>

// Looks the session up at each call. The reply handlers call it when they run and not when the
// request goes out, so they write to the session of that moment. There has to be one by then, as
// the pointer is not checked.
static GameSession& session()
{
    return *app.GameSession;
}
// --- The player

void PublicApi::Send_Player_Login(Then<bool> then)
{
    // Without a server's id the request carries 0.
    const auto fill = [](pb::PlayerLoginRequest& request) {
        request.set_server_id(session().getServerID().value_or(0));
        request.set_player_id(session().getPlayerID());
    };
    ask(api::LoginRole, fill, nothing, then);
}

void PublicApi::sendWaitingReport(Then<> then)
{
    const auto waiting = app.LocalConfig->reportOf(session().getPlayerID());
    // `then` runs here too, so a caller that goes on with its next request from there does so with
    // or without a report.
    if (!waiting) return then();
    // What waits on the device names its operation only by its path, so the operation itself has
    // to be found among those this client knows.
    const auto* const operation =
        std::ranges::find(api::all, waiting->path, [](const auto* one) { return one->path; });
    if (operation != std::end(api::all))
        return app.Proto->sendLate(**operation, waiting->message, then);
    // Left in the queue, it would be found again by the next call and could not be sent then
    // either.
    app.LocalConfig->removeReport(waiting->message); // of a game that this one doesn't know
    then();
}

void PublicApi::Send_Player_Info(Then<bool> then)
{
    // The same request as that of Send_Player_Info_Player, but the reply goes through
    // updatePlayerInfo, and a formation in it is not looked at.
    const auto take = [](const pb::PlayerInfoResponse& reply) {
        app.player().updatePlayerInfo(reply.player());
    };
    askForAll(api::PlayerInfo, nothing, take, then);
}

// The whole player, from either of the replies that tell it.
static void takePlayer(const pb::PlayerInfo& message, const auto& reply)
{
    app.player().setPlayerInfo(message);
    // A reply without a formation leaves the one on record. Unchecked, protobuf would hand out an
    // empty default, and that would be set.
    if (reply.has_player_formation())
        session().getFormationData().setFormation(reply.player_formation());
}

void PublicApi::Send_Player_Info_Player(Then<bool> then)
{
    const auto take = [](const pb::PlayerInfoResponse& reply) {
        takePlayer(reply.player(), reply);
    };
    askForAll(api::PlayerInfo, nothing, take, then);
}

// Shared by the request for the bag alone and the one for everything, so that both leave the same
// records. The lists of items and equipment go to the player, that of the skill books to its own
// bag.
static void takeBag(const pb::PlayerBagPB& bag)
{
    session().getItemBag().itemNum = bag.item().cell_num();
    app.player().setItemList(bag.item().lists());
    session().getEquipBag().equipNum = bag.equipment().cell_num();
    session().getEquipBag().status = 1;
    app.player().setEquipList(bag.equipment().lists());
    session().getSkillBag().itemNum = bag.skill_book().cell_num();
    session().getSkillBag().setList(bag.skill_book().lists());
}

void PublicApi::Send_Player_Info_Bag(Then<bool> then)
{
    const auto take = [](const pb::PlayerBagInfoResponse& reply) { takeBag(reply.player_bag()); };
    askForAll(api::PlayerBagInfo, nothing, take, then);
}

void PublicApi::Send_Player_Info_Chapter(Then<bool> then)
{
    const auto change = [](const pb::PlayerChapterInfoResponse& reply) {
        session().chaptersCame(reply.player_chapter());
    };
    ask(api::PlayerChapterInfo, nothing, change, then);
}

void PublicApi::Send_Player_Info_Ext(Then<bool> then)
{
    const auto take = [](const pb::PlayerInfoExtResponse& reply) {
        takePlayer(reply.player_info(), reply);
        takeBag(reply.player_bag());
        // Chapters are optional in this reply, and without them those on record stay.
        if (reply.has_player_chapter()) session().chaptersCame(reply.player_chapter());
    };
    askForAll(api::PlayerInfoExt, nothing, take, then);
}

void PublicApi::Send_UserRegisterToken(std::int64_t user, const std::string& old_token,
                                       const std::string& new_token, Then<bool> then)
{
    const auto fill = [&](pb::UserRegisterTokenRequest& request) {
        request.set_user_id(user);
        request.set_old_devicetoken(old_token);
        request.set_new_devicetoken(new_token);
    };
    ask(api::UserRegisterToken, fill, nothing, then);
}

void PublicApi::Send_Player_Tutorial(std::optional<int> step, Then<bool> then)
{
    // A step is told only if it lies beyond the one on record. With 5 on record, telling 5 or 3
    // ends here with a yes, while 6 is noted and sent.
    if (step && *step <= app.player().tutorialStep) return then(true);
    // The step is done, whether or not the server hears of it now.
    if (step) app.player().tutorialStep = *step;
    const auto fill = [step](pb::PlayerTutorialRequest& request) {
        if (step) request.set_tutorialstep(*step);
    };
    // The server's step is taken only when it was asked for. After telling 6 the player may
    // already have done 7, and a late reply could set the record back.
    const auto change = [step](const pb::PlayerTutorialResponse& reply) {
        if (!step) app.player().tutorialStep = reply.tutorialstep();
    };
    ask(api::PlayerTutorial, fill, change, then);
}

void PublicApi::send_Player_Guide(int guide, Then<bool> then)
{
    const auto fill = [guide](pb::PlayerGuideRequest& request) { request.set_guideid(guide); };
    ask(api::PlayerGuide, fill, nothing, then);
}

void PublicApi::getCityPlayer(Then<const pb::PlayerCityPlayerResponse&> then)
{
    constexpr int crowd = 15;
    const auto fill = [](pb::PlayerCityPlayerRequest& request) {
        request.set_request_player_num(crowd);
    };
    // No record changes here: the reply goes to `then` alone.
    ask(api::PlayerCityPlayer, fill, nothing, then);
}

void PublicApi::Send_gList(const nlohmann::json& lineUp)
{
    // No request is made here; the line-up is only handed to the troupe.
    session().getTroupe().setGongjiList(lineUp);
}

// --- Prices

bool charge(const std::string& payType, int price, int named)
{
    // The player pays only if the price is the one that was named. With a price of 100 and 90
    // named, nothing is taken and the caller hears false. Every other kind of payment than "coin"
    // is taken from the cash.
    if (price != named) return false;
    if (payType == "coin")
        app.player().delPlayerCoin(price);
    else
        app.player().delPlayerCash(price);
    return true;
}

void PublicApi::Send_CardStar_List(Then<bool> then)
{
    // One reply fills all three lists. For an item that could not be given, addSoul in Rewards.cpp
    // sends this request and looks the item up again in `then`, so the items must be stored by
    // that time.
    const auto change = [](const pb::CardStarListResponse& reply) {
        StarManager& stars = app.GameSession->getStarManager();
        stars.setCardList(reply);
        stars.setNullCardList(reply.nullnpccardlist());
        stars.setItemList(reply.item());
    };
    ask(api::CardStarList, nothing, change, then);
}
