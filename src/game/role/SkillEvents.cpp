#include "game/role/SkillEvents.hpp"

#include "game/common/Utils.hpp"
#include "game/role/RoleSprite.hpp"
#include "game/role/StateAttack.hpp"

#include <cstdlib>
#include <map>

namespace {

// What is said of a blow holds for the whole text, so blows come last.
struct Blows
{
    bool hit = false;
    bool buff = false;
};

using Handler = void (*)(StateAttack& attack, const std::string& value, Blows& blows);

float number(const std::string& text)
{
    return std::strtof(text.c_str(), nullptr);
}

void fire(StateAttack& attack, const std::string& value, Blows&)
{
    const auto parts = split(value, ",");
    if (parts.size() < 2) return;
    SkillHits::Shot shot{parts[0], std::atoi(parts[1].c_str()), "attack_mark", {}};
    if (parts.size() > 2)
        shot.bone = parts[2].starts_with("attack_mark_") ? parts[2] : "attack_mark_" + parts[2];
    if (parts.size() > 3) shot.offset.x = number(parts[3]);
    if (parts.size() > 4) shot.offset.y = number(parts[4]);
    attack.role().hits().fireBullet(shot, attack.skill(), attack.target());
}

void fly(StateAttack& attack, const std::string& value, Blows&)
{
    const auto parts = split(value, ",");
    if (parts.size() == 2) attack.knock = {.fly = engine::Vec2{number(parts[0]), number(parts[1])}};
}

const std::map<std::string, Handler, std::less<>> handlers{
    {"hit", [](StateAttack&, const std::string&, Blows& blows) { blows.hit = true; }},
    {"skillhit", [](StateAttack&, const std::string&, Blows& blows) { blows.hit = true; }},
    {"buff", [](StateAttack&, const std::string&, Blows& blows) { blows.buff = true; }},
    {"fly", fly},
    {"down", [](StateAttack& attack, const std::string& value,
                Blows&) { attack.knock = {.down = number(value)}; }},
    {"fire", fire},
    {"bullet_stop",
     [](StateAttack& attack, const std::string&, Blows&) { attack.role().hits().clearBullets(); }},
    {"send", [](StateAttack& attack, const std::string&, Blows&) { attack.cutShort(); }},
    {"shaking", [](StateAttack& attack, const std::string&,
                   Blows&) { attack.role().getGameLayer().shake(1); }},
};

} // namespace

void runSkillEvents(StateAttack& attack, const std::string& text)
{
    Blows blows;
    for (const std::string& part : split(text, ";")) {
        const std::size_t equals = part.find('=');
        const auto handler = handlers.find(part.substr(0, equals));
        if (handler != handlers.end())
            handler->second(attack, equals == std::string::npos ? "" : part.substr(equals + 1),
                            blows);
    }
    SkillHits& hits = attack.role().hits();
    if (blows.hit) hits.attackBySkill(attack.skill(), attack.target());
    if (blows.buff) hits.attackByBuff(attack.skill(), attack.target());
    attack.knock = {};
}
