/*
 * A single line of text that can be touched, typed into and scrolled. letters_ is the content and
 * text_ the same encoded, while composed_ holds letters still being chosen, which are shown at the
 * caret but aren't part of the text. Typing and deleting go through change(), which tells
 * changed_. Changes to letters, caret or size lead to refresh(), which renews shown_ and the
 * scroll position that draw() and onTouch() use.
 */
#include "engine/TextField.hpp"

#include "engine/Fonts.hpp"
#include "engine/Loop.hpp"
#include "engine/Painter.hpp"

#include <algorithm>
#include <cmath>

namespace engine {

// Free space left and right of the text; the clip in draw() lets letters reach halfway into it.
static constexpr float margin = 16;
static constexpr float caretWidth = 2;
static constexpr double blinkSeconds = 1;

TextField::TextField(Picture back, TextStyle style) : back_(std::move(back))
{
    setAnchor({0.5f, 0.5f});
    setTouchEnabled(true);
    setStyle(std::move(style));
    setSize(back_.size());
    closeOnTouchesElsewhere();
}

TextField::TextField(const TextField& other)
    : Widget(other),
      back_(other.back_),
      text_(other.text_),
      letters_(other.letters_),
      caret_(other.caret_),
      shown_(other.shown_),
      placeholder_(other.placeholder_),
      password_(other.password_),
      maxLength_(other.maxLength_)
{
    // The listener holds this, so a copy needs one of its own.
    closeOnTouchesElsewhere();
}

std::shared_ptr<Node> TextField::clone() const
{
    return std::shared_ptr<TextField>(new TextField(*this));
}

void TextField::closeOnTouchesElsewhere()
{
    // Claims nothing, so the touch that closes the keyboard is left for others to use.
    loop().touches.listenFirst(this, 0, {.began = [this](const Touch& touch) {
                                   if (!covers(touch.at)) closeKeyboard();
                                   return Claim::no;
                               }});
}

// --- What it holds

void TextField::setStyle(TextStyle style)
{
    // Without a box the text never wraps, and its size tells refresh() how far it can scroll. The
    // placeholder's changes come after shown_ has taken the style: half the opacity, no outline.
    style.box = {};
    shown_.setStyle(style);
    style.color.a = static_cast<std::uint8_t>(style.color.a / 2);
    style.outline = 0;
    placeholder_.setStyle(std::move(style));
}

void TextField::setSize(Size size)
{
    Widget::setSize(size);
    refresh();
}

void TextField::setPlaceholder(std::string text)
{
    placeholder_.setText(std::move(text));
}

void TextField::setPassword(bool password)
{
    password_ = password;
    refresh();
}

void TextField::setMaxLength(int letters)
{
    // 0 or less means no limit. Setting the text again cuts what is too long and puts the caret at
    // the end.
    maxLength_ = static_cast<std::size_t>(std::max(0, letters));
    setText(text_);
}

// One line of letters, whatever comes from a clipboard.
static std::u32string oneLine(const std::string& text)
{
    std::u32string letters = decode(text);
    // Control characters vanish, line breaks and tabs among them, and leave no space behind.
    std::erase_if(letters, [](char32_t letter) { return letter < U' ' || letter == 0x7F; });
    return letters;
}

// Unlike change(), this doesn't call changed_, so a handler may set the text without being called
// again. The limit counts letters, not bytes.
void TextField::setText(const std::string& text)
{
    letters_ = oneLine(text);
    if (maxLength_ > 0 && letters_.size() > maxLength_) letters_.resize(maxLength_);
    caret_ = letters_.size();
    text_ = encode(letters_);
    refresh();
}

void TextField::change(std::u32string letters, std::size_t caret)
{
    letters_ = std::move(letters);
    caret_ = caret;
    text_ = encode(letters_);
    refresh();
    // Comes last, so that the handler finds text, caret and scroll position up to date.
    changed_(text_);
}

// --- Writing

bool TextField::writing() const
{
    return loop().keys.writing() == static_cast<const Writing*>(this);
}

void TextField::openKeyboard()
{
    if (writing()) return;
    loop().keys.open(*this, *this);
    // A field that is hidden or disabled while it is written in would otherwise keep the keyboard.
    watch_ = everyFrame([this] {
        if (!shown() || !enabled()) closeKeyboard();
    });
}

void TextField::closeKeyboard()
{
    // Each field listens for touches elsewhere; without this test one would close the keyboard
    // under another.
    if (writing()) loop().keys.close();
}

void TextField::keyboardClosed()
{
    // Letters still being chosen are dropped, not typed. done_() comes last, when the field has
    // been tidied.
    watch_.cancel();
    compose("");
    done_();
}

void TextField::type(const std::string& text)
{
    if (text == "\t") return tabbed_();
    // What is typed replaces what was being composed. Both ways on from here reach refresh(), so
    // it goes from view as well.
    composed_.clear();
    std::u32string more = oneLine(text);
    // With a limit of 10 and 8 letters there, 5 more are cut to 2. The inner min() keeps the
    // unsigned difference from going below 0.
    if (maxLength_ > 0)
        more.resize(std::min(more.size(), maxLength_ - std::min(maxLength_, letters_.size())));
    if (more.empty()) return refresh();
    std::u32string letters = letters_;
    change(letters.insert(caret_, more), caret_ + more.size());
}

void TextField::compose(const std::string& text)
{
    composed_ = oneLine(text);
    refresh();
}

void TextField::press(Key key)
{
    // While letters are being chosen, the keys belong to the choice.
    if (!composed_.empty()) return;
    std::u32string letters = letters_;
    switch (key) {
    case Key::backspace:
        if (caret_ > 0) change(letters.erase(caret_ - 1, 1), caret_ - 1);
        break;
    case Key::erase:
        if (caret_ < letters.size()) change(letters.erase(caret_, 1), caret_);
        break;
    // The comparison counts as 0 or 1, so the caret stops at the ends.
    case Key::left: caret_ -= caret_ > 0; break;
    case Key::right: caret_ += caret_ < letters_.size(); break;
    case Key::home: caret_ = 0; break;
    case Key::end: caret_ = letters_.size(); break;
    case Key::enter:
        closeKeyboard();
        submitted_();
        break;
    case Key::back: closeKeyboard(); break;
    default: break;
    }
    refresh();
}

void TextField::onTouch(Press press, const Touch& touch)
{
    if (press != Press::ended) return;
    openKeyboard();
    // Measured from the start of the text, with the scrolled part added. The caret goes to the
    // nearer side of a letter: if one runs from 40 to 60, a touch at 49 puts it before and one at
    // 51 after.
    const float x = fromScreen(touch.at).x - margin + scrolled_;
    caret_ = 0;
    while (caret_ < letters_.size() && (widthOf(caret_) + widthOf(caret_ + 1)) / 2 < x) ++caret_;
    refresh();
}

// --- Drawing

std::u32string TextField::visibleLetters() const
{
    // One dot for each letter, so that caret_ means the same place in both.
    std::u32string letters = password_ ? std::u32string(letters_.size(), U'●') : letters_;
    return letters.insert(caret_, composed_);
}

float TextField::widthOf(std::size_t letters) const
{
    Font& font = loop().fonts.get(style().font, style().size);
    const std::u32string all = visibleLetters();
    // Text sets its first letter in by the outline's width, so measuring begins there.
    float width = static_cast<float>(style().outline);
    for (std::size_t i = 0; i < std::min(letters, all.size()); ++i) width += font.advance(all[i]);
    return width;
}

float TextField::caretPlace() const
{
    return widthOf(caret_ + composed_.size());
}

// A long text moves so that the caret can be seen.
void TextField::refresh()
{
    shown_.setText(encode(visibleLetters()));
    const float room = size().width - 2 * margin - caretWidth;
    const float caret = caretPlace();
    // With room for 200, a caret at 260 needs at least 60 scrolled away. The second clamp allows
    // no gap after the text's end: cut down to a width of 150, it goes back to 0.
    scrolled_ = std::clamp(scrolled_, caret - room, caret);
    scrolled_ = std::clamp(scrolled_, 0.f, std::max(0.f, shown_.size().width - room));
}

Rect TextField::caretOnScreen() const
{
    // Both corners are converted, so that a scaled field gives the right size on screen.
    const Vec2 low = toScreen({margin + caretPlace() - scrolled_, 0});
    const Vec2 high = toScreen({margin + caretPlace() - scrolled_ + caretWidth, size().height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void TextField::draw(Painter& painter)
{
    const Size box = size();
    if (back_.area.width > 0) painter.picture(back_, {0, 0, box.width, box.height}, tint());
    const auto before = painter.clip({margin / 2, 0, box.width - margin, box.height});
    const Text& text = letters_.empty() && composed_.empty() ? placeholder_ : shown_;
    const float bottom = (box.height - text.size().height) / 2;
    text.draw(painter, {margin - scrolled_, bottom});
    if (writing()) {
        const Color color = style().color;
        const float high = static_cast<float>(style().size) * 1.2f;
        const float x = margin - scrolled_ + caretPlace();
        if (!composed_.empty()) {
            // Underlines the letters being composed, from where they begin to the caret behind
            // them.
            const float from = margin - scrolled_ + widthOf(caret_);
            painter.fill({from, bottom - 2, x - from, 2}, color);
        }
        const double now = loop().clock().now() / blinkSeconds;
        // Visible in the first half of each blink: at 3.2 seconds, but not at 3.7.
        if (now - std::floor(now) < 0.5)
            painter.fill({x, (box.height - high) / 2, caretWidth, high}, color);
    }
    painter.unclip(before);
}

} // namespace engine
