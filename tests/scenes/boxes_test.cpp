/*
 * Plays short scenes with the client's toasts, boxes and rich text, and looks at what is left on
 * the scene afterwards. Each test builds a Client of its own, puts something on its scene or asks
 * PublicApi for it, then moves time on with pass() and touches with tap(). What is closed or
 * hidden is looked for after another pass(), so that the frames in between can take it away. Boxes
 * are found again by the tag they were added with, 1001, as a reference to a closed one may no
 * longer hold.
 */
#include "engine/Label.hpp"
#include "game/App.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/scenes/LoadingStatus.hpp"
#include "game/scenes/UIRichText.hpp"
#include "game/scenes/networkconnections.hpp"
#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/Client.hpp"

#include <gmock/gmock.h>

using namespace testing;

TEST(Toast, GivesWayToTheNextAndStaysForTwoSeconds)
{
    Client client;
    PublicApi::setErrorNoticeMessage("一");
    client.pass(1.5);
    PublicApi::setErrorNoticeMessage("二");
    client.pass(0.1);
    // The second toast has its own two seconds: it is there 1.9 seconds after it came, though 3.4
    // have passed since the first, and gone at 2.1.
    EXPECT_EQ(client.toast(), "二");
    client.pass(1.8);
    EXPECT_EQ(client.toast(), "二");
    client.pass(0.2);
    EXPECT_EQ(client.toast(), "");
}

TEST(LoadingStatus, TakesEveryTouchUntilItIsHidden)
{
    Client client;
    auto& box = client.scene().add(networkconnections::tips("一", "二"), 0, 1001);
    auto& overlay = client.scene().add(make<LoadingStatus>(), 1);
    // Being invisible is not enough to let touches through: the box below stays until hide() is
    // called, and then the same tap closes it.
    overlay.setVisible(false);
    client.tap(box);
    EXPECT_TRUE(client.scene().childByTag(1001));
    overlay.hide();
    client.pass(0.1);
    client.tap(box);
    EXPECT_FALSE(client.scene().childByTag(1001));
}

TEST(RewardMessageBox, KeepsItsLinesUntilItHides)
{
    Client client;
    auto& box = client.scene().add(make<RewardMessageBox>());
    box.updateRewardMessage({"金币x1", "钻石x2", "体力x3"});
    client.pass(2.4);
    EXPECT_TRUE(box.visible());
    constexpr float top = 515;
    // Looked at late, after 2.4 seconds, so lines that kept on rising would have passed the limit
    // by now. The box itself goes between 2.4 and 2.6 seconds.
    for (const auto& line : box.get("lines").children()) EXPECT_LT(line->position().y, top);
    client.pass(0.2);
    EXPECT_FALSE(box.visible());
}

// Whoever is in a hurry taps on, and what waits for the box comes at once.
TEST(RewardMessageBox, GoesWithATapThatDoesWhatItWasMeantFor)
{
    Client client;
    auto& below = client.scene().add(networkconnections::tips("一", "二"), 0, 1001);
    bool next = false;
    const Then<> then{&client.scene(), [&next] { next = true; }};
    PublicApi::setRewardMessage({{"金币", 5}, {"钻石", 2}, {"体力", 3}});
    PublicApi::afterRewardMessage(then);
    client.pass(0.5);
    EXPECT_FALSE(next);
    client.tap(below);
    client.pass(0.1);
    EXPECT_FALSE(client.scene().childByTag(1001));
    EXPECT_FALSE(PublicApi::showsReward());
    EXPECT_TRUE(next);

    next = false;
    // No time passes before the next check, so without a box the callback has to run inside this
    // very call.
    PublicApi::afterRewardMessage(then);
    EXPECT_TRUE(next) << "nothing to wait for";
}

TEST(RewardMessageBox, LeavesAToastBesideItReadable)
{
    Client client;
    // Looks the toast up by its tag at each call, so it doesn't matter whether a new notice reuses
    // the node or replaces it.
    const auto toastHeight = [&client] { return client.scene().childByTag(100005)->position().y; };
    PublicApi::setErrorNoticeMessage("领取成功！", "#WHEAT");
    EXPECT_EQ(toastHeight(), 0);
    PublicApi::setRewardMessage({{"金币", 5}});
    EXPECT_LT(toastHeight(), 0);
    PublicApi::setErrorNoticeMessage("背包满了");
    EXPECT_LT(toastHeight(), 0);
    // Longer than the reward box lasts, so the next toast stands at 0 again.
    client.pass(3);
    PublicApi::setErrorNoticeMessage("背包满了");
    EXPECT_EQ(toastHeight(), 0);
}

