/*
 * Plays a small made-up figure on a clock that the tests move by hand, and checks which events it
 * tells, in what order, and where its bones are. The fixture writes the figure's file to a folder
 * of its own, loads it and shows an empty scene. Listeners note what they hear in one list, and
 * each check takes that list and empties it. One call of pass is one frame of the loop, however
 * long, so slow frames are tested by passing many frames' worth of time at once.
 */
#include "engine/Armature.hpp"
#include "engine/Loop.hpp"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace engine;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

// A body that walks and hits, and an arm that hangs on it.
constexpr auto fighter = R"({"armatures": [{
    "name": "fighter",
    "bones": [{"name": "body", "at": [10, 20]},
              {"name": "arm", "parent": "body", "at": [0, 50]}],
    "movements": [
        {"name": "idle", "frames": 30, "loop": true,
         "keys": {"body": [{"frame": 0}, {"frame": 15, "at": [0, 4], "event": "breath"}, {"frame": 30}]}},
        {"name": "attack", "frames": 20,
         "keys": {"arm": [{"frame": 0, "event": "swing"}, {"frame": 10, "event": "hit"},
                          {"frame": 20, "event": "back"}],
                  "body": [{"frame": 0}, {"frame": 10, "rotation": 90, "event": "step"}]}}]}]})";

class ArmatureTest : public testing::Test
{
protected:
    // The folder must be searchable and the file written before the first load. The second load of
    // the same file must do no harm, and the pass of no time lets the loop take up the scene.
    ArmatureTest() : folder_(fs::path(testing::TempDir()) / fmt::format("armature{}", getpid()))
    {
        fs::create_directories(folder_);
        loop_.files.searchLast(folder_);
        write("fighter.ExportJson", fighter);
        loop_.armatures.load("fighter.ExportJson");
        loop_.armatures.load("fighter.ExportJson");
        loop_.scenes.replace(scene_);
        pass(0);
    }
    ~ArmatureTest() override { fs::remove_all(folder_); }

    void write(const std::string& name, const std::string& text)
    {
        std::ofstream(folder_ / name) << text;
    }

    // Advances by frames / 60 seconds in a single step: pass(600) is one frame of ten seconds, not
    // 600 short ones.
    void pass(int frames)
    {
        clock_.advance(frames / 60.0);
        loop_.frame();
    }

    // Notes all that the figure says.
    Armature& listenTo(Armature& armature)
    {
        armature.onMovement([this](MovementEvent event, const std::string& movement) {
            // The event's value is the index here, so the names must stand in the order of the
            // enum.
            const char* const names[] = {"starts", "ends", "goes round"};
            heard_.push_back(movement + " " + names[static_cast<int>(event)]);
        });
        armature.onFrame([this](const FrameEvent& event) {
            heard_.push_back(fmt::format("{} {} {}", event.bone.name(), event.text, event.frame));
        });
        return armature;
    }
    // Hands over the notes and leaves the list empty, so a check sees only what came since the
    // last one.
    std::vector<std::string> heard() { return std::exchange(heard_, {}); }

    fs::path folder_;
    // The loop's unique_ptr owns the clock and this reference only borrows it. It must be declared
    // before loop_, which takes its address.
    ManualClock& clock_ = *new ManualClock;
    Loop loop_{std::unique_ptr<Clock>(&clock_)};
    std::shared_ptr<Scene> scene_ = make<Scene>("Start");
    std::vector<std::string> heard_;
};

} // namespace

