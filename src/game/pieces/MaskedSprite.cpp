/*
 * Builds a clipper the size of its picture, with the mask as stencil and the picture as its child.
 */
#include "game/pieces/MaskedSprite.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"

using namespace engine;

MaskedSprite::MaskedSprite(const std::string& image, const std::string& mask)
{
    const auto place = [this](const std::string& file) {
        auto sprite = make<Sprite>(loop().pictures.file(file));
        sprite->setPosition(size().width / 2, size().height / 2);
        return sprite;
    };
    // The size has to be set before place is called, which centres each sprite by it.
    setSize(loop().pictures.file(image).size());
    setAnchor({0.5f, 0.5f});
    setPosition(design.width / 2, design.height / 2);
    // The mask covers the whole picture, whatever its own size.
    const auto stencil = place(mask);
    // Each axis scales separately: a 50 by 50 mask over a 200 by 100 picture gets 4 and 2.
    stencil->setScale(size().width / stencil->size().width, size().height / stencil->size().height);
    setStencil(stencil);
    add(place(image));
}
