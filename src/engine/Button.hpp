#pragma once

#include "engine/Pictures.hpp"
#include "engine/Text.hpp"
#include "engine/Widget.hpp"

namespace engine {

// Something to press: a picture that may look different while it is held or dimmed, and a title.
class Button : public Widget
{
public:
    explicit Button(Picture normal, Picture held = {}, Picture dimmed = {});

    void setPictures(Picture normal, Picture held = {}, Picture dimmed = {});
    const std::string& title() const { return title_.text(); }
    void setTitle(const std::string& title);
    void setTitleStyle(const TextStyle& style);
    // Letters of their own while the button is not bright: a tab that is not chosen.
    void setDimmedTitleStyle(const TextStyle& style) { dimmedTitle_.setStyle(style); }
    bool held() const { return held_; }

    // Repeats a step while the button is held: the first after one interval, one more on release. A
    // step that says it could not be done is the last; sliding off the button stops the repetition.
    void onHold(double interval, std::function<bool()> step);

protected:
    Button(const Button& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void drawAll(Painter& painter) override;
    void draw(Painter& painter) override;

private:
    void repeat(Press press);

    Picture normalPicture_;
    Picture heldPicture_;
    Picture dimmedPicture_;
    Text title_;
    Text dimmedTitle_;
    bool held_ = false;

    double interval_ = 0;
    std::shared_ptr<std::function<bool()>> step_;
    TimerHandle repetition_;
    bool refused_ = false;
};

} // namespace engine
