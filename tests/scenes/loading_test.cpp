/*
 * Steps the loading scene through its tables of resources and server questions, with a clock that
 * moves only when a test moves it. load() makes the scene the current one and counts in finished_
 * how often its callback ran, while frames() and the inherited pass() let it work. Answers of the
 * server are kept as callbacks, so a test chooses when they come, late or twice.
 */
#include "tests/Services.hpp"
#include "engine/Label.hpp"
#include "engine/ProgressBar.hpp"
#include "game/scenes/AssetManager.hpp"
#include "game/scenes/LoadResourceScene.hpp"

using namespace engine;

namespace {

class Loading : public Services
{
protected:
    void load(ResourceTable table)
    {
        loop_.scenes.replace(LoadResourceScene::create(Consts::SceneType::Battle, std::move(table),
                                                       [this] { ++finished_; }));
        // One frame at once, so that the new scene is in place before a test looks for its nodes.
        loop_.frame();
    }
    void frames(int count)
    {
        for (; count > 0; --count) {
            clock_.advance(0.01);
            loop_.frame();
        }
    }
    template <class T = Node>
    T& get(const char* name) const
    {
        return loop_.scenes.current()->get<T>(name);
    }

    int finished_ = 0;
};

} // namespace

TEST_F(Loading, TakesOneThingAFrameAndCountsWhatIsMissing)
{
    ResourceTable table;
    table.image = {"ui/soul.png"};
    table.armature = {{"", "", "hero/008/hero_008.ExportJson"}};
    table.plist = {"ui/common", "no/such/sheet"};
    load(table);
    frames(1);
    // One of four things: an image, an armature and two sheets. The sheet that doesn't exist
    // counts as well, or the number would stop at 75%.
    EXPECT_EQ(get<Label>("LOAD_NUM").text(), "25%");
    frames(20);
    EXPECT_EQ(get<Label>("LOAD_NUM").text(), "100%");
    EXPECT_FLOAT_EQ(get<ProgressBar>("LOAD_BAR").percent(), 98);
    EXPECT_EQ(finished_, 1);

    load({}); // nothing to wait for
    frames(1);
    EXPECT_EQ(finished_, 2);
}

TEST_F(Loading, WaitsForTheServerAndAsksAgainBeforeItGivesUp)
{
    int asked = 0;
    std::function<void()> answer;
    ResourceTable table;
    table.api = {[&](std::function<void()> done) {
        ++asked;
        // Kept instead of called, which leaves the scene waiting until the test answers.
        answer = std::move(done);
    }};
    table.plist = {"ui/common"};
    load(table);
    pass(16);
    get("confirmBtn"); // the question is there
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(finished_, 0);
    answer(); // late, but there
    pass(1);
    EXPECT_EQ(finished_, 1);

    load(table);
    pass(70); // whoever closes the box, or does not see it, is not left here for good
    EXPECT_EQ(loop_.scenes.current()->name(), "MenuLogin");
    EXPECT_EQ(finished_, 1);
}

TEST_F(Loading, EachQuestionHasItsOwnPatienceAndItsOwnAnswer)
{
    std::vector<std::function<void()>> answers;
    ResourceTable table;
    for (int i = 0; i < 5; ++i)
        table.api.push_back(
            [&](std::function<void()> done) { answers.push_back(std::move(done)); });
    load(table);
    for (int i = 0; i < 4; ++i) {
        pass(16); // slow, but good
        ASSERT_EQ(loop_.scenes.current()->name(), "LoadResourceScene") << i;
        // Four waits of 16 seconds make 64, close to the 70 after which the scene above had given
        // up, so the patience must begin anew with each question.
        answers.back()();
        pass(1);
    }
    EXPECT_EQ(answers.size(), 5u);
    // Four of the five have been answered. If a repeated answer counted for whichever question is
    // open, the loading would end here.
    answers.front()(); // the first question's, once more
    pass(1);
    EXPECT_EQ(finished_, 0);
    answers.back()();
    pass(1);
    EXPECT_EQ(finished_, 1);
}

TEST_F(Loading, ABattleLeavesThePicturesOfTheCityAlone)
{
    using namespace Consts::SceneType;
    // Asks for the picture's texture again. The same one as before means that it was kept, another
    // that it was dropped and loaded anew.
    const auto texture = [this](const char* path) { return loop_.pictures.file(path).texture; };
    const auto city = texture("ui/soul.png");
    const auto battle = texture("ui/stagebtn.png");
    app.AssetManager->add(Main, "ui/soul.png");
    app.AssetManager->add(Battle, "ui/soul.png");
    app.AssetManager->add(Battle, "ui/stagebtn.png");
    // ui/soul.png is listed for both scenes, so the city still holds it. The other picture was the
    // battle's alone and goes.
    app.AssetManager->remove(Battle);
    EXPECT_EQ(texture("ui/soul.png"), city);
    EXPECT_NE(texture("ui/stagebtn.png"), battle);
}
