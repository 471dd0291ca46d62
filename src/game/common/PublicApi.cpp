/*
 * Puts short messages on the running scene, one at a time and found again by a fixed tag, and
 * switches buttons on and off. Without a scene a message is dropped.
 */
#include "game/common/PublicApi.hpp"

#include "engine/Loop.hpp"
#include "game/overlay/ErrorMessageBox.hpp"
#include "game/scenes/GameScene.hpp"

using namespace engine;

static constexpr int toastTag = 100005;

static ErrorMessageBox* toast()
{
    const Scene* const scene = loop().scenes.current();
    return scene ? dynamic_cast<ErrorMessageBox*>(scene->childByTag(toastTag)) : nullptr;
}

void PublicApi::setErrorNoticeMessage(const std::string& text, const std::string& color,
                                      bool isCode)
{
    Scene* const scene = loop().scenes.current();
    if (!scene) return;
    if (ErrorMessageBox* const last = toast()) {
        // The old box stays for another frame after hide(). Without its tag it can't be found in
        // place of the new one.
        last->setTag(0);
        last->hide();
    }
    auto& box = scene->add(make<ErrorMessageBox>(), GameScene::messageOrder, toastTag);
    box.setStringColor(color);
    box.setString(text, isCode);
}

void PublicApi::hiddenErrorNoticeMessage()
{
    if (ErrorMessageBox* const last = toast()) last->hidden();
}

void PublicApi::setButtonState(Widget& button, bool enabled)
{
    button.setEnabled(enabled);
    button.setTouchEnabled(enabled);
    // Grey shows the player that the button takes no touches.
    button.setLook(enabled ? Look::plain : Look::grey);
}