TEST_F(ArmatureTest, TellsEveryEventOnceAndInOrder)
{
    Armature& figure = listenTo(scene_->add(make<Armature>("fighter")));
    figure.play("attack");
    EXPECT_THAT(heard(), ElementsAre()) << "never from inside play";
    pass(5);
    EXPECT_THAT(heard(), ElementsAre("attack starts", "arm swing 0"));
    pass(5);
    // Both events lie on frame 10; the body comes first in the list of bones, and so it speaks
    // first.
    EXPECT_THAT(heard(), ElementsAre("body step 10", "arm hit 10"));
    pass(600);
    EXPECT_THAT(heard(), ElementsAre("arm back 20", "attack ends"));
    pass(600);
    EXPECT_THAT(heard(), ElementsAre());

    figure.play(0);
    // Idle has 30 frames, so 70 are two rounds and 10 more. The breath of the third round, at 15,
    // isn't reached.
    pass(70); // one slow frame: two rounds and a bit
    EXPECT_THAT(heard(), ElementsAre("idle starts", "body breath 15", "idle goes round",
                                     "body breath 15", "idle goes round"));
    figure.play("attack", true);
    figure.setSpeed(2);
    // Jumping to frame 10 skips the swing at 0 but not the events of frame 10 itself. Five frames
    // at double speed then cover 10 to 20, which ends the round and begins the next with the
    // swing.
    figure.goTo(10);
    pass(5);
    EXPECT_THAT(heard(), ElementsAre("attack starts", "body step 10", "arm hit 10", "arm back 20",
                                     "attack goes round", "arm swing 0"));
}

TEST_F(ArmatureTest, StandsOnAFrameUntilToldToPlay)
{
    Armature& figure = listenTo(scene_->add(make<Armature>("fighter")));
    figure.play("attack");
    pass(5);
    figure.goTo(10);
    figure.setPaused(true);
    pass(60);
    EXPECT_EQ(figure.frame(), 10);
    EXPECT_FALSE(figure.playing());
    // The step and the hit on frame 10 aren't told while the figure is paused there.
    EXPECT_THAT(heard(), ElementsAre("attack starts", "arm swing 0"));
    // Playing again lifts the pause.
    figure.play("attack");
    pass(60);
    EXPECT_EQ(heard().back(), "attack ends");

    figure.onFrame([&](const FrameEvent& event) {
        heard_.push_back(event.text);
        // The scene is stopped from inside the handler, in the middle of a frame that had time for
        // the whole attack. "back" has to wait until the scene moves again.
        if (event.text == "hit") scene_->setStill(true);
    });
    figure.play("attack");
    pass(60);
    EXPECT_EQ(heard().back(), "hit") << "a slow frame plays nothing past a pause";
    scene_->setStill(false);
    pass(60);
    EXPECT_EQ(heard().back(), "attack ends");
}

TEST_F(ArmatureTest, LetsHandlersPlayRemoveAndDestroy)
{
    const int failuresBefore = failures();
    auto& figure = scene_->add(make<Armature>("fighter"));
    listenTo(figure);
    figure.onFrame([&](const FrameEvent& event) {
        heard_.push_back(event.text);
        // The new movement drops the rest of the old one, its end included, and isn't announced
        // before the next frame.
        if (event.text == "hit") figure.play("idle");
    });
    figure.play("attack");
    pass(60);
    EXPECT_THAT(heard(), ElementsAre("attack starts", "swing", "step", "hit"))
        << "no end of what was left";
    pass(1);
    EXPECT_THAT(heard(), ElementsAre("idle starts"));

    std::shared_ptr<Node> taken;
    figure.onFrame([&](const FrameEvent& event) {
        heard_.push_back(event.text);
        // The swing at frame 0 is the first event, so the figure leaves the scene at once. Holding
        // it in taken keeps it alive.
        taken = figure.remove();
    });
    figure.play("attack");
    pass(60);
    pass(60);
    EXPECT_THAT(heard(), ElementsAre("attack starts", "swing"));
    scene_->add(taken);
    // Without this the old handler would take the figure out again at its next event.
    figure.onFrame(nullptr);
    figure.onMovement([&](MovementEvent event, const std::string&) {
        if (event == MovementEvent::complete) scene_->removeAllChildren();
    });
    // Now the scene holds the last reference, so removing its children at the end of the attack
    // destroys the figure while its own handler runs.
    taken = nullptr;
    pass(60);
    pass(1);
    EXPECT_TRUE(scene_->children().empty());
    EXPECT_EQ(failures(), failuresBefore);
}

