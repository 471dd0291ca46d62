/*
 * Collects the names of the pictures and sounds that a fight on a given stage needs, and loads
 * none of them itself. battleResources starts with what is the same for every stage, adds the
 * marks of skill effects, and then goes through the stage's models. The helpers append to one
 * table, while effect sounds are first gathered in a set.
 */
#include "game/battle/BattleResources.hpp"

#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/battle/Stage.hpp"
#include "game/common/Sounds.hpp"
#include "game/player/GameData.hpp"
#include "game/role/HeroResource.hpp"

#include <fmt/format.h>

#include <set>

// The figure's file, and each of its sheets that there is.
static void addFigure(ResourceTable& table, const std::string& base)
{
    const std::string json = base + ".ExportJson";
    // Without any sheet the figure is still listed once, with its json alone.
    bool drawn = false;
    for (const char* const kind : {"main", "fight"})
        for (int sheet = 1; sheet <= 9; ++sheet) {
            const std::string path = fmt::format("{}_{}{}", base, kind, sheet);
            // A gap in the numbers doesn't end the search: with sheets 1 and 3 present, both are
            // listed.
            if (!engine::loop().files.exists(path + ".png")) continue;
            table.armature.push_back({path + ".png", path + ".plist", json});
            drawn = true;
        }
    if (!drawn) table.armature.push_back({"", "", json});
}

// From effect/click/click come click0.png, click0.plist and click.ExportJson in that folder.
// Whether they exist isn't checked here.
static void addEffect(ResourceTable& table, std::string_view base)
{
    table.armature.push_back({fmt::format("{}0.png", base), fmt::format("{}0.plist", base),
                              fmt::format("{}.ExportJson", base)});
}

// What an effect of a skill looks like while it lasts. Most lie in a folder of their own.
static void addMark(ResourceTable& table, const std::string& effect)
{
    // The effect's own folder is tried first and the first match ends the search. An effect with
    // neither file adds nothing.
    for (const std::string& base :
         {fmt::format("effect/{0}/{0}", effect), fmt::format("effect/buff/{}", effect)})
        if (engine::loop().files.exists(base + ".ExportJson")) return addEffect(table, base);
}

// Model 7 becomes 007, both in the path hero/007/hero_007 and as the key for its sounds.
static void addModel(ResourceTable& table, std::set<std::string>& sounds, int model)
{
    const std::string number = fmt::format("{:03}", model);
    addFigure(table, fmt::format("hero/{0}/hero_{0}", number));
    for (const std::string_view base : HeroResource::effective(model)) addEffect(table, base);
    if (const auto* const heard = app.GameData->getHeroEffectAudio().find(number))
        for (const auto& [movement, audio] : *heard)
            sounds.insert("audio/effectaudio/" + audio.music);
}

ResourceTable battleResources(const Stage& stage)
{
    ResourceTable table;
    table.audio = {stage.music(), "audio/battle_pve_shengli.mp3", "audio/battle_pve_star.mp3"};
    for (const char* const name :
         {"start/battleStart", "hurt_effect/hurt_effect", "beigongji/beigongji",
          "guangshu/guangshu", "click/click", "diying/diying", "role_selected/role_selected",
          "mohua2/mohua2", "attack_effect_5/attack_effect_5", "attack_effect_7/attack_effect_7",
          "attack_effect_9/attack_effect_9"})
        addEffect(table, std::string("effect/") + name);
    // Marks are added for the whole effect table, whoever takes part in the fight.
    for (const auto& [effect, row] : app.GameData->getEffectsDefine()) addMark(table, effect);

    // A set, as several models may share a sound that should be listed once.
    std::set<std::string> sounds{PETHURTAUDIO};
    for (const int model : stage.models()) addModel(table, sounds, model);
    // Zero means that the section has no goddess. Her number isn't padded, so 3 gives
    // goddess/3/goddess_3.
    if (const int goddess = stage.section().goddess_id)
        addFigure(table, fmt::format("goddess/{0}/goddess_{0}", goddess));
    table.effectaudio.assign(sounds.begin(), sounds.end());
    return table;
}
