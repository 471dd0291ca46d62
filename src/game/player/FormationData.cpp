/*
 * Turns the formation message into three line-ups, each replacing the former one whole.
 */
#include "game/player/FormationData.hpp"

#include "PlayerRecords.pb.h"

#include <charconv>

void FormationData::setFormation(const pb::PlayerFormationPB& message)
{
    normalFormation = updataData(message.normal());
    arenaFormation = updataData(message.arena());
    hellFormation = updataData(message.hell());
}

LineUp FormationData::updataData(const pb::FormationPB& message)
{
    LineUp lineUp;
    // 0 means no pet and leaves pet_id unset.
    if (message.pet_id() != 0) lineUp.pet_id = message.pet_id();
    for (const pb::SlaveFormationPB& one : message.formation()) {
        int card_type = 0;
        // Ids come as text: "12" gives 12, while one without a leading number leaves 0 and is
        // skipped.
        std::from_chars(one.id().data(), one.id().data() + one.id().size(), card_type);
        if (card_type) lineUp.slave_type[card_type] = one.position();
    }
    return lineUp;
}