TEST_F(ArmatureTest, KnowsWhereItsBonesAre)
{
    auto& figure = scene_->add(make<Armature>("fighter"));
    figure.setPosition(100, 100);
    figure.setScale(-1, 1);
    // The arm hangs on the body: (10, 20) + (0, 50) = (10, 70). On the screen the mirrored figure
    // at (100, 100) gives 100 - 10 = 90 and 100 + 70 = 170.
    EXPECT_EQ(figure.bone("arm").position(), (Vec2{10, 70}));
    EXPECT_EQ(figure.bone("arm").onScreen(), (Vec2{90, 170}));
    Vec2 atHit;
    figure.onFrame([&](const FrameEvent& event) {
        if (event.text == "hit") atHit = event.bone.position();
    });
    figure.play("attack");
    pass(600);
    // Turned by 90 degrees clockwise, the arm's offset (0, 50) becomes (50, 0), and the body's
    // (10, 20) makes it (60, 20). The handler must therefore see the bones as they stand at the
    // hit, not as they stood before the frame.
    EXPECT_NEAR(atHit.x, 60, 0.01) << "the body has turned clockwise, and the arm with it";
    EXPECT_NEAR(atHit.y, 20, 0.01);
    EXPECT_EQ(figure.findBone("tail"), nullptr);
    EXPECT_THROW(figure.bone("tail"), Error);
}

TEST_F(ArmatureTest, StandsOnTheRigOfAnotherFile)
{
    write("red.ExportJson",
          R"({"use": "fighter.ExportJson", "armatures": [{"name": "red", "rig": "fighter"}]})");
    loop_.armatures.load("red.ExportJson");
    auto& figure = listenTo(scene_->add(make<Armature>("red")));
    const auto twin = copy(figure);
    scene_->add(twin).play("attack");
    figure.play("attack");
    pass(60);
    EXPECT_EQ(heard().back(), "attack ends");
    EXPECT_FALSE(twin->playing());
}

TEST_F(ArmatureTest, GoesOnWithoutWhatIsMissingOrBroken)
{
    struct Case
    {
        const char* text;
        const char* complaint;
    };
    // A bone's parent has to come before it in the list, and keys may only name bones that the
    // armature has.
    const Case cases[] = {
        {"{", "broken.ExportJson: "},
        {R"({"armatures": [{"name": "odd", "bones": [{"name": "a", "parent": "b"}]}]})",
         "broken.ExportJson: 'odd': bone 'a': no bone 'b' before it"},
        {R"({"armatures": [{"name": "odd", "bones": [{"name": "a", "picture": "no.png"}]}]})",
         "broken.ExportJson: no loaded sheet has the picture 'no.png'"},
        {R"({"armatures": [{"name": "odd", "movements": [{"name": "m", "keys": {"a": []}}]}]})",
         "broken.ExportJson: 'odd': movement 'm': no bone 'a'"},
    };
    for (const Case& one : cases) {
        write("broken.ExportJson", one.text);
        testing::internal::CaptureStderr();
        loop_.armatures.load("broken.ExportJson");
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(one.complaint));
        // Forgotten so that the next case can be loaded under the same name.
        loop_.armatures.forget("broken.ExportJson");
    }
    // One name has no armature at all, the other has one without this movement. Both must still
    // tell a start and an end.
    for (const char* const name : {"nobody", "fighter"}) {
        auto& figure = listenTo(scene_->add(make<Armature>(name)));
        figure.play("dance");
        pass(1);
        EXPECT_THAT(heard(), ElementsAre("dance starts", "dance ends"))
            << "whoever waits for it goes on";
    }
}
