#include "engine/Guard.hpp"
#include "engine/Image.hpp"
#include "engine/Loop.hpp"
#include "rehearsal/Screens.hpp"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

// Only what marks, lights or parts something may be stretched, never a face or an animal.
bool mayBeStretched(const Picture& picture)
{
    static constexpr const char* frames[]{
        "cell_on.png",   "light.png",         "ribbon.png",         "common_fengexian.png",
        "common_gq.png", "common_rankBg.png", "common_guide_yy.png"};
    const auto isFrame = [&picture](const char* name) {
        return loop().pictures.hasFrame(name) && loop().pictures.frame(name).area == picture.area;
    };
    return picture.slices.any() || std::ranges::any_of(frames, isFrame) ||
           (picture.texture && picture.texture->file().filename() == "shadow.png");
}

// A line that keeps its proportions is a dot: somebody has forgotten to let it be stretched.
bool isForgotten(const Image& image)
{
    const Rect shown = image.picture().within(image.size());
    return !image.stretched() && image.size().width > 0 && image.size().height > 0 &&
           (shown.width < image.size().width / 2 || shown.height < image.size().height / 2);
}

void look(const Node& node)
{
    if (!node.visible()) return;
    if (const auto* const image = dynamic_cast<const Image*>(&node);
        image && image->picture().texture) {
        EXPECT_TRUE(!image->stretched() || mayBeStretched(image->picture()))
            << image->name() << " is stretched: " << image->picture().texture->file();
        EXPECT_FALSE(isForgotten(*image)) << image->name() << " fills little of its place";
    }
    for (const auto& child : node.children()) look(*child);
}

// Every screen there is, in parts that are looked at side by side.
constexpr std::size_t parts = 8;
class Proportions : public testing::TestWithParam<std::size_t>
{};

} // namespace

TEST_P(Proportions, AreKeptOnAllScreens)
{
    Client client;
    const auto& screens = screenPaths();
    for (std::size_t i = GetParam(); i < screens.size(); i += parts) {
        SCOPED_TRACE(screens[i].name);
        guard([&] { screens[i].open(client); }); // whether all open is told with the pictures
        client.pass(0.1);
        look(client.scene());
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, Proportions, testing::Range<std::size_t>(0, parts));
