/*
 * Shows one line of text for two seconds and then removes itself from its parent. The text is
 * either shown as given or looked up as a code in the table of error messages. Setting it starts
 * everything else: the place, the scale, the move to the middle and the timer that ends the box.
 */
#include "game/common/ErrorMessageBox.hpp"

#include "engine/Actions.hpp"
#include "game/common/Consts.hpp"
#include "game/common/ErrorMessage.hpp"

#include <algorithm>

using namespace engine;

static constexpr double showTime = 2;
static constexpr Vec2 middle{667, 375};
static constexpr float widest = 1290; // longer texts shrink

ErrorMessageBox::ErrorMessageBox() : text_(add(make<Label>()))
{
    text_.setStyle({.font = Consts::DefaultFont,
                    .size = 50,
                    .color = {255, 0, 0, 255},
                    .outline = 2,
                    .outlineColor = black,
                    .align = Align::middle});
}

void ErrorMessageBox::setStringColor(const std::string& code)
{
    text_.setColor(code == "#RED" ? Color{255, 0, 0, 255} : Color{156, 255, 0, 255});
}

static ErrorText textOf(const std::string& textOrCode, bool isCode)
{
    if (!isCode) return {textOrCode};
    // Code "12" is looked up as "Error_12". A code without an entry gets a general message about
    // the server connection.
    const auto found = ErrorMessage().find("Error_" + textOrCode);
    return found == ErrorMessage().end() ? ErrorText{"服务器连接错误"} : found->second;
}

void ErrorMessageBox::setString(const std::string& textOrCode, bool isCode)
{
    const ErrorText text = textOf(textOrCode, isCode);
    text_.setText(text.DESCRIPTION);
    text_.setPosition(text.POSITION);
    // Needs the text to be set already: a width of 2580 gives a scale of 0.5, while anything up to
    // 1290 keeps 1.
    text_.setScale(std::min(1.f, widest / text_.size().width));
    if (text.rises) text_.run(moveTo(0.5, middle));
    after(showTime, [this] { hide(); });
}

void ErrorMessageBox::hide()
{
    // Removal waits for a frame, so the box is not destroyed inside its own timer's call.
    afterFrames(1, [this] { remove(); });
}
