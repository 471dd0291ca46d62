/*
 * Puts up speech bubbles for a goddess who has to be defended. The constructor decides once
 * whether there is one; otherwise _goddess stays null and both public calls do nothing. In view,
 * she gets a bubble in the field beside her; out of view, a cry for help appears on the strip at
 * her scaled position. Both go through say(), which keeps to one bubble per parent node and
 * rations the voice by the fight's time.
 */
#include "game/hud/GoddessCalls.hpp"

#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/battle/BattleScene.hpp"
#include "game/common/Sounds.hpp"
#include "game/common/Utils.hpp"

#include <algorithm>

using namespace engine;

static constexpr int bubbleTag = 1001;
static constexpr int bubbleOrder = 1 << 21; // over the life bars
static constexpr double shown = 3;          // seconds
static constexpr double silence = 5;        // before she says something else
static constexpr double betweenVoices = 20;
static constexpr int mostVoices = 3;
static constexpr float belowStrip = 636; // what is higher would lie under the strip and its towers

GoddessCalls::GoddessCalls(Node& strip, BattleScene& fight) : _strip(strip), _fight(fight)
{
    const PlayerSectionInfo& section = fight.getStage().section();
    // Returning here leaves _goddess null, which switches the whole class off for this fight.
    if (!section.goddess_id || section.getWinType() == Consts::StageWinType::Attack ||
        section.getDrawType() == Consts::StageDrawType::BONUS)
        return;
    // She is the hero's entry itself, so her place is that of the building to be defended.
    _goddess = fight.getHeroEntry();
    _lines = split(loop().files.read("goddess.txt").value_or(""), "|");
}

// The moment decides: the fight's luck is not for talk.
std::string GoddessCalls::getGoddessDialog() const
{
    if (_lines.empty()) return {};
    return _lines[static_cast<std::size_t>(_fight.time() * 60) % _lines.size()];
}

bool GoddessCalls::isInView() const
{
    // Her origin alone is tested, so she counts as out of view even if part of her picture still
    // shows.
    return Rect{0, 0, design.width, design.height}.contains(_goddess->toScreen({}));
}

void GoddessCalls::onNearEntry()
{
    static constexpr Bubble beside{"qb_goddess_bg1.png", {-40, 186}, {0, 0}, {18, 38, 215, 80}, 22};
    if (!_goddess) return;
    if (!isInView()) return onWave();
    const float height = loop().pictures.frame(beside.picture).size().height;
    Bubble bubble = beside;
    // The offset in the constant is relative to her; adding her position turns it into a place in
    // the field.
    bubble.at = bubble.at + _goddess->position();
    // The bubble is anchored at its lower left corner, so its height is taken off to keep its top
    // below the limit. That limit is a height on the screen and has to be converted, as the bubble
    // hangs in the field.
    bubble.at.y = std::min(bubble.at.y, _fight.field().fromScreen({0, belowStrip}).y - height);
    say(_fight.field(), bubble, getGoddessDialog());
}

void GoddessCalls::onWave()
{
    if (!_goddess || isInView()) return;
    // The same scale as the marks on the strip: at x 300 of a map 3000 wide, she is at 50 on a
    // strip of 500.
    const float x = _goddess->x() / _fight.getTileMap().size().width * _strip.size().width;
    say(_strip, {"qb_goddess_bg2.png", {x, -8}, {0.5f, 1}, {15, 10, 180, 52}, 20},
        "救命！快回来！");
}

void GoddessCalls::say(Node& where, const Bubble& bubble, const std::string& text)
{
    if (where.childByTag(bubbleTag)) return;
    auto& back =
        where.add(make<Sprite>(loop().pictures.frame(bubble.picture)), bubbleOrder, bubbleTag);
    back.setAnchor(bubble.anchor);
    back.setPosition(bubble.at);
    auto& label =
        back.add(make<Label>(text, TextStyle{.size = bubble.size,
                                             .color = {23, 251, 254},
                                             .outline = 2,
                                             .outlineColor = {0, 0, 0},
                                             .align = Align::middle,
                                             .vertical = VerticalAlign::middle,
                                             .box = {bubble.text.width, bubble.text.height}}));
    label.setAnchor({});
    label.setPosition(bubble.text.x, bubble.text.y);
    // The hidden bubble stays attached through the silence, and its tag turns new ones away at the
    // check above. So a node takes its next bubble after 3 + 5 = 8 seconds.
    back.run(sequence(delay(shown), hide(), delay(silence), removeSelf()));

    // A bubble may come without a voice. If one sounds at 12 seconds, the next can't before 32,
    // and after the third there are no more.
    if (_voices == mostVoices || _fight.time() < _nextVoice) return;
    ++_voices;
    _nextVoice = _fight.time() + betweenVoices;
    playEffect("audio/goddess_2.mp3");
}
