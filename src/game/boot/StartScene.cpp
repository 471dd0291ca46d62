/*
 * Builds the start screen: a background, a layer of the design's size with the title and the Play
 * button, and the parts of the loading bar, hidden at first. The parts that change later are
 * looked up by name in Loader.cpp and Start.cpp, so a name changed here has to change there as
 * well.
 */
#include "game/boot/StartScene.hpp"

#include "engine/Button.hpp"
#include "engine/Clipper.hpp"
#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/ProgressBar.hpp"
#include "game/common/Build.hpp"

using namespace engine;

static constexpr Size barSize{760, 30};
static constexpr Vec2 barMiddle{667, 40};

static Picture picture(const char* name)
{
    return loop().pictures.frame(name);
}

template <class T>
static T& put(Node& parent, std::shared_ptr<T> node, const char* name, Vec2 place, int order = 0)
{
    node->setName(name);
    node->setPosition(place);
    return parent.add(std::move(node), order);
}

static void addLoadingBar(Node& layer)
{
    auto& background = put(layer, make<Image>(picture("loading_back.png")),
                           "MainLayerLoadingBarBackground", barMiddle);
    background.setSize({barSize.width + 16, barSize.height + 16});

    // The light runs ahead of the bar's end; what of it leaves the bar is cut off.
    auto stencil = make<Image>(picture("loading_bar.png"));
    // Size and place must be the bar's own. The clip node stands at the layer's origin, so the
    // stencil and the bar count from the same point.
    stencil->setSize(barSize);
    stencil->setPosition(barMiddle);
    auto& clip = put(layer, make<Clipper>(stencil), "MainLayerClippingNode", {});
    auto& bar =
        put(clip, make<ProgressBar>(picture("loading_bar.png")), "MainLayerLoadingBar", barMiddle);
    bar.setSize(barSize);
    bar.setPercent(0);
    auto& light =
        put(bar, make<Image>(picture("loading_light.png")), "MainLayerLoadingBarLight", {0, 15});
    // Anchored at the left edge, because Loader::show works out where that edge goes from the
    // bar's end. The 15 is half the bar's height.
    light.setAnchor({0, 0.5f});
    auto& point =
        put(bar, make<Image>(picture("loading_point.png")), "MainLayerLoadingBarPoint", {0, 15});
    point.setScale(0.65f); // to the bar's height

    TextStyle style = loop().layouts.style("white");
    style.size = 26;
    auto& percentage = put(layer, make<Label>("", style), "MainLayerLoadingPercentage", {667, 84});
    // Loader's constructor shows these again, and Start.cpp may show the percentage sooner for its
    // messages. The bar, the light and the point hang below the clip node and appear with it.
    for (Node* const part : {static_cast<Node*>(&background), static_cast<Node*>(&clip),
                             static_cast<Node*>(&percentage)})
        part->setVisible(false);
}

StartScene::StartScene(std::function<void()> onPlay) : Scene("StartScene")
{
    // Has to come before the first picture(), which looks frames up by name.
    loop().pictures.loadSheet("ui/common.plist");
    const Vec2 middle{design.width / 2, design.height / 2};
    put(*this, make<Image>(loop().pictures.file("splash/play_bg.png")), "Background", middle);
    auto& layer = put(*this, make<Widget>(), "MainLayer", {});
    layer.setSize(design);

    TextStyle title = loop().layouts.style("title");
    title.size = 110;
    title.outline = 7;
    title.shadow = {0, -8};
    title.colorBelow = Color{255, 201, 77, 255};
    put(layer, make<Label>(build::title, title), "MainLayerTitle", {667, 585});

    auto& play =
        put(layer,
            make<Button>(picture("play.png"), picture("play_held.png"), picture("play_dimmed.png")),
            "MainLayerPlayButton", {667, 120});
    play.onTap(std::move(onPlay));
    addLoadingBar(layer);
}
