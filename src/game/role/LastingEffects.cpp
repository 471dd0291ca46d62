/*
 * Turns a skill's effect into a buff that acts on its target for a while. createBuff() picks the
 * class by the effect's id: first the special kinds, then a rise or fall of one attribute. The
 * classes fill in the hooks of Buff, and nearly all work is done there: at the start and end, on
 * each tick, or on damage passing through filter(). Marked shows the effect meanwhile, so a class
 * with its own onStart() or onEnd() has to call Marked's as well.
 */
#include "game/role/LastingEffects.hpp"

#include "game/role/EffectMark.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateStop.hpp"

#include <cmath>
#include <map>
#include <optional>

namespace {

// One that is seen for as long as it lasts.
class Marked : public Buff
{
public:
    using Buff::Buff;

protected:
    void onStart() override { _mark.emplace(_target, effect().effect_id); }
    void onEnd() override { _mark.reset(); }

private:
    // It is empty before the start and after the end, so the mark lives exactly between the two.
    std::optional<EffectMark> _mark;
};

// Dizzy or bound: it can't do anything.
class Stun : public Marked
{
public:
    using Marked::Marked;

protected:
    void onStart() override
    {
        Marked::onStart();
        _target.handleEvent(
            Events::Stop({.duration = effect().duration, .effect = effect().effect_id}));
    }
    void onEnd() override
    {
        Marked::onEnd();
        StackFSM& doing = _target.getFSM();
        // Another state may be on top by now, or a stop by another effect. Popping without this
        // test would end that one instead.
        if (doing.is(StateType::Stop) && doing.currentState()->msg().effect == effect().effect_id)
            doing.popState();
    }
};

// Burning, poisoned or bleeding.
class Wasting : public Marked
{
public:
    using Marked::Marked;

protected:
    void onTick() override
    {
        // The loss is reckoned from the base hit points, not from what is left, and rounded up: 3
        // percent of 1030 is 30.9, so each tick costs 31. An effect without a percent costs
        // nothing.
        const double amount = _target.getBaseHP() * effect().percent.value_or(0) * 0.01;
        _target.setDamageX(caster(), static_cast<int>(std::ceil(amount)), false, true);
        // Death has to be reported here, as the tick may take the last hit points. Hurt is sent
        // only while there is a caster to name as the attacker.
        if (_target.isDead())
            _target.handleEvent(Events::Dead());
        else if (caster())
            _target.handleEvent(Events::Hurt({.attacker = caster()}));
    }
};

class Healing : public Marked
{
public:
    using Marked::Marked;

protected:
    void onTick() override { _target.heal(effect().healing(_target.getBaseHP())); }
};

// Takes a part of all damage, until it is worn out.
class Shield : public Marked
{
public:
    using Marked::Marked;

    int filter(RoleSprite*, int amount) override
    {
        if (amount <= 0) return amount;
        // Rounding up favours the shield: if its part of 55 is 16.5, it takes 17 and lets 38
        // through. The minimum keeps it from taking more than the blow holds.
        const int taken = std::min(amount, static_cast<int>(std::ceil(effect().of(amount))));
        _taken += taken;
        return amount - taken;
    }

protected:
    bool spent() const override
    {
        const double most = effect().value.value_or(0);
        // Without a value the shield never wears out and just lasts its time. The limit is tested
        // against the sum so far, so the blow that crosses it is still reduced in full: with a
        // value of 100 and 95 taken, a further 20 make 115.
        return most > 0 && _taken >= most;
    }

private:
    int _taken = 0;
};

// A part of each blow goes back to the attacker.
class Rebound : public Marked
{
public:
    using Marked::Marked;

