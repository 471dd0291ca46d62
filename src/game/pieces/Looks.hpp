#pragma once

#include "engine/Sprite.hpp"
#include "engine/Widget.hpp"
#include "game/common/PublicApi.hpp"

#include <memory>
#include <string>
#include <vector>

namespace PublicApi {

// A button that can't be pressed is grey all over.
void setButtonState(engine::Widget& button, bool enabled);
// One for a step that there isn't any more says only what it was for.
void hidePrice(engine::Widget& button, const char* caption = "price_caption");
std::string levelMessage(int level, const std::string& feature);
std::vector<float> getPageNumPosition(int pages,
                                      float spacing = 45); // of the dots below pages
std::shared_ptr<engine::Sprite> getUnlockPic();            // lies over what is locked
void makeImageGray(engine::Widget& widget, bool gray);
void makeImageShadow(engine::Widget& widget, bool on);
void setGrayButton(engine::Node& node, bool gray);

} // namespace PublicApi
