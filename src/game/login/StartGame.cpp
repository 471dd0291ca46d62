/*
 * Shows the server kept on this device and enters it, or leads to another server or account.
 * Log-in replies come in through accept, which keeps the server and the account; enter then builds
 * the scene anew, so that its constructor reads what was just kept.
 */
#include "game/login/StartGame.hpp"

#include "engine/Loop.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/login/ChannelLogin.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/MenuLogin.hpp"
#include "game/login/ServerList.hpp"
#include "game/net/Ask.hpp"
#include "game/overlay/Toasts.hpp"
#include "game/pieces/Effect.hpp"
#include "game/player/GameData.hpp"

StartGame::StartGame() : LoginScreen("StartGame", "UIStartGame.ExportJson")
{
    const bool ownAccounts = app.PlatformType == Consts::PlatformType::OWN;
    updateUI();
    onTap("Image_switch_district", [] { go<ServerList>(); });
    onTap("Button_start_game", [this] { start(); });
    app.Effect->setLoginStartBtnEffect(get("Button_start_game"));
    onTap("Image_switch_account", [] { go<MenuLogin>(); });
    get("Image_switch_account_background").setVisible(ownAccounts);
    // On a channel's platform its log-in lies over this screen until accept has set is_login. With
    // our own accounts it isn't added.
    if (ownAccounts || LoginCommon::is_login) return;
    auto& login = ui().add(make<ChannelLogin>(*this), screenOrder);
    GameData::addCapBlurEffect(login, {}, false);
}

void StartGame::updateUI()
{
    const std::string name = AccountUserDefaults::servername();
    get<Label>("Label_text").setText(name.empty() ? "请选择服务器" : name);
}

void StartGame::start()
{
    // Read at each press, since accept may have written another server while this scene was up.
    const int server = AccountUserDefaults::serverid();
    // A reply that named no server has left a 0.
    if (server <= 0) return PublicApi::setErrorNoticeMessage("请选择服务器");
    entry_.enter(*this, server, true);
}

bool StartGame::accept(const pb::NetworkLoginResponse& reply, const std::string& name,
                       const std::string& password)
{
    // An unregistered account is turned away before anything is written, so what an earlier log-in
    // has kept stays as it was.
    if (reply.is_reg() != 1) {
        PublicApi::setErrorNoticeMessage("未注册用户，请先注册");
        return false;
    }
    AccountUserDefaults::setServer(reply.server_id(), reply.server_name());
    AccountUserDefaults::setAccount(name, password);
    LoginCommon::is_login = true;
    return true;
}

void StartGame::enter(const pb::NetworkLoginResponse& reply, const std::string& name,
                      const std::string& password)
{
    if (accept(reply, name, password)) go<StartGame>();
}
