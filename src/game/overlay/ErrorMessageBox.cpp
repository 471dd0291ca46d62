/*
 * Shows a short message on a plate and takes itself away. The text comes straight from the caller
 * or, for an error code, from a table that also says where it starts and whether it rises.
 * setString starts the countdown to hide; the plate is a child of the text and so moves with it.
 */
#include "game/overlay/ErrorMessageBox.hpp"

#include "engine/Loop.hpp"
#include "game/common/Consts.hpp"
#include "game/overlay/ErrorMessage.hpp"

#include <algorithm>

using namespace engine;

static constexpr double showTime = 2;
static constexpr Vec2 middle{667, 375};
static constexpr float widest = 1230; // longer texts shrink
static constexpr Size margin{70, 24};

ErrorMessageBox::ErrorMessageBox() : text_(add(make<Label>())), plate_(text_.add(make<Image>(), -1))
{
    text_.setStyle({.font = Consts::DefaultFont,
                    .size = 50,
                    .outline = 2,
                    .outlineColor = black,
                    .align = Align::middle});
    setStringColor("#RED");
}

void ErrorMessageBox::setStringColor(const std::string& code)
{
    const bool bad = code == "#RED";
    text_.setColor(bad ? Color{255, 0, 0, 255} : Color{156, 255, 0, 255});
    plate_.setPicture(loop().pictures.frame(bad ? "toast_bad.png" : "toast_good.png"));
}

static ErrorText textOf(const std::string& textOrCode, bool isCode)
{
    if (!isCode) return {textOrCode};
    const auto found = ErrorMessage().find("Error_" + textOrCode);
    // A code without an entry gets a general text, with the default place and movement.
    return found == ErrorMessage().end() ? ErrorText{"服务器连接错误"} : found->second;
}

void ErrorMessageBox::setString(const std::string& textOrCode, bool isCode)
{
    const ErrorText text = textOf(textOrCode, isCode);
    text_.setText(text.DESCRIPTION);
    text_.setPosition(text.POSITION);
    const Size size = text_.size();
    // A text 1640 wide is scaled by 1230 / 1640 = 0.75; shorter ones are not enlarged.
    text_.setScale(std::min(1.f, widest / size.width));
    plate_.setSize({size.width + margin.width, size.height + margin.height});
    plate_.setPosition(size.width / 2, size.height / 2);
    if (text.rises) text_.run(moveTo(0.5, middle));
    after(showTime, [this] { hide(); });
}

void ErrorMessageBox::hide()
{
    // Waits a frame, so that the call that hides the box has ended before the box goes.
    afterFrames(1, [this] { remove(); });
}
