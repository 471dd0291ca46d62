/*
 * Brings up the hands, masks and hints that lead a player, in three ways. Some are placed by hand
 * over a scene; some come from the game itself, once the seen features are forgotten or a quest is
 * under way; and the tutorial is played step by step as a newcomer. In the first two kinds the
 * sample player is in place before any guide is asked for, and the tutorial goes through the login
 * instead.
 */
#include "game/App.hpp"
#include "game/campaign/UIStageSelect.hpp"
#include "game/city/CityQuests.hpp"
#include "game/city/MainScene.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/guide/GuideHand.hpp"
#include "game/guide/GuideHint.hpp"
#include "game/guide/GuideMask.hpp"
#include "game/guide/Guides.hpp"
#include "game/scenes/LoginScene.hpp"
#include "game/tutorial/TutorialStep.hpp"
#include "rehearsal/Newcomer.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

#include <fmt/format.h>

// What guides are made of, with and without a speaker.
static void showMarks(Scene& scene)
{
    // The marks are placed by these two frames: the first hand points at x 340, the middle of 250
    // + 180, and the second at 955, the middle of 900 + 110.
    const Rect low{250, 120, 180, 80};
    const Rect high{900, 560, 110, 110};
    scene.add(make<GuideMask>(low));
    scene.add(guideFrame(low));
    scene.add(make<GuideHand>()).pointAt({340, 265}, true);
    auto& speech = scene.add(make<GuideHint>());
    speech.setPosition(340, 360);
    speech.showSpeaker("npc");
    speech.say({"这里是布阵，点一下</><guildorange>英雄头像", "他就会和你一起出战。"}, true,
               low.middle());
    // The second group has no mask and no speaker, and its hand is made with an anchor of its own.
    scene.add(guideFrame(high));
    scene.add(make<GuideHand>(Vec2{0.5f, 0.85f})).pointAt({955, 560}, false);
    auto& hint = scene.add(make<GuideHint>());
    hint.setPosition(634, 60);
    hint.say({"技能等级越高威力越强，满级10级。", "主角分为主动技和自动技，佣兵只有自动技。"},
             false, high.middle());
}

// The player has seen no feature yet.
static void forgetFeatures()
{
    // Both are needed: the flag lets feature guides appear, and forgetting makes those already
    // seen count as new.
    app.isCanFunFuide = true;
    forgetGuides();
}

// A screen that explains itself, after some taps.
static ScreenPath first(const char* name, Door screen, Errand errand = {},
                        std::vector<const char*> taps = {})
{
    return {name, [=](Client& client) {
                client.enterCity(player()
                                     .withLevel(30)
                                     .withStage(10319)
                                     .withHero(1003)
                                     .withDiamonds(500)
                                     .withEquipment(1101));
                // Comes after entering the city and before the door opens, so that the screen
                // finds its guide unseen when it is built.
                forgetFeatures();
                openWay(*client.shown<MainScene>(), screen, errand);
                client.pass(1);
                for (const char* const widget : taps) {
                    // Each tap is followed by a second, and one has passed before the first, so a
                    // tapped control has time to open what the next name belongs to.
                    client.tap(widget);
                    client.pass(1);
                }
            }};
}

// Where a quest leads that is under way.
static ScreenPath wayOf(const char* name, int quest, double walk = 6)
{
    return {name, [=](Client& client) {
                // The quest is under way in the sample player's record, and updateTAsk then acts
                // on that same step. The two have to agree on the quest and its state.
                client.enterCity(player()
                                     .withLevel(30)
                                     .withStage(10319)
                                     .withItem(150001, 20)
                                     .withQuest(quest, QuestState::INPROCESS));
                updateTAsk(quest, QuestStep::inProgress);
                // The hero needs time to get where the quest sends him, 6 seconds unless the path
                // says otherwise.
                client.pass(walk);
            }};
}

// The first quest that can be finished for diamonds.
static void offerToPay(Client& client)
{
    constexpr int quest = 10020;
    client.enterCity(player().withLevel(30).withQuest(quest, QuestState::INPROCESS));
    // Forgotten before the quest is told, or the guide could count as seen.
    forgetFeatures();
    client.shown<MainScene>()->quests().tell(quest);
    client.pass(0.5);
    // Taps a point on the screen, not a named control, so it depends on where the quest's window
    // lies after half a second.
    client.tap({667, 640});
}

static void standAbout(Client& client)
{
    client.enterCity(player().withLevel(5));
    // Long enough without a touch for the idle guide to come by itself.
    client.pass(35);
}

// The new player's tutorial, step by step.
static void playTutorial(Client& client)
{
    // The stored account is replaced before the first scene is created, so that the scene does not
    // start with the one an earlier path left.
    AccountUserDefaults::setAccount("", ""); // whoever was here before
    client.loop().scenes.replace(createFirstScene());
    client.passUntilScene("MenuLogin");
    // Has to come before the newcomer enters, as the next line logs in by name and not with a
    // sample player.
    Newcomer::letThemCome();
    client.enterCity("newcomer", "小新");
    Newcomer(client).look();
}

// Does what the hand asks for, then looks at the step that comes next and names it. The number is
// static because a new Newcomer is made on each call. With guide ids 3 and 4 the names are
// Tutorial01_3 and Tutorial02_4; when there is no step, the count goes back to 0 and a later round
// starts with 01 again.
static std::string followHand(Client& client)
{
    static int number = 0;
    Newcomer player(client);
    player.follow();
    const TutorialStep* const step = player.look();
    number = step ? number + 1 : 0;
    return step ? fmt::format("Tutorial{:02}_{}", number, step->guide_id) : "";
}

std::vector<ScreenPath> guideScreens()
{
    // The tutorial is the one entry with a fourth part: followHand gives the name of each further
    // step. The marks get 0 seconds, as they are complete once they are placed.
    return {
        {"Tutorial", playTutorial, 1, followHand},
        {"GuideMarks", over(showMarks), 0},
        first("GuideEquip", doors::equipment),
        first("GuideHeaven", doors::map, {.page = "heaven"}),
        first("GuideHell", doors::map, {.page = "hell"}),
        first("GuideBoard", doors::bounties),
        first("GuideSkill", doors::skills),
        first("GuideSkillBooks", doors::skills, {}, {"slot_1"}),
        first("GuideStars", doors::stars),
        {"GuidePay", offerToPay},
        {"GuideFastBuy",
         [](Client& client) {
             client.enterCity(player());
             forgetFeatures();
             client.tap("energy_add");
         }},
        wayOf("GuideToStage", 10002),
        wayOf("GuideToSweep", 10020),
        wayOf("GuideToLineUp", 10006),
        wayOf("GuideToGoods", 10012),
        wayOf("GuideToVip", 10014),
        wayOf("GuideToGoddess", 10035),
        {"GuideIdle", standAbout},
    };
}
