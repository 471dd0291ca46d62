#include "Lottery.pb.h"
#include "engine/Label.hpp"
#include "game/lottery/UILottery.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"

#include <gtest/gtest.h>

TEST(Lottery, APrizeTellsWhatItIs)
{
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    client.tap(screen.get("cash_lottery").get("prize_2"));
    client.pass(0.5);
    EXPECT_EQ(client.get<Label>("Description").text(), "披风阿正在奖池里等你很久了。");
}

TEST(Lottery, APetThatWasWonIsShown)
{
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    client.device().Native = std::make_unique<LocalSender>(
        [&client](const std::string& path, const std::string& request) -> LocalSender::Reply {
            server::Answer answer = client.server().handle(path, request);
            if (path != api::LotteryQuest.path) return {answer.status, std::move(answer.body)};
            pb::DrawLotteryResponse reply;
            reply.mutable_response()->set_result(1);
            reply.add_items()->set_type(pb::DefineItemPB::TYPE_PET);
            reply.mutable_items(0)->set_item_id(9004);
            return {answer.status, reply.SerializeAsString()};
        });
    client.tap(screen.get("coin_lottery").get("btn_lottery_free"));
    client.pass(0.5);
    const auto& result = screen.get("show_jieguo");
    EXPECT_TRUE(result.get("hero").shown());
    EXPECT_FALSE(result.get<Label>("text_award_name").text().empty());
}
