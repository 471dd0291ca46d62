/*
 * Gives the log-in screens their form handling and the requests they share. A log-in may turn into
 * three things: the caller's own handling of the reply, the completion of a binding whose answer
 * was lost, or the offer of a new guest. Signing up stores the account and leads to LoginConfirm,
 * which reads it back from there. Nothing is stored before the server has agreed.
 */
#include "game/login/LoginScreen.hpp"

#include "engine/Loop.hpp"
#include "game/common/AccountUserDefaults.hpp"
#include "game/common/Build.hpp"
#include "game/common/PublicApi.hpp"
#include "game/login/LoginCommon.hpp"
#include "game/login/LoginConfirm.hpp"
#include "game/net/Ask.hpp"
#include "game/pieces/Effect.hpp"
#include "game/scenes/networkconnections.hpp"
#include "rules/Errors.hpp"

LoginScreen::LoginScreen(const std::string& name, const std::string& layout)
    : GameScene(name),
      ui_(add(make<Screen>(layout)))
{
    // The background and the error label are looked up with find, so a layout may lack either.
    // error() uses get and is meant for screens that have the label.
    if (Node* const background = ui_.find("Image_background"))
        app.Effect->setLoginEffect(*background);
    if (Label* const label = ui_.find<Label>("Label_error_message")) label->setVisible(false);
}

TextField& LoginScreen::input(std::string_view panel) const
{
    return get(panel).get<TextField>("TextField_input_box");
}

void LoginScreen::sayRange(std::string_view panel, const std::string& range)
{
    get(panel).get<Label>("Label_valid_length").setText(range);
}

Label& LoginScreen::error() const
{
    return get<Label>("Label_error_message");
}

void LoginScreen::onTap(std::string_view widget, std::function<void()> handler)
{
    get(widget).setTouchEnabled(true);
    get(widget).onTap(std::move(handler));
}

void LoginScreen::form(const std::vector<std::string_view>& panels,
                       const std::function<void()>& send)
{
    for (std::size_t i = 0; i < panels.size(); ++i) {
        // The fields form a ring for the tab key: of three, the last leads to (2 + 1) % 3 = 0, the
        // first. A single field leads to itself.
        TextField& next = input(panels[(i + 1) % panels.size()]);
        input(panels[i]).onTab([&next] { next.openKeyboard(); });
        input(panels[i]).onSubmit(send);
    }
}

void LoginScreen::logIn(const std::string& name, const std::string& password,
                        std::function<void(const pb::NetworkLoginResponse&)> let)
{
    // There is no answer yet, so 0 stands in for the error. A guest whose stored password is empty
    // is caught here, and no request is sent.
    if (isLocked(name, password, 0)) return offerNewGuest(name);
    auto request = app.Proto->buildRequest(api::SnsLogin);
    request.set_uin(name);
    request.set_sessionid(build::sessionId);
    request.set_password(password);
    const auto take = [=, this, let = std::move(let)](const pb::NetworkLoginResponse& reply) {
        const auto binding = AccountUserDefaults::bindingOf(name);
        // The server doesn't know the guest, but a binding was begun for him, so the new name is
        // tried first. The reply is copied into the callback, because it is needed after a second
        // request has been answered.
        if (agreed(reply) && reply.is_reg() != 1 && binding)
            return finishBinding(name, *binding, [=] { let(reply); });
        if (agreed(reply)) return let(reply);
        // `let` isn't called after a refusal. Only this device's own guest gets an offer here.
        if (isLocked(name, password, reply.response().error())) offerNewGuest(name);
    };
    app.Proto->send(api::SnsLogin, request, {this, take});
}

// An unknown guest may have his new name already.
void LoginScreen::finishBinding(const std::string& guest,
                                const AccountUserDefaults::Binding& binding,
                                std::function<void()> unbound)
{
    auto request = app.Proto->buildRequest(api::SnsLogin);
    request.set_uin(binding.name);
    request.set_sessionid(build::sessionId);
    request.set_password(binding.password);
    const auto take = [=](const pb::NetworkLoginResponse& reply) {
        const bool isRefused =
            reply.response().error() == error::wrongPassword; // it is somebody else's
        // Either the new name belongs to somebody else, or nobody has it. The guest wasn't bound,
        // and the first log-in goes on with its own reply.
        if (isRefused || (agreed(reply) && reply.is_reg() != 1)) return unbound();
        // The binding stays stored, so the next log-in of this guest tries again.
        if (!agreed(reply)) return; // nobody knows yet
        AccountUserDefaults::setAccount(binding.name, binding.password);
        AccountUserDefaults::forgetGuest(guest);
        AccountUserDefaults::forgetBinding();
        go<LoginConfirm>();
    };
    app.Proto->send(api::SnsLogin, request, {this, take});
}

// Nobody knows a guest's password but this device. What a player types may just be wrong.
bool LoginScreen::isLocked(const std::string& name, const std::string& password, int error)
{
    // The name and the password tried must both be the stored ones. A player who mistypes the
    // password of the same guest therefore never gets the offer, which would give up an account
    // that still opens.
    const bool ours = AccountUserDefaults::isGuest(name) && name == AccountUserDefaults::guest() &&
                      password == AccountUserDefaults::guestPassword(name);
    return ours && (password.empty() || error == error::wrongPassword);
}

void LoginScreen::offerNewGuest(const std::string& lost)
{
    const auto begin = [this, lost] {
        // The old guest is forgotten only when the box calls this, not when the offer is shown.
        AccountUserDefaults::forgetGuest(lost);
        signUpGuest();
    };
    add(networkconnections::itemTip("游客账号打不开了",
                                    "这台设备上存的钥匙坏了，原来的游客账号找不回来了。"
                                    "要用一个新的游客账号重新开始吗？",
                                    begin),
        boxOrder);
}

void LoginScreen::signUpGuest()
{
    signUp(LoginCommon::guestName(), LoginCommon::randomPassword());
}

void LoginScreen::signUp(const std::string& name, const std::string& password)
{
    auto request = app.Proto->buildRequest(api::UserRegister);
    request.set_sessionid(build::sessionId);
    request.set_user_name(name);
    request.set_password(password);
    app.Proto->send(api::UserRegister, request,
                    {this, [name, password](const pb::UserLoginResponse& reply) {
                         if (!agreed(reply)) return;
                         // This has to come before LoginConfirm is opened, whose default
                         // constructor takes the name and the password from the store.
                         AccountUserDefaults::setAccount(name, password);
                         LoginCommon::reportRegistration(reply.userinfo().user_id());
                         go<LoginConfirm>();
                     }});
}

void LoginScreen::replaceWith(std::shared_ptr<Scene> scene)
{
    loop().scenes.replace(std::move(scene));
}
