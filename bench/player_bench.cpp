/*
 * Times how long a log-in reply takes to be parsed and taken into the session. fullRecord() builds
 * the reply once from app.GameData, and the timed loop then parses and applies the same bytes
 * again and again.
 */
#include "PlayerRecords.pb.h"
#include "Silence.hpp"
#include "engine/Loop.hpp"
#include "game/App.hpp"
#include "game/common/LocalConfig.hpp"
#include "game/player/FileManager.hpp"
#include "game/player/GameData.hpp"
#include "game/player/PlayerInfo.hpp"
#include "game/player/SlaveManager.hpp"

#include <benchmark/benchmark.h>

static void fill(pb::CardPB& card, int type)
{
    card.set_id(std::to_string(type));
    card.set_card_type(type);
    card.set_star(6);
    card.set_level(50);
}

// The reply to the log-in of somebody who owns every mercenary and every pet.
static std::string fullRecord()
{
    pb::PlayerInfo player;
    player.set_player_id(1);
    fill(*player.mutable_maincard()->mutable_cardinfo(), 1);
    // Needs app.GameData to be loaded. Only rows with six stars count, the number that fill() sets
    // as well.
    for (const auto& [id, card] : app.GameData->cards)
        if (card.lead_type == Consts::LeadType::Slave && card.star == 6)
            fill(*player.add_slavelist()->mutable_cardinfo(), card.card_type);
    for (const auto& [id, row] : app.GameData->pets) {
        // Keeps just the row whose id is the key made with 1, so a pet with several rows is added
        // once.
        if (id != define::Pet::key(1, row.pet_id)) continue;
        pb::PetPB& pet = *player.add_petlist();
        pet.set_pet_id(row.pet_id);
        pet.set_star(1);
    }
    return player.SerializeAsString();
}

static void applyPlayerRecord(benchmark::State& state)
{
    engine::Loop loop{std::make_unique<engine::ManualClock>()};
    loop.files.searchGame();
    app.fileManager = std::make_unique<FileManager>();
    app.GameData = std::make_unique<GameData>();
    app.SlaveManager = std::make_unique<SlaveManager>();
    app.GameSession = std::make_unique<GameSession>();
    const std::string record = fullRecord();
    const Silence silence;
    for (auto _ : state) {
        pb::PlayerInfo player;
        player.ParseFromString(record);
        // The session stays between rounds: from the second on, the record meets what the round
        // before has left.
        app.GameSession->getPlayerInfo().setPlayerInfo(player);
    }
    state.counters["mercenaries"] =
        static_cast<double>(app.GameSession->getPlayerInfo().getSlaveList().size());
    // app outlives this function, so it is emptied while loop still exists.
    app.clear();
}

BENCHMARK(applyPlayerRecord)->Unit(benchmark::kMicrosecond);
