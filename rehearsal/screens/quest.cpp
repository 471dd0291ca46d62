/*
 * Shows the quest panel in the states a quest can be in, the rewards flying off, and the reward
 * board. quest, claimed and board return lambdas that keep their arguments by value and run later
 * with a Client. As their return types are deduced, each has to be defined before it is used,
 * quest before claimed.
 */
#include "game/city/CityMap.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/quest/UIPostReward.hpp"
#include "game/quest/UIQuest.hpp"
#include "rehearsal/screens/Features.hpp"

// The panel, with a quest that is as far as this.
static auto quest(int id, QuestState state, int lines = 0)
{
    return [=](Client& client) {
        client.enterCity(player().withLevel(30).withDiamonds(500).withQuest(id, state));
        // The panel is opened by asking the city's quests directly, without a walk to the person
        // who gives the quest.
        client.shown<MainScene>()->quests().tell(id);
        client.pass(0.5);
        constexpr engine::Vec2 beside{667, 640};
        // Each tap beside the panel takes the talk one line further. With the default of 0 the
        // first line stays.
        for (int line = 0; line < lines; ++line) {
            client.tap(beside);
            client.pass(0.1);
        }
    };
}

// Fireworks, and then what it was worth flies off.
static auto claimed(double later)
{
    return [=](Client& client) {
        // Runs the whole reward path first, so this one starts with the panel for quest 10029.
        quest(10029, QuestState::CANREWARD)(client);
        client.pass(
            1); // the hero has set out by himself, and the panel opens again when he is there
        const auto& panel = client.shown<MainScene>()->quests().panel();
        client.passUntil([&panel] { return panel.visible(); });
        // The time that follows counts from this tap: 0.3 seconds catches the fireworks, 0.8 the
        // rewards in flight.
        client.tap("reward_btn_quest");
        client.pass(later);
    };
}

static void mutter(Client& client)
{
    // No quest is given here, so the person has only small talk.
    client.enterCity(player().withLevel(30));
    MainScene& city = *client.shown<MainScene>();
    // The last person on the map is addressed as if he had been tapped. The map must hold at least
    // one, as back() of an empty list is undefined.
    city.quests()._AddNpcCallBack(*city.map().npcs().back());
    client.passUntil([&city] { return city.quests().panel().visible(); });
}

static auto board(int level)
{
    // One quest that can be claimed among two still in progress, so the board shows both kinds.
    return [=](Client& client) {
        client.enterCity(player()
                             .withLevel(level)
                             .withQuest(20001, QuestState::INPROCESS)
                             .withQuest(20003, QuestState::CANREWARD)
                             .withQuest(30001, QuestState::INPROCESS));
        client.open<UIPostReward>();
        client.pass(0.5);
    };
}

std::vector<ScreenPath> questScreens()
{
    // The claimed quest has a settling time of 0, as waiting longer would pass the moment chosen
    // above.
    return {
        {"UIQuest", quest(10012, QuestState::CANACCEPT)},
        {"UIQuestInProcess", quest(10012, QuestState::INPROCESS)},
        {"UIQuestPay", quest(10020, QuestState::INPROCESS, 1)},
        {"UIQuestReward", quest(10029, QuestState::CANREWARD)},
        {"UIQuestClaimed", claimed(0.3), 0},
        {"UIQuestRewards", claimed(0.8)},
        {"UIQuestMutter", mutter},
        {"UIPostReward", board(16)},
    };
}
