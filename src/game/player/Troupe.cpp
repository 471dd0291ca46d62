/*
 * Fills the attacking line-up from the save on this device, and strips from both line-ups the
 * mercenaries the player no longer has. A save replaces the attacking group as a whole; the
 * defending one is only pruned here.
 */
#include "game/player/Troupe.hpp"

#include "game/App.hpp"
#include "game/player/FileManager.hpp"
#include "game/player/PlayerInfo.hpp"

#include <cstdlib>

using nlohmann::json;

void Troupe::loadFromFile()
{
    if (const auto saved = app.fileManager->loadGTroupe()) setGongjiList(*saved);
}

// The file holds some of its numbers as texts.
static int number(const json& value)
{
    if (value.is_number()) return value.get<int>();
    return value.is_string() ? std::atoi(value.get_ref<const std::string&>().c_str()) : 0;
}

void Troupe::setGongjiList(const json& saved)
{
    // Anything but an object leaves the line-up as it was; past this point it starts from
    // defaults.
    if (!saved.is_object()) return;
    gongjiList = {};
    gongjiList.defense_power = number(saved.value("defense_power", json()));
    // A pet of 0, which is also what a missing or null entry gives, leaves pet_id at its default.
    if (const int pet = number(saved.value("pet_id", json()))) gongjiList.pet_id = pet;
    const json mercenaries = saved.value("slave_type", json());
    if (!mercenaries.is_object()) return;
    for (const auto& [type, entry] : mercenaries.items())
        if (entry.is_object())
            gongjiList.slave_type[std::atoi(type.c_str())] =
                number(entry.value("position", json()));
}

void Troupe::updateListDate()
{
    const PlayerInfo& player = app.GameSession->getPlayerInfo();
    const auto missing = [&player](const auto& one) { return !player.getSlaveCard(one.first); };
    std::erase_if(fangyuList.slave_type, missing);
    std::erase_if(gongjiList.slave_type, missing);
}
