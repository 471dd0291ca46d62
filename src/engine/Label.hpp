#pragma once

#include "engine/Text.hpp"
#include "engine/Widget.hpp"

namespace engine {

// A text on a screen. Touches go through it.
class Label : public Widget
{
public:
    explicit Label(std::string text = {}, TextStyle style = {});

    const std::string& text() const { return text_.text(); }
    void setText(std::string text);
    const TextStyle& style() const { return text_.style(); }
    void setStyle(TextStyle style);
    void setColor(Color color);
    Vec2 end() const { return text_.end(); }
    // A box of this size around the letters; 0 for their own.
    void setSize(Size size) override;

protected:
    Label(const Label&) = default;
    std::shared_ptr<Node> clone() const override;
    void draw(Painter& painter) override;

private:
    Text text_;
};

} // namespace engine