    // The target still takes the whole blow, as the amount is returned unchanged. The attacker's
    // loss is extra, and both the layer and a dying attacker have to be told of it here.
    int filter(RoleSprite* attacker, int amount) override
    {
        if (!attacker || attacker->isDead()) return amount;
        const int back = static_cast<int>(std::ceil(effect().of(amount)));
        attacker->setDamage(back, false);
        attacker->getGameLayer().onDamage(*attacker, &_target, back);
        if (attacker->isDead()) attacker->handleEvent(Events::Dead());
        return amount;
    }
};

class Invincible : public Marked
{
public:
    using Marked::Marked;
    bool isInvincible() const override { return true; }
};

using Attribute = double BattleAttributes::*;

// An attribute is higher or lower for a while.
class Change : public Marked
{
public:
    // The amount is fixed once, from the base data and not from the current attributes. So changes
    // don't build on each other: two that each give 20 on a base of 200 make 240, in whatever
    // order they come and go.
    Change(RoleSprite* caster, RoleSprite& target, const SkillEffect& effect, Attribute attribute)
        : Marked(caster, target, effect),
          _attribute(attribute),
          _by(effect.of(target.getRoleData().getBaseData().*attribute))
    {
        if (effect.effect_id.ends_with("_decrease")) _by = -_by;
    }

protected:
    void onStart() override
    {
        Marked::onStart();
        showChange(_target, effect().effect_id);
        _target.getRoleData().attributes().*_attribute += _by;
    }
    void onEnd() override
    {
        Marked::onEnd();
        // Taking off the same stored amount, instead of restoring an old value, leaves other
        // changes to this attribute in force.
        _target.getRoleData().attributes().*_attribute -= _by;
    }

private:
    Attribute _attribute;
    double _by;
};

} // namespace

// What effects call the attributes, before "_increase" and "_decrease".
static const std::map<std::string, Attribute, std::less<>> attributes{
    {"arm", &BattleAttributes::pDef},  {"arp", &BattleAttributes::pPDef},
    {"as", &BattleAttributes::atkSpd}, {"avo", &BattleAttributes::rEva},
    {"cs", &BattleAttributes::rCrt},   {"csb", &BattleAttributes::kil},
    {"csr", &BattleAttributes::grd},   {"hit", &BattleAttributes::rHit},
    {"hp5", &BattleAttributes::hpRcv}, {"ld", &BattleAttributes::hpAsb},
    {"ma", &BattleAttributes::mAtk},   {"mdr", &BattleAttributes::mImu},
    {"mdrp", &BattleAttributes::mPnt}, {"mr", &BattleAttributes::mDef},
    {"mrp", &BattleAttributes::mPDef}, {"ms", &BattleAttributes::movSpd},
    {"pa", &BattleAttributes::pAtk},   {"pdr", &BattleAttributes::pImu},
    {"pdrp", &BattleAttributes::pPnt}, {"tgs", &BattleAttributes::rTgs}};

// Gives all kinds one signature, so that plain function pointers to them fit in the table below.
template <class Kind>
static std::shared_ptr<Buff> create(RoleSprite* caster, RoleSprite& target,
                                    const SkillEffect& effect)
{
    return std::make_shared<Kind>(caster, target, effect);
}

static const std::map<std::string, decltype(&create<Stun>), std::less<>> kinds{
    {"dizzy", create<Stun>},
    {"bind", create<Stun>},
    {"burn", create<Wasting>},
    {"poison", create<Wasting>},
    {"hp_decrease", create<Wasting>},
    {"hp_increase", create<Healing>},
    {"dmg_resistance", create<Shield>},
    {"dmg_rebound", create<Rebound>},
    {"invincible", create<Invincible>}};

std::shared_ptr<Buff> createBuff(RoleSprite* caster, RoleSprite& target, const SkillEffect& effect)
{
    const std::string& id = effect.effect_id;
    // The kinds have to come first: "hp_increase" and "hp_decrease" also end like attribute
    // changes, but "hp" isn't among the attributes.
    if (const auto kind = kinds.find(id); kind != kinds.end())
        return kind->second(caster, target, effect);
    if (!id.ends_with("_increase") && !id.ends_with("_decrease")) return nullptr;
    // The name ends at the first underscore: "arm_increase" gives "arm". An unknown name gives no
    // buff, so callers have to expect null.
    const auto attribute = attributes.find(id.substr(0, id.find('_')));
    if (attribute == attributes.end()) return nullptr;
    return std::make_shared<Change>(caster, target, effect, attribute->second);
}
