#include "mox/RechargeDiamondLayer.hpp"
#include "rehearsal/screens/Features.hpp"
#include "rehearsal/screens/Showing.hpp"

std::vector<ScreenPath> shopScreens()
{
    return {
        {"RechargeDiamondLayer", over([](Scene& scene) {
             auto& window = scene.add(make<RechargeDiamondLayer>());
             window.refreshUI("3", 3, 30, 300, "一袋钻石");
             window.setVisible(true);
         })},
    };
}
