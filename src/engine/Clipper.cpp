/*
 * Draws its children into a layer, cuts that layer by a stencil drawn into a second one, and lays
 * the result over what is there. The stencil is kept apart from the children, so entering, leaving
 * and copying are passed on to it by hand.
 */
#include "engine/Clipper.hpp"

#include "engine/Loop.hpp"
#include "engine/Painter.hpp"

namespace engine {

Clipper::Clipper(std::shared_ptr<Node> stencil, bool inverted)
    : stencil_(std::move(stencil)),
      inverted_(inverted)
{}

Clipper::~Clipper() = default;

Clipper::Clipper(const Clipper& other)
    : Node(other),
      stencil_(other.stencil_ ? copyOf(*other.stencil_) : nullptr),
      inverted_(other.inverted_)
{}

std::shared_ptr<Node> Clipper::clone() const
{
    return std::shared_ptr<Clipper>(new Clipper(*this));
}

void Clipper::setStencil(std::shared_ptr<Node> stencil)
{
    if (stencil_) {
        // The old stencil leaves before the pointer is replaced, and the loop holds it until the
        // frame ends.
        stencil_->leave();
        loop().keepUntilFrameEnds(stencil_);
    }
    stencil_ = std::move(stencil);
    if (stencil_ && running()) stencil_->enter();
}

// The stencil is no child, but it may move as one.
void Clipper::onEnter()
{
    if (stencil_) stencil_->enter();
}

void Clipper::onExit()
{
    if (stencil_) stencil_->leave();
}

void Clipper::drawAll(Painter& painter)
{
    if (!stencil_) return drawLayers(painter);
    // Inverted, the children show outside the stencil, so its bounds can't limit them.
    const auto outside =
        painter.clip(inverted_ ? Rect{-1e6f, -1e6f, 2e6f, 2e6f} : stencil_->bounds());
    painter.beginLayer();
    drawLayers(painter);
    painter.beginLayer();
    // Drawn over itself, a translucent picture becomes solid, while its edge stays soft.
    for (int i = 0; i < 4; ++i) stencil_->visit(painter);
    // The stencil's layer ends first and works on the children's layer below it.
    painter.endLayer(inverted_ ? Painter::Blend::cut : Painter::Blend::keep);
    painter.endLayer(Painter::Blend::over);
    painter.unclip(outside);
}

} // namespace engine
