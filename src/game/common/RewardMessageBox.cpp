/*
 * Scrolls a list of lines upwards through a clipped window and hides itself at the end. The box
 * stays on its scene, and the next message shows it again with new lines.
 */
#include "game/common/RewardMessageBox.hpp"

#include "engine/Actions.hpp"
#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"

using namespace engine;

static constexpr Vec2 middle{667, 400};
static constexpr float windowHeight = 230;
static constexpr float lineHeight = 38;

static std::shared_ptr<Image> plate(const char* frame, Size size)
{
    loop().pictures.loadSheet("ui/frames.plist");
    auto image = make<Image>(loop().pictures.frame(frame));
    image->setSize(size);
    image->setPosition(middle);
    return image;
}

RewardMessageBox::RewardMessageBox()
    : window_(add(make<Clipper>(plate("common_guide_di.png", {400, windowHeight}))))
{
    add(plate("common_reward_bg.png", {400, 270}), -1);
}

void RewardMessageBox::updateRewardMessage(const std::vector<std::string>& lines)
{
    setVisible(true);
    // Lines of an earlier message may still be on their way; they make room for the new ones.
    window_.removeAllChildren();
    const TextStyle style{.font = Consts::FangzhengFont, .size = 28, .color = {255, 255, 0, 255}};
    const auto count = static_cast<float>(lines.size());
    // Two lines travel 38 * 2 + 230 = 306. The window reaches from 285 to 515, so they start below
    // it at 247 and 209, and the last one ends at 515, the upper edge.
    const Vec2 way{0, lineHeight * count + windowHeight};
    float y = middle.y - windowHeight / 2;
    for (const std::string& line : lines) {
        y -= lineHeight;
        auto& label = window_.add(make<Label>(line, style));
        label.setPosition(663, y);
        // All lines take the same time, 2 seconds for two of them, so they keep their distance and
        // finish together. Each then calls hide().
        label.run(sequence(moveBy(1 + 0.5 * count, way), call([this] { hide(); })));
    }
}
