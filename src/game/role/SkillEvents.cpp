/*
 * Turns the text that an attack's movement carries into deeds of the figure. runSkillEvents splits
 * it at semicolons, first looks for a knock, then looks up the name of each part in a table of
 * handlers. Handlers act at once on the StateAttack, the figure or its SkillHits, except that
 * blows and buffs are only noted in Asked and carried out after the last part. A knock stays on
 * the attack until a blow uses it up, even if that comes with a later text.
 */
#include "game/role/SkillEvents.hpp"

#include "engine/Actions.hpp"
#include "game/common/Utils.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"
#include "game/role/WalkMap.hpp"

#include <cstdlib>
#include <map>

using namespace engine;

namespace {

// What is said of a blow holds for the whole text, so blows come last.
struct Asked
{
    // However many parts ask for it, a text gives one blow at most, and likewise one round of
    // buffs.
    bool hit = false;
    bool buff = false;
};

using Handler = void (*)(StateAttack& attack, const std::string& value, Asked& asked);

// Text that doesn't begin with a number gives 0.
float number(const std::string& text)
{
    return std::strtof(text.c_str(), nullptr);
}

// Takes "bullet,kind", then if wanted a bone and an offset in x and y. The bone may be short: "2"
// becomes "attack_mark_2". The shot gets its own copy of the knock, so clearing the attack's later
// doesn't change it.
void fire(StateAttack& attack, const std::string& value, Asked&)
{
    const auto parts = split(value, ",");
    if (parts.size() < 2) return;
    SkillHits::Shot shot{parts[0], std::atoi(parts[1].c_str()), "attack_mark", {}, attack.knock};
    if (parts.size() > 2)
        shot.bone = parts[2].starts_with("attack_mark_") ? parts[2] : "attack_mark_" + parts[2];
    if (parts.size() > 3) shot.offset.x = number(parts[3]);
    if (parts.size() > 4) shot.offset.y = number(parts[4]);
    attack.role().hits().fireBullet(shot, attack.msg().skill, attack.target());
}

// Lands where there is room.
void rushTo(RoleSprite& role, float x, float y, double seconds)
{
    const WalkMap& map = role.getGameLayer().getTileMap();
    role.run(moveTo(seconds, map.freePlaceNear(map.tileAt({x, y}))));
}

// Through the target, and out behind it.
void dash(StateAttack& attack, const std::string& value, Asked&)
{
    constexpr double usual = 0.5;
    constexpr float past = 64;
    const RoleSprite* const target = attack.target();
    if (!target) return;
    RoleSprite& role = attack.role();
    // With the target at 300, a figure at 400 aims for 236 and one at 200 for 364.
    const float x = target->x() <= role.x() ? target->x() - past : target->x() + past;
    rushTo(role, x, target->y(), value.empty() ? usual : number(value));
}

// Up to the target.
void move(StateAttack& attack, const std::string& value, Asked&)
{
    constexpr float before = 48;
    const RoleSprite* const target = attack.target();
    if (!target || value != "rush") return;
    RoleSprite& role = attack.role();
    // It stops on the near side as it looks: facing left towards a target at 300, it aims for 348.
    const float x = role.looksLeft() ? target->x() + before : target->x() - before;
    rushTo(role, x, target->y(), 0.3);
}

// So far ahead and so high. The figure keeps to its row; its body goes through the air.
void jump(StateAttack& attack, const std::string& value, Asked&)
{
    const auto parts = split(value, ",");
    if (parts.size() < 2) return;
    RoleSprite& role = attack.role();
    const double up = parts.size() > 2 ? number(parts[2]) : 0.3;
    const double down = parts.size() > 3 ? number(parts[3]) : 0.3;
    const float ahead = role.looksLeft() ? -number(parts[0]) : number(parts[0]);
    const Vec2 high{0, number(parts[1])};
    // The way ahead takes only as long as the rise, so the body comes down over a spot that the
    // figure has already reached. The fall ends at the body's own zero, however high it went.
    role.run(moveBy(up, {ahead, 0}));
    role.armature().run(sequence(easeOut(moveBy(up, high), 2), easeIn(moveTo(down, {0, 0}), 2)));
}

const std::map<std::string, Handler, std::less<>> handlers{
    {"hit", [](StateAttack&, const std::string&, Asked& asked) { asked.hit = true; }},
    {"skillhit", [](StateAttack&, const std::string&, Asked& asked) { asked.hit = true; }},
    {"buff", [](StateAttack&, const std::string&, Asked& asked) { asked.buff = true; }},
    {"fire", fire},
    {"bullet_stop",
     [](StateAttack& attack, const std::string&, Asked&) { attack.role().hits().clearBullets(); }},
    {"sbegin", [](StateAttack& attack, const std::string& value,
                  Asked&) { attack.role().armature().goTo(std::atoi(value.c_str())); }},
    {"send", [](StateAttack& attack, const std::string&, Asked&) { attack.cutShort(); }},
    {"dash", dash},
    {"move", move},
    {"jump", jump},
    {"hurt_effect",
     [](StateAttack& attack, const std::string& value, Asked&) { attack.hurtEffect = value; }},
    {"shaking", [](StateAttack& attack, const std::string&,
                   Asked&) { attack.role().getGameLayer().shake(1); }},
};

} // namespace

// "fly=100,200" gives a way of 100 and 200, "down=80" gives 80. A "fly" without exactly two
// numbers gives nothing, and the attack then keeps the knock it had.
std::optional<Knock> readKnock(const std::string& part)
{
    if (part.starts_with("down=")) return Knock{.down = number(part.substr(5))};
    if (!part.starts_with("fly=")) return {};
    const auto way = split(part.substr(4), ",");
    if (way.size() != 2) return {};
    return Knock{.fly = Vec2{number(way[0]), number(way[1])}};
}

void runSkillEvents(StateAttack& attack, const std::string& text)
{
    // Knocks are read before any handler runs, so a bullet fired by the same text has them even if
    // its part stands first. Of several, the last one counts.
    const auto parts = split(text, ";");
    for (const std::string& part : parts)
        if (const auto knock = readKnock(part)) attack.knock = *knock;
    Asked asked;
    for (const std::string& part : parts) {
        // Without an equals sign the whole part is the name and its value is empty. Names that the
        // table lacks, "fly" and "down" among them, are passed over here.
        const std::size_t equals = part.find('=');
        const auto handler = handlers.find(part.substr(0, equals));
        if (handler == handlers.end()) continue;
        handler->second(attack, equals == std::string::npos ? "" : part.substr(equals + 1), asked);
    }
    SkillHits& hits = attack.role().hits();
    if (asked.hit) {
        hits.attackBySkill(attack.skill(), attack.target(), attack.knock);
        attack.knock = {}; // it was for this one
    }
    if (asked.buff) hits.attackByBuff(attack.skill(), attack.target());
}
