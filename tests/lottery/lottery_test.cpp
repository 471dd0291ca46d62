#include "engine/Label.hpp"
#include "game/lottery/UILottery.hpp"
#include "rehearsal/Client.hpp"
#include "rehearsal/Prizes.hpp"

#include <gtest/gtest.h>

TEST(Lottery, APrizeTellsWhatItIs)
{
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    client.tap(screen.get("cash_lottery").get("prize_2"));
    client.pass(0.5);
    EXPECT_EQ(client.get<Label>("Description").text(), "披风阿正在奖池里等你很久了。");
}

TEST(Lottery, WhoeverIsWonIsShown)
{
    constexpr int dragon = 9004, cook = 11001;
    Client client(player().withLevel(5));
    auto& screen = client.open<UILottery>();
    winAlways(client, {{pb::DefineItemPB::TYPE_PET, dragon}, {pb::DefineItemPB::TYPE_CARD, cook}});
    client.tap(screen.get("coin_lottery").get("btn_lottery_free"));
    client.pass(0.5);
    const auto& result = screen.get("show_jieguo");
    EXPECT_TRUE(result.get("hero").shown());
    EXPECT_FALSE(result.get<Label>("text_award_name").text().empty());

    // A hero has the stage to himself.
    client.tap(result);
    client.pass(0.5);
    EXPECT_FALSE(result.get("Image_award").visible());
    EXPECT_TRUE(result.get("hero_award").shown());
    EXPECT_EQ(result.get<Label>("hero_name").text(), "锅铲阿福");
}
