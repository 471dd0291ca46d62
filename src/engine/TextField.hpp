#pragma once

#include "engine/Keys.hpp"
#include "engine/Pictures.hpp"
#include "engine/Text.hpp"
#include "engine/Widget.hpp"

#include <functional>
#include <string>

namespace engine {

// A line to write in. A tap opens the keyboard, a touch anywhere else, Enter or the back key closes
// it.
class TextField : public Widget, private Writing
{
public:
    explicit TextField(Picture back, TextStyle style = {});

    const std::string& text() const { return text_; }
    void setText(const std::string& text); // without an event
    const TextStyle& style() const { return shown_.style(); }
    void setStyle(TextStyle style);
    void setSize(Size size) override;

    // Shown in a paler colour while there is no text.
    void setPlaceholder(std::string text);
    // Shows dots in place of the letters.
    void setPassword(bool password);
    // In letters; 0 for any length. What is too long is cut off.
    void setMaxLength(int letters);

    void openKeyboard();
    void closeKeyboard();
    bool writing() const;

    void onChange(std::function<void(const std::string& text)> handler)
    {
        changed_ = std::move(handler);
    }
    // The keyboard was closed, by whatever road.
    void onDone(std::function<void()> handler) { done_ = std::move(handler); }
    // Enter closes the keyboard first; what Tab does is the screen's affair.
    void onSubmit(std::function<void()> handler) { submitted_ = std::move(handler); }
    void onTab(std::function<void()> handler) { tabbed_ = std::move(handler); }

protected:
    TextField(const TextField& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void onExit() override { closeKeyboard(); }
    void draw(Painter& painter) override;

private:
    void type(const std::string& text) override;
    void compose(const std::string& text) override;
    void press(Key key) override;
    void keyboardClosed() override;
    Rect caretOnScreen() const override;

    void closeOnTouchesElsewhere();
    void change(std::u32string letters, std::size_t caret);
    void refresh();
    std::u32string visibleLetters() const;
    float widthOf(std::size_t letters) const;
    float caretPlace() const;

    Picture back_;
    std::string text_;
    std::u32string letters_;
    std::u32string composed_;
    std::size_t caret_ = 0;
    Text shown_;
    Text placeholder_;
    bool password_ = false;
    std::size_t maxLength_ = 0;
    float scrolled_ = 0; // how far a long text has moved to the left
    TimerHandle watch_;
    Handler<const std::string&> changed_;
    Handler<> done_;
    Handler<> submitted_;
    Handler<> tabbed_;
};

} // namespace engine
