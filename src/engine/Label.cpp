/*
 * Shows a Text as a widget: a change of text or style goes to text_, whose new size the widget
 * then takes over.
 */
#include "engine/Label.hpp"

#include "engine/Painter.hpp"

namespace engine {

Label::Label(std::string text, TextStyle style) : text_(std::move(text), std::move(style))
{
    setAnchor({0.5f, 0.5f});
    Widget::setSize(text_.size());
}

std::shared_ptr<Node> Label::clone() const { return std::shared_ptr<Label>(new Label(*this)); }

void Label::setText(std::string text)
{
    text_.setText(std::move(text));
    Widget::setSize(text_.size());
}

void Label::setStyle(TextStyle style)
{
    text_.setStyle(std::move(style));
    Widget::setSize(text_.size());
}

void Label::setColor(Color color)
{
    TextStyle style = text_.style();
    style.color = color;
    setStyle(std::move(style));
}

void Label::setSize(Size size)
{
    TextStyle style = text_.style();
    // The size becomes the style's box; the widget's own size is then whatever the text measures
    // with it.
    style.box = size;
    setStyle(std::move(style));
}

void Label::draw(Painter& painter) { text_.draw(painter, {}, tint()); }

} // namespace engine
