// What the client asks the server about line-ups.

#include "game/net/Ask.hpp"
#include "game/player/FormationData.hpp"

void PublicApi::sendTroupList(int status, int type, const LineUp& lineUp,
                              Then<const pb::SlaveFormationResponse&> then)
{
    const auto fill = [&](pb::SlaveFormationRequest& request) {
        request.set_status(status);
        request.set_type(type);
        if (lineUp.pet_id) request.set_pet_id(*lineUp.pet_id);
        for (const int card_type : lineUp.inOrder()) {
            pb::SlaveFormationPB& entry = *request.add_slaveformationlist();
            entry.set_position(lineUp.slave_type.at(card_type));
            entry.set_id(std::to_string(card_type));
        }
    };
    ask(api::TroupList, fill, [this, then](const pb::SlaveFormationResponse& reply) {
        then(reply);
        if (agreed(reply))
            app.GameSession->getFormationData().setDefensePower(reply.defense_power());
        // It may well make room for another.
        const engine::Then<> listener = troupListener_;
        listener();
    });
}

void PublicApi::sendSlaveList(Then<const pb::SlaveListResponse&> then)
{
    ask(api::SlaveList, then);
}
