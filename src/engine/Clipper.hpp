#pragma once

#include "engine/Node.hpp"

namespace engine {

// Shows its children only where its stencil is, or, inverted, only where it isn't: the hole in a
// dimmed screen, a round portrait. Any sprite or stretched picture serves as a stencil; however
// little of its colour shows at a point, that point counts. It stands in this node's space as a
// child would.
class Clipper : public Node
{
public:
    explicit Clipper(std::shared_ptr<Node> stencil = nullptr, bool inverted = false);
    ~Clipper() override;

    // Without a stencil nothing is clipped.
    Node* stencil() const { return stencil_.get(); }
    void setStencil(std::shared_ptr<Node> stencil);
    void setInverted(bool inverted) { inverted_ = inverted; }

protected:
    Clipper(const Clipper& other);
    std::shared_ptr<Node> clone() const override;
    void onEnter() override;
    void onExit() override;
    void drawAll(Painter& painter) override;

private:
    std::shared_ptr<Node> stencil_;
    bool inverted_ = false;
};

} // namespace engine
