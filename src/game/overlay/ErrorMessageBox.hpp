#pragma once

#include "engine/Image.hpp"
#include "engine/Label.hpp"

#include <string>

// The toast: one line of large letters that floats up from the bottom of the screen and is gone
// after two seconds. See PublicApi::setErrorNoticeMessage.
class ErrorMessageBox : public engine::Node
{
public:
    ErrorMessageBox();

    // "#RED" is for what went wrong; anything else is good news.
    void setStringColor(const std::string& code);
    // Shows a text, or what belongs to the code of an error.
    void setString(const std::string& textOrCode, bool isCode = false);

    const std::string& text() const { return text_.text(); }

    void hidden() { setVisible(false); }
    void hide();

private:
    engine::Label& text_;
    engine::Image& plate_; // behind it, so that it can be read on any screen
};
