/*
 * Puts two kinds of overlay on the running scene: a one-line toast and the box of rewards. No
 * pointer to either is kept here; each call finds its node again by tag among the children of the
 * current scene, and without a scene nothing is shown. The two meet in makeRoom, which runs after
 * either has been set, so it does not matter which of them comes first.
 */
#include "game/overlay/Toasts.hpp"

#include "engine/Loop.hpp"
#include "game/overlay/ErrorMessageBox.hpp"
#include "game/overlay/RewardMessageBox.hpp"
#include "game/scenes/GameScene.hpp"

#include <fmt/format.h>

#include <algorithm>

using namespace engine;

static constexpr int toastTag = 100005;
static constexpr int rewardBoxTag = 100004;

static ErrorMessageBox* toast()
{
    const Scene* const scene = loop().scenes.current();
    return scene ? dynamic_cast<ErrorMessageBox*>(scene->childByTag(toastTag)) : nullptr;
}

// The running scene's, while it is seen.
static RewardMessageBox* rewardBox()
{
    const Scene* const scene = loop().scenes.current();
    auto* const box =
        scene ? dynamic_cast<RewardMessageBox*>(scene->childByTag(rewardBoxTag)) : nullptr;
    return box && box->visible() ? box : nullptr;
}

bool PublicApi::showsReward()
{
    return rewardBox();
}

void PublicApi::afterRewardMessage(Then<> then)
{
    if (RewardMessageBox* const box = rewardBox())
        box->whenGone(std::move(then));
    else
        then();
}

// A toast that comes with a reward floats below its box.
static void makeRoom()
{
    constexpr Vec2 below{0, -200};
    ErrorMessageBox* const last = toast();
    if (last && rewardBox()) last->setPosition(below);
}

void PublicApi::setErrorNoticeMessage(const std::string& text, const std::string& color,
                                      bool isCode)
{
    Scene* const scene = loop().scenes.current();
    if (!scene) return;
    if (ErrorMessageBox* const last = toast()) {
        // The old toast gives up its tag before it hides, so that a lookup finds the new one even
        // while the old is still on the scene.
        last->setTag(0);
        last->hide();
    }
    auto& box = scene->add(make<ErrorMessageBox>(), GameScene::messageOrder, toastTag);
    box.setStringColor(color);
    box.setString(text, isCode);
    makeRoom();
}

void PublicApi::hiddenErrorNoticeMessage()
{
    if (ErrorMessageBox* const last = toast()) last->hidden();
}

void PublicApi::setRewardMessage(const std::vector<RewardLine>& lines)
{
    Scene* const scene = loop().scenes.current();
    if (lines.empty() || !scene) return;
    std::vector<RewardLine> merged;
    // Lines of 5 and 3 under one name become a single line of 8, at the place of the first.
    for (const RewardLine& line : lines) {
        const auto known = std::ranges::find(merged, line.name, &RewardLine::name);
        if (known == merged.end())
            merged.push_back(line);
        else
            known->count += line.count;
    }
    std::vector<std::string> texts;
    for (const RewardLine& line : merged)
        texts.push_back(fmt::format("{} x{}", line.name, line.count));
    // Looked up by tag and not through rewardBox(), which passes over a hidden box: a second one
    // would then be added under the same tag.
    auto* box = dynamic_cast<RewardMessageBox*>(scene->childByTag(rewardBoxTag));
    if (!box) box = &scene->add(make<RewardMessageBox>(), GameScene::messageOrder, rewardBoxTag);
    box->updateRewardMessage(texts);
    makeRoom();
}
