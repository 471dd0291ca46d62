/*
 * Shows a banner for each skill call, in up to three places at once. addMessage() puts the call
 * into a queue, updateUI() hands the waiting calls to free places in the order they came, and
 * show() runs the banner, which gives its place back at the end. When no place is free, updateUI()
 * tries again after half a second.
 */
#include "game/hud/UIBattleSkillLayer.hpp"

#include "engine/Image.hpp"
#include "engine/Label.hpp"
#include "engine/Loop.hpp"
#include "game/player/Portraits.hpp"
#include "game/role/RoleSprite.hpp"

#include <algorithm>
#include <vector>

using namespace engine;

static constexpr float height = 72;
static constexpr float above = 220; // where banners leave to
static constexpr double nextTry = 0.5;

// Every hero's skills have colours of their own.
struct Shade
{
    std::vector<int> models;
    Color text;
    Color outline;
};

static const Shade& shadeOf(const define::Card& hero)
{
    // A model belongs in one row only, as the first match wins. Models 3, 15 and 21 must stay in
    // the table, because the fallbacks below use them without checking that they were found.
    static const std::vector<Shade> shades{
        {{1, 42, 43}, {112, 17, 229}, {233, 205, 255}},
        {{3, 34}, {255, 206, 58}, {132, 69, 2}},
        {{4, 24, 25, 29}, {123, 228, 255}, {0, 101, 123}},
        {{5, 6}, {255, 168, 205}, {225, 0, 159}},
        {{7, 27}, {255, 240, 0}, {133, 47, 0}},
        {{12, 31, 40}, {123, 253, 255}, {0, 38, 163}},
        {{14}, {252, 254, 57}, {61, 37, 0}},
        {{15, 16}, {15, 255, 241}, {17, 89, 85}},
        {{21}, {169, 193, 255}, {84, 0, 255}},
        {{38, 39}, {255, 145, 16}, {93, 26, 0}},
        {{41}, {255, 41, 30}, {52, 0, 0}},
        {{44}, {156, 255, 255}, {0, 58, 123}},
        {{45}, {178, 154, 255}, {107, 105, 187}},
    };
    const auto of = [](int model) {
        return std::ranges::find_if(shades, [model](const Shade& shade) {
            return std::ranges::find(shade.models, model) != shade.models.end();
        });
    };
    const auto own = of(hero.model_icon.value_or(0));
    if (own != shades.end()) return *own;
    // All others wear those of their trade.
    switch (hero.role_type) {
    case Consts::Occupation::Hunter: return *of(15);
    case Consts::Occupation::Magic: return *of(21);
    default: return *of(3);
    }
}

UIBattleSkillLayer::UIBattleSkillLayer() = default;

void UIBattleSkillLayer::addMessage(const RoleSprite& mercenary)
{
    const Skill* const skill = mercenary.getUsingSkill();
    if (!skill) return;
    // The cast keeps the hero's row and the skill's name, not the sprite, as it may wait in the
    // queue for a while.
    _casts.push_back({mercenary.getRoleData().row, skill->define().cname});
    updateUI();
}

void UIBattleSkillLayer::updateUI()
{
    while (!_casts.empty()) {
        const int place = freePlace();
        if (!place) {
            // Several of these timers can be pending at once; one that finds the queue empty does
            // nothing.
            after(nextTry, [this] { updateUI(); });
            return;
        }
        show(_casts.front(), place);
        _casts.pop_front();
    }
}

// Below the lowest that is taken, or else the topmost free one.
int UIBattleSkillLayer::freePlace() const
{
    // If only the first place is taken, this gives 2; if only the second, it gives 3, although the
    // first is free. With the third taken the search starts from the top, and 0 means that all are
    // taken.
    const auto lowest = std::find(_taken.rbegin(), _taken.rend(), true);
    if (lowest != _taken.rbegin()) return static_cast<int>(_taken.rend() - lowest) + 1;
    const auto free = std::ranges::find(_taken, false);
    return free == _taken.end() ? 0 : static_cast<int>(free - _taken.begin()) + 1;
}

void UIBattleSkillLayer::show(const Cast& cast, int place)
{
    bool& taken = _taken[static_cast<std::size_t>(place - 1)];
    taken = true;
    auto& banner = add(loop().layouts.load("BattleSkillLayer.ExportJson"));
    banner.get<Image>("icon_img").setPicture(loop().pictures.file(thumbnailOf(*cast.hero, 'm')));
    banner.get<Label>("hero_name").setText(cast.hero->card_name);
    auto& name = banner.get<Label>("skill_name");
    name.setText(cast.skill);
    TextStyle style = name.style();
    const Shade& shade = shadeOf(*cast.hero);
    style.color = shade.text;
    style.outlineColor = shade.outline;
    name.setStyle(style);

    // Place 1 rises from -30 to 144, place 2 from -102 to 72 and place 3 from -174 to 0. Each
    // place stays taken for 0.5 + 0.8 + 0.1 = 1.4 seconds.
    banner.setPosition(0, -30 - static_cast<float>(place - 1) * height);
    banner.run(sequence(moveTo(0.5, {0, static_cast<float>(3 - place) * height}), delay(0.8),
                        moveTo(0.1, {0, above}), call([&taken] { taken = false; }), removeSelf()));
}
