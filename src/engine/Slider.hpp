#pragma once

#include "engine/Pictures.hpp"
#include "engine/Widget.hpp"

#include <functional>

namespace engine {

class ScrollView;

// A handle on a track, from left to right or from the bottom up. The part behind the handle may be
// filled with a picture of its own.
class Slider : public Widget
{
public:
    Slider(Picture track, Picture fill, Picture handle);

    float percent() const { return percent_; }
    void setPercent(float percent); // kept between 0 and 100; without an event
    void onChange(std::function<void(float percent)> handler) { changed_ = std::move(handler); }

    // A drag on it is its own, whatever it lies in.
    bool takesOver(const Touch&) override { return touchEnabled(); }

protected:
    Slider(const Slider& other);
    std::shared_ptr<Node> clone() const override;
    void onTouch(Press press, const Touch& touch) override;
    void draw(Painter& painter) override;

private:
    bool upright() const { return size().height > size().width; }

    Picture track_;
    Picture fill_;
    Picture handle_;
    float percent_ = 0;
    Handler<float> changed_;
};

// Makes a widget of a screen the handle of one of its scroll views: it stands at `top` while the
// view shows its top and at `bottom` at the end (its y, in its parent), and the view follows when
// it is drawn. It is hidden while there is nothing to scroll.
void joinHandle(ScrollView& view, Widget& handle, float bottom, float top);
// The same over the whole length of the track that the handle lies in, and that is hidden with it.
void joinHandle(ScrollView& view, Widget& handle);

} // namespace engine
