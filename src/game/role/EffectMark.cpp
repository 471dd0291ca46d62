/*
 * Puts the pictures of effects on a figure: marks that stay as long as their EffectMark, marks
 * that play once, rising signs and the flames of bosses. Most of it goes through markOf(), which
 * loads an armature when it is first wanted and gives null without a display, so its callers check
 * for that.
 */
#include "game/role/EffectMark.hpp"

#include "engine/Actions.hpp"
#include "engine/Loop.hpp"
#include "engine/Sprite.hpp"
#include "game/role/RoleSprite.hpp"

#include <fmt/format.h>

using namespace engine;

static constexpr int overTheBody = 10000;

static bool changesAttribute(const std::string& effect)
{
    // Names that begin with hp_ are left out, so "hp_increase" has a folder of its own and gets no
    // place in the row.
    return !effect.starts_with("hp_") &&
           (effect.ends_with("_increase") || effect.ends_with("_decrease"));
}

// Nothing if nobody looks.
static std::shared_ptr<Armature> markOf(const std::string& effect)
{
    if (!loop().display) return nullptr;
    if (!loop().armatures.has(effect)) {
        // "pa_increase" is looked for in effect/buff, while an effect called "x" would be in
        // effect/x.
        const std::string folder = changesAttribute(effect) ? "buff" : effect;
        loop().armatures.load(fmt::format("effect/{}/{}.ExportJson", folder, effect));
    }
    return make<Armature>(effect);
}

// Changed attributes are small signs in a row over the life bar. Each keeps its place, which its
// tag remembers.
static void lineUp(Armature& body, Armature& mark)
{
    constexpr int firstTag = 700;
    constexpr float places[]{0, -32, 32, -64, 64};
    // Takes the first free place: with tags 700 and 702 in use, the next gets 701 and stands at
    // -32. A sixth gets tag 705 and shares the middle with the first.
    int place = 0;
    while (body.childByTag(firstTag + place)) ++place;
    mark.setTag(firstTag + place);
    mark.setScale(0.6f);
    mark.setPosition(places[static_cast<std::size_t>(place) % std::size(places)], 84);
}

EffectMark::EffectMark(RoleSprite& role, const std::string& effect) : _eff(markOf(effect))
{
    if (!_eff) return;
    if (changesAttribute(effect)) lineUp(role.armature(), *_eff);
    // The tag is handed on here, because lineUp() finds the places in use by the tags of the
    // body's children.
    role.armature().add(_eff, overTheBody, _eff->tag());
    _eff->play(0, true);
}

EffectMark::~EffectMark()
{
    if (_eff) _eff->remove();
}

void showOnce(RoleSprite& role, const std::string& effect)
{
    const auto mark = markOf(effect);
    if (!mark) return;
    role.armature().add(mark, overTheBody);
    // The handler belongs to the mark itself, so it holds a plain pointer; a shared one would keep
    // the mark alive for good.
    mark->onMovement([mark = mark.get()](MovementEvent event, const std::string&) {
        if (event != MovementEvent::start) mark->remove();
    });
    mark->play(0, false);
}

void showChange(RoleSprite& role, const std::string& effect)
{
    if (!loop().display) return;
    const auto picture = [](const std::string& name) {
        return make<Sprite>(loop().pictures.file("effect/buff/" + name + ".png"));
    };
    auto& sign = role.add(picture(effect), overTheBody);
    auto& arrow = sign.add(picture(effect.ends_with("_increase") ? "zengjia" : "jianshao"));
    arrow.setPosition(sign.area().middle() + Vec2{-25, 15});
    arrow.setScale(0.4f);
    // Two at once rise side by side.
    const float x = effect.starts_with("m") ? 30.f : -30.f;
    sign.setScale(0.8f);
    sign.setPosition(x, 75);
    // Up 105 points in half a second, a rest of 0.8, a last 20 points in 0.1, and it removes
    // itself after 1.4 seconds.
    sign.run(sequence(moveTo(0.5, {x, 180}), delay(0.8), moveTo(0.1, {x, 200}), removeSelf()));
}

static constexpr const char* mohua = "mohua2";

void lightMohua(RoleSprite& role)
{
    const auto flames = markOf(mohua);
    if (!flames) return;
    // The name is what quenchMohua() finds them by; no pointer is kept.
    flames->setName(mohua);
    role.add(flames, -1);
    flames->play("Animation1");
}

void quenchMohua(RoleSprite& role)
{
    if (Node* const flames = role.find<Node>(mohua)) flames->remove();
}