TEST(Boxes, CloseBesideThePanelButNotOnIt)
{
    Client client;
    auto& scene = client.scene();
    scene.add(networkconnections::information("规则", "<white>一</>"), 10, 1001);
    client.pass(0.1);
    client.tap("typeIntroLabel");
    client.pass(0.1);
    // Must hold before going on: had the tap on the panel's own text closed the box, the touch
    // beside it would prove nothing.
    ASSERT_TRUE(scene.childByTag(1001));
    client.loop().touches.began(0, {20, 20});
    client.loop().touches.ended(0, {20, 20});
    client.pass(0.1);
    EXPECT_FALSE(scene.childByTag(1001));
}

TEST(Boxes, HaveGoneWhenASpendingIsConfirmed)
{
    Client client;
    auto& scene = client.scene();
    int confirmed = 0;
    const auto confirm = [&] {
        ++confirmed;
        // Looked at inside the callback, because the box has to be gone before the spending starts
        // and not merely soon after it.
        EXPECT_FALSE(scene.childByTag(1001));
    };
    scene.add(networkconnections::cost(confirm, "复活", 25), 10, 1001);
    client.pass(0.1);
    EXPECT_EQ(client.get<Label>("cash_num").text(), "x25");
    client.tap("confirmBtn");
    client.pass(0.1);
    // Also makes sure that the callback ran at all; otherwise the expectation inside it would
    // never have been tried.
    EXPECT_EQ(confirmed, 1);
}

TEST(RechargeDiamondLayer, HandsOverTheReceiptEvenAfterItHasGone)
{
    Client client;
    std::string receipt;
    client.device().store.receipt = "paid";
    auto window = make<RechargeDiamondLayer>();
    // The window is captured as a plain reference. An owning pointer in its own callback would
    // keep it alive, and the test needs it to go.
    window->requestToPurchase = [&receipt, &asked = *window](const std::string&, int price,
                                                             const std::string&) {
        EXPECT_EQ(price, 30);
        asked.IOS_ToBuy([&receipt](const std::string& paper) { receipt = paper; });
        asked.remove();
    };
    client.scene().add(window).refreshUI("3", 3, 30, 300, "一袋钻石");
    window->setVisible(true);
    // Gives up the test's own hold, so that remove() in the callback leaves no owner here while
    // the receipt is still on its way.
    window.reset();
    client.tap("buy");
    client.pass(0.1);
    EXPECT_THAT(client.device().store.bought, ElementsAre("3"));
    EXPECT_EQ(receipt, "paid");
}

// What is shown, with "|" where a new line begins.
static std::string shown(const UIRichText& text)
{
    std::string all;
    // Starts at the text's full height, so the first part gets no "|" unless it lies lower than
    // that. From then on a part that is lower than the one before it begins a line.
    float y = text.size().height;
    for (const auto& part : text.children()) {
        if (part->y() < y) all += '|';
        y = part->y();
        const auto* const label = dynamic_cast<const Label*>(part.get());
        all += label ? label->text() : "*";
    }
    return all;
}

TEST(UIRichText, ShowsWhatItsTagsSay)
{
    Client client;
    // Text outside of tags is dropped, as is the content of <bai> and <img>. A tag that is never
    // closed reaches to the end, and a slash inside the text, as in HP/MP, ends nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"<white>共进行</><guildorange>30</><white>场</>", "共进行30场"},
        {"<white>一</><newline/><red>二</>", "一|二"},
        {"before<red>HP/MP</>after", "HP/MP"},
        {"<bai>hidden</><img>hero</>", ""},
        {"<red>open to the end", "open to the end"},
        {"<", ""},
        {"", ""},
    };
    // One object serves all cases, so each also shows that nothing of the text before it is left.
    UIRichText text("<red>old</>");
    for (const auto& [markup, expected] : cases) {
        text.setStringText(markup);
        EXPECT_EQ(shown(text), expected) << markup;
    }
}

TEST(UIRichText, GoesOnWhereTheLastRunEnded)
{
    Client client;
    const UIRichText text("<red>一二三四五六七八</><white>九十</>", 20, {200, 100});
    const auto& first = dynamic_cast<Label&>(*text.children()[0]);
    const auto& second = dynamic_cast<Label&>(*text.children()[1]);
    EXPECT_GT(first.end().x, 100);
    EXPECT_EQ(second.y(), first.y());
    // An equal height alone would also fit a second run drawn over the first, so it has to end
    // further right.
    EXPECT_GT(second.end().x, first.end().x);
}
