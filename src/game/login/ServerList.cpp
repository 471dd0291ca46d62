/*
 * Asks for the servers when the scene is entered, lays them out as labels to tap and enters the
 * chosen one. The recommended panel and the full list are filled by the same offer, so a tap in
 * either ends in choose, which notes the server and moves the highlight. start needs a choice; it
 * keeps it on the device and hands over to RoleEntry, without a report to the statistics.
 */
#include "game/login/ServerList.hpp"

#include "engine/ScrollView.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/AccountUserDefaults.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/StartGame.hpp"
#include "game/net/Ask.hpp"
#include "game/pieces/Effect.hpp"

#include <algorithm>

static constexpr std::size_t columns = 3;
static constexpr float rowHeight = 56;
static constexpr Color chosenColor{251, 253, 73, 255};

static std::string labelName(std::size_t number)
{
    return "Label_server_" + std::to_string(number);
}

ServerList::ServerList() : LoginScreen("ServerList", "UIServerList.ExportJson")
{
    for (const char* const panel : {"Panel_recommendation_server", "Panel_server_list"}) {
        get(panel).get("Imagebg").setVisible(false);
        for (std::size_t i = 1; i <= columns; ++i) get(panel).get(labelName(i)).setVisible(false);
    }
    onTap("Button_start_game", [this] { start(); });
    app.Effect->setLoginStartBtnEffect(get("Button_start_game"));
    onTap("Button_back", [] { go<StartGame>(); });
}

// Only now does the scene run, and the overlay of a request lie on it.
void ServerList::onEnter()
{
    app.Proto->send(api::ListServer, app.Proto->buildRequest(api::ListServer),
                    {this, [this](const pb::ServerListResponse& reply) {
                         if (agreed(reply)) show(reply);
                     }});
}

void ServerList::show(const pb::ServerListResponse& reply)
{
    std::vector<const pb::DefineServerItem*> servers;
    const pb::DefineServerItem* last = nullptr; // that was played on
    for (const pb::DefineServerItem& server : reply.lists()) {
        servers.push_back(&server);
        // An id of 0 stands for no last server. If the last one isn't in the list either, the
        // pointer stays null and the front of the sorted list takes the first place.
        if (reply.last_server_id() != 0 && server.server_id() == reply.last_server_id())
            last = &server;
    }
    if (servers.empty()) return LoginCommon::setErrorMessage(error(), "暂时没有可用的服务器");
    // Lowest status first; servers of equal status keep the order of the reply.
    std::ranges::stable_sort(servers, {}, [](const auto* server) { return server->status(); });
    auto& recommended = get("Panel_recommendation_server");
    if (last) offer(recommended.get<Label>(labelName(1)), *last);
    offer(recommended.get<Label>(labelName(last ? 2 : 1)), *servers.front());

    auto& list = get("Panel_server_list").get<ScrollView>("ScrollView_list");
    // Seven servers make 7 / 3 + 1 = 3 rows, which asks for a height of 3 * 56 = 168.
    const std::size_t rows = servers.size() / columns + 1;
    list.setInnerSize({list.size().width, rowHeight * static_cast<float>(rows)});
    const float height = list.innerSize().height; // at least the view's
    std::vector<Label*> templates;
    for (std::size_t i = 1; i <= columns; ++i) templates.push_back(&list.get<Label>(labelName(i)));
    for (std::size_t i = 0; i < servers.size(); ++i) {
        Label& place = *templates[i % columns];
        // The layout brings one label for each column. The first row uses these, later rows get
        // copies, and each takes its x from the label of its column.
        Label& label = i < columns ? place : list.add(copy(*templates.front()));
        // Counted down from the top, where y is greatest. At a height of 168, server 0 lies at 168
        // - 56 + 28 - 2 = 138, and server 4, in the second row, at 168 - 112 + 28 - 2 = 82.
        label.setPosition(place.x(), height - rowHeight * static_cast<float>(i / columns + 1) +
                                         rowHeight / 2 - 2);
        offer(label, *servers[i]);
    }
}

void ServerList::offer(Label& label, const pb::DefineServerItem& server)
{
    label.setText(server.name());
    label.setVisible(true);
    label.setTouchEnabled(true);
    // The id is copied, because the handler runs long after show and must not reach back into the
    // reply.
    label.onTap([this, &label, id = server.server_id()] { choose(label, id); });
    labels_.push_back(&label);
}

void ServerList::choose(Label& label, int server)
{
    error().setVisible(false);
    chosen_ = server;
    chosenName_ = label.text();
    // The labels of both panels turn white, so a server that stands in both is coloured only where
    // it was tapped.
    for (Label* const one : labels_) one->setColor(white);
    label.setColor(chosenColor);
    for (const char* const panel : {"Panel_recommendation_server", "Panel_server_list"}) {
        Node& light = get(panel).get("Imagebg");
        // The light is shown only where it shares a parent with the label, which is also why the
        // label's position fits it unchanged.
        const bool here = light.parent() == label.parent();
        light.setVisible(here);
        if (here) light.setPosition(label.x(), label.y() + 2);
    }
}

void ServerList::start()
{
    if (chosen_ <= 0) return LoginCommon::setErrorMessage(error(), "请选择服务器");
    // Kept before the entry begins, so StartGame offers this server next time even if the entry is
    // refused.
    AccountUserDefaults::setServer(chosen_, chosenName_);
    entry_.enter(*this, chosen_, false);
}
