/*
 * Puts a sender between the client and its server that hands on each request and writes a new
 * answer only for the lottery's draws.
 */
#include "rehearsal/Prizes.hpp"

#include "Lottery.pb.h"
#include "rehearsal/Client.hpp"
#include "rehearsal/LocalSender.hpp"
#include "rules/Api.hpp"

using namespace engine;

void winAlways(Client& client, std::vector<std::pair<pb::DefineItemPB::TYPE, int>> prizes)
{
    // The sender keeps a reference to the client, which has to outlive it.
    client.device().Native = std::make_unique<LocalSender>(
        [&client, prizes = std::move(prizes)](const std::string& path,
                                              const std::string& request) -> LocalSender::Reply {
            // A draw reaches the server too, and the status stays the server's; only the body is
            // replaced.
            server::Answer answer = client.server().handle(path, request);
            if (path != api::LotteryQuest.path) return {answer.status, std::move(answer.body)};
            pb::DrawLotteryResponse reply;
            reply.mutable_response()->set_result(1);
            for (const auto& [type, id] : prizes) {
                auto& item = *reply.add_items();
                item.set_type(type);
                item.set_item_id(id);
            }
            return {answer.status, reply.SerializeAsString()};
        });
}
