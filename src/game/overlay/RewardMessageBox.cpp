/*
 * Shows rewards as lines that move up into a clipped window, over turning rays.
 * updateRewardMessage fills the window and starts the movement; when that has run out, or a touch
 * ends, hide makes the box invisible and tells whoever is in waiting_. The box itself stays and
 * can be filled again.
 */
#include "game/overlay/RewardMessageBox.hpp"

#include "engine/Actions.hpp"
#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/common/Consts.hpp"

#include <algorithm>
#include <utility>

using namespace engine;

static constexpr Vec2 boxPlace{667, 400};
static constexpr float windowHeight = 230;
static constexpr float lineHeight = 38;
static constexpr float restingPlace = 392; // the middle of what the ribbon leaves free
static constexpr float raysWidth = 760;

static std::shared_ptr<Image> plate(const char* frame, Size size)
{
    loop().pictures.loadSheet("ui/common.plist");
    auto image = make<Image>(loop().pictures.frame(frame));
    image->setSize(size);
    image->setPosition(boxPlace);
    return image;
}

RewardMessageBox::RewardMessageBox()
    : window_(add(make<Clipper>(plate("common_guide_di.png", {400, windowHeight}))))
{
    window_.setName("lines");
    add(plate("common_reward_bg.png", {400, 270}), -1);
    auto& rays = add(make<Sprite>(loop().pictures.frame("rays.png")), -2);
    rays.setPosition(boxPlace);
    rays.setScale(raysWidth / rays.size().width);
    rays.run(repeatForever(rotateBy(20, 360)));
    auto& ribbon = add(make<Image>(loop().pictures.frame("ribbon.png")), 1);
    ribbon.setPosition(boxPlace + Vec2{0, 140});
    auto& title = ribbon.add(make<Label>("获得奖励", loop().layouts.style("boxTitle")));
    title.setPosition(ribbon.size().width / 2, ribbon.size().height / 2 + 5);
    listen({.began = [](const Touch&) { return Claim::share; },
            .ended = [this](const Touch&) { hide(); }});
}

void RewardMessageBox::hide()
{
    setVisible(false);
    if (waiting_.empty()) return;
    afterFrames(1, [this] {
        // The lines finish together and each calls hide, so several of these may be due. The first
        // empties the list, and nobody is told twice.
        for (const Then<>& then : std::exchange(waiting_, {})) then();
    });
}

void RewardMessageBox::updateRewardMessage(const std::vector<std::string>& lines)
{
    setVisible(true);
    window_.removeAllChildren();
    const TextStyle style{
        .font = Consts::FangzhengFont, .size = 28, .color = {255, 255, 0, 255}, .outline = 2};
    const auto count = static_cast<float>(lines.size());
    const float below = boxPlace.y - windowHeight / 2;
    // A short list comes to rest in the middle, a long one once its last line has come in.
    const float centred = restingPlace - lineHeight * (count - 1) / 2;
    const float lowest = below + lineHeight * 0.8f;
    // All lines move equally far, enough to bring the last from below the window to its place.
    // With three, centred is 354 and the last starts at 171: they move 183. With six, centred is
    // only 297, so lowest counts: 315.4 - 57 = 258.4.
    const Vec2 way{0, std::max(centred, lowest) - (below - lineHeight * count)};
    const double seconds = 1 + 0.5 * count;
    // Three lines rise in 0.4 of their 2.5 seconds, six in 3 of 4; the rest is for reading.
    const double rise = centred >= lowest ? 0.4 : seconds - 1;
    float y = below;
    for (const std::string& line : lines) {
        y -= lineHeight;
        auto& label = window_.add(make<Label>(line, style));
        label.setPosition(boxPlace.x, y);
        label.run(sequence(moveBy(rise, way), delay(seconds - rise), call([this] { hide(); })));
    }
}
