/*
 * Shows hit points as a bar with numbers, which move onto a plate above it when they are wider
 * than the bar.
 */
#include "game/battle/EntryBar.hpp"

#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/pieces/NumberText.hpp"

using namespace engine;

static constexpr Color whole{255, 226, 96};

static TextStyle style(bool isWhole)
{
    return {
        .size = 18, .color = isWhole ? whole : white, .outline = 2, .outlineColor = {22, 22, 22}};
}

// The comma adds the background first and hands on only the second reference, to the bar that lies
// over it.
EntryBar::EntryBar(int max)
    : max_(max),
      bar_((add(make<Sprite>(loop().pictures.frame("qb_d.png"))),
            add(make<ProgressBar>(loop().pictures.frame("qb_red_hp.png"))))),
      plate_(add(make<Image>(loop().pictures.frame("bar_back.png")))),
      text_(add(make<Label>(std::string(), style(true))))
{
    for (Node* const part : {static_cast<Node*>(&bar_), static_cast<Node*>(&text_)})
        part->setAnchor({0.5f, 0.5f});
    setHp(max);
}

void EntryBar::setHp(int hp)
{
    bar_.setPercent(hp, max_);
    text_.setStyle(style(hp == max_));
    text_.setText(getnumformat(hp, ",") + "/" + getnumformat(max_, ","));
    // Measured once the new text is set. If a text 100 wide doesn't fit, its plate is 118 by 26,
    // and both stand 22 higher.
    const bool wide = text_.size().width > bar_.size().width;
    constexpr float above = 22, margin = 18, height = 26;
    plate_.setVisible(wide);
    plate_.setSize({text_.size().width + margin, height});
    plate_.setPosition(0, above);
    text_.setPosition(0, wide ? above : 0);
}
