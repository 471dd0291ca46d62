#pragma once

#include "engine/Widget.hpp"

#include <string>
#include <string_view>

// A text of several colours in a box of fixed size. Its mark-up comes from screens, from definition
// tables and from the server:
//
//   <white>共进行</><guildorange>30</><white>场帮战</><newline/><img>bulletin_time</>
//
// What stands outside of the tags, and what is in tags that it does not know, is not shown.
class UIRichText : public engine::Widget
{
public:
    explicit UIRichText(std::string_view text, int fontSize = 23, engine::Size size = {980, 100},
                        float verticalSpace = 0);

    void setStringText(std::string_view text);

    // What the text takes, which may be more than the box: it keeps its size.
    float textHeight() const;
    float textWidth() const { return widest_; }
    // The upper right corner of its last letter.
    engine::Vec2 end() const { return pen_; }

private:
    void addSegment(std::string_view segment);
    void addText(std::string_view text, engine::Color color);
    void addImage(std::string_view key);
    void breakLine();

    const int fontSize_;
    const float verticalSpace_;
    const float lineHeight_;
    float widest_ = 0;
    engine::Vec2 pen_; // where the upper left corner of the next part stands
};
